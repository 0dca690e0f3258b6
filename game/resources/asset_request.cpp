/*
 * Takes requests for bundles, and for assets inside them, to their end and tells those who wait.
 * Update calls Settle until a request is done, and Settle asks the virtual isDone, which is more
 * than a question: in the asynchronous requests each call may move loadState on. An asset request
 * waits for its bundle and the bundle's dependencies, then loads the asset from the opened bundle.
 * A failure ends a request as success does: isDone answers true and error() says why.
 */
#include "game/resources/asset_request.h"

#include "game/base/debug.h"
#include "game/resources/bundle_module.h"
#include "game/util/files/path_util.h"

#include <algorithm>
#include <stdexcept>

void AssetRequest::Load()
{
    // Nothing is fetched here: the asset has to be in place already, else only the error is left.
    if (!asset)
        m_error = "error! file not exist:" + url;
}

void AssetRequest::OnCompleted(Completed call)
{
    m_completed.push_back(std::move(call));
    // Reopens a request that was settled, so that the next Update runs the new callback even if
    // everything was done long ago.
    m_isSettled = false;
}

bool AssetRequest::Settle()
{
    if (!isDone())
        return false;
    // Set before the callbacks run: one that calls OnCompleted resets it, and what it added gets
    // its turn in the next step.
    m_isSettled = true;
    const std::shared_ptr<AssetRequest> self = shared_from_this(); // a callback may give it back
    // The list is emptied before the first call, so callbacks may add to the member or clear it
    // without disturbing this loop, and each runs once.
    for (const Completed& call : std::exchange(m_completed, {}))
        Guarded("", [&] { call(*this); });
    return true;
}

// ---- Bundles

const BundleRequest* BundleRequest::FailedDependency() const
{
    const auto failed =
        std::ranges::find_if(dependencies, [](const BundleRequest* one) { return !one->error().empty(); });
    return failed == dependencies.end() ? nullptr : *failed;
}

bool BundleRequest::IsDoneWithDependencies()
{
    bool isDone = this->isDone();
    // &= doesn't cut short as && would, so the later dependencies move on even while an earlier
    // one is waiting.
    for (BundleRequest* dependency : dependencies)
        isDone &= dependency->isDone(); // each takes its own steps here
    return isDone;
}

uint64_t BundleRequest::PrefixOf(const std::string& path)
{
    // Keeps the lowest five bits, so the result is 0 to 31: a CRC ending in 0x47 gives 7.
    return FileUtility::GetCRCFromFileName(path) & 31;
}

bool BundleRequest::MeasureFile(const std::string& path)
{
    const std::optional<FileUtility::Info> file = FileUtility::GetInfo(path);
    if (!file)
        Fail(path + " is not exists");
    else
        memory = uint32_t(file->Length);
    return file.has_value();
}

void BundleRequest::Fail(std::string error)
{
    CDebug::LogError(error);
    m_error = std::move(error);
}

void BundleRequest::Load()
{
    if (!MeasureFile(url))
        return;
    std::string why;
    m_bundle = engine::Bundle::Open(url, PrefixOf(url), why);
    if (m_bundle)
        return;
    // The opener's reason goes only to the log; error() gets the shorter text with the file's
    // name.
    CDebug::LogError(why);
    Fail(url + " LoadFromFile failed.");
    BundleModule::DropDamaged(*this, url);
}

void BundleRequest::Unload()
{
    m_bundle = nullptr;
}

void BundleAsyncRequest::Load()
{
    loadState = LoadState::LoadAssetBundle;
    if (MeasureFile(url))
        m_opening = engine::Bundle::OpenAsync(url, PrefixOf(url));
    else
        loadState = LoadState::Loaded;
}

bool BundleAsyncRequest::isDone()
{
    // Init means that Load hasn't been called yet. Loaded and Unload both count as done, whether
    // or not a bundle came of it.
    if (loadState != LoadState::LoadAssetBundle)
        return loadState != LoadState::Init;
    if (!m_opening->IsDone())
        return false;
    m_bundle = m_opening->bundle;
    if (!m_bundle) {
        CDebug::LogError(m_opening->error);
        Fail(fmt::format("unable to load assetBundle:{0}", url));
        BundleModule::DropDamaged(*this, url);
    }
    // Later calls return at the top, so the result is taken and a failure logged only once.
    loadState = LoadState::Loaded;
    return true;
}

void BundleAsyncRequest::Unload()
{
    // The opening still shares the bundle it delivered, so both pointers have to go before the
    // bundle can be freed.
    m_opening = nullptr;
    loadState = LoadState::Unload;
    BundleRequest::Unload();
}

// ---- Assets out of bundles

void BundleAssetRequest::Load()
{
    bundle = Modules::Bundle()->LoadBundle(assetBundleName);
    if (!bundle || !bundle->assetBundle()) {
        CDebug::Log("本地BundleAset还在下载中: " + url);
        // Leaves the rest to isDone. That holds for a null bundle too, which HasEnded turns into
        // an error.
        loadState = LoadState::LoadAssetBundle;
        return;
    }
    std::string why;
    TakeAsset(bundle->assetBundle()->Load(url, assetType, why), why);
}

