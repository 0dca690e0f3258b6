#include "game/index/resource_index.h"

#include "common/file.h"
#include "engine/core/random.h"
#include "game/session/launcher_shared_data.h"
#include "game/util/files/path_util.h"
#include "game/util/files/path_utility.h"

#include <charconv>
#include <filesystem>

namespace {

constexpr IndexFile kAssets{IndexFile::Platform, "AssetInfo.xml", "资源信息", "自定义资源信息"};
constexpr IndexFile kBundles{IndexFile::Platform, "BundleInfo.xml", "资源包信息", "自定义资源包信息"};
constexpr IndexFile kManifest{IndexFile::Platform, "BundleManifest.xml", "资源包清单", "自定义资源包清单"};
constexpr IndexFile kPictures{IndexFile::Platform, "GUIAtlas.xml", "图集信息", "自定义图集信息"};
constexpr IndexFile kPackages{IndexFile::Platform, "PackageInfo.xml", "压缩包信息", ""};
constexpr IndexFile kLocalBundles{IndexFile::Local, "LocalBundleInfo.xml", "本地资源包信息", "本地自定义资源包信息"};
constexpr IndexFile kDivisions{IndexFile::Common, "MPKDivInfo.xml", "图集配置", "自定义图集配置", "MPKDiv/MPKDiv"};

// The extension of object templates among the asset names.
constexpr std::string_view ObjectTemplate = ".prefab";

const std::string& UserResources()
{
    return LauncherSharedData::Instance().userResourceId;
}

// The user's copy goes live right after the official file.
template <class UserPool>
void LoadUserCopy()
{
    if (LauncherSharedData::Instance().HasUserResource())
        UserPool::Instance().Load();
}

// Names from index files become local paths.
std::string RefuseName(const IDataPool& pool, std::string_view name)
{
    return common::StaysInFolder(name) ? std::string{}
                                       : fmt::format("{}: {} would lead out of its folder", pool.ClassName(), name);
}

void LoadEither(IDataPool& pool, const std::string& xml)
{
    const std::string set = xml.substr(0, xml.size() - 4) + ".set";
    if (!std::filesystem::exists(xml) && std::filesystem::exists(set))
        pool.TryReadXml(set, FromXmlType::FromBinary, true);
    else
        pool.TryReadXml(xml, FromXmlType::FromXmlReader, true);
}

} // namespace

POOL_INSTANCE(AssetInfoDataPool)
POOL_INSTANCE(AssetInfoUserDataPool)
POOL_INSTANCE(BundleInfoDataPool)
POOL_INSTANCE(BundleInfoUserDataPool)
BundleInfoUserDataPool::BundleInfoUserDataPool() : BundleInfoDataPool(true) {}
POOL_INSTANCE(LocalBundleInfoDataPool)
POOL_INSTANCE(LocalBundleInfoUserDataPool)
LocalBundleInfoUserDataPool::LocalBundleInfoUserDataPool() : LocalBundleInfoDataPool(true) {}
POOL_INSTANCE(BundleManifestDataPool)
POOL_INSTANCE(BundleManifestUserDataPool)
BundleManifestUserDataPool::BundleManifestUserDataPool() : BundleManifestDataPool(true) {}
POOL_INSTANCE(PackageInfoDataPool)
POOL_INSTANCE(GUIAtlasDataPool)
POOL_INSTANCE(GUIAtlasUserDataPool)
GUIAtlasUserDataPool::GUIAtlasUserDataPool() : GUIAtlasDataPool(true) {}
POOL_INSTANCE(DivInfoDataPool)
POOL_INSTANCE(DivInfoUserDataPool)
DivInfoUserDataPool::DivInfoUserDataPool() : DivInfoDataPool(true) {}
POOL_INSTANCE(PreloadInfoDataPool)

// ---- Where the files are

std::string IndexFile::Path(bool isUserCopy) const
{
    const std::string& platform = PlatformUtility::GetPlatformName();
    if (place == Local)
        return fmt::format("../../Config/{}/{}{}", platform, isUserCopy ? UserResources() + "/" : "", name);
    return fmt::format("../Resource3D/{}Setting/FrameworkSetting/{}{}",
                       isUserCopy ? "UserResource/" + UserResources() + "/" : "",
                       place == Platform ? platform + "/" : "", name);
}

