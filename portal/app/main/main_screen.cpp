#include "portal/app/main/main_screen.h"

#include "portal/account/me_page.h"
#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/app/home/home_view_logic.h"
#include "portal/app/home/remote_config.h"
#include "portal/app/home/start_prompts.h"
#include "portal/app/views/dialogs.h"
#include "portal/games/agent_detail.h"
#include "portal/games/hall.h"
#include "portal/games/play_games_logic.h"
#include "portal/games/version_video.h"
#include "portal/launcher/launch.h"
#include "portal/login/user_state.h"
#include "portal/points/missions.h"

#include <cmath>

namespace portal {
namespace {

const MainTab home{MainTabKind::Profile, "home", "首页", "games/AgentDetailPage.qml", make<AgentDetailLogic>};
const MainTab me{MainTabKind::UserProfile, "me", "我的", "account/MePage.qml", make<MePageLogic>};
const MainTab mission{MainTabKind::Mission, "mission_lobby", "任务大厅", "points/MissionLobbyPage.qml",
                      make<MissionLobbyLogic>};
const MainTab playing{MainTabKind::PlayGames, "playing", "在玩", "games/PlayGamesPage.qml", make<PlayGamesLogic>};
const MainTab kwzHall{MainTabKind::QwyVersionHall, "kwz", "游戏大厅", "games/HallPage.qml", make<HallLogic>};
const MainTab openServer{MainTabKind::Qwy, "open_server", "开服表", "games/OpenServerPage.qml",
                         make<OpenCalendarLogic>};
const MainTab versionHall{MainTabKind::VersionHall, "version_hall", "版本大厅", "games/VersionHallPage.qml",
                          make<VersionHallLogic>};
const MainTab qwy{MainTabKind::Qwy, "qwy", "专区", "games/OpenServerPage.qml", make<OpenCalendarLogic>};

// The group shows its own home page, or the servers of all.
bool showsGroup()
{
    const auto& group = userState().loggerConfig;
    return !group || group->displayFlag.value_or(true);
}

// What a change to a tab reports, by its kind.
struct Visit {
    int type, subType;
    const char* page;
};
constexpr Visit homeVisit{1, 0, "home"};
constexpr Visit zoneVisit{2, 0, "qwy"};
constexpr Visit hallVisit{6, 1, "version_hall"};
constexpr Visit visits[]{homeVisit, zoneVisit,          {3, 0, "me"},         hallVisit,
                         zoneVisit, {20, 1, "mission"}, {20, 2, "play_games"}};

} // namespace

std::vector<const MainTab*> visibleMainTabs()
{
    const AppConfig& config = app().config;
    const bool hall = userState().isVersionHallShown();
    const bool points = userState().isUserScoreShown();
    if (config.isQwyMulti())
        return {&qwy, &me};
    std::vector<const MainTab*> tabs;
    if (config.isCommon() && showsGroup()) {
        tabs.push_back(&home);
        if (hall)
            tabs.push_back(&kwzHall);
    } else {
        tabs.push_back(&openServer);
        if (hall)
            tabs.push_back(&versionHall);
    }
    tabs.push_back(&playing);
    if (hall && points)
        tabs.push_back(&mission);
    tabs.push_back(&me);
    return tabs;
}

int initialMainTab(int wish)
{
    const AppConfig& config = app().config;
    int tab = 0;
    if (config.isKwzMulti() || config.isCps())
        tab = wish == 2 ? 0 : wish;
    else if (config.isCommon() && showsGroup() && userState().isVersionHallShown())
        tab = wish == 1 || wish == 2 ? 1 : 0;
    return tab >= 0 && tab < int(visibleMainTabs().size()) ? tab : 0;
}

class MainScreenLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QStringList icons READ icons CONSTANT)
    Q_PROPERTY(int current READ current NOTIFY currentChanged)
public:
    void onInit() override;
    void onReady() override;
    void onShown() override { tellScreenShown(); }
    void onClose() override;
    bool onBack() override;

    QStringList icons() const;
    int current() const { return m_current; }

    // The tab at `index` shows for the first time: puts its page onto its stack.
    Q_INVOKABLE void fill(int index, QQuickItem* stack);
    Q_INVOKABLE void tap(int index);
    Q_INVOKABLE void doubleTap(int index);

