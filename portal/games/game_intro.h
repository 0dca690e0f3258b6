// One advertised server of a game: pictures, marks, gift codes, an introduction, and the way into the game. Lists of
// the hall open it once they know the advert and the server's state.
#pragma once

#include "portal/app/core/router.h"
#include "portal/games/agent_detail.h"

namespace portal {

struct AdvertisedGame {
    GameInfo game;
    AdEntity advert;
    QString pageName, represent; // for the reports
    std::optional<Num> serverState;

    static AdvertisedGame read(const Arguments& arguments);
    QVariantMap arguments() const;
};
// What the backend says of an advert and its server. Failures are reported and thrown; none when there is no advert.
Task<std::optional<AdvertisedGame>> fetchAdvert(GameInfo game);
// Starts the game on the advert's server.
void startAdvertisedServer(const AdvertisedGame& advertised);

class GameIntroLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString name READ name CONSTANT)
    Q_PROPERTY(QString title READ title CONSTANT)
    Q_PROPERTY(QString icon READ icon CONSTANT)
    Q_PROPERTY(QString infoTag READ infoTag CONSTANT)
    Q_PROPERTY(QStringList pictures READ pictures CONSTANT)
    Q_PROPERTY(QStringList tags READ tags CONSTANT)
    Q_PROPERTY(QVariantList marks READ marks CONSTANT)
    Q_PROPERTY(QVariantList gifts READ gifts CONSTANT)
    Q_PROPERTY(QString openingTime READ openingTime CONSTANT)
    Q_PROPERTY(QString server READ server CONSTANT)
    Q_PROPERTY(QString introduction READ introduction CONSTANT)
    Q_PROPERTY(QString followers READ followers NOTIFY followersChanged)
    Q_PROPERTY(QObject* follow READ follow CONSTANT)
public:
    explicit GameIntroLogic(const Arguments& arguments);
    void onInit() override;

    QString title() const; // the game's name alone
    QString name() const;
    QString icon() const;
    QString infoTag() const;
    QStringList pictures() const;
    QStringList tags() const;
    QVariantList marks() const;
    QVariantList gifts() const;
    QString openingTime() const;
    QString server() const { return m_shown.advert.gameServerName.value_or(""); }
    QString introduction() const { return m_shown.advert.advertDesc.value_or(""); }
    QString followers() const;
    QObject* follow() const { return m_follow.get(); }

    Q_INVOKABLE void start();
    Q_INVOKABLE void showAgent();
    Q_INVOKABLE void explainMarks();

signals:
    void followersChanged();

private:
    const AdvertisedGame m_shown;
    const std::shared_ptr<FollowLogic> m_follow;
};

} // namespace portal
