// The mall, and what VIP brings.
#include "sample/server/feature.h"
#include "sample/server/players.h"
#include "sample/server/things.h"
#include "sample/server/town.h"

#include "game/data/item_tables.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/global_messages.h"
#include "game/protocol/shop_messages.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <vector>

#include "game/protocol/tables.h"

namespace protocol {
RECORD(SampleVipItem, (u16, id)(i64, ends))
RECORD(SampleVip, (u16, level)(i64, ends)(u16, num)(SampleVipItem, items, num))
} // namespace protocol

namespace sample {
namespace {

using namespace protocol;

// ---- The mall. Its pages are tabs; the currencies count from ingots.

struct Good {
    u8 page;
    MALL_ITEM_INFO info;
};

// What was sold comes back each day.
std::vector<Good>& Goods(GameServer& server)
{
    struct Stock {
        u32 day = 0;
        std::vector<Good> goods;
    };
    auto& [day, goods] = server.Get<Stock>();
    if (const u32 today = server.Today(); std::exchange(day, today) == today)
        return goods;
    goods.clear();
    constexpr struct {
        u8 page;
        u16 item, stock;
        u8 currency;
        u32 price, discount;
        bool isHot;
    } kGoods[] = {
        {0, 203, 99, 0, 20, 15, true},    {0, 204, 99, 0, 10, 10, false},    {0, 118, 1, 0, 300, 260, true},
        {0, 305, 500, 3, 200, 180, true}, {0, 116, 0, 0, 80, 80, false},     {1, 201, 99, 1, 2, 2, false},
        {1, 202, 99, 1, 2, 1, false},     {2, 301, 99, 2, 5, 5, false},      {2, 302, 99, 2, 8, 6, true},
        {0, 117, 3, 0, 900, 900, false},  {0, 103, 10, 3, 2200, 2100, true}, {0, 112, 10, 3, 3200, 3200, false},
        {0, 114, 10, 3, 650, 620, false},
    };
    for (const auto& good : kGoods)
        if (ItemDBMgr::Instance().Get(good.item)) {
            MALL_ITEM_INFO info;
            info.item_index = u32(goods.size() + 1);
            info.item_id = good.item;
            info.is_hot = good.isHot;
            info.num = good.stock;
            info.value_type = good.currency;
            info.price = good.price;
            info.discount = good.discount;
            goods.push_back({good.page, info});
        }
    return goods;
}

struct Shelf {
    u8 page = 0; // that he looks at
};

void OnList(Client& client, const TradeMallListReq& request)
{
    client.Get<Shelf>().page = request.page_id;
    TradeMallListAck ack;
    ack.page_id = request.page_id;
    for (const Good& good : Goods(client.Server()))
        if (good.page == request.page_id)
            ack.item_list.push_back(good.info);
    client.Send(ack);
}

void OnCharts(Client& client, const TradeMallChartsReq&)
{
    TradeMallChartsAck ack;
    for (const Good& good : Goods(client.Server()))
        if (good.info.is_hot)
            ack.item_list.push_back(good.info);
    client.Send(ack);
}

Good* Find(Client& client, u32 index)
{
    std::vector<Good>& goods = Goods(client.Server());
    return index >= 1 && index <= goods.size() ? &goods[index - 1] : nullptr;
}

void OnDetail(Client& client, const TradeMallItemDetailReq& request)
{
    const Good* const good = Find(client, request.item_index);
    const ItemDB* const row = good ? ItemDBMgr::Instance().Get(good->info.item_id) : nullptr;
    if (row)
        client.Send(TradeMallItemDetailAck{{request.item_index, row->Id, 0, row->Desc}});
}

void OnBuy(Client& client, const TradeMallBuy& request)
{
    constexpr role_attr_ext kCurrencies[] = {role_ingot, role_bind_ingot, role_integral, role_gold, role_bind_gold};
    Good* const good = Find(client, request.item_index);
    if (!good || request.item_amount == 0 || request.item_amount > good->info.num)
        return client.Refuse(ERR_TRADE_STALL_ITEM_NOT_ENOUGH);
    const role_attr_ext currency = kCurrencies[good->info.value_type];
    const i64 sum = i64(good->info.discount) * request.item_amount;
    const int stack = std::max<int>(ItemDBMgr::Instance().Get(good->info.item_id)->Stack, 1);
    if (!Belongings::CanPay(client, currency, sum))
        return client.Refuse(currency == role_gold ? ERR_TRADE_P2P_NOT_ENOUGH_GOLD : ERR_VIP_INGOT);
    if (Belongings::FreeCells(client) < (request.item_amount + stack - 1) / stack)
        return client.Refuse(ERR_ITEM_SPACE_FULL);
    for (int left = request.item_amount; left > 0; left -= stack)
        Belongings::Give(client, good->info.item_id, std::min(left, stack));
    Belongings::GiveMoney(client, currency, -sum);
    good->info.num = u16(good->info.num - request.item_amount);
    constexpr const char* kNames[] = {"元宝", "绑元", "积分", "金币", "绑金"};
    Players::Tell(client, fmt::format("买下{}×{}，付了{}{}。", ItemDBMgr::Instance().Get(good->info.item_id)->Name,
                                      request.item_amount, sum, kNames[good->info.value_type]));
    OnList(client, {client.Get<Shelf>().page});
    OnCharts(client, {});
}

const Enter s_mall{{.inWorld = {On(OnList), On(OnCharts), On(OnDetail), On(OnBuy)}}};

// ---- VIP

constexpr u32 kDays = 30, kDay = 86400;
constexpr u32 kPrices[] = {0, 50, 120, 200, 320, 480, 700, 1000};

u32 SecondsLeft(int64_t ends)
{
    return u32(std::max<int64_t>((ends - TimeOfDay() + 999) / 1000, 0));
}

enum : u8 { kInactive, kForever, kForATime }; // VIP_ITEM::enable

VIP_ITEM ActionOf(const SampleVip& vip, const VipshopDB& row)
{
    const auto own = std::ranges::find(vip.items, row.Id, &SampleVipItem::id);
    const u32 left = own == vip.items.end() ? 0 : SecondsLeft(own->ends);
    const bool isOfLevel = SecondsLeft(vip.ends) > 0 && row.Level <= vip.level;
    return {row.Id, left ? kForATime : isOfLevel ? kForever : kInactive, left, row.Price};
}

void OnActions(Client& client, const VipItemListReq&)
{
    const SampleVip& vip = client.OfRole<SampleVip>();
    VipItemListAck ack;
    ack.remain = SecondsLeft(vip.ends);
    ack.vip_level = ack.remain > 0 ? vip.level : 0;
    for (const auto& [id, row] : VipshopDBMgr::Instance().Data())
        ack.items.push_back(ActionOf(vip, *row));
    client.Send(ack);
}

void OnLevels(Client& client, const VipLevelListReq&)
{
    VipLevelListAck ack;
    for (u16 level = 1; level < std::size(kPrices); ++level)
        ack.levels.push_back({level, kPrices[level], kDays * kDay});
    client.Send(ack);
}

void OnLevel(Client& client, const VipLevelBuyReq& request)
{
    SampleVip& vip = client.OfRole<SampleVip>();
    VipLevelBuyAck ack{request.vip_level, 0};
    if (request.vip_level == 0 || request.vip_level >= std::size(kPrices))
        ack.errcode = ERR_VIP_INVALID;
    else if (SecondsLeft(vip.ends) > 0 && request.vip_level <= vip.level)
        ack.errcode = ERR_VIP_ENABLE;
    else if (!Belongings::CanPay(client, role_ingot, kPrices[request.vip_level]))
        ack.errcode = ERR_VIP_INGOT;
    if (!ack.errcode) {
        Belongings::GiveMoney(client, role_ingot, -i64(kPrices[request.vip_level]));
        vip.level = request.vip_level;
        vip.ends = TimeOfDay() + int64_t(kDays) * client.Server().Options().day;
    }
    client.Send(ack);
}

void OnAction(Client& client, const VipItemBuyReq& request)
{
    SampleVip& vip = client.OfRole<SampleVip>();
    const VipshopDB* const row = VipshopDBMgr::Instance().Get(request.id);
    VipItemBuyAck ack{request.id, 0};
    if (!row)
        ack.errcode = ERR_VIP_ITEM_INVALID;
    else if (ActionOf(vip, *row).enable != kInactive) // he asked twice
        ack.errcode = ERR_VIP_ENABLE;
    else if (!Belongings::CanPay(client, role_ingot, row->Price))
        ack.errcode = ERR_VIP_INGOT;
    if (!ack.errcode) {
        Belongings::GiveMoney(client, role_ingot, -i64(row->Price));
        std::erase_if(vip.items, [&](const SampleVipItem& item) { return item.id == request.id; });
        vip.items.push_back({request.id, TimeOfDay() + int64_t(row->Time / kDay) * client.Server().Options().day});
    }
    client.Send(ack);
}

void OnApply(Client& client, const VipItemApplyReq& request)
{
    enum : u16 { kLamp = 1, kSmith };
    constexpr u16 kReturnCharm = 203;
    const VipshopDB* const row = VipshopDBMgr::Instance().Get(request.id);
    VipItemApplyAck ack{request.id, 0};
    if (!row || ActionOf(client.OfRole<SampleVip>(), *row).enable == kInactive)
        ack.errcode = ERR_VIP_APPLY;
    else if (client.Get<Visitor>().look.status != 0)
        ack.errcode = ERR_USESTATEWRONG;
    client.Send(ack);
    if (ack.errcode)
        return;
    if (const ItemDB* const charm = ItemDBMgr::Instance().Get(kReturnCharm); request.id == kLamp && charm)
        OnDrink(client, *charm);
    if (request.id != kSmith)
        return;
    for (const ITEM_INFO_64* const thing : Belongings::Worn(client))
        Belongings::Repair(client, thing->guid);
    Players::Tell(client, "身上的东西都修好了。");
}

struct VipRounds {
    int64_t nextAt = 0;
};

void OnLives(GameServer& server)
{
    int64_t& nextAt = server.Get<VipRounds>().nextAt;
    if (Now() < nextAt)
        return;
    nextAt = Now() + 1000;
    for (const auto& client : server.Clients()) {
        if (!client->IsInWorld())
            continue;
        SampleVip& vip = client->OfRole<SampleVip>();
        if (vip.level == 0 || SecondsLeft(vip.ends) > 0)
            continue;
        client->Send(VipExpireNtf{vip.level});
        vip.level = 0;
    }
}

const Enter s_vip{{.inWorld = {On(OnActions), On(OnLevels), On(OnLevel), On(OnAction), On(OnApply)}, .lives = OnLives}};

} // namespace
} // namespace sample
