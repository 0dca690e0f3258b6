#include "portal/launcher/player_host.h"

#include "common/json.h"
#include "portal/app/core/app_context.h"
#include "portal/launcher/library.h"

#include <QCoreApplication>
#include <QFile>
#include <QFileInfo>
#include <QJsonDocument>

#include <fcntl.h>
#include <sys/file.h>

namespace portal {
namespace {

constexpr auto libraryName = "halvric.so";

QString playerProgram()
{
    return QCoreApplication::applicationDirPath() + "/player";
}

// What the game asks its host for, from what the launcher handed over.
QByteArray gameAnswers(const Json& payload)
{
    const OrderedJson answers{
        {"getAccountInfo", payload.value("accountInfo", "{}")},
        {"getRjPoint", payload.value("rjPoint", "")},
        {"getUUID", payload.value("deviceId", "")},
        {"getCloudDeviceId", payload.value("cloudDeviceId", Num(-1))},
        {"getCookie", payload.value("cookie", "")},
    };
    return QByteArray::fromStdString(answers.dump());
}

// False when somebody else has the lock. The file's end gives it back, unless a child has inherited it.
bool take(QFile& lock)
{
    return !lock.open(QFile::ReadWrite) || ::flock(lock.handle(), LOCK_EX | LOCK_NB) == 0;
}

} // namespace

PlayerHost::PlayerHost(const QString& folder, const QString& data)
    : LocalHost(folder, data), m_files(data + "/files"), m_gameLock(data + "/game.lock")
{
    if (QFile settings(folder + "/host.json"); settings.open(QFile::ReadOnly))
        m_words = QJsonDocument::fromJson(settings.readAll())["player"].toVariant().toStringList();
}

PlayerHost::~PlayerHost()
{
    if (m_game)
        m_game->waitForFinished(-1);
}

// Also one that another app started, or one that is gone by now.
bool PlayerHost::isGameOpen() const
{
    QFile lock(m_gameLock);
    return !take(lock);
}

void PlayerHost::call(HostChannel channel, const QString& method, const QVariant& argument, Answer<QVariant> answer)
{
    if (method == "boostrapUseDataDir")
        tryLibrary(argument.toString(), answer);
    else if (method == "jumpToGame")
        jumpToGame(argument.toMap(), answer);
    else
        LocalHost::call(channel, method, argument, std::move(answer));
}

// In a process of its own: what a broken library does when it is loaded, it does there.
void PlayerHost::tryLibrary(const QString& folder, const Answer<QVariant>& answer) const
{
    auto* trial = new QProcess(qApp);
    QObject::connect(trial, &QProcess::finished, trial, [trial, answer](int code, QProcess::ExitStatus status) {
        const QString fault = QString::fromUtf8(trial->readAllStandardError()).trimmed();
        const bool isGood = code == 0 && status == QProcess::NormalExit;
        answer.give(isGood ? QString() : fault.isEmpty() ? QString("the library can't be loaded") : fault);
        trial->deleteLater();
    });
    QObject::connect(trial, &QProcess::errorOccurred, trial, [trial, answer](QProcess::ProcessError error) {
        if (error != QProcess::FailedToStart)
            return;
        answer.give("the player can't be started: " + trial->errorString());
        trial->deleteLater();
    });
    trial->start(playerProgram(), {"--library", folder + "/" + libraryName, "--try"});
}

// What opens the session goes through a pipe: everybody can read command lines.
void PlayerHost::jumpToGame(const QVariantMap& start, const Answer<QVariant>& answer)
{
    const QString type = start["gameType"].toString();
    if (type != "jvq") {
        qInfo("host: a game of the type %s would start now", qUtf8Printable(type));
        answer.give("");
        return;
    }
    QFile lock(m_gameLock);
    if (!take(lock)) {
        answer.fail("another game has these files");
        return;
    }
    const Json payload = Json::parse(start["data"].toString().toStdString());
    const QString& root = m_files;
    QStringList words{"--data", root, "--host", "/dev/stdin"};
    const bool usesFetched = payload.value("hookType", "0") != std::to_string(int(HookType::UseApkVersion));
    if (const QString library = root + "/AndroidPatch/" + libraryName; usesFetched && QFileInfo::exists(library))
        words << "--library" << library;
    words << m_words;
    auto* game = new QProcess(qApp);
    game->setProcessChannelMode(QProcess::ForwardedChannels);
    QObject::connect(game, &QProcess::started, game, [game, payload, answer] {
        game->write(gameAnswers(payload));
        game->closeWriteChannel();
        answer.give("");
    });
    QObject::connect(game, &QProcess::errorOccurred, game, [game, answer](QProcess::ProcessError error) {
        if (error == QProcess::FailedToStart)
            answer.fail("the player can't be started: " + game->errorString());
    });
    // On a phone the portal would wake up now.
    QObject::connect(game, &QProcess::finished, game, [game](int code) {
        qInfo("host: the game ended with %d", code);
        game->deleteLater();
        if (hasApp())
            app().events.post(AppResumedEvent{});
    });
    // The game takes the lock along: it outlives an app that is killed.
    game->setChildProcessModifier([handle = lock.handle()] { ::fcntl(handle, F_SETFD, 0); });
    m_game = game;
    game->start(playerProgram(), words);
}

} // namespace portal