signals:
    void currentChanged();

private:
    bool shows(const PageLogic& child) const override;
    Task<> enterGames(int index);
    void show(int index);
    void onTabSwitch(const MainTabSwitchEvent& event);
    void tellScreenShown();
    void welcomeBack();
    void reportVisit() const;
    void reportStay();
    Task<> leave();

    struct Tab {
        const MainTab* about;
        std::shared_ptr<PageLogic> logic; // none before the tab first showed
        QPointer<QQuickItem> stack;
    };
    std::vector<Tab> m_tabs;
    int m_current = 0;
    std::optional<qint64> m_zoneSince; // clock ticks; while a zone tab shows
    std::optional<qint64> m_lastBack;  // clock ticks
    std::optional<qint64> m_lastShown; // clock ticks
};

void MainScreenLogic::onInit()
{
    for (const MainTab* tab : visibleMainTabs())
        m_tabs.push_back({tab, nullptr, nullptr});
    m_current = initialMainTab(int(remoteConfig().playPageType));
    for (const Tab& tab : m_tabs)
        app().mainTabs.push_back(tab.about->kind);
    app().showMainTab = [this](int index) { show(index); };
    on<SwitchTabEvent>([this](const SwitchTabEvent& event) {
        show(event.index);
        const Tab& tab = m_tabs[size_t(m_current)];
        if (event.index == m_current && tab.about->kind == MainTabKind::QwyVersionHall && tab.logic)
            tab.logic->setProperty("pageIndex", 1); // whoever asks for the hall means the editions
    });
    on<MainTabSwitchEvent>([this](const MainTabSwitchEvent& event) { onTabSwitch(event); });
    on<AppResumedEvent>([this](const AppResumedEvent&) { welcomeBack(); });
}

void MainScreenLogic::onReady()
{
    tellScreenShown();
    if (std::exchange(app().startPromptsDue, false))
        spawn([] { return runStartPrompts(); });
}

void MainScreenLogic::onClose()
{
    app().mainTabs.clear();
    app().showMainTab = nullptr;
}

QStringList MainScreenLogic::icons() const
{
    QStringList names;
    for (const Tab& tab : m_tabs)
        names += QString("navigation/") + tab.about->icon;
    return names;
}

bool MainScreenLogic::shows(const PageLogic& child) const
{
    const Tab& tab = m_tabs[size_t(m_current)];
    return tab.logic.get() == &child && !router().isCovered(tab.stack);
}

void MainScreenLogic::fill(int index, QQuickItem* stack)
{
    Tab& tab = m_tabs.at(size_t(index));
    if (tab.logic)
        return;
    tab.stack = stack;
    tab.logic = tab.about->make({{{"title", QString(tab.about->title)}}, {}});
    adopt(tab.logic);
    const auto place = stack->property("root").value<QQuickItem*>();
    try {
        router().build(tab.about->page, tab.logic.get(), place,
                       {{"width", place->width()}, {"height", place->height()}});
    } catch (const std::exception& error) {
        qInfo("the tab %s can't be drawn: %s", tab.about->icon, error.what());
    }
    if (index == m_current)
        router().showTab(stack);
}

void MainScreenLogic::tap(int index)
{
    const bool needsUser = m_tabs.at(size_t(index)).about->kind == MainTabKind::PlayGames;
    if (needsUser && !app().isLoggedIn())
        spawnOnce("login", [this, index] { return enterGames(index); });
    else
        show(index);
}

Task<> MainScreenLogic::enterGames(int index)
{
    showToast("请先登录后再进行操作");
    const bool isLoggedIn = co_await ensureLogin();
    if (isLoggedIn)
        show(index);
}

void MainScreenLogic::doubleTap(int index)
{
    if (index != m_current)
        return; // its first tap still waits for a login
    app().events.post(DoubleTapRefreshEvent{index, int(m_tabs.size()) - 1, m_tabs[size_t(index)].about->kind});
}

