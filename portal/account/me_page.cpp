#include "portal/account/me_page.h"

#include "portal/account/personal_data.h"
#include "portal/account/theme_switch.h"
#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/core/router.h"
#include "portal/app/home/main_tabs.h"
#include "portal/app/home/trading_shop.h"
#include "portal/login/account_risk.h"
#include "portal/login/account_text.h"
#include "portal/login/real_name_prompt.h"
#include "portal/login/user_data.h"
#include "portal/login/user_state.h"
#include "portal/points/events.h"
#include "portal/social/share.h"

namespace portal {
namespace {

bool always()
{
    return true;
}

// The points belong to a setting of the package.
bool hasPoints()
{
    return userState().isUserScoreShown();
}

bool hasHall()
{
    return userState().isVersionHallShown();
}

bool hasMissions()
{
    return hasPoints() && hasHall();
}

bool hasShop()
{
    return userState().isTradingBankShown();
}

bool hasSharing()
{
    const std::optional<Num> flag =
        app().config.isCommon()
            ? (userState().loggerConfig ? userState().loggerConfig->friendShareShowFlag : std::nullopt)
            : (userState().appLoggerConfig ? userState().appLoggerConfig->friendShareShowFlag : std::nullopt);
    return flag.value_or(1) == 1;
}

bool hasComputer()
{
    return app().config.isKwzMulti();
}

// An entry leads to its page; those without one have a step in choose().
struct Entry {
    const char* name;
    const char* route;
    bool (*isShown)() = always;
};

constexpr Entry shortcutEntries[]{
    {"my_favourite", ""},
    {"nearly_played", ""},
    {"coupon", "/voucher_pack_screen", hasPoints},
    {"notification", "/message_list_screen"},
};
constexpr Entry serviceEntries[]{
    {"ic_change_account", ""},
    {"ic_share", "", hasSharing},
    {"ic_computer", "/play_in_pc", hasComputer},
    {"ic_ranking_list", ""},
    {"ic_medal", "/user_medal_screen"},
    {"ic_evaluate", "/user_comment_list_screen", hasHall},
    {"ic_my_mission", "/mission_lobby_mine_page", hasMissions},
    {"ic_rj_cbg", "", hasShop},
    {"ic_real_name_auth", ""},
    {"ic_feedback", "/customer_feedback_screen"},
    {"ic_setting", "/setting_screen"},
};

QVariantList shown(std::span<const Entry> entries)
{
    QVariantList list;
    for (const Entry& entry : entries)
        if (entry.isShown()) {
            const bool asksForName = QString(entry.name) == "ic_real_name_auth";
            list += QVariantMap{{"name", entry.name},
                                {"marked", asksForName && userState().isLoggedIn() && needsRealNameAuth()}};
        }
    return list;
}

QString routeOf(const QString& name)
{
    for (const std::span<const Entry> entries : {std::span<const Entry>(shortcutEntries), {serviceEntries}})
        for (const Entry& entry : entries)
            if (name == entry.name)
                return entry.route;
    return {};
}

void report(int type, int subType, const QString& page)
{
    spawn(nullptr, [=] { return ReportService::sendReport(type, subType, page); });
}

} // namespace

void MePageLogic::onInit()
{
    adopt(m_banners);
    on<AppResumedEvent>([this](const AppResumedEvent&) { load(false); });
    on<PointsChangedEvent>([this](const PointsChangedEvent&) { load(false); });
    on<DoubleTapRefreshEvent>([this](const DoubleTapRefreshEvent& event) {
        if (event.tabIndex == event.userScreenIndex)
            load(false);
    });
    on<LoginStateChangeEvent>([this](const LoginStateChangeEvent& event) {
        emit changed();
        if (event.isLogin)
            spawn([] { return loadHrefModules(); });
    });
    on<AccountChangedEvent>([this](const AccountChangedEvent&) { emit changed(); });
    on<MainScreenShownEvent>([this](const MainScreenShownEvent&) { emit changed(); });
}

void MePageLogic::load(bool mayAskForName)
{
    spawn([] { return userState().refreshMessageHints(); });
    spawn([this, mayAskForName] { return fetch(mayAskForName); });
}

// What can't be had stays as it was: settings, help and log-out have to be reached at any time.
Task<> MePageLogic::fetch(bool mayAskForName)
{
    const auto current = m_loads.next();
    const bool isLoggedIn = userState().isLoggedIn();
    if (isLoggedIn) {
        const auto isAsker = userState().asker();
        try {
            const auto summary = co_await api(ep::scorePageDetail);
            const MedalLevels levels = co_await loadMedalLevels();
            if (current() && isAsker()) {
                m_points = summary.entity.value_or(PointsSummary());
                m_levels = levels;
                m_isOwner = isAsker;
            }
        } catch (const std::exception& error) {
            if (current())
                showErrorToast(error);
        }
    }
    if (!current() || closed())
        co_return;
    setStatus(Success);
    emit changed();
    const bool isProvingName = isLoggedIn && std::exchange(m_isProvingName, false);
    if (isLoggedIn && mayAskForName && !isProvingName) {
        co_await router().mainScreenOnTop(); // the user may have gone on to another page
        co_await showRealNamePromptOnce();
    }
}

QString MePageLogic::account() const
{
    const auto& user = userState().user;
    return user ? "账号: " + displayAccountName(user->userName.value_or("")) : QString();
}

bool MePageLogic::risky() const
{
    return hasBindingRisk();
}

QStringList MePageLogic::medals() const
{
    QStringList pictures;
    for (const UserMedalType type : {UserMedalType::Recharge, UserMedalType::Game, UserMedalType::Login})
        pictures += medalFolder(Num(type)) + "light/" + QString::number(knowsPoints() ? m_levels[size_t(type)] : 0);
    return pictures;
}

bool MePageLogic::showsPoints() const
{
    return hasPoints();
}

bool MePageLogic::scansCodes() const
{
    return !app().config.isQwyMulti();
}

QVariantList MePageLogic::shortcuts() const
{
    return shown(shortcutEntries);
}

QVariantList MePageLogic::services() const
{
    return shown(serviceEntries);
}

void MePageLogic::choose(const QString& entry)
{
    if (const QString route = routeOf(entry); !route.isEmpty())
        open(route);
    else if (entry == "my_favourite")
        spawnOnce("games", [this] { return openGames("collection_list_screen"); });
    else if (entry == "nearly_played")
        spawnOnce("games", [this] { return openGames("played_list_screen"); });
    else if (entry == "ic_change_account")
        open(userState().isLoggedIn() ? "/replace_account_screen" : "/login_screen");
    else if (entry == "ic_share")
        showShareSheet();
    else if (entry == "ic_ranking_list")
        openRankings();
    else if (entry == "ic_rj_cbg")
        throttleTap([this] {
            const ShopVisit shop{.visitedPage = "my_treasure_house", .visitKind = 1};
            spawnOnce("shop", [shop] { return openTradingShop(shop); });
        });
    else if (entry == "ic_real_name_auth")
        spawnOnce("name", [this] { return proveName(); });
}

// Lists of games answer true when the user wants to find some.
Task<> MePageLogic::openGames(QString route)
{
    const QVariant wantsGames = co_await router().push(route);
    if (wantsGames.toBool())
        scrollToFirstMatch();
}

Task<> MePageLogic::proveName()
{
    if (!userState().isLoggedIn()) {
        m_isProvingName = true;
        const bool isLoggedIn = co_await ensureLogin();
        if (!isLoggedIn)
            co_return;
    }
    if (needsRealNameAuth())
        co_await openRealNameForm();
    else
        open("/personal_data_screen");
}

void MePageLogic::openPoints()
{
    report(8, 1, "bonus_points_home");
    open("/bonus_points_page");
}

void MePageLogic::openLottery()
{
    report(8, 2, "daily_lotter_home_page");
    open("/my_daily_lottery_page");
}

void MePageLogic::openMall()
{
    report(8, 6, "bonus_points_mall_home_page");
    open("/integral_mall_screen");
}

void MePageLogic::openRankings()
{
    report(5, 4, "me");
    open("/user_rank_screen");
}

void MePageLogic::changeTheme()
{
    spawnOnce("theme", [] { return chooseTheme(); });
}

} // namespace portal
