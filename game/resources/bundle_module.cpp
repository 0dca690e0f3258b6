/*
 * Turns asset, scene and bundle names into reference-counted requests and unloads them after their
 * last user has gone. Shared pointers in maps and lists own the requests; lists of plain pointers
 * beside them say which ones a step still has to look at. Loop calls Step once a frame, and that
 * goes through assets, scenes and bundles in this order. A new bundle is queued for download,
 * queued for loading or loaded at once, and brings its dependencies along. An unused bundle waits
 * in a list of its type, where LoadBundle can take it back until ClearBundleCache drops it.
 */
#include "game/resources/bundle_module.h"

#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/framework/loading_module.h"
#include "game/index/resource_index.h"
#include "game/resources/resource_manager.h"
#include "game/resources/scene_request.h"
#include "game/resources/web_bundle_request.h"
#include "game/session/cloud_mode.h"
#include "game/session/launcher_shared_data.h"
#include "game/util/files/path_util.h"
#include "game/util/files/path_utility.h"

#include "engine/core/world.h"

#include <algorithm>

GAME_CLASS(Module, BundleModule)

namespace {

engine::Routine ReleaseUnusedAssets()
{
    engine::Bundle::FreeUnusedAssets();
    co_await engine::NextFrame();
}

// Taking the array by reference lets callers write a braced list, whose length is deduced.
template <size_t Count>
bool BeginsWithAny(std::string_view text, const std::string_view (&starts)[Count])
{
    return std::ranges::any_of(starts, [&](std::string_view start) { return text.starts_with(start); });
}

} // namespace

// ---- Life

bool BundleModule::OnInitialization()
{
    EnableMono();
    m_platform = PlatformUtility::GetPlatformName();
    m_dataPath = PathUtility::GetResource3DPath(m_platform);
    const LauncherSharedData& launcher = LauncherSharedData::Instance();
    if (launcher.HasUserResource())
        m_userDataPath = PathUtility::GetResource3DPath("UserResource/" + launcher.userResourceId + "/" + m_platform);
    // The callback uses this module, so its handle is held only until OnRelease clears it.
    m_lowMemory = engine::World::The().OnLowMemory([this] { LowMemoryCallback(); });
    LoadingModule::ReleaseUnusedAssets.Fill(ReleaseUnusedAssets);
    return true;
}

engine::Routine BundleModule::OnStart()
{
    Behaviour()->StartRoutine(GetBestURL());
    CompareBundleInfo();
    // The loop has to run before the wait for the shaders below, since its steps are what updates
    // asset requests.
    Behaviour()->StartRoutine(Loop());
    if (CloudMode::CloudUnRenderImages)
        co_return;
    const auto shaders = std::make_shared<ShaderInitRequest>();
    shaders->url = "ShaderInitRequest";
    AddAssetRequest(shaders);
    co_await engine::Done(shaders);
}

engine::Routine BundleModule::Loop()
{
    for (;;) {
        Step();
        co_await engine::NextFrame();
    }
}

void BundleModule::Step()
{
    // Assets and scenes go before bundles, so that a bundle whose last reference falls while they
    // unload can be listed as unused in the same step.
    ClearAssetCache();
    ClearSceneCache(false);
    UpdateBundles();
}

void BundleModule::OnRelease()
{
    m_lowMemory = nullptr;
    ResourceManager::Instance().Forget();
}

// ---- Assets

bool BundleModule::GetAssetBundleName(std::string_view path, std::string& assetBundleName, std::string& name)
{
    const AssetInfo* row = AssetInfoDataPool::Instance().Get(path);
    assetBundleName = row ? row->BundlName : "";
    name = row ? row->RealName : path;
    return row;
}

AssetRequest* BundleModule::GetAssetRequest(std::string_view path) const
{
    const AssetInfo* row = AssetInfoDataPool::Instance().Get(path);
    // The map's keys are the names that LoadAsset puts into url: the real name for an indexed
    // asset, else the path itself.
    const auto found = _assets.find(row ? std::string_view(row->RealName) : path);
    return found == _assets.end() ? nullptr : found->second.get();
}

AssetRequest* BundleModule::LoadAsset(std::string_view path, engine::AssetKind type, bool async)
{
    if (path.empty()) {
        CDebug::LogError("invalid path");
        return nullptr;
    }
    if (AssetRequest* known = GetAssetRequest(path)) {
        // A known request is handed out as it is; the type and the async flag of this call have no
        // effect on it.
        known->Retain();
        return known;
    }
    std::shared_ptr<AssetRequest> request;
    std::string bundle, name;
    if (GetAssetBundleName(path, bundle, name)) {
        if (m_DirtyMap.contains(bundle))
            return nullptr;
        const std::shared_ptr<BundleAssetRequest> asset =
            async ? std::make_shared<BundleAssetAsyncRequest>() : std::make_shared<BundleAssetRequest>();
        asset->assetBundleName = std::move(bundle);
        request = asset;
    } else if (BeginsWithAny(name, {"http://", "https://", "file://", "ftp://", "jar:file://"})) {
        request = std::make_shared<WebAssetRequest>();
    } else {
        request = std::make_shared<AssetRequest>();
    }
    request->assetType = type;
    request->url = std::move(name);
    AddAssetRequest(request);
    request->Retain();
    return request.get();
}

