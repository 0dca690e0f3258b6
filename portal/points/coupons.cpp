#include "portal/points/coupons.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/core/router.h"
#include "portal/app/views/dialogs.h"
#include "portal/launcher/game_paths.h"
#include "portal/launcher/start_game.h"
#include "portal/login/user_data.h"
#include "portal/login/user_state.h"
#include "portal/points/events.h"
#include "portal/points/result_dialog.h"

namespace portal {
namespace {

enum CouponStatus { Usable = 1, Used, Expired, NotYet = 5 };

// Where nothing is said it has; a text that is no time lies ahead.
bool hasPassed(const QString& time)
{
    if (time.isEmpty())
        return true;
    const QDateTime at = QDateTime::fromString(time, "yyyy.MM.dd HH:mm");
    return at.isValid() && at < app().clock.now();
}

StartRequest startOn(const GameCouponRecord& coupon)
{
    StartRequest request;
    request.serverId = coupon.serverId.value_or(0);
    request.oemUrl = coupon.appOemUrl.value_or("");
    request.groupId = coupon.groupId;
    request.groupName = coupon.groupName.value_or("");
    request.agentName = coupon.agentName.value_or("");
    return request;
}

StartRequest startOn(const PlayedGame& server)
{
    StartRequest request;
    request.serverId = server.serverId.value_or(0);
    request.oemUrl = server.oemUrl.value_or("");
    request.groupId = server.groupId;
    request.groupName = server.groupName.value_or("");
    request.agentName = server.mainAgentName.value_or("");
    return request;
}

Task<> tellRecharged(StartRequest game)
{
    const bool agreed = co_await confirm("充值成功，请进入游戏查看", "我知道了", "进入游戏");
    if (agreed)
        startGame(game);
}

} // namespace

CouponRow couponRow(const GameCouponRecord& coupon)
{
    const bool hasServer = coupon.source == Num(1);
    const Num status = coupon.status.value_or(0);
    CouponRow row;
    row.coupon = coupon;
    row.title = hasServer ? coupon.groupName : coupon.commodityName;
    row.scope = "指定区服可用 " + (hasServer ? coupon.serverName : coupon.serverEffects).value_or("");
    const QString end = coupon.useEndTime.value_or("");
    row.begin = end.isEmpty() ? "长期有效" : "开始：" + coupon.useStartTime.value_or("");
    row.end = end.isEmpty() ? "" : "结束：" + end;
    row.action = status == Usable ? "去使用" : status == NotYet ? "待生效" : "";
    row.stamp = status == Used      ? "voucher_pack/icon_voucher_pack_have_user"
                : status == Expired ? "voucher_pack/icon_voucher_pack_have_expired"
                                    : "";
    row.faded = status != Usable;
    return row;
}

void CouponListLogic::onInit()
{
    on<PointsChangedEvent>([this](const PointsChangedEvent&) { renew(); }); // one that was spent without an answer
    on<CouponUsedEvent>([this](const CouponUsedEvent& event) {
        for (int row = rows().count() - 1; row >= 0 && !past(); --row)
            if (rows()[row].coupon->id == event.couponId)
                rows().remove(row);
        if (rows().count() == 0 && status() == Success)
            setStatus(Empty);
    });
}

Task<List<CouponRow>> CouponListLogic::loadPage(int page)
{
    if (page == 1 && !past() && rows().count() > 0)
        app().events.post(VoucherChangedEvent{});
    const auto reply = co_await api(ep::myCouponList, page, m_status, m_source);
    List<CouponRow> list;
    for (const GameCouponRecord& coupon : reply.entity)
        list.push_back(couponRow(coupon));
    co_return list;
}

void CouponListLogic::use(int row)
{
    const GameCouponRecord& coupon = *rows()[row].coupon;
    const QString start = coupon.useStartTime.value_or("");
    if (coupon.status == Num(NotYet) && !hasPassed(start))
        showToast("区服正式开区后可使用，开区时间为：" + start);
    else
        openRecharge(coupon.id.value_or(0), coupon.source.value_or(1));
}

void CouponListLogic::openHistory()
{
    router().show("points/CouponsPage.qml", std::make_shared<CouponListLogic>(2, m_source == 1));
}

void CouponListLogic::findSome()
{
    router().backToMain();
    app().events.post(MainTabSwitchEvent{0, MainTabKind::Mission, 3});
}

void openRecharge(Num couponId, Num source)
{
    router().show("points/GameRechargePage.qml", std::make_shared<GameRechargeLogic>(couponId, source));
}

Task<> offerCoupon(QString name, Num couponId)
{
    constexpr Num fromPrize = 3;
    TaskResult result;
    result.title = "奖励领取成功";
    result.subtitle = "请在指定时间内使用";
    result.text = name;
    const Choice choice = co_await showTaskResult(result);
    if (choice == Choice::Second)
        openRecharge(couponId, fromPrize);
}

QVariantMap GameRechargeLogic::coupon() const
{
    return toMap(couponRow(m_detail.value_or(GameCouponRecord())));
}

QVariantMap GameRechargeLogic::server() const
{
    if (!m_server)
        return {};
    const bool is3D = m_server->gameInfoId == gameInfoId(GameKind::Game3D);
    const bool isMerged = m_server->isMerge.value_or(0) != 0;
    return {{"icon", m_server->iconUrl.value_or(is3D ? "jvq_icon" : "kwz_icon")},
            {"game", m_server->mainAgentName.value_or("")},
            {"name", (isMerged ? m_server->mergeServerName : m_server->serverName).value_or("")}};
}

void GameRechargeLogic::load()
{
    spawn([this] { return fetch(); });
}

Task<bool> GameRechargeLogic::fetch()
{
    const auto current = m_loads.next();
    const std::optional<Num> server = m_server ? std::optional(m_server->serverId.value_or(0)) : std::nullopt;
    try {
        const auto reply = co_await api(ep::useCouponDetail, m_id, server);
        if (!current())
            co_return false;
        m_detail = reply.entity.value_or(GameCouponRecord());
        setStatus(Success);
        emit changed();
        co_return true;
    } catch (const std::exception& error) {
        if (!current() || closed())
            co_return false;
        showErrorToast(error);
        if (!m_detail)
            setStatus(Error);
    }
    co_return false;
}

void GameRechargeLogic::chooseServer()
{
    if (!m_isFixed)
        spawnOnce("choose", [this] { return choose(); });
}

Task<> GameRechargeLogic::choose()
{
    const Num selected = m_server ? m_server->serverId.value_or(0) : 0;
    const auto chooser = std::make_shared<CouponServerChooserLogic>(m_id, selected);
    const QFuture<QVariant> closed = router().show("points/CouponServersPage.qml", chooser)->result();
    co_await closed;
    if (!chooser->chosen)
        co_return;
    const std::optional<PlayedGame> former = std::exchange(m_server, chooser->chosen);
    m_isAsking = true;
    emit changed();
    const bool isKnown = co_await fetch();
    if (!isKnown) // what is shown is the coupon's worth on the former one
        m_server = former;
    m_isAsking = false;
    emit changed();
}

void GameRechargeLogic::use()
{
    if (usable())
        spawnOnce("use", [this] { return spend(); });
}

Task<> GameRechargeLogic::spend()
{
    const StartRequest game = m_isFixed ? startOn(*m_detail) : startOn(*m_server);
    const Num server = game.serverId.value_or(0), played = m_server ? m_server->id.value_or(0) : 0;
    const std::optional<Num> account = m_detail->platformUserId;
    try {
        co_await api(ep::useCoupon, m_id, server, played, account);
    } catch (const std::exception& error) {
        showErrorToast(error);
        co_return;
    }
    app().events.post(CouponUsedEvent{m_id});
    close();
    portal::spawn(nullptr, [game] { return tellRecharged(game); });
}

Task<List<PlayedGroup>> CouponServerChooserLogic::loadPage(int page)
{
    if (page > 1) // all come at once
        co_return List<PlayedGroup>();
    co_await loadSensitiveWords();
    const auto reply = co_await api(ep::choiceServer, m_couponId);
    co_return groupPlayedGames(reply.entity, userState().sensitiveWords);
}

void CouponServerChooserLogic::toggle(int row)
{
    rows().change(row, [](PlayedGroup& group) { group.expanded = !group.expanded; });
}

void CouponServerChooserLogic::choose(int row, int entry)
{
    chosen = rows()[row].entries->at(size_t(entry));
    close();
}

} // namespace portal
