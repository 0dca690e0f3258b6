// Brings one kind of a game's resources up to date: fetches its list, compares it with the one on the device, and
// fetches what differs. Each file is checked before it takes its place, and may come from any of the publisher's
// addresses.
#pragma once

#include "portal/launcher/download_fault.h"
#include "portal/launcher/file_worker.h"
#include "portal/launcher/game_paths.h"

#include "common/resource_list.h"

namespace portal {

// What became of a file that arrived.
struct Verdict {
    enum Kind { Good, Lost, WrongSize, WrongDigest };
    Kind kind = Good;
    QString why = {};
};

// Size and digest as the list has them.
Verdict checkArrived(const QString& file, const common::ListedFile& entry);

// How a kind of resources differs from the others.
struct StagePlan {
    QString name; // in the log
    QStringList bases;
    struct List {
        QString address; // below a base
        QString copy;    // the one on the device
    };
    std::vector<List> lists; // the first that can be fetched counts
    QString remote;          // below a base: where the files are
    QString folder;          // and on the device
    QString home;            // no file leaves this one, whatever its list says
    QString fetchedList;
    QString packExtension;
    bool takesWholeList = false; // in the end the fetched list replaces the one on the device
    bool recordsFiles = true;    // those that arrived are listed before

    DownloadErrorKind listFault, fileFault, digestFault, sizeFault;
    QString listMessage, fileMessage;

    // These run on the worker. Where the content of a file ends up that belongs to `place`: there, or in the folder
    // that an archive unpacks to. "" when its name gives none.
    std::function<QString(const QString& path, const QString& place)> target;
    // `list` is the place of the list in use.
    std::function<common::ResourceList(common::ResourceList queue, size_t list)> choose;
    // The file lies checked in `arrived`, and belongs to `place`. Throws when it can't get there.
    std::function<void(const common::ListedFile&, const QString& arrived, const QString& place)> install;
    bool (*isUnchecked)(const QString& path) = nullptr; // what the game changes itself
    QStringList needed;                                 // no start without these, which may come in an archive
    std::function<void()> keep = [] {};                 // whatever else is kept on the device
};

class ResourceStage {
public:
    ResourceStage(StagePlan plan, std::shared_ptr<const RunControl> control)
        : m_plan(std::move(plan)), m_control(std::move(control))
    {
    }

    // Finds out what has to be fetched. Throws a DownloadException when no address has the list.
    Task<> load();
    qint64 bytes() const;
    size_t files() const { return m_queue.size(); }

    // Hears each file as it begins, and its bytes so far.
    struct Progress {
        std::function<void(const QString& file)> begin;
        std::function<void(qint64 received)> receive;
        std::function<void(qint64 size)> end;
    };
    // Fetches all of it. However it ends, files that arrived are recorded and don't come again.
    Task<> fetchAll(Progress progress);

private:
    Task<size_t> fetchList();
    Task<> fetchQueue(Progress progress);
    Task<> fetchFile(common::ListedFile entry, Progress progress);
    Task<std::optional<HttpError>> download(QString address, QString to, DownloadOptions options, Progress progress);
    Task<> record();
    QString sourceKey() const;

    const StagePlan m_plan;
    const std::shared_ptr<const RunControl> m_control;
    common::ResourceList m_queue;
    common::ResourceList m_done; // not yet recorded
    size_t m_list = 0;
    size_t m_base = 0; // the address that worked last
    qint64 m_recorded = 0;
};

} // namespace portal
