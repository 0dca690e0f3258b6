#include "game/util/files/web_request_file_downloader.h"

#include "engine/core/world.h"
#include "engine/web/request.h"

namespace {

bool IsAbsolute(std::string_view address)
{
    return address.starts_with("http://") || address.starts_with("https://") || address.starts_with("ftp://") ||
           (address.starts_with("file://") && address.find("jar:") == address.npos);
}

engine::Routine Follow(std::shared_ptr<engine::WebRequest> request, WebRequestFileDownloader::Download::Ptr download)
{
    ProgressInfo progress;
    progress.TotalCount = 1;
    while (!request->IsDone()) {
        progress.TotalSize = std::max<int64_t>(request->TotalBytes(), 0);
        progress.SetCompletedSize(request->ReceivedBytes());
        download->UpdateProgress(progress);
        co_await engine::NextFrame();
    }
    if (!request->Succeeded()) {
        if (request->MayWorkLater())
            download->SetException(std::make_exception_ptr(PassingError(request->Error())));
        else
            download->SetException(request->Error());
        co_return;
    }
    progress.TotalSize = request->ReceivedBytes();
    progress.CompletedCount = 1;
    progress.SetCompletedSize(progress.TotalSize);
    download->UpdateProgress(progress);
    download->SetResult(request->Options().saveTo);
}

} // namespace

bool PassingError::Is(const std::exception_ptr& error)
{
    try {
        std::rethrow_exception(error);
    } catch (const PassingError&) {
        return true;
    } catch (...) {
        return false;
    }
}

WebRequestFileDownloader::Download::Ptr WebRequestFileDownloader::DownloadFileAsync(std::string_view address,
                                                                                    const std::string& file) const
{
    engine::WebOptions options;
    options.address = address;
    if (!m_baseUri.empty() && !IsAbsolute(address))
        options.address = m_baseUri.substr(0, m_baseUri.rfind('/') + 1) + options.address;
    options.saveTo = file;
    options.connectTimeout = TimeOut;
    options.stallTimeout = TimeOut;
    auto download = std::make_shared<Download>(true);
    const auto request = engine::WebRequest::Start(std::move(options));
    download->StopWith([request] { request->Abort(); });
    engine::World::The().Host().StartRoutine(Follow(request, download));
    return download;
}
