#include "game/util/tables/row_fields.h"

#include "game/data/growth_tables.h"

TABLE_INSTANCE(RoleDBMgr)
TABLE_INSTANCE(HeroDBMgr)
TABLE_INSTANCE(InnerForceDBMgr)
TABLE_INSTANCE(ServantDBMgr)