// Ends the request whether or not there is an asset: the state becomes Loaded in both cases, and
// only m_error tells them apart. The bundle must be open, since a failure looks at its file.
void BundleAssetRequest::TakeAsset(engine::Asset taken, const std::string& why)
{
    asset = std::move(taken);
    loadState = LoadState::Loaded;
    if (asset)
        return;
    m_error = "asset == null";
    CDebug::LogError("本地BundleAsset出错: {}, {}", m_error, why);
    // An asset may be missing from a sound file, so the file is dropped only when it is itself
    // marked as damaged.
    if (bundle->assetBundle()->File().IsDamaged())
        BundleModule::DropDamaged(*bundle, bundle->assetBundle()->File().Path());
}

// Also copies the error of the bundle, or of its first failed dependency, into m_error. The next
// call then returns at the top, so `tells` logs it once. After false, `bundle` isn't null, and
// both isDone methods rely on that.
bool BundleAssetRequest::HasEnded(bool tells)
{
    if (!m_error.empty() || loadState == LoadState::Loaded)
        return true;
    if (!bundle) {
        m_error = "assetBundle == null";
        return true;
    }
    if (!bundle->error().empty()) {
        m_error = bundle->error();
        if (tells)
            CDebug::Log("本地BundleAsset下载出错: " + m_error);
        return true;
    }
    if (const BundleRequest* failed = bundle->FailedDependency()) {
        if (tells)
            CDebug::Log("本地BundleAsset依赖下载出错: " + failed->error());
        m_error = failed->error();
        return true;
    }
    return false;
}

bool BundleAssetRequest::isDone()
{
    if (HasEnded(true))
        return true;
    if (loadState == LoadState::Init || (loadState == LoadState::LoadAssetBundle && !bundle->IsDoneWithDependencies()))
        return false;
    if (loadState == LoadState::Unload)
        return true;
    if (loadState != LoadState::LoadAssetBundle)
        throw std::out_of_range("a bundle asset can't be in this state: " + url);
    if (HasEnded(true)) // the last step brought an error
        return true;
    // An unloaded BundleAsyncRequest counts as done, with no error and no open bundle, so the
    // pointer has to be checked before it is used.
    if (!bundle->assetBundle()) {
        m_error = "assetBundle == null";
        CDebug::Log("本地BundleAsset出错: " + m_error);
        return true;
    }
    std::string why;
    TakeAsset(bundle->assetBundle()->Load(url, assetType, why), why);
    if (asset)
        CDebug::Log("本地BundleAsset下载完成: " + url);
    return true;
}

void BundleAssetRequest::Unload()
{
    if (bundle)
        bundle->Release();
    // Keeps a second Unload from giving the same reference back twice. Release only lowers the
    // count; it doesn't unload the bundle.
    bundle = nullptr;
    asset = {};
}

void BundleAssetAsyncRequest::Load()
{
    bundle = Modules::Bundle()->LoadBundleAsync(assetBundleName);
    loadState = LoadState::LoadAssetBundle;
}

// Two waits in a row: for the bundle with its dependencies, then for the asset. When the first
// ends, the load is started and asked in the same call by falling through, so one that is finished
// at once costs no extra step.
bool BundleAssetAsyncRequest::isDone()
{
    if (HasEnded(false))
        return true;
    switch (loadState) {
    case LoadState::LoadAssetBundle:
        if (!bundle->IsDoneWithDependencies())
            return false;
        // The step just taken may have ended in an error, which the check at the top couldn't see
        // yet.
        if (HasEnded(false))
            return true;
        if (!bundle->assetBundle()) {
            m_error = "assetBundle == null";
            return true;
        }
        m_load = bundle->assetBundle()->LoadAsync(url, assetType);
        loadState = LoadState::LoadAsset;
        [[fallthrough]];
    case LoadState::LoadAsset:
        if (!m_load->IsDone())
            return false;
        TakeAsset(m_load->asset, m_load->error);
        return true;
    case LoadState::Init:
    case LoadState::Unload:
        return false;
    default:
        throw std::out_of_range("a bundle asset can't be in this state: " + url);
    }
}

float BundleAssetAsyncRequest::progress()
{
    if (!bundle)
        return loadState == LoadState::Loaded ? 1.f : 0.f;
    float sum = bundle->progress();
    for (BundleRequest* dependency : bundle->dependencies)
        sum += dependency->progress();
    // The bundle and its dependencies make up 30 percent in equal shares, the asset 70. A bundle
    // at 1 with one dependency at 0.5 gives 1.5 / 2 * 0.3 = 0.225; with both at 1 and the asset
    // half loaded it is 0.3 + 0.35 = 0.65.
    return sum / float(bundle->dependencies.size() + 1) * 0.3f + (m_load ? m_load->Progress() * 0.7f : 0);
}

void BundleAssetAsyncRequest::Unload()
{
    // The load is let go before the base class gives back the bundle it reads from.
    m_load = nullptr;
    loadState = LoadState::Unload;
    BundleAssetRequest::Unload();
}
