// Keeps a game's program library current: which release there is, whether it has to be fetched, and putting it in
// place.
#pragma once

#include "portal/launcher/download_fault.h"
#include "portal/launcher/file_worker.h"
#include "portal/launcher/game_paths.h"
#include "portal/launcher/oem_server_list.h"

#include <QMap>

namespace portal {

// Which library the 3D game is to use. The host knows them by these numbers.
enum class HookType { UseApkVersion, UseHookVersion, DownloadNewSo };

// One release, as its version file describes it.
struct SoInfo {
    Num ver = 0;
    QString verCode;
    QStringList urls;     // of the library, best first
    QStringList testUrls; // of the version file of the test release
    QString md5;          // of the 3D game's archive
    qint64 size = 0;
    QMap<QString, QString> md5Map; // of the 2D game's library, by processor
    QMap<QString, qint64> sizeMap;

    // Throws a Failure for a text that is no version file.
    static SoInfo parse(const QByteArray& xml, bool is3D, const QString& abi);
    QString toString() const;
};

class SoUpdater {
public:
    SoUpdater(const GamePaths& paths, std::shared_ptr<const RunControl> control)
        : m_paths(paths), m_control(std::move(control))
    {
    }
    virtual ~SoUpdater() = default;

    // Reads the version files and decides. Throws a DownloadException when there is no release to be known.
    Task<> load(ServerPtr server);
    qint64 neededBytes() const { return m_needed; } // 0: nothing to fetch

    // Tries every address. A game that has a library which works starts with that when no address helps.
    Task<> fetchAndInstall(std::function<void(qint64 received)> progress);

    virtual QString fileName() const = 0; // as the progress shows it
    HookType hookType = HookType::UseApkVersion;
    QString showVerName;
    virtual QString libraryPath() const { return {}; }

protected:
    struct Source {
        QStringList addresses;
        QString copy; // on the device, for when no address answers
    };
    virtual Source stableSource() const = 0;
    virtual QStringList testAddresses(const QStringList& published) const { return published; }
    virtual QStringList libraryAddresses() const { return m_release.urls; }
    virtual Task<qint64> decide() = 0;
    virtual QString arrivalPath() const = 0;
    // "" when the library is in place, else what is wrong with it.
    virtual Task<QString> install() = 0;
    virtual bool hasOther() const = 0; // a library that the game can start with
    virtual QString abi() const { return {}; }

    QString key(const char* stable, const char* test) const { return m_useStable ? stable : test; }

    const GamePaths m_paths;
    const std::shared_ptr<const RunControl> m_control;
    SoInfo m_release;
    bool m_useStable = true;
    DownloadErrorKind m_fault = DownloadErrorKind::SO_DOWN;

private:
    Task<SoInfo> fetchRelease(Source source);
    qint64 m_needed = 0;
};

// The 3D game's library comes as an archive, which the host takes over from its folder.
std::unique_ptr<SoUpdater> makeHookUpdater(const GamePaths& paths, std::shared_ptr<const RunControl> control);
// The 2D game's comes as it is, for one kind of processor.
std::unique_ptr<SoUpdater> makeEngineUpdater(const GamePaths& paths, std::shared_ptr<const RunControl> control,
                                             const QString& abi);

// The host's choice, else the first of the device's processors that there are libraries for.
QString chooseAbi(const QString& hostsChoice, const QString& devices);

} // namespace portal
