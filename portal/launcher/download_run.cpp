#include "portal/launcher/download_run.h"

#include "portal/app/core/app_context.h"
#include "portal/launcher/stage_plans.h"

namespace portal {
namespace {

// The host may choose; a host that doesn't leaves it to the device.
Task<QString> findAbi()
{
    const QString choice = "getAbiTypeStr", device = "getSupportedAbis";
    const QVariant nothing, none = "";
    constexpr int patience = 3000;
    const QVariant chosen = co_await app().bridge.ask(HostChannel::App, choice, nothing, none, patience);
    const QVariant supported = co_await app().bridge.ask(HostChannel::App, device, nothing, none, patience);
    co_return chooseAbi(chosen.toString(), supported.toString());
}

} // namespace

DownloadRun::DownloadRun(const GamePaths& paths, ServerListPtr list, ServerPtr server, std::function<void()> changed)
    : m_paths(paths), m_list(std::move(list)), m_server(std::move(server)), m_changed(std::move(changed)),
      m_packs(paths, *m_list, *m_server, m_control), m_base(basePlan(paths, *m_list, *m_server), m_control),
      m_extra(extraPlan(paths, *m_list, *m_server), m_control)
{
    if (auto plan = userPlan(paths, *m_list, *m_server))
        m_user = std::make_unique<ResourceStage>(std::move(*plan), m_control);
}

Task<> DownloadRun::measure()
{
    // A run before this one may still be at a file.
    const QFuture<bool> free = onWorker(*m_control, [] { return true; });
    co_await free;
    if (m_paths.is3D()) {
        m_library = makeHookUpdater(m_paths, m_control);
    } else {
        const QString abi = co_await findAbi();
        m_library = makeEngineUpdater(m_paths, m_control, abi);
    }
    m_usesPacks = co_await m_packs.load();
    if (!m_usesPacks)
        co_await m_base.load();
    co_await m_extra.load();
    if (m_user)
        co_await m_user->load();
    co_await m_library->load(m_server);
    count();
}

void DownloadRun::count()
{
    m_progress = {};
    m_finished = 0;
    m_progress.bytes = (m_usesPacks ? m_packs.bytes() : m_base.bytes()) + m_extra.bytes() +
                       (m_user ? m_user->bytes() : 0) + m_library->neededBytes();
    m_progress.files = int((m_usesPacks ? m_packs.files() : m_base.files()) + m_extra.files() +
                           (m_user ? m_user->files() : 0) + (m_library->neededBytes() > 0 ? 1 : 0));
    m_changed();
}

ResourceStage::Progress DownloadRun::stageProgress()
{
    return {
        [this](const QString& file) {
            m_progress.file = file;
            ++m_progress.filesBegun;
            m_changed();
        },
        [this](qint64 received) {
            m_progress.bytesDone = m_finished + received;
            m_changed();
        },
        [this](qint64 size) {
            m_finished += size;
            m_progress.bytesDone = m_finished;
            m_changed();
        },
    };
}

Task<> DownloadRun::fetchAll()
{
    const ResourceStage::Progress progress = stageProgress();
    co_await fetchBase(progress);
    co_await m_extra.fetchAll(progress);
    if (m_user)
        co_await m_user->fetchAll(progress);
    if (m_library->neededBytes() > 0) {
        progress.begin(m_library->fileName());
        co_await m_library->fetchAndInstall(progress.receive);
    }
    m_control->goOnOrThrow();
}

Task<> DownloadRun::fetchBase(ResourceStage::Progress progress)
{
    if (m_usesPacks) {
        const bool isDone = co_await m_packs.fetchAll(progress);
        if (isDone)
            co_return;
        m_usesPacks = false;
        co_await m_base.load();
        count();
    }
    co_await m_base.fetchAll(progress);
}

} // namespace portal