PathType IndexFile::Type() const
{
    return place == Platform ? PathType::PlatformSetting
           : place == Common ? PathType::FrameworkSetting
                             : PathType::PlatformConfig;
}

std::string IndexFile::RowName() const
{
    std::string_view path = rows;
    return std::string(path.substr(path.rfind('/') + 1));
}

void IndexFile::LoadUserCopy(IDataPool& pool) const
{
    constexpr std::string_view kRoot = "../Resource3D/";
    if (common::StaysInFolder(UserResources()))
        LoadEither(pool, PathUtility::GetResource3DPath(pool.Path().substr(kRoot.size())));
}

// ---- Assets

AssetInfoDataPool::AssetInfoDataPool() : IndexPool(kAssets, false) {}
AssetInfoUserDataPool::AssetInfoUserDataPool() : IndexPool(kAssets, true) {}

std::string AssetInfoDataPool::Refuse(const AssetInfo& row) const
{
    return RefuseName(*this, row.BundlName);
}

void AssetInfoDataPool::OnItemLoadDone(AssetInfo& row)
{
    if (row.BundlName.find("motion/") != std::string::npos)
        m_MotionListDic[row.Name.substr(0, 8)].push_back(row.Name.substr(0, 10));
}

void AssetInfoDataPool::OnLoadDone()
{
    LoadUserCopy<AssetInfoUserDataPool>();
}

void AssetInfoDataPool::Clear()
{
    IndexPool::Clear();
    m_MotionListDic.clear();
}

void AssetInfoUserDataPool::OnItemLoadDone(AssetInfo& row)
{
    AssetInfoDataPool& official = AssetInfoDataPool::Instance();
    if (official.Add(row.Name, &row))
        official.OnItemLoadDone(row);
}

std::string AssetInfoDataPool::GetMotionId(int actionType, int gender, int action, int job,
                                           std::string_view otherStr) const
{
    const std::string key = fmt::format("{}{}{:04}{:02}", actionType + 1, gender, action, job);
    auto motions = m_MotionListDic.find(key);
    if (motions == m_MotionListDic.end()) {
        CDebug::Log("不存在动作: {},{},{}", gender, action, job);
        return {};
    }
    const std::vector<std::string>& ids = motions->second;
    if (otherStr.empty())
        return ids[size_t(engine::Random::Int(0, int(ids.size()) - 1))];
    if (otherStr.size() > 2) {
        CDebug::Log("不存在差异编号: {}", otherStr);
        return {};
    }
    const std::string wanted = fmt::format("{}{:0>2}", key, otherStr);
    if (std::find(ids.begin(), ids.end(), wanted) != ids.end())
        return wanted;
    CDebug::Log("不存在动作: {},{},{},{}", gender, action, job, otherStr);
    return {};
}

std::string AssetInfoDataPool::GetLightMapId(std::string_view mapName, int lightIndex, std::string_view type) const
{
    if (mapName.size() < 10)
        return {};
    std::string id = fmt::format("{}/{}/{}/lightmap-{}_comp_{}", mapName.substr(0, 2), mapName.substr(2, 3),
                                 mapName.substr(5, 5), lightIndex, type);
    return Has(id) ? id : std::string{};
}

const std::vector<std::string>& AssetInfoDataPool::GetResViewDict()
{
    if (!m_ResViewDict.empty())
        return m_ResViewDict;
    for (const auto& [name, row] : Data()) {
        if (name.find("Sound") != std::string::npos) {
            m_ResViewDict.push_back(name);
            continue;
        }
        const std::string& bundle = row->BundlName;
        int folder = 0;
        if (name.find(ObjectTemplate) == std::string::npos || bundle.size() < 6 || bundle[2] != '/')
            continue;
        std::from_chars(bundle.data(), bundle.data() + 2, folder);
        const std::string_view kind = std::string_view(bundle).substr(bundle.size() - 6, 2);
        if (folder >= 5 && folder <= 14 && kind != "_h" && kind != "_b")
            m_ResViewDict.push_back(bundle.substr(0, bundle.size() - 4));
    }
    return m_ResViewDict;
}

