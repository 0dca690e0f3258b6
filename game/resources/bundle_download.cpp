// Where bundles come from: the device or one of several mirrors.
#include "game/resources/bundle_module.h"

#include "game/base/debug.h"
#include "game/base/not_built.h"
#include "game/index/resource_index.h"
#include "game/resources/web_bundle_request.h"
#include "game/session/launcher_shared_data.h"
#include "game/session/server_list.h"
#include "game/util/files/path_util.h"
#include "game/util/files/path_utility.h"
#include "game/util/global_config.h"

#include "engine/core/workers.h"
#include "engine/web/request.h"

#include <algorithm>
#include <filesystem>

namespace {

constexpr double kProbeTimeOut = 10;

// The list's path of a bundle, made once.
template <class Pool>
std::string PathIn(const Pool& pool, const std::string& folder, std::string_view name)
{
    BundleInfo* row = pool.Get(name);
    // The empty answer means "not in this list"; GetRealAssetBundlePath relies on it to go on from
    // the user's list to the official one.
    if (!row)
        return {};
    // The row keeps the path, so the folder counts only on the first call for a bundle.
    if (row->Path.empty())
        row->Path = folder + "/" + row->BundlName;
    return row->Path;
}

// Files of bundles whose check sum has changed since they came to the device. Answers how many.
template <class List, class LocalList, class PathOf>
int RemoveOutdated(const List& list, const LocalList& local, PathOf pathOf)
{
    int removed = 0;
    for (const auto& [name, row] : list.Data()) {
        const BundleInfo* known = local.Get(name);
        std::error_code ignored;
        // A bundle that the local list doesn't know counts as changed. remove answers false when
        // there was no file, so only real deletions are counted.
        if (!known || known->CRC != row->CRC)
            removed += std::filesystem::remove(pathOf(name), ignored);
    }
    return removed;
}

} // namespace

// ---- Addresses

std::vector<std::string> BundleModule::GetURLList(std::string_view url)
{
    std::vector<std::string> bases;
    if (url.empty())
        url = DefaultBaseUrls;
    // A trailing separator yields an empty last base: "a;b" gives "a" and "b", but "a;" gives "a"
    // and "". For an empty base GetDownloadURL takes PathUtility::downloadURL instead.
    for (size_t at = 0, end; at <= url.size(); at = end + 1) {
        end = std::min(url.find(';', at), url.size());
        bases.emplace_back(url.substr(at, end - at));
    }
    return bases;
}

const std::string& BundleModule::BaseAt(const std::vector<std::string>& bases, int dirtyCount)
{
    static const std::string none;
    // The count walks round the mirrors: with three bases, 0, 1, 2 and 3 give the first, second,
    // third and again the first.
    return bases.empty() ? none : bases[size_t(dirtyCount) % bases.size()];
}

// Puts the first base that answers in front. All are asked at once, so that a dead one costs its time-out only once.
engine::Routine BundleModule::GetBestURL(std::vector<std::string>& bases)
{
    std::vector<std::shared_ptr<engine::WebRequest>> probes;
    for (const std::string& base : bases)
        probes.push_back(engine::WebRequest::Get(base + m_platform + "/shadows.enc", kProbeTimeOut));
    // The wait goes in list order, so an earlier base wins over a later one that answered sooner.
    for (size_t i = 0; i < probes.size(); ++i) {
        const std::shared_ptr<engine::WebRequest> probe = probes[i];
        co_await engine::Done(probe);
        if (probe->Status() != 200 || !probe->Succeeded())
            continue;
        // The displaced base stays as a fallback for other dirty counts: if the first of A, B, C
        // is dead and B answers, the order becomes B, A, C. If none answers it stays as it was.
        std::swap(bases[0], bases[i]);
        break;
    }
    for (const std::shared_ptr<engine::WebRequest>& probe : probes)
        probe->Abort();
}

