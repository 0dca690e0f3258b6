// What the bundle module hands out: one object for each asset or bundle, shared by all who ask for it. Every load takes
// one reference and every unload gives one back; a request that nobody needs any more is unloaded by the module, so
// don't touch it after giving back. Main thread only.
//
//     AssetRequest* request = Modules::Bundle()->LoadAssetAsync("MSyahei.ttf", engine::AssetKind::Font);
//     co_await engine::Done(request);                 // or request->OnCompleted([](AssetRequest& request) { ... });
//     if (request->error().empty()) Use(request->asset.As<engine::Font>());
//     Modules::Bundle()->UnloadAsset(request);
#pragma once

#include "engine/assets/bundle.h"
#include "engine/core/recycled.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

enum class LoadState : uint8_t { Init, LoadAssetBundle, LoadAsset, Loaded, Download, ReDownload, Unload };

// The memory class of a bundle, by the beginning of its name.
enum BundleType : uint8_t {
    UIMPKIDX,
    GROUNDIDX,
    GROUNDTERRAINIDX,
    GROUNDITEMIDX,
    AVATARIDX,
    MONSTERIDX,
    EFFECTIDX,
    OTHERIDX,
    IDXCOUNT // derive it from the name
};

class Reference {
public:
    int32_t refCount = 0;
    uint32_t UnusedTime = 0; // game clock when it became unused
    int32_t DirtyCount = 0;  // failed attempts to download it

    void Retain() { ++refCount; }
    void Release() { --refCount; }
    bool IsUnused() const { return refCount < 1; }
};

class AssetRequest : public Reference, public std::enable_shared_from_this<AssetRequest> {
    bool m_isSettled = false; // beside the counts: the module looks at both of every request in each frame

public:
    using Completed = std::function<void(AssetRequest&)>;

    AssetRequest() = default;
    AssetRequest(const AssetRequest&) = delete;
    AssetRequest& operator=(const AssetRequest&) = delete;
    virtual ~AssetRequest() = default;

    engine::AssetKind assetType = engine::AssetKind::None;
    LoadState loadState = LoadState::Init;
    std::string url; // what it is filed under
    std::string text;
    std::string bytes;
    engine::Asset asset;

    virtual bool isDone() { return true; }
    virtual float progress() { return 1; } // 0 to 1
    virtual const std::string& error() const { return m_error; }

    virtual void Load();
    virtual void Unload() { asset = {}; }

    // Called once, in the module's next step after it is done; also when it was done before.
    void OnCompleted(Completed call);
    void ClearCompleted() { m_completed.clear(); }

    // The module's step. Answers whether it is done; then the callbacks have run.
    bool Update() { return m_isSettled || Settle(); }
    // Done, told to everyone, and still used: the module has nothing to do.
    bool IsAtRest() const { return m_isSettled & (refCount > 0); } // without a branch: asked of thousands in each frame

    bool IsDone() { return isDone(); } // for engine::Done

protected:
    std::string m_error;

private:
    bool Settle();

    engine::RecycledList<Completed> m_completed;
};

class BundleModule;

class BundleRequest : public AssetRequest {
public:
    BundleType type = OTHERIDX;
    bool isUnusedListed = false; // waits among the unused ones
    uint32_t memory = 0;         // the file's size, which counts against the caps
    std::string bundleName;
    std::vector<BundleRequest*> dependencies; // holds one reference of each

    const std::shared_ptr<engine::Bundle>& assetBundle() const { return m_bundle; }
    // Of the dependencies; none while they are good.
    const BundleRequest* FailedDependency() const;
    bool IsDoneWithDependencies();

    void Load() override;
    void Unload() override;

protected:
    // The bytes before the archive, by the file's name.
    static uint64_t PrefixOf(const std::string& path);
    // False, with the error set and told, when there is no such file.
    bool MeasureFile(const std::string& path);
    void Fail(std::string error);

    std::shared_ptr<engine::Bundle> m_bundle;
};

// Waits in the module's queue and is opened beside the frames.
class BundleAsyncRequest : public BundleRequest {
public:
    bool isDone() override;
    float progress() override { return loadState == LoadState::Loaded ? 1 : m_opening ? m_opening->Progress() : 0; }
    void Load() override;
    void Unload() override;

private:
    std::shared_ptr<engine::BundleOpening> m_opening;
};

// An asset out of a bundle. When the bundle has to be downloaded first, it comes later than the call.
class BundleAssetRequest : public AssetRequest {
public:
    std::string assetBundleName;
    BundleRequest* bundle = nullptr; // holds one reference

    bool isDone() override;
    void Load() override;
    void Unload() override;
    BundleType GetBundleType() const { return bundle ? bundle->type : IDXCOUNT; }

protected:
    // Whether it ended because of its bundle, or for the want of one.
    bool HasEnded(bool tells);
    void TakeAsset(engine::Asset taken, const std::string& why);
};

class BundleAssetAsyncRequest : public BundleAssetRequest {
public:
    bool isDone() override;
    float progress() override;
    void Load() override;
    void Unload() override;

private:
    std::shared_ptr<engine::AssetLoad> m_load;
};
