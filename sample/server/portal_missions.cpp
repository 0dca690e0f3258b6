// The task hall: a mission is joined, reached by playing on its server, and pays with a coupon that is spent once.
#include "sample/server/portal_features.h"
#include "sample/server/portal_lists.h"

namespace sample {
namespace {

using nlohmann::json;

constexpr auto kTakenKind = "mission"; // by the mission's id
constexpr auto kCouponKind = "coupon";

// As the hall counts: what a mission is to the user.
enum HallState { Joinable = 2, Joined, Completed };
// As the user's own missions count.
enum TakenState { Running = 1, Reached, Rewarded };
enum CouponState { Usable = 1, Used };

json AllMissions(const PortalCall& call)
{
    const json& missions = call.shared["missions"];
    return RowsOf(missions, 0, CountRows(missions), 0);
}

// It is reached once the user has played on the mission's server after joining.
json Taken(const PortalCall& call, const std::string& mission)
{
    json taken = call.store.Get(kTakenKind, call.user, mission);
    if (!taken.is_null() && taken["status"] == Running) {
        const json played = call.store.Get("played", call.user, taken["serverId"].dump());
        if (!played.is_null() && TextOf(played, "gmtModify") >= TextOf(taken, "taskStartTime"))
            taken["status"] = Reached;
    }
    return taken;
}

json Seen(const PortalCall& call, json mission)
{
    const json taken = Taken(call, mission["id"].dump());
    if (taken.is_null())
        return mission;
    const bool isDone = taken["status"] == Rewarded;
    mission["status"] = isDone ? Completed : Joined;
    mission["receivedRewardNumber"] = mission["receivedRewardNumber"].get<int>() + 1;
    mission["taskCompleteTime"] = taken.value("taskCompleteTime", "");
    const bool isReached = taken["status"] != Running;
    mission["gameNowExperienceTime"] = isReached ? mission["gameExperienceTime"] : json(0);
    mission["gameNowLevelTime"] = isReached ? mission["gameLevelTime"] : json(1);
    return mission;
}

json Hall(const PortalCall& call)
{
    const std::string words = call.Text("searchName");
    const int label = call.Number("labelTypeId", -1);
    std::string labelName;
    for (const json& known : call.shared["labels"])
        if (known["labelTypeId"] == label)
            labelName = known["labelTypeName"];
    json found = json::array();
    for (const json& mission : AllMissions(call)) {
        const json& labels = mission["labelName"];
        const bool isMeant =
            labelName.empty()
                ? (TextOf(mission, "groupName") + TextOf(mission, "serverName")).find(words) != std::string::npos
                : std::ranges::find(labels, json(labelName)) != labels.end();
        if (isMeant)
            found.push_back(Seen(call, mission));
    }
    return found;
}

json Mission(const PortalCall& call)
{
    for (const json& mission : AllMissions(call))
        if (mission["id"] == call.Number("id"))
            return Seen(call, mission);
    throw PortalRefusal{"该任务已下架"};
}

json Join(const PortalCall& call)
{
    json mission = Mission(call);
    if (call.user.empty())
        throw PortalRefusal{"请先登录"};
    if (mission["status"] != Joinable)
        throw PortalRefusal{mission["status"] == Joined ? "您已参与该任务" : "该任务当前不可参与"};
    if (PointsOf(call.store, call.user) < 100)
        throw PortalRefusal{"积分低于100无法领取任务"};
    const std::string key = mission["id"].dump();
    json taken = mission;
    taken.update({{"id", NewNumber(call.store, kTakenKind, 2001)},
                  {"taskId", mission["id"]},
                  {"status", Running},
                  {"taskStartTime", TimeText()},
                  {"taskEndTime", DayText(3, "%Y-%m-%d %H:%M:%S")}});
    call.store.Put(kTakenKind, call.user, key, taken);
    return taken;
}

// One list has those that still ask for something, the next those that are done.
json Mine(const PortalCall& call)
{
    enum { Open = 1, Done };
    json found = json::array();
    for (const auto& [mission, record] : call.store.All(kTakenKind, call.user)) {
        const json taken = Taken(call, mission);
        if (call.Number("status") == (taken["status"] == Rewarded ? Done : Open))
            found.insert(found.begin(), taken);
    }
    return found;
}

json Reward(const PortalCall& call)
{
    for (const auto& [mission, record] : call.store.All(kTakenKind, call.user)) {
        json taken = Taken(call, mission);
        if (taken["id"] != call.Number("id"))
            continue;
        if (taken["status"] != Reached)
            throw PortalRefusal{taken["status"] == Rewarded ? "奖励已领取" : "任务还未完成"};
        taken.update({{"status", Rewarded}, {"taskCompleteTime", TimeText()}});
        call.store.Put(kTakenKind, call.user, mission, taken);
        json coupon = taken;
        coupon.update({{"source", 1}, {"commodityName", taken["rewardDetail"]}});
        GiveCoupon(call, coupon);
        return nullptr;
    }
    throw PortalRefusal{"任务不存在"};
}

// ---- Coupons

json Coupons(const PortalCall& call)
{
    return RecordsOf(call, kCouponKind, "id", call.Past("coupons"));
}

json CouponList(const PortalCall& call)
{
    const bool isPast = call.Number("status") == 2;
    const int source = call.Number("source", -1);
    json found = json::array();
    for (const json& coupon : Coupons(call)) {
        const bool isOver = coupon["status"] == Used || coupon["status"] == 3;
        if (isOver == isPast && (source == -1 || coupon["source"] == source))
            found.push_back(coupon);
    }
    return found;
}

json CouponOf(const PortalCall& call)
{
    Coupons(call);
    const json coupon = call.store.Get(kCouponKind, call.user, call.Text("id"));
    if (coupon.is_null())
        throw PortalRefusal{"该优惠券不存在"};
    return coupon;
}

json Spend(const PortalCall& call)
{
    json coupon = CouponOf(call);
    if (coupon["status"] != Usable)
        throw PortalRefusal{"该优惠券已使用"};
    if (call.Number("serverId") == 0)
        throw PortalRefusal{"请选择区服"};
    coupon.update({{"status", Used}, {"serverId", call.Number("serverId")}});
    call.store.Put(kCouponKind, call.user, call.Text("id"), coupon);
    return nullptr;
}

} // namespace

int GiveCoupon(const PortalCall& call, json coupon)
{
    Coupons(call);
    const int id = NewNumber(call.store, kCouponKind, 4001);
    constexpr auto kMinutes = "%Y.%m.%d %H:%M";
    const int amount = std::atoi(TextOf(coupon, "commodityName").c_str()); // "30元充值券"
    coupon.update({{"id", id},
                   {"status", Usable},
                   {"type", 1},
                   {"platformUserId", 1},
                   {"userName", call.user},
                   {"amount", amount},
                   {"moneyChang", amount},
                   {"useStartTime", TimeText(0, kMinutes)},
                   {"useEndTime", DayText(coupon.value("effectiveDay", 7), kMinutes)}});
    call.store.Put(kCouponKind, call.user, std::to_string(id), coupon);
    return id;
}

std::span<const PortalRow> MissionRows()
{
    static constexpr PortalRow kRows[]{
        {"/app/task/hall/list", Hall},
        {"/app/task/hall/details", Mission},
        {"/app/task/hall/joinTask", Join},
        {"/app/task/hall/myTaskList", Mine},
        {"/app/task/hall/receiveTaskAward", Reward},
        {"/app/task/hall/myCouponList", CouponList},
        {"/app/task/hall/useCouponDetail", CouponOf},
        {"/app/task/hall/useCoupon", Spend},
    };
    return kRows;
}

} // namespace sample
