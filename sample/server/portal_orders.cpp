// Cloud devices for money: packages, orders, and the payment that gives the user what was ordered.
#include "sample/server/portal_features.h"

#include <fmt/format.h>

#include <cmath>

namespace sample {
namespace {

using nlohmann::json;

constexpr auto kOrderKind = "device order"; // by its number
constexpr size_t kMostDevices = 5;

enum Source { Purchase, Renewal, Upgrade };
enum PayWay { Alipay, Wechat };

int64_t Cents(const json& amount)
{
    return std::llround(amount.get<double>() * 100);
}

json Packages(const PortalCall& call)
{
    json found = json::array();
    const json types = call.arguments.value("gameTypeList", json::array());
    for (const json& package : call.shared["packages"])
        if (std::ranges::find(types, package["gameType"]) != types.end())
            found.push_back(package);
    return found;
}

json PackageOf(const PortalCall& call)
{
    for (const json& package : call.shared["packages"])
        if (package["id"] == call.Number("packageId"))
            return package;
    throw PortalRefusal{"该套餐已下架"};
}

// The devices of one game can play both for a difference.
json Upgrades(const PortalCall& call)
{
    const json device = call.store.Get("device", call.user, call.Text("spaceInfoId"));
    if (device.is_null())
        throw PortalRefusal{"该设备已到期", 419};
    if (device["gameType"] == 0)
        throw PortalRefusal{"该设备已是全能版", 420};
    json current, better = json::array();
    for (const json& package : call.shared["packages"])
        if (package["gameType"] == device["gameType"] && current.is_null())
            current = package;
        else if (package["gameType"] == 0)
            better.push_back(package);
    return {{"currentPackage", current}, {"packageList", better}};
}

// The amount has to be right to the cent.
void Check(const PortalCall& call)
{
    const json package = PackageOf(call);
    const int count = call.Number("purchaseCount"), source = call.Number("orderSourceType");
    const int64_t price = Cents(package[source == Upgrade ? "diffPrice" : "price"]);
    if (count < 1)
        throw PortalRefusal{"请选择购买云设备数量"};
    if ((source == Purchase ? CountDevices(call) : 0) + size_t(count) > kMostDevices)
        throw PortalRefusal{"云设备数量已达上限", 330};
    if (call.arguments.value("paymentAmount", json()) != json(double(price * count) / 100))
        throw PortalRefusal{"订单金额有误"};
    if (source == Renewal) { // it may have been merged or upgraded since the user saw it
        const json device = call.store.Get("device", call.user, call.Text("spaceInfoId"));
        if (device.is_null() || device["gameType"] != package["gameType"])
            throw PortalRefusal{"该设备有变化，请刷新后重试"};
    }
}

json MayOrder(const PortalCall& call)
{
    Check(call);
    return nullptr;
}

json PaymentOf(const PortalCall& call, const json& order)
{
    const std::string number = order["orderNo"];
    const std::string visit = std::to_string(NewNumber(call.store, "pay page", 1)); // each address is good for one
    const std::string page = call.shared["pay"].get<std::string>() + number + "&visit=" + visit;
    const bool isOutside = call.Number("payType") == Wechat;
    return {{"orderId", order["orderId"]},
            {"orderNo", number},
            {"timeoutMinutes", 15},
            {"useJumpUrl", isOutside},
            {"h5Data", page},
            {"h5JumpUrl", isOutside ? "weixin://wap/pay?order=" + number : ""}};
}

json Order(const PortalCall& call)
{
    Check(call);
    if (call.Number("orderSourceType") == Upgrade)
        Upgrades(call); // or refuses
    const json package = PackageOf(call);
    const int id = NewNumber(call.store, kOrderKind, 6001);
    const std::string number = TimeText(0, "%Y%m%d") + std::to_string(id);
    const json order{{"orderId", id},
                     {"orderNo", number},
                     {"orderStatus", 0},
                     {"orderSourceType", call.Number("orderSourceType")},
                     {"packageName", package["packageName"]},
                     {"oldPackageName", "单游戏版"},
                     {"duration", package["duration"]},
                     {"purchaseDays", package["days"]},
                     {"purchaseAmount", call.Number("purchaseCount")},
                     {"paymentAmount", call.arguments["paymentAmount"]},
                     {"gameType", package["gameType"]},
                     {"relatedSpaceId", call.Number("spaceInfoId")},
                     {"user", call.user}};
    call.store.Put(kOrderKind, "", number, order);
    fmt::print("order {}: {} x {}, {} yuan\n", number, call.Number("purchaseCount"),
               package["packageName"].get<std::string>(), call.arguments["paymentAmount"].dump());
    return PaymentOf(call, order);
}

// What a new user has was paid for, too.
json FirstOrder(const PortalCall& call)
{
    return {{"orderId", 6000},       {"orderNo", TimeText(-24 * 3600, "%Y%m%d") + "6000"},
            {"orderStatus", 1},      {"orderSourceType", Purchase},
            {"packageName", "日卡"}, {"purchaseDays", 3},
            {"purchaseAmount", 2},   {"paymentAmount", 17.4},
            {"gameType", 2},         {"user", call.user}};
}

json OrderWith(const PortalCall& call, const char* field, const json& value)
{
    if (const json first = FirstOrder(call); first[field] == value)
        return first;
    for (const auto& [number, order] : call.store.All(kOrderKind, ""))
        if (order[field] == value && order["user"] == call.user)
            return order;
    throw PortalRefusal{"订单不存在"};
}

json PayAgain(const PortalCall& call)
{
    const json order = OrderWith(call, "orderNo", call.Text("orderNo"));
    if (order["orderStatus"] != 0)
        throw PortalRefusal{"该订单已支付"};
    return PaymentOf(call, order);
}

json OrderState(const PortalCall& call)
{
    return OrderWith(call, "orderId", call.Number("orderId"));
}

} // namespace

json OrderToPay(const WorldStore& store, const std::string& orderNo)
{
    return store.Get(kOrderKind, "", orderNo);
}

std::string PayOrder(WorldStore& store, const std::string& orderNo)
{
    json order = OrderToPay(store, orderNo);
    if (order.is_null())
        return {};
    if (order["orderStatus"] == 0) {
        order["orderStatus"] = 1;
        const int source = order["orderSourceType"], type = order["gameType"], days = order["purchaseDays"];
        const int device = source == Purchase ? 0 : order["relatedSpaceId"].get<int>();
        const std::string user = order["user"];
        const json known = store.Get("device", user, std::to_string(device));
        if (source == Upgrade && !known.is_null() && known["gameType"] == 0)
            throw PortalRefusal{"该设备已是全能版"}; // by another order
        store.Together([&] {
            store.Put(kOrderKind, "", orderNo, order);
            for (int i = 0; i < order["purchaseAmount"].get<int>(); ++i)
                GiveDevice(store, user, device, source == Renewal ? -1 : type, source == Upgrade ? 0 : days);
        });
        fmt::print("order {} is paid\n", orderNo);
    }
    return order["packageName"];
}

std::span<const PortalRow> OrderRows()
{
    static constexpr PortalRow kRows[]{
        {"/qvxApp/package/infos", Packages},         {"/qvxApp/package/upgrade/infos", Upgrades},
        {"/qvxApp/space/order/payBefore", MayOrder}, {"/qvxApp/space/order/pay", Order},
        {"/qvxApp/space/order/repay", PayAgain},     {"/qvxApp/space/order/status", OrderState},
    };
    return kRows;
}

} // namespace sample