void MainScreenLogic::show(int index)
{
    if (index == m_current || index < 0 || index >= int(m_tabs.size()))
        return;
    m_current = index;
    const Tab& tab = m_tabs[size_t(index)];
    const bool reportsItself = tab.about->kind == MainTabKind::QwyVersionHall && !tab.logic; // as it starts
    emit currentChanged();                                                                   // fills it, when it is new
    router().showTab(tab.stack);

    const MainTabKind kind = tab.about->kind;
    if (kind != MainTabKind::Profile && kind != MainTabKind::PlayGames)
        spawn([] { return userState().refreshMessageHints(); });
    kind == MainTabKind::VersionHall ? resumeVersionVideo() : pauseVersionVideo();
    reportStay();
    if (kind == MainTabKind::Qwy || kind == MainTabKind::QwyVersionHall)
        m_zoneSince = app().clock.ticks();
    if (!reportsItself)
        reportVisit();
}

void MainScreenLogic::reportVisit() const
{
    const Tab& tab = m_tabs[size_t(m_current)];
    const bool isHall =
        tab.about->kind == MainTabKind::QwyVersionHall && tab.logic && tab.logic->property("pageIndex").toInt() != 0;
    const Visit visit = isHall ? hallVisit : visits[size_t(tab.about->kind)];
    portal::spawn(nullptr, [visit] { return ReportService::sendReport(visit.type, visit.subType, visit.page); });
}

void MainScreenLogic::reportStay()
{
    const auto since = std::exchange(m_zoneSince, std::nullopt);
    if (!since)
        return;
    const qint64 seconds = std::max(1ll, std::llround(double(app().clock.ticks() - *since) / 1000));
    ReportDetails details;
    details.represent = QString::number(seconds);
    portal::spawn(nullptr, [details] { return ReportService::sendReport(2, 7, "qwy", details); });
}

// The tab at the index counts when it is of the kind; else the first one that is.
void MainScreenLogic::onTabSwitch(const MainTabSwitchEvent& event)
{
    const auto isWanted = [&](const Tab& tab) { return tab.about->kind == event.tab; };
    const bool isThere =
        event.tabIndex >= 0 && event.tabIndex < int(m_tabs.size()) && isWanted(m_tabs[size_t(event.tabIndex)]);
    const auto found = isThere ? m_tabs.begin() + event.tabIndex : std::ranges::find_if(m_tabs, isWanted);
    if (event.tab == MainTabKind::PlayGames && (found == m_tabs.end() || !found->logic))
        app().playGamesPage = event.subIndex; // its page hears the event itself once it is there
    if (found != m_tabs.end())
        show(int(found - m_tabs.begin()));
}

void MainScreenLogic::tellScreenShown()
{
    constexpr int pauseMs = 500;
    const qint64 now = app().clock.ticks();
    if (m_lastShown && now - *m_lastShown < pauseMs)
        return;
    m_lastShown = now;
    app().events.post(MainScreenShownEvent{});
}

// From a game, perhaps.
void MainScreenLogic::welcomeBack()
{
    const bool hasPlayed = std::exchange(gameReturn().gameLaunched, false);
    const bool mayAsk = std::exchange(gameReturn().followPromptEnabled, true);
    if (hasPlayed && mayAsk)
        spawn([] { return showCollectGameTipDialog(); });
}

bool MainScreenLogic::onBack()
{
    spawn([this] { return leave(); });
    return true;
}

Task<> MainScreenLogic::leave()
{
    const qint64 now = app().clock.ticks();
    const bool again = m_lastBack && now - *m_lastBack < 1000;
    m_lastBack = now;
    if (again)
        co_await app().bridge.call("exit");
    else
        app().toast.show("再按一次退出App", false, 1000);
}

std::span<const Route> mainRoutes()
{
    static const Route rows[]{
        {"/main_screen", "app/main/MainPage.qml", Login::No, make<MainScreenLogic>},
        {"/home_screen", "app/home/HomePage.qml", Login::No, make<HomeViewLogic>},
    };
    return rows;
}

} // namespace portal

#include "main_screen.moc"
