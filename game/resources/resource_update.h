// One run that brings resources up to date: fetches each list, then each file that differs, checks it and unpacks it
// beside the frames. A file gets three tries, at another mirror each time.
//
//     auto update = std::make_shared<ResourceUpdate>(std::move(lists));
//     co_await ResourceUpdate::Run(update);
//     if (!update->Failure().empty()) …
#pragma once

#include "game/resources/file_data.h"
#include "game/util/files/web_request_file_downloader.h"

#include "engine/core/routine.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class ResourceUpdate {
public:
    static constexpr int kMaxDownloadTryCount = 3;

    explicit ResourceUpdate(std::vector<BaseFileData> lists)
        : m_lists(std::make_shared<std::vector<BaseFileData>>(std::move(lists)))
    {
    }

    static engine::Routine Run(std::shared_ptr<ResourceUpdate> self);
    // The transfer under way is broken off, and the run ends as a failed one.
    void Stop();
    bool IsStopped() const { return m_isStopped; }

    // Which step has failed for good; empty when all went well.
    const std::string& Failure() const { return m_failure; }
    // It failed because nobody could be reached, or the disk was full.
    bool MayWorkLater() const { return m_isPassing; }

    struct Progress {
        BaseFileData::Kind kind;
        std::string file;
        float ofFile, ofAll; // 0 to 1
    };
    std::function<void(const Progress&)> onProgress;

private:
    engine::Routine FetchList(BaseFileData* list);
    engine::Routine FetchFiles(BaseFileData* list);
    engine::Routine FetchNext(BaseFileData* list);
    engine::Routine Download(std::string address, std::string target);
    void Tell(const ProgressInfo& progress) const;

    const std::shared_ptr<std::vector<BaseFileData>> m_lists; // a worker holds them while it writes
    const BaseFileData* m_current = nullptr;                  // whose files are fetched
    std::string m_failure;
    WebRequestFileDownloader::Download::Ptr m_transfer;
    bool m_hasArrived = false, m_isPassing = false, m_isStopped = false;
    int64_t m_total = 0, m_completed = 0; // bytes
};
