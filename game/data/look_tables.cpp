#include "game/util/tables/row_fields.h"

#include "game/data/look_tables.h"

TABLE_INSTANCE(AvatarDBMgr)
TABLE_INSTANCE(FashionDBMgr)
TABLE_INSTANCE(HairDBMgr)
