#include "game/util/tables/row_fields.h"

#include "game/data/look_tables.h"

TABLE_INSTANCE(AvatarDBMgr, "db/avatar.xml", "外形表")
TABLE_INSTANCE(FashionDBMgr, "db/fashion.xml", "时装表")
TABLE_INSTANCE(HairDBMgr, "db/hair.xml", "发型表")
