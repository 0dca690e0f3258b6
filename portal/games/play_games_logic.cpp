#include "portal/games/play_games_logic.h"

#include "portal/app/core/app_context.h"
#include "portal/login/login_ways.h"

#include <QQmlEngine>

namespace portal {

PlayGamesLogic::PlayGamesLogic()
{
    for (QObject* child : {games(), cloud(), banners()})
        QQmlEngine::setObjectOwnership(child, QQmlEngine::CppOwnership);
}

void PlayGamesLogic::onInit()
{
    m_page = std::clamp(app().playGamesPage.value_or(Games), int(Games), int(Cloud));
    adopt(m_games);
    adopt(m_cloud);
    adopt(m_banners);
    for (const auto signal : {&PlayedGamesLogic::cloudWanted, &PlayedGamesLogic::cloudStarted})
        QObject::connect(m_games.get(), signal, this, [this] { show(Cloud); });
    on<MainTabSwitchEvent>([this](const MainTabSwitchEvent& event) {
        if (event.tab == MainTabKind::PlayGames)
            show(event.subIndex);
    });
    on<DoubleTapRefreshEvent>([this](const DoubleTapRefreshEvent& event) {
        if (event.kind != MainTabKind::PlayGames)
            return;
        ListLogicBase* const lists[]{m_games.get(), m_cloud.get()}; // in the order of the pages
        emit lists[m_page]->pullWanted();
        lists[1 - m_page]->refresh();
    });
}

// Only one package can bind the messenger.
bool PlayGamesLogic::hasWechatAlerts() const
{
    return app().config.isKwzMulti() && loginWays().wechatReady;
}

void PlayGamesLogic::show(int page)
{
    if (page == m_page || page < Games || page > Cloud)
        return;
    m_page = page;
    if (page == Cloud)
        reportCloudClick(3, "play_games");
    emit pageChanged();
}

void PlayGamesLogic::openCourse()
{
    reportCloudClick(5, "top");
    open("/PlayGamesCourseScreen");
}

} // namespace portal
