#include "game/index/framework_pools.h"

#include "game/index/font_config.h"
#include "game/index/resource_index.h"

const std::vector<IDataPool*>& FrameworkSettingDataPoolsInfo::GetDataPools()
{
    static const std::vector<IDataPool*> pools = {
        &FontCfgDataPool::Instance(),    &DivInfoDataPool::Instance(),        &AssetInfoDataPool::Instance(),
        &BundleInfoDataPool::Instance(), &BundleManifestDataPool::Instance(), &LocalBundleInfoDataPool::Instance(),
        &GUIAtlasDataPool::Instance(),   &PackageInfoDataPool::Instance(),
    };
    return pools;
}

const std::vector<const RecordType*>& FrameworkSettingDataPoolsInfo::GetDataTypes()
{
    static const std::vector<const RecordType*> types = {
        &FontInfo::Layout(),   &DivInfo::Layout(),  &AssetInfo::Layout(),   &BundleManifest::Layout(),
        &BundleInfo::Layout(), &GUIAtlas::Layout(), &PackageInfo::Layout(),
    };
    return types;
}
