#include "game/resources/web_bundle_request.h"

#include "game/base/debug.h"
#include "game/index/resource_index.h"
#include "game/resources/bundle_module.h"
#include "game/util/files/path_util.h"

#include "engine/core/main_thread.h"
#include "engine/core/workers.h"

#include <unistd.h>

#include <filesystem>

void WebBundleRequest::Load()
{
    const BundleInfo* row = Modules::Bundle()->GetBundleInfo(bundleName);
    if (!row) {
        DirtyCount = MAX_DIRTYCOUNT; // nothing to wait for: it goes as soon as it is unused
        loadState = LoadState::Loaded;
        Fail(fmt::format("bundle {} stands in no bundle list", bundleName));
        return;
    }
    savePath = Modules::Bundle()->GetRealAssetBundlePath(bundleName);
    loadState = LoadState::Download;
    // Of its own: several clients may share the folder.
    const std::string tmpPath = fmt::format("{}-{}", FileUtility::GetTempPathByFile(savePath), getpid());
    const WebRequestFileDownloader::Download::Ptr download = m_Downloader.DownloadFileAsync(url, tmpPath);
    const auto weak = std::weak_ptr(std::static_pointer_cast<WebBundleRequest>(shared_from_this()));
    download->OnProgressCallback([weak](const ProgressInfo& progress) {
        if (const auto self = weak.lock())
            self->m_Progress = progress.Value() * 0.5f;
    });
    download->OnCallback([weak, tmpPath, crc = row->CRC](WebRequestFileDownloader::Download& result) {
        const auto self = weak.lock();
        if (!self) {
            std::error_code ignored;
            std::filesystem::remove(tmpPath, ignored);
            return;
        }
        if (result.Failed()) {
            self->OnDownloadError("bundle download " + self->url + " Error:" + ErrorText(result.Exception()),
                                  PassingError::Is(result.Exception()));
            return;
        }
        engine::Workers::Run([weak, tmpPath, crc, savePath = self->savePath, address = self->url] {
            std::string fault = CheckAndMove(tmpPath, savePath, crc, address);
            engine::MainThread::Post([weak, fault = std::move(fault)] {
                const auto self = weak.lock();
                if (!self)
                    return;
                if (fault.empty())
                    self->loadState = LoadState::LoadAsset;
                else
                    self->OnDownloadError(fault);
            });
        });
    });
}

std::string WebBundleRequest::CheckAndMove(const std::string& tmpPath, const std::string& savePath, uint32_t crc,
                                           const std::string& address)
{
    std::string fault;
    if (FileUtility::GetCRCFromFile(tmpPath) != crc)
        fault = "bundle download crc error: " + address;
    else if (!FileUtility::MoveDownloadFileSafely(tmpPath, savePath))
        fault = "move tmp to dst failed, error: " + tmpPath;
    std::error_code failed;
    if (!fault.empty() && !std::filesystem::remove(tmpPath, failed) && failed)
        CDebug::LogError("delete tmp bundle file failed, error: " + failed.message());
    return fault;
}

void WebBundleRequest::OnDownloadError(const std::string& tmpError, bool isPassing)
{
    if (loadState != LoadState::Download)
        return;
    if (!isPassing || !m_hasRested) // one round of errors is enough
        CDebug::LogError(tmpError);
    loadState = LoadState::ReDownload;
    if (++DirtyCount == MAX_DIRTYCOUNT && isPassing) {
        DirtyCount = 0;
        m_hasRested = true;
        m_restsUntil = engine::Clock::Now() + kRestSeconds;
    } else if (DirtyCount == MAX_DIRTYCOUNT) {
        m_error = tmpError;
        BundleModule::SendResError(bundleName, savePath, url); // last: a report may fail
    }
}

bool WebBundleRequest::FailOpening(std::string error)
{
    requestState = RequestState::Error;
    loadState = LoadState::Loaded;
    Fail(std::move(error));
    return true;
}

bool WebBundleRequest::isDone()
{
    if (!m_error.empty())
        return true;
    if (loadState != LoadState::LoadAsset)
        return loadState == LoadState::Loaded;
    if (requestState == RequestState::Null) {
        requestState = RequestState::Load;
        if (!MeasureFile(savePath))
            return FailOpening(savePath + " is not exists");
        m_request = engine::Bundle::OpenAsync(savePath, PrefixOf(savePath));
        requestState = RequestState::IsDone;
    }
    if (!m_request->IsDone())
        return false;
    m_bundle = m_request->bundle;
    if (!m_bundle) {
        CDebug::LogError(m_request->error);
        return FailOpening(fmt::format("unable to load assetBundle:{0}", bundleName));
    }
    loadState = LoadState::Loaded;
    return true;
}

float WebBundleRequest::progress()
{
    switch (loadState) {
    case LoadState::Download:
        return m_Progress;
    case LoadState::LoadAsset:
        return 0.75f;
    case LoadState::Loaded:
        return 1;
    default:
        return 0;
    }
}

void WebBundleRequest::Unload()
{
    m_request = nullptr;
    loadState = LoadState::Unload;
    BundleRequest::Unload();
}
