// Points: the ways to earn them, and the mall, whose goods arrive as orders that the user then claims.
#include "sample/server/portal_features.h"

#include <fmt/format.h>

#include <cmath>
#include <ctime>
#include <random>

namespace sample {
namespace {

using nlohmann::json;

constexpr auto kScoreKind = "score"; // "all" and the days of signing in
constexpr auto kRecordKind = "score record";
constexpr auto kOrderKind = "order";
constexpr auto kBoughtKind = "bought"; // by the good: how often

enum Receipt { Waiting, Claimed, Expired, Received };
enum Goods { Parcel = 1, RedPacket = 3, Payout = 4, CloudDevice = 5, Coupon = 6 };
enum Source { Prize = 1, Exchange };

// ---- Earning

json Points(const PortalCall& call)
{
    return PointsOf(call.store, call.user);
}

// Who has a past was here yesterday and the day before.
bool IsSigned(const PortalCall& call, int fromToday)
{
    return (HasPast(call.user) && (fromToday == -1 || fromToday == -2)) ||
           !call.store.Get(kScoreKind, call.user, DayText(fromToday)).is_null();
}

json SignInDays(const PortalCall& call)
{
    constexpr int kBefore = -3, kAfter = 17, kDaily = 10, kWeekly = 50;
    int streak = 0;
    for (int day = IsSigned(call, 0) ? 0 : -1; IsSigned(call, day); --day)
        ++streak;
    json days = json::array();
    for (int day = kBefore; day <= kAfter; ++day)
        days.push_back({{"signInDate", DayText(day, "%m-%d")},
                        {"signInScore", (day - kBefore) % 7 == 6 ? kWeekly : kDaily},
                        {"signInStatus", int(IsSigned(call, day))}});
    return {{"continuitySignIn", streak},
            {"signInResVOList", days},
            {"todayScore", kDaily},
            {"tomorrowScore", kDaily},
            {"cumulativeTimes", streak}};
}

json SignIn(const PortalCall& call)
{
    if (!IsSigned(call, 0)) {
        call.store.Put(kScoreKind, call.user, DayText(0), true);
        ChangePoints(call.store, call.user, 10, "每日签到");
    }
    return {{"score", PointsOf(call.store, call.user)}};
}

json Tasks(const PortalCall& call)
{
    json tasks = call.shared["tasks"];
    if (!HasPast(call.user))
        for (json& task : tasks)
            task["status"] = task["newcomer"];
    return {{"taskListResBOList", RecordsOf(call, "task", "id", tasks)}};
}

json ClaimTask(const PortalCall& call)
{
    enum { Reached = 1, Rewarded };
    Tasks(call);
    json task = call.store.Get("task", call.user, call.Text("taskId"));
    if (task.is_null() || task["status"] != Reached)
        throw PortalRefusal{"奖励已领取"};
    task["status"] = Rewarded;
    call.store.Put("task", call.user, call.Text("taskId"), task);
    ChangePoints(call.store, call.user, task["rewardScore"], task["taskName"]);
    return {{"score", task["rewardScore"]}};
}

json Summary(const PortalCall& call)
{
    return {{"luckDrawUpdate", true},
            {"mallUpdate", false},
            {"score", Points(call)},
            {"todayScore", 10},
            {"todayScoreFlag", IsSigned(call, 0)},
            {"incompleteScore", 30}};
}

json Records(const PortalCall& call)
{
    json all = RecordsOf(call, kRecordKind, "id", json::array()), found = json::array();
    const json before = call.Past("scores");
    all.insert(all.end(), before.begin(), before.end());
    for (const json& record : all)
        if (record["type"] == call.Number("scoreType"))
            found.push_back(record);
    return found;
}

json Reminder(const PortalCall& call)
{
    const json kept = call.store.Get(kScoreKind, call.user, "reminder");
    return {{"scoreMessageSwitch", kept.is_null() ? json(1) : kept}};
}

json SetReminder(const PortalCall& call)
{
    call.store.Put(kScoreKind, call.user, "reminder", call.Number("scoreMessageSwitch"));
    return nullptr;
}

// ---- The mall

int TimesBought(const PortalCall& call, const std::string& owner, const json& good)
{
    const json times = call.store.Get(kBoughtKind, owner, good["id"].dump());
    return times.is_null() ? 0 : times.get<int>();
}

json Mall(const PortalCall& call)
{
    json found = json::array();
    const int type = call.Number("commodityType", -1);
    for (json good : call.shared["goods"])
        if (type <= 0 || good["commodityType"] == type) {
            if (good["stockType"] == 1)
                good["stock"] = good["stock"].get<int>() - TimesBought(call, "", good);
            found.push_back(good);
        }
    return found;
}

json MakeOrder(const PortalCall& call, json order, Source source)
{
    const int id = NewNumber(call.store, kOrderKind, 7001);
    order.update({{"id", id},
                  {"createTime", TimeText()},
                  {"effectiveEndTime", DayText(order.value("effectiveDay", 30), "%Y-%m-%d %H:%M:%S")},
                  {"receiveType", Waiting},
                  {"commodityUseType", source},
                  {"orderId", TimeText(0, "%Y%m%d") + std::to_string(id)}});
    call.store.Put(kOrderKind, call.user, std::to_string(id), order);
    return order;
}

json Orders(const PortalCall& call)
{
    if (!call.user.empty() && call.store.Get("seen", call.user, kOrderKind).is_null()) {
        call.store.Put("seen", call.user, kOrderKind, true);
        for (const json& prize : call.Past("prizes"))
            MakeOrder(call, prize, Prize);
    }
    return RecordsOf(call, kOrderKind, "id", json::array());
}

json Buy(const PortalCall& call)
{
    Orders(call);
    for (const json& good : Mall(call)) {
        if (good["id"] != call.Number("id"))
            continue;
        const int price = int(std::lround(good["scorePrice"].get<double>()));
        const int times = TimesBought(call, call.user, good);
        if (good["stockType"] == 1 && good["stock"].get<int>() <= 0)
            throw PortalRefusal{"该商品已兑完"};
        if (good["exchangeType"] == 1 && times >= good["exchangeTimes"].get<int>())
            throw PortalRefusal{"已达到兑换次数上限"};
        if (price > PointsOf(call.store, call.user))
            throw PortalRefusal{"积分不足"};
        call.store.Put(kBoughtKind, "", good["id"].dump(), TimesBought(call, "", good) + 1);
        call.store.Put(kBoughtKind, call.user, good["id"].dump(), times + 1);
        ChangePoints(call.store, call.user, -price, "兑换" + TextOf(good, "commodityName"));
        json order = good;
        order.update({{"costScore", price}, {"scoreValue", price}});
        return MakeOrder(call, order, Exchange);
    }
    throw PortalRefusal{"该商品已下架"};
}

// ---- Orders

json OrderList(const PortalCall& call)
{
    json found = json::array();
    for (const json& order : Orders(call))
        if (order["commodityUseType"] == call.Number("source"))
            found.push_back(order);
    return found;
}

bool IsRedPacket(const json& order)
{
    return order["commodityType"] == RedPacket;
}

json Cards(const PortalCall& call)
{
    json found = json::array();
    for (const json& order : Orders(call)) {
        const bool isOver = order["receiveType"] == Expired || order["receiveType"] == Received;
        if (IsRedPacket(order) == (call.Number("commodityType") == RedPacket) &&
            isOver == (call.Number("receiveType") == -1))
            found.push_back(order);
    }
    return found;
}

json CardCounts(const PortalCall& call)
{
    int packets = 0, cards = 0, coupons = 0;
    for (const json& order : Orders(call))
        if (order["receiveType"] == Waiting)
            ++(IsRedPacket(order) ? packets : cards);
    for (const json& coupon : RecordsOf(call, "coupon", "id", call.Past("coupons")))
        coupons += coupon["status"] == 1 || coupon["status"] == 5;
    return {{"couponCount", coupons},    {"couponToExpiredCount", 0}, {"packetCount", packets},
            {"packetToExpiredCount", 0}, {"voucherCount", cards},     {"voucherToExpiredCount", 0}};
}

json Order(const PortalCall& call)
{
    Orders(call);
    const json order = call.store.Get(kOrderKind, call.user, call.Text("id"));
    if (order.is_null())
        throw PortalRefusal{"订单不存在"};
    return order;
}

json Unclaimed(const PortalCall& call)
{
    json order = Order(call);
    if (order["receiveType"] != Waiting)
        throw PortalRefusal{"该奖品已领取"};
    return order;
}

void Keep(const PortalCall& call, json order, Receipt receipt)
{
    order.update({{"receiveType", receipt}, {"receiveTime", TimeText()}});
    call.store.Put(kOrderKind, call.user, order["id"].dump(), order);
}

json Claim(const PortalCall& call)
{
    json order = Unclaimed(call);
    if (order["commodityType"] == CloudDevice) {
        const int device = call.Number("spaceInfoId");
        GiveDevice(call.store, call.user, device, device == 0 ? 0 : -1, order.value("equipmentDuration", 1));
        order.update({{"userName", call.user}, {"address", device == 0 ? "新设备" : "续费设备"}});
        Keep(call, order, Received);
        return true;
    }
    json address;
    for (const char* field : {"address", "phone", "userName"})
        address[field] = call.Text(field);
    call.store.Put("address", call.user, order["commodityType"].dump(), address);
    order.update(address);
    Keep(call, order, Claimed);
    return true;
}

json ClaimCoupon(const PortalCall& call)
{
    const json order = Unclaimed(call);
    const int id = GiveCoupon(call, {{"source", 3},
                                     {"effectiveDay", order["effectiveDay"]},
                                     {"commodityName", order["commodityName"]},
                                     {"serverEffects", "全部区服"}});
    Keep(call, order, Received);
    return {{"couponId", id}};
}

json Address(const PortalCall& call)
{
    return call.store.Get("address", call.user, call.Text("commodityType"));
}

} // namespace

int PointsOf(const WorldStore& store, const std::string& user)
{
    constexpr int kOfThePast = 1260;
    const json kept = store.Get(kScoreKind, user, "all");
    return !kept.is_null() ? kept.get<int>() : HasPast(user) ? kOfThePast : 0;
}

void ChangePoints(WorldStore& store, const std::string& user, int by, const std::string& why)
{
    const int id = NewNumber(store, kRecordKind, 5001);
    store.Put(kScoreKind, user, "all", PointsOf(store, user) + by);
    store.Put(
        kRecordKind, user, std::to_string(id),
        {{"id", id}, {"createTime", TimeText()}, {"remark", why}, {"score", std::abs(by)}, {"type", by > 0 ? 1 : 2}});
}

json DrawPrize(const PortalCall& call)
{
    constexpr int kPrice = 10;
    if (call.user.empty() || PointsOf(call.store, call.user) < kPrice)
        return nullptr;
    static std::minstd_rand random(unsigned(std::time(nullptr)));
    const json& prizes = call.shared["prizes"];
    const json& prize = prizes[random() % prizes.size()];
    Orders(call);
    ChangePoints(call.store, call.user, -kPrice, "每日抽奖");
    MakeOrder(call, prize, Prize);
    return prize["commodityName"];
}

std::span<const PortalRow> PointsRows()
{
    static constexpr PortalRow kRows[]{
        {"/smallTarget/score/getPlayerScore", Points},
        {"/smallTarget/score/scorePageDetail", Summary},
        {"/smallTarget/score/signInDetail", SignInDays},
        {"/smallTarget/score/signIn", SignIn},
        {"/smallTarget/score/taskList", Tasks},
        {"/smallTarget/score/receiveScore", ClaimTask},
        {"/smallTarget/score/scoreDetail", Records},
        {"/qvx/user/queryUserSwitch", Reminder},
        {"/qvx/user/userSwitch", SetReminder},
        {"/smallTarget/score/mallList", Mall},
        {"/smallTarget/score/confirmExchangeV2", Buy},
        {"/smallTarget/score/scoreOrderList", OrderList},
        {"/smallTarget/score/cardList", Cards},
        {"/smallTarget/score/cardCount", CardCounts},
        {"/smallTarget/score/orderDetail", Order},
        {"/smallTarget/score/scoreOrderReceive", Claim},
        {"/smallTarget/score/scoreOrderReceiveV2", ClaimCoupon},
        {"/smallTarget/score/getAddress", Address},
    };
    return kRows;
}

} // namespace sample
