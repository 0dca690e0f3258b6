#include "game/states/preload.h"

#include "common/file.h"
#include "game/base/debug.h"
#include "game/base/executors.h"
#include "game/index/resource_index.h"
#include "game/resources/resource_manager.h"
#include "game/resources/scene_request.h"
#include "game/scene/map_data.h"
#include "game/session/cloud_mode.h"
#include "game/session/server_list.h"
#include "game/util/files/gzip_utility.h"
#include "game/util/files/path_util.h"
#include "game/util/files/path_utility.h"
#include "game/util/files/web_request_file_downloader.h"
#include "game/util/global_config.h"
#include "game/util/tables/load_manager.h"
#include "game/util/values/number_text.h"

#include "engine/assets/scenes.h"
#include "engine/core/clock.h"
#include "engine/core/world.h"

#include <unistd.h>

#include <algorithm>
#include <array>
#include <filesystem>

namespace {

constexpr int kMaxTries = 4;
constexpr double kTimeOut = 60; // seconds for a scene and for what stands in it
constexpr size_t kIdLength = 10;
constexpr int32_t kNearTheJumpPoint = 20; // tiles
constexpr std::string_view kTemplateExtension = ".prefab";

// Fetched when the list names no packs.
constexpr std::array kDefaultPacks = {"zs_male.pz",   "zs_female.pz", "fs_male.pz",    "fs_female.pz", "ds_male.pz",
                                      "ds_female.pz", "gjs_male.pz",  "gjs_female.pz", "hair.pz"};

// The first two characters of an id say what it is.
bool IsModel(std::string_view id)
{
    const std::string_view kind = id.substr(0, 2);
    return "01" <= kind && kind <= "14";
}

std::string PackAddress(const std::string& pack, int dirtyCount)
{
    const BundleModule& bundles = *Modules::Bundle();
    const bool hasOwnPlace = !ServerList::Instance().GetSiteValue("m_DownloadResUrl").empty();
    std::string base = GlobalConfig::USE_TEST_RESOUCE ? bundles.GetMiniClientUrl2(dirtyCount)
                       : hasOwnPlace                  ? bundles.GetDownloadURL(dirtyCount)
                                                      : bundles.GetMiniClientUrl(dirtyCount);
    if (base.empty())
        base = PathUtility::downloadURL;
    return fmt::format("{}{}/motion/{}", base, PlatformUtility::GetPlatformName(), pack);
}

std::string BundleOf(const std::string& asset)
{
    std::string bundle, name;
    return !asset.empty() && BundleModule::GetAssetBundleName(asset, bundle, name) ? bundle : std::string();
}

// On a worker. What is wrong, or nothing when the download is the file that was meant and has taken its place.
std::string CheckAndPlace(const std::string& download, const std::string& path, uint32_t crc,
                          const std::string& unpackTo, const std::string& address)
{
    std::error_code ignored;
    if (FileUtility::GetCRCFromFile(download) != crc) {
        std::filesystem::remove(download, ignored);
        return "bundle download crc error: " + address;
    }
    try {
        if (!unpackTo.empty()) {
            GZipUtility::UnzipToFolderFromFile(download, unpackTo);
            common::SyncDisk(unpackTo);
        }
        FileUtility::MoveFile(download, path); // last: the next start takes all that came with it for good
        return {};
    } catch (const std::exception& error) {
        std::filesystem::remove(download, ignored);
        return fmt::format("Unzip error: {}", error.what());
    }
}

// Asked for only so that the next one who wants it finds it on the device.
void ForgetObject(std::string, engine::GameObject* object)
{
    ResourceManager::Instance().Destroy(object);
}

} // namespace

// ---- What the list's ids mean

std::string Preload::GetAssetName(std::string_view id)
{
    const size_t split = std::min(id.find('_'), id.size());
    std::string name(id.substr(0, split));
    const std::string_view tail = id.substr(std::min(split + 1, id.size()));
    if (name == "Shadow")
        return name.append(kTemplateExtension);
    if (name.size() == 4 || name.size() == 9)
        name.insert(0, 1, '0');
    if (name.size() != 5 && name.size() != 10)
        return {};
    if (!tail.empty())
        name.append("_").append(tail);
    if (name.starts_with("00"))
        return name.append(engine::Scenes::kExtension);
    if (IsModel(name))
        return name.append(kTemplateExtension);
    constexpr std::array kPictures = {"15", "16", "18", "19", "20", "30", "40"};
    if (std::ranges::find(kPictures, name.substr(0, 2)) != kPictures.end()) {
        name.resize(std::min(name.size(), size_t(BundleUtility::DivIndex(std::string_view(name).substr(0, 5)))));
        name.append(".spriteatlas");
    }
    return name;
}

