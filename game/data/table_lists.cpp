#include "game/data/table_lists.h"

#include "game/data/anim_info.h"
#include "game/index/resource_index.h"
#include "game/resources/purchased_check.h"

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
