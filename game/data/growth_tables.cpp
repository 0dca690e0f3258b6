#include "game/util/tables/row_fields.h"

#include "game/data/growth_tables.h"

TABLE_INSTANCE(RoleDBMgr, "db/role.xml", "角色表")
TABLE_INSTANCE(HeroDBMgr, "db/hero.xml", "其他角色表")
TABLE_INSTANCE(InnerForceDBMgr, "db/inner_force.xml", "内功表")
TABLE_INSTANCE(ServantDBMgr, "db/servant.xml", "宝宝表")
