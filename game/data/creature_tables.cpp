#include "game/util/tables/row_fields.h"

#include "game/data/creature_tables.h"

TABLE_INSTANCE(MonsterDBMgr)
TABLE_INSTANCE(MonsInfoConfig)
TABLE_INSTANCE(NpcDBMgr)
TABLE_INSTANCE(NpcGenDBMgr)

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
