// Everything that has to be on the device before a game starts on a server: its resources, then its library. A run is
// made for one try; ending it ends what is under way, and the next one finds the files that were finished.
#pragma once

#include "portal/launcher/library.h"
#include "portal/launcher/pack_check.h"

namespace portal {

struct RunProgress {
    QString file; // under way
    int files = 0, filesBegun = 0;
    qint64 bytes = 0, bytesDone = 0;

    double share() const { return bytes > 0 ? std::clamp(double(bytesDone) / double(bytes), 0.0, 1.0) : 0; }
};

class DownloadRun {
public:
    // `changed` hears of every step of the progress.
    DownloadRun(const GamePaths& paths, ServerListPtr list, ServerPtr server, std::function<void()> changed);
    ~DownloadRun() { cancel(); }

    // Finds out what has to be fetched. Both steps throw a DownloadException when that can't be brought about, and an
    // HttpError of the kind Cancel after cancel().
    Task<> measure();
    Task<> fetchAll();
    void cancel() const { m_control->cancel(); }
    bool cancelled() const { return m_control->cancelled(); }

    const RunProgress& progress() const { return m_progress; }
    const SoUpdater& library() const { return *m_library; }
    const GamePaths& paths() const { return m_paths; }

private:
    Task<> fetchBase(ResourceStage::Progress progress);
    void count();
    ResourceStage::Progress stageProgress();

    const GamePaths m_paths;
    const ServerListPtr m_list;
    const ServerPtr m_server;
    const std::function<void()> m_changed;
    const std::shared_ptr<RunControl> m_control = std::make_shared<RunControl>();
    PackCheck m_packs;
    ResourceStage m_base, m_extra;
    std::unique_ptr<ResourceStage> m_user; // of some servers
    std::unique_ptr<SoUpdater> m_library;
    bool m_usesPacks = false;
    RunProgress m_progress;
    qint64 m_finished = 0; // bytes of the files that are done
};

} // namespace portal