// ---- Bundles

BundleInfoDataPool::BundleInfoDataPool(bool isUserCopy) : IndexPool(kBundles, isUserCopy) {}
LocalBundleInfoDataPool::LocalBundleInfoDataPool(bool isUserCopy) : IndexPool(kLocalBundles, isUserCopy) {}
BundleManifestDataPool::BundleManifestDataPool(bool isUserCopy) : IndexPool(kManifest, isUserCopy) {}
PackageInfoDataPool::PackageInfoDataPool() : IndexPool(kPackages, false) {}

std::string BundleInfoDataPool::Refuse(const BundleInfo& row) const
{
    return RefuseName(*this, row.BundlName);
}

void BundleInfoDataPool::OnLoadDone()
{
    LoadUserCopy<BundleInfoUserDataPool>();
}

std::string LocalBundleInfoDataPool::Refuse(const BundleInfo& row) const
{
    return RefuseName(*this, row.BundlName);
}

void LocalBundleInfoDataPool::OnLoadDone()
{
    LoadUserCopy<LocalBundleInfoUserDataPool>();
}

std::string LocalBundleInfoDataPool::LocalFile() const
{
    std::string path;
    PathUtility::GetRealPath((m_isUserCopy ? UserResources() + "/" : "") + m_file.name, path, m_file.Type(), false);
    return path;
}

bool LocalBundleInfoDataPool::Save(const Map& rows)
{
    m_Data = rows;
    const std::string xml = LocalFile();
    if (!ToBinary({"BundlName", "CRC"}, xml.substr(0, xml.size() - 4) + ".set"))
        return false;
    std::error_code ignored; // the XML form would be read first
    std::filesystem::remove(xml, ignored);
    return true;
}

bool LocalBundleInfoDataPool::SaveBundleInfo()
{
    return Save(BundleInfoDataPool::Instance().Data());
}

void LocalBundleInfoUserDataPool::Load()
{
    if (common::StaysInFolder(UserResources()))
        LoadEither(*this, LocalFile());
}

std::string BundleManifestDataPool::Refuse(const BundleManifest& row) const
{
    std::string refused = RefuseName(*this, row.Key);
    for (const std::string& bundle : row.Dependencies)
        if (refused.empty())
            refused = RefuseName(*this, bundle);
    return refused;
}

void BundleManifestDataPool::OnLoadDone()
{
    LoadUserCopy<BundleManifestUserDataPool>();
}

const std::vector<std::string>& BundleManifestDataPool::GetAllDependencies(std::string_view bundle) const
{
    static const std::vector<std::string> none;
    const BundleManifest* row = Get(bundle);
    return row ? row->Dependencies : none;
}

std::string PackageInfoDataPool::Refuse(const PackageInfo& row) const
{
    return RefuseName(*this, row.PackageName);
}

// ---- Pictures

GUIAtlasDataPool::GUIAtlasDataPool(bool isUserCopy) : IndexPool(kPictures, isUserCopy) {}
DivInfoDataPool::DivInfoDataPool(bool isUserCopy) : IndexPool(kDivisions, isUserCopy) {}

void GUIAtlasDataPool::OnLoadDone()
{
    LoadUserCopy<GUIAtlasUserDataPool>();
}

const std::vector<int64_t>& GUIAtlasDataPool::GetResViewDict()
{
    if (m_ResViewDict.empty())
        for (const auto& [id, row] : Data())
            m_ResViewDict.push_back(id);
    return m_ResViewDict;
}

void DivInfoDataPool::OnLoadDone()
{
    LoadUserCopy<DivInfoUserDataPool>();
}

int BundleUtility::DivIndex(std::string_view atlasName)
{
    const DivInfo* division = DivInfoDataPool::Instance().Get(atlasName);
    return division && division->Div >= 1 && division->Div <= 5 ? 11 - division->Div : 5;
}

std::string PreloadInfoDataPool::Refuse(const PreloadInfo& row) const
{
    return RefuseName(*this, row.ID);
}
