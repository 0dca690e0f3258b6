// Downloads one address into one file. The file appears when it is complete; a failure leaves what was there.
//
//     auto download = WebRequestFileDownloader().DownloadFileAsync(address, path);
//     download->OnProgressCallback([](const ProgressInfo& progress) { ... });
//     download->OnCallback([](auto& result) { if (result.Failed()) ... });
#pragma once

#include "game/base/async_result.h"
#include "game/util/files/progress_info.h"

#include <string>
#include <string_view>

// The server couldn't be reached, the connection broke or the disk was full.
struct PassingError : std::runtime_error {
    using runtime_error::runtime_error;
    static bool Is(const std::exception_ptr& error);
};

class WebRequestFileDownloader {
public:
    // Gives the target's path.
    using Download = AsyncResult<std::string, ProgressInfo>;

    // Seconds without a connection or without data; a large file may take longer.
    static inline double TimeOut = 60;

    explicit WebRequestFileDownloader(std::string baseUri = {}) : m_baseUri(std::move(baseUri)) {}

    // Main thread; callbacks come there too. It can be cancelled.
    Download::Ptr DownloadFileAsync(std::string_view address, const std::string& file) const;

private:
    std::string m_baseUri; // relative addresses are read beside it
};
