#include "game/util/tables/row_fields.h"

#include "game/data/creature_tables.h"

TABLE_INSTANCE(MonsterDBMgr, "db/monster.xml", "怪物表")
TABLE_INSTANCE(MonsInfoConfig, "db/mons_info.xml", "怪物信息表")
TABLE_INSTANCE(NpcDBMgr, "db/npc.xml", "NPC表")
TABLE_INSTANCE(NpcGenDBMgr, "db/npc_gen.xml", "NPC刷新表", "root/item")

MonsInfoDB* MonsInfoConfig::GetByKeyName(std::string_view keyName) const
{
    const std::vector<MonsInfoDB*>* rows = Get(keyName);
    return rows ? rows->back() : nullptr;
}

NpcGenDB* NpcGenDBMgr::GetByKeyName(std::string_view keyName) const
{
    const std::vector<NpcGenDB*>* rows = Get(keyName);
    return rows ? rows->back() : nullptr;
}