engine::Routine BundleModule::GetBestURL()
{
    const ServerList& sites = ServerList::Instance();
    const std::string own = sites.GetSiteValue("m_DownloadResUrl");
    // Without an own address the mini client's list is used, and if that is empty too, GetURLList
    // takes DefaultBaseUrls.
    m_usesMiniClient = own.empty();
    std::vector<std::string>& bases = m_usesMiniClient ? _MiniClientUrl : _DownloadURL;
    bases = GetURLList(m_usesMiniClient ? sites.GetSiteValue("m_MiniClientUrl") : own);
    if (GlobalConfig::USE_TEST_RESOUCE)
        _MiniClientUrl2 = GetURLList(sites.GetSiteValue("m_MiniClientUrl2"));
    co_await GetBestURL(bases);
    if (GlobalConfig::USE_TEST_RESOUCE)
        co_await GetBestURL(_MiniClientUrl2);
    // Set last, because StartDownloads waits for it and GetDownloadURL remembers addresses from
    // then on. It is set even if no probe succeeded, so downloads then begin with the first base
    // of the list.
    m_hasBestURL = true;
}

std::string BundleModule::GetDownloadURL(std::string_view filename, int dirtyCount) const
{
    // Base and folder are joined without a separator, so a base has to end in a slash: "base/",
    // user resource "7", platform "p" and file "00/a" give "base/UserResource/7/p/00/a".
    const auto address = [&](const std::string& folder) {
        std::string base = GlobalConfig::USE_TEST_RESOUCE ? GetMiniClientUrl2(dirtyCount)
                           : m_usesMiniClient             ? GetMiniClientUrl(dirtyCount)
                                                          : GetDownloadURL(dirtyCount);
        if (base.empty())
            base = PathUtility::downloadURL;
        return fmt::format("{}{}{}/{}", base, folder, m_platform, filename);
    };
    BundleInfo* user = BundleInfoUserDataPool::Instance().Get(filename);
    BundleInfo* row = user ? user : BundleInfoDataPool::Instance().Get(filename);
    const std::string folder = user ? "UserResource/" + LauncherSharedData::Instance().userResourceId + "/" : "";
    // Before the best base is known an address isn't worth remembering.
    if (!row || !m_hasBestURL)
        return address(folder);
    // A remembered address belongs to the DirtyCount stored beside it; another count can mean
    // another mirror, so the address is made anew.
    if (row->DownLoadUrl.empty() || row->DirtyCount != dirtyCount)
        row->DownLoadUrl = address(folder);
    row->DirtyCount = dirtyCount;
    return row->DownLoadUrl;
}

BundleInfo* BundleModule::GetBundleInfo(std::string_view bundleName) const
{
    BundleInfo* user = BundleInfoUserDataPool::Instance().Get(bundleName);
    return user ? user : BundleInfoDataPool::Instance().Get(bundleName);
}

std::string BundleModule::GetAssetBundlePath(std::string_view bundleName) const
{
    return PathIn(BundleInfoDataPool::Instance(), m_dataPath, bundleName);
}

std::string BundleModule::GetUserAssetBundlePath(std::string_view bundleName) const
{
    return PathIn(BundleInfoUserDataPool::Instance(), m_userDataPath, bundleName);
}

std::string BundleModule::GetRealAssetBundlePath(std::string_view bundleName) const
{
    std::string user = GetUserAssetBundlePath(bundleName);
    return user.empty() ? GetAssetBundlePath(bundleName) : user;
}

std::string BundleModule::GetDataPath(std::string_view bundleName) const
{
    for (const auto& override : OverrideBaseDownloadingUrl)
        if (std::string source = override(bundleName); !source.empty())
            return source;
    std::string path = GetRealAssetBundlePath(bundleName);
    std::error_code ignored;
    // A file found here is taken without a look at its check sum, which is why CompareBundleInfo
    // has to remove outdated files before bundles are loaded.
    if (!path.empty() && std::filesystem::exists(path, ignored))
        return path;
    return GetDownloadURL(bundleName, 0);
}

// ---- Downloads

void BundleModule::PushRequest(WebBundleRequest& bundle)
{
    // The type picks the queue, so it must be set before. WaitDownLoadCount has to stay the sum of
    // the queue lengths.
    _bundles2DownLoad[bundle.type].push_back(&bundle);
    ++WaitDownLoadCount;
}

