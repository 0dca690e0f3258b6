// The tab of what the user plays: the games, and the cloud devices beside them.
#pragma once

#include "portal/app/home/banner.h"
#include "portal/cloud/hang_logic.h"
#include "portal/games/played_games_logic.h"

namespace portal {

class PlayGamesLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(int page READ page NOTIFY pageChanged)
    Q_PROPERTY(QObject* games READ games CONSTANT)
    Q_PROPERTY(QObject* cloud READ cloud CONSTANT)
    Q_PROPERTY(QObject* banners READ banners CONSTANT)
    Q_PROPERTY(bool hasWechatAlerts READ hasWechatAlerts CONSTANT)
public:
    enum Page { Games, Cloud };

    PlayGamesLogic();
    void onInit() override;

    int page() const { return m_page; }
    QObject* games() const { return m_games.get(); }
    QObject* cloud() const { return m_cloud.get(); }
    QObject* banners() const { return m_banners.get(); }
    bool hasWechatAlerts() const;

    Q_INVOKABLE void show(int page);
    Q_INVOKABLE void openCourse();

signals:
    void pageChanged();

private:
    const std::shared_ptr<PlayedGamesLogic> m_games = std::make_shared<PlayedGamesLogic>();
    const std::shared_ptr<CloudHangLogic> m_cloud = std::make_shared<CloudHangLogic>();
    const std::shared_ptr<BannerLogic> m_banners = std::make_shared<BannerLogic>();
    int m_page = Games;
};

} // namespace portal