void BundleModule::AddAssetRequest(std::shared_ptr<AssetRequest> request)
{
    // The url is the key and must be set before. Registering comes before Load, so that a call for
    // the same name made during loading finds this request and doesn't create a second one.
    _assetRequests.push_back(request.get());
    _assets[request->url] = request;
    request->Load();
}

void BundleModule::UnloadAsset(AssetRequest* asset)
{
    if (asset)
        asset->Release();
}

void BundleModule::ClearAssetCache()
{
    size_t kept = 0;
    while (kept < _assetRequests.size() && _assetRequests[kept]->IsAtRest())
        ++kept; // on most frames that is all
    std::vector<AssetRequest*> unused;
    // Packs the list in place. With five requests, two at rest in front and the third unused, kept
    // starts at 2, the fourth and fifth move to places 2 and 3, and the list shrinks to 4. An
    // index is used because an addition may move the vector's storage.
    for (size_t i = kept; i < _assetRequests.size(); ++i) { // callbacks add more
        AssetRequest* request = _assetRequests[i];
        if (request->IsAtRest() || !request->Update() || !request->IsUnused())
            _assetRequests[kept++] = request;
        else
            unused.push_back(request);
    }
    _assetRequests.resize(kept);
    // Unloads the newest first. The check is repeated for each one because unloading another may
    // have run callbacks.
    for (size_t i = unused.size(); i-- > 0;) {
        if (!unused[i]->IsUnused()) { // a callback has asked for it meanwhile
            _assetRequests.push_back(unused[i]);
            continue;
        }
        const auto found = _assets.find(unused[i]->url);
        // The pointer is taken out first because the map may hold the last owner. The entry goes
        // before Unload, so that a load of the same name from within gets a new request and not
        // the dying one.
        const std::shared_ptr<AssetRequest> last = std::move(found->second);
        _assets.erase(found);
        last->Unload();
    }
}

// ---- Scenes

SceneAssetRequest* BundleModule::AddScene(std::shared_ptr<SceneAssetRequest> scene)
{
    CDebug::Log("LoadScene:{0}", scene->url);
    scene->Load();
    scene->Retain();
    _scenes.push_back(std::move(scene));
    return _scenes.back().get();
}

SceneAssetRequest* BundleModule::LoadScene(std::string_view path, bool additive)
{
    return AddScene(std::make_shared<SceneAssetRequest>(path, additive));
}

SceneAssetRequest* BundleModule::LoadSceneAsync(std::string_view path, bool additive)
{
    return AddScene(std::make_shared<SceneAssetAsyncRequest>(path, additive));
}

void BundleModule::UnloadScene(SceneAssetRequest* scene)
{
    if (scene)
        scene->Release();
}

SceneAssetRequest* BundleModule::GetSceneRequest(std::string_view path) const
{
    const auto found = std::ranges::find_if(_scenes, [&](const auto& scene) { return scene->url == path; });
    return found == _scenes.end() ? nullptr : found->get();
}

void BundleModule::ClearSceneCache(bool lowMemory)
{
    for (size_t i = 0; i < _scenes.size();) {
        // This copy keeps the scene alive after it has left the list. After the erase the next
        // scene stands at i, so the index doesn't advance.
        const std::shared_ptr<SceneAssetRequest> scene = _scenes[i];
        if (!scene->Update() || !scene->IsUnused()) {
            ++i;
            continue;
        }
        _scenes.erase(_scenes.begin() + ptrdiff_t(i));
        CDebug::Log("{}UnloadScene:{}", lowMemory ? "LowMemory-" : "", scene->url);
        scene->Unload();
    }
}

// ---- Bundles

