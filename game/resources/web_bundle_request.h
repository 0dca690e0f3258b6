// A bundle that isn't on the device: fetched, checked, put in its place, opened. The module tries another mirror after
// each failure.
#pragma once

#include "engine/core/clock.h"
#include "game/resources/asset_request.h"
#include "game/util/files/web_request_file_downloader.h"

class WebBundleRequest : public BundleRequest {
public:
    static constexpr int MAX_DIRTYCOUNT = 4; // failures until it is given up
    // Without a connection, or room on the disk, it isn't: all mirrors are asked again after so many seconds.
    static constexpr double kRestSeconds = 5;

    bool IsResting() const { return engine::Clock::Now() < m_restsUntil; }

    bool isDone() override;
    float progress() override;
    void Load() override;
    void Unload() override;

private:
    enum class RequestState : uint8_t { Null, Load, IsDone, Error };

    // On a worker: whether the file is the one that the list names, and stands in its place. Else why not.
    static std::string CheckAndMove(const std::string& tmpPath, const std::string& savePath, uint32_t crc,
                                    const std::string& address);
    void OnDownloadError(const std::string& tmpError, bool isPassing = false);
    bool FailOpening(std::string error);

    WebRequestFileDownloader m_Downloader;
    std::string savePath;
    std::shared_ptr<engine::BundleOpening> m_request;
    RequestState requestState = RequestState::Null;
    float m_Progress = 0;
    double m_restsUntil = 0;
    bool m_hasRested = false;
};
