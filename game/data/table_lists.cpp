#include "game/data/table_lists.h"

#include "game/data/anim_info.h"
#include "game/resources/purchased_check.h"
#include "game/session/resource_index.h"

const std::vector<IDataPool*>& DBDataPoolsInfo::GetDataPools()
{
    static const std::vector<IDataPool*> pools = {&PurchasedCheck::Instance()};
    return pools;
}

const std::vector<IDataPool*>& GameSettingDataPoolsInfo::GetDataPools()
{
    static const std::vector<IDataPool*> pools = {&PreloadInfoDataPool::Instance(), &AnimInfoDataPool::Instance()};
    return pools;
}