BundleType BundleModule::GetRingIndexByType(std::string_view assetBundleName)
{
    constexpr std::pair<std::string_view, BundleType> kClasses[] = {
        {"00", GROUNDIDX},  {"01", GROUNDTERRAINIDX}, {"02", GROUNDITEMIDX}, {"15", UIMPKIDX},     {"18", UIMPKIDX},
        {"19", UIMPKIDX},   {"40", UIMPKIDX},         {"10", EFFECTIDX},     {"30", EFFECTIDX},    {"05", MONSTERIDX},
        {"06", MONSTERIDX}, {"07", AVATARIDX},        {"08", AVATARIDX},     {"09", AVATARIDX},    {"11", AVATARIDX},
        {"12", AVATARIDX},  {"13", AVATARIDX},        {"14", AVATARIDX},     {"motion", AVATARIDX}};
    // The part before the first slash, or without a slash before the first dot, has to match as a
    // whole: "15/icons" is UIMPKIDX and "motion.x" is AVATARIDX, but "150/icons" is OTHERIDX, as
    // is a name with neither sign.
    size_t end = assetBundleName.find('/');
    if (end == assetBundleName.npos)
        end = assetBundleName.find('.');
    const std::string_view prefix = end == assetBundleName.npos ? "" : assetBundleName.substr(0, end);
    for (const auto& [name, type] : kClasses)
        if (name == prefix)
            return type;
    return OTHERIDX;
}

BundleRequest* BundleModule::LoadBundle(std::string_view assetBundleName, bool isLoadingAssetBundleManifest,
                                        bool asyncMode, BundleType topType)
{
    if (assetBundleName.empty()) {
        CDebug::LogError("assetBundleName == null");
        return nullptr;
    }
    if (m_DirtyMap.contains(assetBundleName)) {
        CDebug::LogError("{0} is loaderror max", assetBundleName);
        return nullptr;
    }
    if (const auto known = _bundles.find(assetBundleName); known != _bundles.end()) {
        // An unused bundle is in no list that gets updated, so it has to return to the live ones
        // before it is handed out.
        CheckUnusedBundles(*known->second);
        known->second->Retain();
        return known->second.get();
    }

    const std::string source = GetDataPath(assetBundleName);
    std::shared_ptr<BundleRequest> request;
    std::shared_ptr<WebBundleRequest> download;
    if (BeginsWithAny(source, {"http://", "https://", "file://", "ftp://"}))
        request = download = std::make_shared<WebBundleRequest>();
    else if (asyncMode)
        request = std::make_shared<BundleAsyncRequest>();
    else
        request = std::make_shared<BundleRequest>();
    // IDXCOUNT means that the name decides. A dependency gets the type of the bundle that first
    // loaded it, and with it that bundle's download queue and memory class.
    request->type = topType == IDXCOUNT ? GetRingIndexByType(assetBundleName) : topType;
    request->bundleName = assetBundleName;
    request->url = source;
    // Entered before the dependencies are loaded, so a bundle that is reached again through them
    // is found here and the recursion ends.
    _bundles[request->bundleName] = request;
    _bundleRequests.push_back(request.get());

    // A listed bundle that isn't on the device waits for a download slot even if asyncMode is
    // false, so the caller can get a request that is still waiting.
    if (download && GetBundleInfo(assetBundleName))
        PushRequest(*download);
    else if (asyncMode && !download)
        _bundles2Load.push_back(request.get());
    else
        request->Load(); // what stands in no list fails at once
    if (!isLoadingAssetBundleManifest)
        LoadDependencies(*request, asyncMode);
    request->Retain();
    return request.get();
}

void BundleModule::LoadDependencies(BundleRequest& bundle, bool asyncRequest)
{
    // Each dependency comes with a reference of its own, which UnloadDependencies gives back.
    // Those that were given up are left out.
    for (const std::string& name : BundleManifestDataPool::Instance().GetAllDependencies(bundle.bundleName))
        if (BundleRequest* dependency = LoadBundle(name, false, asyncRequest, bundle.type))
            bundle.dependencies.push_back(dependency);
}

void BundleModule::UnloadBundle(BundleRequest* bundle)
{
    if (bundle)
        bundle->Release();
}

bool BundleModule::ContainsRequests(const BundleRequest* request) const
{
    return std::ranges::find(_bundleRequests, request) != _bundleRequests.end();
}

void BundleModule::UpdateLoads()
{
    // Each starts once: those that were unloaded while they waited have left the queue.
    while (!_bundles2Load.empty() && _bundlesByLoading.size() < MAX_BUNDLE_LOAD_SIZE_PERFREME) {
        BundleRequest* request = _bundles2Load.front();
        _bundles2Load.pop_front();
        request->Load();
        _bundlesByLoading.push_back(request);
    }
    std::erase_if(_bundlesByLoading,
                  [](BundleRequest* request) { return request->isDone() || request->loadState == LoadState::Unload; });
}

// ---- The cache of bundles

BundleModule::MemoryClass BundleModule::MemoryClassOf(BundleType type)
{
    return type == UIMPKIDX ? UI : type == AVATARIDX || type == MONSTERIDX ? Action : Other;
}

void BundleModule::CheckUnusedBundles(BundleRequest& request)
{
    if (!request.isUnusedListed)
        return;
    PopUnusedBundles(request);
    request.UnusedTime = 0;
    _bundleRequests.push_back(&request);
}

