// The module of asset bundles: turns names into loaded objects, fetches bundles that aren't on the device, and unloads
// what nobody uses. Game code asks the resource manager, which knows asset ids; this here knows asset names and
// bundles. Main thread only.
#pragma once

#include "game/base/door.h"
#include "game/framework/modules.h"
#include "game/resources/asset_request.h"

#include <array>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

class SceneAssetRequest;
class WebBundleRequest;
struct BundleInfo;

class BundleModule : public Module {
public:
    ModuleType Type() const override { return ModuleType::BundleModule; }

    static constexpr size_t MAX_BUNDLE_LOAD_SIZE_PERFREME = 10;
    static constexpr size_t MAX_BUNDLE_DOWNLOAD_SIZE_PERFREME = 10;

    // ---- Assets. The caller gets one reference. None for an empty name and for a bundle that was given up.

    AssetRequest* LoadAsset(std::string_view path, engine::AssetKind type) { return LoadAsset(path, type, false); }
    AssetRequest* LoadAssetAsync(std::string_view path, engine::AssetKind type) { return LoadAsset(path, type, true); }
    AssetRequest* LoadAsset(std::string_view path, engine::AssetKind type, bool async);
    void UnloadAsset(AssetRequest* asset);
    // Takes no reference. None when nobody asked for it.
    AssetRequest* GetAssetRequest(std::string_view path) const;
    // Which bundle holds the asset, and its name in there. False, and the path itself, when the index doesn't know it.
    static bool GetAssetBundleName(std::string_view path, std::string& assetBundleName, std::string& name);
    void AddAssetRequest(std::shared_ptr<AssetRequest> request);

    // ---- Scenes. Each call makes a new request.

    SceneAssetRequest* LoadScene(std::string_view path, bool additive);
    SceneAssetRequest* LoadSceneAsync(std::string_view path, bool additive);
    void UnloadScene(SceneAssetRequest* scene);
    SceneAssetRequest* GetSceneRequest(std::string_view path) const; // the first
    void ClearSceneCache(bool lowMemory);

    // ---- Bundles

    BundleRequest* LoadBundle(std::string_view name) { return LoadBundle(name, false, false, IDXCOUNT); }
    BundleRequest* LoadBundleAsync(std::string_view name) { return LoadBundle(name, false, true, IDXCOUNT); }
    BundleRequest* LoadBundle(std::string_view assetBundleName, bool isLoadingAssetBundleManifest, bool asyncMode,
                              BundleType topType);
    void UnloadBundle(BundleRequest* bundle);
    bool ContainsRequests(const BundleRequest* request) const;
    static BundleType GetRingIndexByType(std::string_view assetBundleName);
    bool IsDownLoadingRes() const { return !_bundlesByDownLoading.empty(); }

    // ---- Where bundles are

    // The user's row, else the official one, else none.
    BundleInfo* GetBundleInfo(std::string_view bundleName) const;
    // A path or, for what isn't on the device, an address. Those who override it are asked first; empty says nothing.
    std::string GetDataPath(std::string_view bundleName) const;
    std::vector<std::function<std::string(std::string_view bundleName)>> OverrideBaseDownloadingUrl;
    std::string GetRealAssetBundlePath(std::string_view bundleName) const; // empty for a bundle in no list
    std::string GetAssetBundlePath(std::string_view bundleName) const;
    std::string GetUserAssetBundlePath(std::string_view bundleName) const;
    std::string GetDownloadURL(std::string_view filename, int dirtyCount) const;
    static std::vector<std::string> GetURLList(std::string_view url);
    const std::string& GetDownloadURL(int dirtyCount) const { return BaseAt(_DownloadURL, dirtyCount); }
    const std::string& GetMiniClientUrl(int dirtyCount) const { return BaseAt(_MiniClientUrl, dirtyCount); }
    const std::string& GetMiniClientUrl2(int dirtyCount) const { return BaseAt(_MiniClientUrl2, dirtyCount); }