Preload::MapEntry::MapEntry(std::string_view id)
{
    const std::string_view place = id.substr(std::min(id.find('('), id.size()));
    const size_t comma = place.find(','), close = place.find(')');
    Tile tile;
    if (comma < close && close != place.npos && ParseNumber(place.substr(1, comma - 1), tile.x) &&
        ParseNumber(place.substr(comma + 1, close - comma - 1), tile.z))
        jumpPoint = tile;
    name = PathUtility::RemoveExtensionName(id.substr(0, id.size() - place.size()));
}

void Preload::ReadList()
{
    for (const PreloadInfo* entry : PreloadInfoDataPool::Instance().Data()) {
        if (entry->ID.find(".pz") != std::string::npos)
            Packloads.push_back(entry->ID);
        else if (entry->ID.find(".map") != std::string::npos)
            PreMaploads.push_back(entry->ID);
        else if (std::string bundle = BundleOf(GetAssetName(entry->ID)); !bundle.empty())
            Preloads.push_back(std::move(bundle));
    }
    if (Packloads.empty())
        Packloads.assign(kDefaultPacks.begin(), kDefaultPacks.end());
    m_PreloadTol = int(Packloads.size() + PreMaploads.size() + Preloads.size());
}

// ---- The road

engine::Routine Preload::Run()
{
    LoadManager::Instance().SetText("正在玩命预下载资源，请耐心等候");
    if (CloudMode::CloudUnRenderImages)
        co_return;
    ReadList();
    co_await DownLoadPackLoad();
    co_await DownLoadPreMapLoad();
    co_await DownLoadPreLoad();
}

void Preload::Begin(std::string_view text)
{
    ++m_PreloadCur;
    ShowProgress(0);
    LoadManager::Instance().SetText(fmt::format(fmt::runtime(text), m_PreloadCur, m_PreloadTol));
}

void Preload::ShowProgress(float ofThisOne) const
{
    LoadManager::Instance().SetPercent((ofThisOne + float(m_PreloadCur - 1)) * 0.7f / float(m_PreloadTol));
}

engine::Routine Preload::DownLoadPackLoad()
{
    for (const std::string& pack : Packloads) {
        Begin("正在玩命预下载动作资源，请耐心等候({0}/{1})");
        const PackageInfo* row = PackageInfoDataPool::Instance().Get(pack);
        if (!row)
            continue;
        File file;
        file.path =
            PathUtility::Combine(PathUtility::GetResource3DPath(PlatformUtility::GetPlatformName()), "motion", pack);
        file.crc = row->CRC;
        file.address = [&pack](int dirtyCount) { return PackAddress(pack, dirtyCount); };
        file.unpackTo = PathUtility::GetResource3DPath("");
        co_await Fetch(file);
    }
}

engine::Routine Preload::DownLoadPreLoad()
{
    for (const std::string& bundle : Preloads) {
        Begin("正在玩命预下载基础资源，请耐心等候({0}/{1})");
        const BundleModule& bundles = *Modules::Bundle();
        const BundleInfo* row = bundles.GetBundleInfo(bundle);
        if (!row)
            continue;
        File file;
        file.path = bundles.GetRealAssetBundlePath(bundle);
        file.crc = row->CRC;
        file.address = [&bundle](int dirtyCount) { return Modules::Bundle()->GetDownloadURL(bundle, dirtyCount); };
        co_await Fetch(file);
        const std::string id = PathUtility::GetFileNameWithoutExtension(bundle);
        if (m_error.empty() && IsModel(id))
            ResourceManager::Instance().LoadAssetAsync<engine::GameObject>(id, ForgetObject);
    }
}

// ---- Files

engine::Routine Preload::Fetch(File file)
{
    m_error.clear();
    const auto crc = Executors::RunAsync([path = file.path] { return FileUtility::GetCRCFromFile(path); });
    co_await engine::Done(crc);
    if (crc->Result() == file.crc)
        co_return;
    for (int dirtyCount = 0; dirtyCount < kMaxTries; ++dirtyCount) {
        co_await DownLoad(file, dirtyCount);
        if (m_error.empty())
            co_return;
        CDebug::LogError(m_error);
    }
    LoadManager::Instance().SetErrorText(m_error);
}

engine::Routine Preload::DownLoad(File file, int dirtyCount)
{
    const std::string address = file.address(dirtyCount);
    const std::string temporary = fmt::format("{}-{}", FileUtility::GetTempPathByFile(file.path), getpid());
    const auto download = WebRequestFileDownloader().DownloadFileAsync(address, temporary);
    download->OnProgressCallback([this](const ProgressInfo& progress) { ShowProgress(progress.Value()); });
    co_await engine::Done(download);
    m_error.clear();
    if (download->Failed()) {
        m_error = fmt::format("Download {} failed: {}", PathUtility::GetFileName(file.path),
                              ErrorText(download->Exception()));
        co_return;
    }
    const auto placed =
        Executors::RunAsync([=] { return CheckAndPlace(temporary, file.path, file.crc, file.unpackTo, address); });
    co_await engine::Done(placed);
    m_error = placed->Failed() ? ErrorText(placed->Exception()) : placed->Result();
}