void BundleModule::PushUnusedBundles(BundleRequest& bundle)
{
    // PopUnusedBundles subtracts the same fields again, so memory and type mustn't change while
    // the bundle is listed. Appending keeps each list in order of UnusedTime.
    bundle.isUnusedListed = true;
    m_memory[MemoryClassOf(bundle.type)].unused += bundle.memory;
    _unusedBundles[bundle.type].push_back(&bundle);
}

void BundleModule::PopUnusedBundles(BundleRequest& bundle)
{
    bundle.isUnusedListed = false;
    m_memory[MemoryClassOf(bundle.type)].unused -= bundle.memory;
    BundleList& unused = _unusedBundles[bundle.type];
    // The bundle must be in the list, as erasing at the end iterator is undefined.
    unused.erase(std::ranges::find(unused, &bundle));
}

void BundleModule::UnloadDependencies(BundleRequest& bundle)
{
    // The list is emptied before the first release, so no reference can be given back twice.
    for (BundleRequest* dependency : std::exchange(bundle.dependencies, {}))
        dependency->Release();
}

void BundleModule::DropBundle(BundleRequest& bundle)
{
    const auto found = _bundles.find(bundle.bundleName);
    // Keeps the bundle alive to the end of this method, after its map entry is gone. Callers
    // mustn't touch the bundle afterwards.
    const std::shared_ptr<BundleRequest> last = std::move(found->second);
    _bundles.erase(found);
    UnloadDependencies(bundle);
    bundle.Unload();
    PopUnusedBundles(bundle);
    std::erase(_bundlesByLoading, &bundle);
    std::erase(_bundlesByDownLoading, &bundle);
}

void BundleModule::ClearBundleCache(bool force)
{
    const uint32_t now = TimerManager::Instance().g_curTime;
    // Only used is counted afresh in each pass; unused is kept up to date by PushUnusedBundles and
    // PopUnusedBundles.
    for (Memory& memory : m_memory)
        memory.used = 0;
    size_t kept = 0;
    for (size_t i = 0; i < _bundleRequests.size(); ++i) { // callbacks add more
        BundleRequest* bundle = _bundleRequests[i];
        if (bundle->IsAtRest() || !bundle->Update() || !bundle->IsUnused()) {
            m_memory[MemoryClassOf(bundle->type)].used += bundle->memory;
            _bundleRequests[kept++] = bundle;
        } else {
            bundle->UnusedTime = now;
            PushUnusedBundles(*bundle);
        }
    }
    _bundleRequests.resize(kept);

    std::array<int64_t, MemoryClassCount> budget{};
    for (int i = 0; i < MemoryClassCount; ++i) {
        Memory& memory = m_memory[size_t(i)];
        // The cap stays 0 after a forced pass, so in later passes too the budget covers all that
        // is unused.
        if (force)
            memory.cap = 0;
        // The bytes to free: what exceeds the cap, but no more than is unused. With a cap of 50
        // MB, 40 used and 25 unused give 15; 60 used and 25 unused give 25; 10 used and 20 unused
        // give 0.
        budget[size_t(i)] = std::clamp<int64_t>(memory.used + memory.unused - memory.cap, 0, memory.unused);
        if (force)
            budget[size_t(i)] = memory.unused;
    }
    if (force) {
        engine::Bundle::FreeUnusedAssets();
        ClearMagicCache();
    }
    for (BundleList& unused : _unusedBundles) {
        if (unused.empty())
            continue;
        // The bundles of one list share a type and so a memory class. Lists of the same class draw
        // on one budget.
        const MemoryClass which = MemoryClassOf(unused[0]->type);
        const uint32_t grace = which == Action ? (force ? 2000 : 10000) : (force ? 0 : 5000);
        for (size_t i = 0; i < unused.size();) {
            BundleRequest& bundle = *unused[i];
            // Unsigned subtraction stays right when the clock wraps: 4 - 4294967290 is 10. A
            // bundle listed in this very pass has waited 0, which isn't above even a grace of 0,
            // so it stays until a later one.
            const bool isDue = budget[which] > 0 && now - bundle.UnusedTime > grace;
            if (!isDue && bundle.DirtyCount < WebBundleRequest::MAX_DIRTYCOUNT) {
                ++i;
                continue;
            }
            // Charged before DropBundle, which may destroy the bundle. The last one may overshoot:
            // a budget of 15 MB and bundles of 10 and 8 drop both and leave -3. DropBundle takes
            // the entry out of this list, so i stays; released dependencies are listed by a later
            // pass at the earliest.
            budget[which] -= bundle.memory;
            DropBundle(bundle);
        }
    }
}

void BundleModule::LowMemoryCallback()
{
    // The order is that of Step, so what assets and scenes let go of can already count as unused
    // when the bundles are cleared.
    ClearAssetCache();
    ClearSceneCache(true);
    ClearBundleCache(true);
}