WebBundleRequest* BundleModule::PopRequest()
{
    // Lower bundle types are served first, and within a type the one queued longest. Resting
    // requests are passed over but stay queued and counted.
    for (std::deque<WebBundleRequest*>& waiting : _bundles2DownLoad) {
        const auto next = std::ranges::find_if(waiting, [](const auto* bundle) { return !bundle->IsResting(); });
        if (next == waiting.end())
            continue;
        WebBundleRequest* found = *next;
        waiting.erase(next);
        --WaitDownLoadCount;
        return found;
    }
    return nullptr;
}

void BundleModule::UpdateBundles()
{
    // Starting comes first, so a download that UpdateDownloads queues again gets its next try in a
    // later step.
    StartDownloads();
    UpdateDownloads();
    UpdateLoads();
    ClearBundleCache(false);
}

void BundleModule::StartDownloads()
{
    while (m_hasBestURL && WaitDownLoadCount > 0 && _bundlesByDownLoading.size() < MAX_BUNDLE_DOWNLOAD_SIZE_PERFREME) {
        WebBundleRequest* request = PopRequest();
        // The count can be above zero while all waiting requests rest; without this return the
        // loop would never end.
        if (!request)
            return;
        if (request->loadState != LoadState::Init && request->loadState != LoadState::ReDownload) {
            CDebug::LogError("_bundles2Load item.loadState not Init");
            continue;
        }
        // The address is made only now: the one from LoadBundle may date from before the best base
        // was known, and a retry with another DirtyCount needs its own mirror.
        request->url = GetDownloadURL(request->bundleName, request->DirtyCount);
        request->Load();
        _bundlesByDownLoading.push_back(request);
    }
}

void BundleModule::UpdateDownloads()
{
    std::erase_if(_bundlesByDownLoading, [this](WebBundleRequest* request) {
        request->isDone(); // it opens what has arrived
        // A request to be fetched again leaves the running list either way, which frees its slot.
        // At the limit its name goes to m_DirtyMap, and LoadAsset and LoadBundle then answer null
        // for it.
        if (request->loadState == LoadState::ReDownload) {
            if (request->DirtyCount >= WebBundleRequest::MAX_DIRTYCOUNT)
                m_DirtyMap.insert(request->bundleName);
            else
                PushRequest(*request);
            return true;
        }
        return request->loadState == LoadState::Loaded || request->loadState == LoadState::Unload;
    });
}

// ---- What is on the device

void BundleModule::CompareBundleInfo()
{
    CDebug::Log("Compare BundleInfo");
    int removed = RemoveOutdated(BundleInfoDataPool::Instance(), LocalBundleInfoDataPool::Instance(),
                                 [this](const std::string& name) { return GetAssetBundlePath(name); });
    LocalBundleInfoDataPool::Instance().SaveBundleInfo();
    // m_userDataPath is filled only when there is a user resource.
    if (LauncherSharedData::Instance().HasUserResource()) {
        removed += RemoveOutdated(BundleInfoUserDataPool::Instance(), LocalBundleInfoUserDataPool::Instance(),
                                  [this](const std::string& name) { return GetUserAssetBundlePath(name); });
        LocalBundleInfoUserDataPool::Instance().SaveBundleInfo();
    }
    if (removed)
        CDebug::Log("{} outdated bundles removed", removed);
}

void BundleModule::DropDamaged(BundleRequest& bundle, const std::string& path)
{
    // This count lets ClearBundleCache drop the bundle once it is unused, whatever the budget and
    // the grace time.
    bundle.DirtyCount = WebBundleRequest::MAX_DIRTYCOUNT;
    const BundleInfo* row = Modules::Bundle()->GetBundleInfo(bundle.bundleName);
    if (!row)
        return;
    // Reading the whole file is left to a worker. The lambda holds copies because the bundle may
    // be gone by the time it runs.
    engine::Workers::Run([bundleName = bundle.bundleName, path, crc = row->CRC] {
        std::error_code failed;
        if (FileUtility::GetCRCFromFile(path) != crc && std::filesystem::remove(path, failed))
            CDebug::LogError("bundle {} is damaged: it is removed and will be fetched again", bundleName);
    });
}