// ---- Maps

engine::Routine Preload::DownLoadPreMapLoad()
{
    for (const std::string& id : PreMaploads) {
        Begin("正在玩命预下载场景资源，请耐心等候({0}/{1})");
        const MapEntry entry(id);
        co_await FetchMap(entry);
    }
}

engine::Routine Preload::FetchMap(MapEntry entry)
{
    MapData data;
    bool isThere = false;
    Guarded("加载map文件错误！", [&] { isThere = data.LoadFromZip(entry.name); });
    if (!isThere)
        co_return;
    data.m_LogicData.ReverseTileZ();
    if (entry.jumpPoint != Tile::invalid)
        entry.jumpPoint.z = data.m_LogicData.TileZ() - 1 - entry.jumpPoint.z;
    const std::string scene = PathUtility::RemoveExtensionName(data.m_SceneFile);
    if (!BundleOf(GetAssetName(scene)).empty())
        co_await FetchScene(scene, entry, &data);
    ShowProgress(0);
    for (const DynamicSceneObj& object : data.m_DynamicSceneObjs)
        if (entry.jumpPoint == Tile::invalid || object.tile == Tile::zero ||
            entry.jumpPoint.Distance(object.tile) <= kNearTheJumpPoint)
            LoadObject(object);
    co_await WaitForObjects();
}

// A scene that fails or never answers costs its time and no more.
engine::Routine Preload::FetchScene(std::string scene, MapEntry entry, MapData* map)
{
    constexpr int kWaiting = -1, kFailed = 2;
    const auto answer = std::make_shared<int>(kWaiting);
    const auto take = [answer](const std::string&, int result) { *answer = result; };
    const double end = engine::Clock::Now() + kTimeOut;
    if (!ResourceManager::Instance().LoadScene(scene, true, take))
        co_return;
    const auto isOver = [&] { return *answer != kWaiting || engine::Clock::Now() > end; };
    co_await engine::Until(isOver);
    if (*answer == kWaiting)
        CDebug::LogError("场景预加载超时！");
    else if (*answer != kFailed && entry.jumpPoint != Tile::invalid)
        co_await PlaceObjects(scene, map);
    ResourceManager::Instance().UnLoadScene(scene);
}

// Scenery stands relative to the scene's root.
engine::Routine Preload::PlaceObjects(std::string scene, MapData* map)
{
    const std::shared_ptr<engine::SceneLoad> load = engine::Scenes::Load(scene, true);
    const double end = engine::Clock::Now() + kTimeOut;
    const auto isOver = [&] { return load->IsDone() || engine::Clock::Now() > end; };
    co_await engine::Until(isOver);
    if (!load->IsDone())
        CDebug::LogError("场景预加载超时！");
    if (const engine::GameObject* root = engine::World::The().Find("Scene"))
        for (DynamicSceneObj& object : map->m_DynamicSceneObjs)
            if (object.position.x != 0 || object.position.z != 0)
                object.tile = map->WorldPosToTile(root->Place().ToWorld() * glm::vec4(object.position, 1));
    engine::Scenes::Unload(scene);
}

void Preload::LoadObject(const DynamicSceneObj& object)
{
    std::string id = object.prefab;
    if (const size_t end = id.find(kTemplateExtension); end != id.npos && end >= kIdLength)
        id = id.substr(end - kIdLength, kIdLength);
    const std::string asset = GetAssetName(id), bundle = BundleOf(asset);
    if (bundle.empty() || !m_PreLoadNameList.insert(bundle).second)
        return;
    ++*m_DownloadCount;
    const auto arrived = [waiting = m_DownloadCount](std::string, engine::GameObject* object) {
        --*waiting;
        ResourceManager::Instance().Destroy(object);
    };
    ResourceManager::Instance().LoadAssetAsync<engine::GameObject, std::string>(asset, id, arrived);
}

engine::Routine Preload::WaitForObjects()
{
    const int total = *m_DownloadCount;
    const double end = engine::Clock::Now() + kTimeOut;
    while (*m_DownloadCount > 0 && engine::Clock::Now() < end) {
        ShowProgress(1 - float(*m_DownloadCount) / float(total));
        LoadManager::Instance().SetText(fmt::format("正在玩命{}场景物件资源({}/{})",
                                                    ResourceManager::IsDownLoadingRes() ? "预下载" : "预加载",
                                                    *m_DownloadCount, total));
        co_await engine::NextFrame();
    }
    if (*m_DownloadCount > 0)
        CDebug::LogError("{} objects of a map didn't come in time", *m_DownloadCount);
}