    const std::string& platform() const { return m_platform; }
    const std::string& assetBundleDataPath() const { return m_dataPath; }
    const std::string& assetBundleUserDataPath() const { return m_userDataPath; }

    // Where bundles come from when the server list names no place: bases, separated by ";".
    static inline std::string DefaultBaseUrls =
        "http://127.0.0.1:8090/resource3d/Resource3D/;http://127.0.0.1:8091/resource3d/Resource3D/";

    // ---- The cache

    struct Memory { // of one memory class, in bytes
        int64_t cap, used = 0, unused = 0;
    };
    enum MemoryClass { UI, Action, Other, MemoryClassCount };
    static MemoryClass MemoryClassOf(BundleType type);
    const Memory& MemoryOf(MemoryClass which) const { return m_memory[which]; }
    void ClearAssetCache();
    void ClearBundleCache(bool force);
    void LowMemoryCallback();

    // One frame's work.
    void Step();

    // For a bundle that can't be read: it goes as soon as nobody uses it, and its file now if it isn't the list's any
    // more. The next load fetches it again.
    static void DropDamaged(BundleRequest& bundle, const std::string& path);
    // Tells the servers that a bundle was given up.
    static inline Door<void(const std::string& bundleName, const std::string& path, const std::string& url)>
        SendResError{"reports of bundles that can't be fetched"};
    static inline Door<void()> ClearMagicCache{"freeing what only the magic effects keep"};

protected:
    bool OnInitialization() override;
    engine::Routine OnStart() override;
    void OnRelease() override;

private:
    using BundleList = std::vector<BundleRequest*>;

    SceneAssetRequest* AddScene(std::shared_ptr<SceneAssetRequest> scene);
    void LoadDependencies(BundleRequest& bundle, bool asyncRequest);
    void CheckUnusedBundles(BundleRequest& request);
    void PushUnusedBundles(BundleRequest& bundle);
    void PopUnusedBundles(BundleRequest& bundle);
    void UnloadDependencies(BundleRequest& bundle);
    void DropBundle(BundleRequest& bundle);

    void PushRequest(WebBundleRequest& bundle);
    WebBundleRequest* PopRequest();
    void UpdateBundles();
    void StartDownloads();
    void UpdateDownloads();
    void UpdateLoads();

    engine::Routine Loop();
    engine::Routine GetBestURL();
    engine::Routine GetBestURL(std::vector<std::string>& bases);
    static const std::string& BaseAt(const std::vector<std::string>& bases, int dirtyCount);
    void CompareBundleInfo();

    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    template <class T>
    using ByName = std::unordered_map<std::string, T, Hash, std::equal_to<>>;

    ByName<std::shared_ptr<AssetRequest>> _assets;
    std::vector<AssetRequest*> _assetRequests; // live ones of those
    std::vector<std::shared_ptr<SceneAssetRequest>> _scenes;

    ByName<std::shared_ptr<BundleRequest>> _bundles;
    BundleList _bundleRequests;                      // live ones of those
    std::array<BundleList, IDXCOUNT> _unusedBundles; // the others, the longest unused first

    std::array<std::deque<WebBundleRequest*>, IDXCOUNT> _bundles2DownLoad;
    size_t WaitDownLoadCount = 0;
    std::vector<WebBundleRequest*> _bundlesByDownLoading;
    std::deque<BundleRequest*> _bundles2Load;
    BundleList _bundlesByLoading;
    std::unordered_set<std::string, Hash, std::equal_to<>> m_DirtyMap; // given up for this run

    std::array<Memory, MemoryClassCount> m_memory{{{50 << 20}, {50 << 20}, {100 << 20}}};

    std::vector<std::string> _DownloadURL, _MiniClientUrl, _MiniClientUrl2;
    bool m_usesMiniClient = false; // no own address for downloads
    bool m_hasBestURL = false;     // downloads wait for it
    std::string m_platform, m_dataPath, m_userDataPath;
    std::shared_ptr<void> m_lowMemory;
};
