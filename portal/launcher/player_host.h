// The host of a desktop also starts games: the 3D game runs in the player program beside this one.
#pragma once

#include "portal/app/core/local_host.h"

#include <QPointer>
#include <QProcess>

namespace portal {

class PlayerHost : public LocalHost {
public:
    PlayerHost(const QString& folder, const QString& data);
    ~PlayerHost() override; // waits for the game, which would end with its process object

    void call(HostChannel channel, const QString& method, const QVariant& argument, Answer<QVariant> answer) override;
    bool isGameOpen() const override;

private:
    void tryLibrary(const QString& folder, const Answer<QVariant>& answer) const;
    void jumpToGame(const QVariantMap& start, const Answer<QVariant>& answer);

    const QString m_files;    // where the launcher puts the 3D game
    const QString m_gameLock; // the file that a game holds locked as long as it runs
    QStringList m_words;      // more of them for the player, from "player" in host.json
    QPointer<QProcess> m_game;
};

} // namespace portal
