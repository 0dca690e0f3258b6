// The game's half of the treasure house: what is offered there, and the checks before a role may be.
#include "common/json.h"
#include "common/text.h"
#include "engine/core/random.h"
#include "game/data/item_tables.h"
#include "game/protocol/login_messages.h"
#include "game/protocol/real_name_messages.h"
#include "game/protocol/session_messages.h"
#include "game/protocol/treasure_house_messages.h"
#include "sample/server/accounts.h"
#include "sample/server/feature.h"
#include "sample/server/things.h"
#include "sample/server/world_time.h"

#include <fmt/format.h>

#include <algorithm>
#include <span>

#include "game/protocol/tables.h" // behind all others

namespace protocol {
// clang-format off
// `roleGuid` is 0 for a thing, `buyer` empty while it is for sale.
RECORD(SampleGood, (u32,number)(u64,owner)(u32,account)(str<48>,seller)(str<48>,buyer)(u32,buyerAccount)(u32,price)
      (u32,time)(ITEM_INFO_64,item)(u64,roleGuid)(u8,job)(u32,level))
RECORD(SampleHouse, (u32,last)(u16,num)(SampleGood,goods,num))
// clang-format on
} // namespace protocol

namespace sample {
namespace {

using namespace protocol;

enum { Up, Down, Verify };          // CangBaoGeEventNtf::type
enum { Failed, Done, TooMany = 4 }; // and its result
enum : u32 { RoleStatusOnSale = 6 };
constexpr const char* kPhone = "13800000000";
constexpr const char* kIdNumber = "11010119900307123X"; // of nobody

SampleHouse& House(Client& client)
{
    SampleHouse& house = client.Server().Kept().Of<SampleHouse>("");
    if (house.last == 0) { // the first day's goods
        const struct {
            const char *seller, *buyer;
            u16 thing;
            u32 price;
        } goods[] = {{"桨声", "", 102, 12800},   {"芦花", "", 115, 6650},    {"老白", "", 103, 9900},
                     {"闻溪", "", 112, 30000},   {"夜渡人", "", 118, 88800}, {"桨声", "", 304, 500},
                     {"小棠", "老白", 116, 1250}};
        for (const auto& one : goods) {
            SampleGood good;
            good.number = ++house.last;
            good.seller = one.seller;
            good.buyer = one.buyer;
            good.buyerAccount = good.buyer.empty() ? 0 : 78;
            good.price = one.price;
            good.time = UnixTime();
            good.item.guid = 900'000'000 + good.number;
            good.item.id = one.thing;
            good.item.amount = 1;
            house.goods.push_back(std::move(good));
        }
        SampleGood role;
        role.number = ++house.last;
        role.seller = "芦花";
        role.account = 77;
        role.price = 150000;
        role.roleGuid = 1;
        role.job = 2;
        role.level = 31;
        house.goods.push_back(std::move(role));
    }
    return house;
}

u32 AccountOf(Client& client)
{
    return client.OfAccount<SampleAccount>().user_id;
}

ROLE_BRIEF_INFO* OwnRole(Client& client, u64 guid)
{
    auto& roles = client.OfAccount<SampleAccount>().roles;
    const auto found = std::ranges::find(roles, guid, &ROLE_BRIEF_INFO::guid);
    return found == roles.end() ? nullptr : &*found;
}

void TellEvent(Client& client, int type, int result, u64 item = 0)
{
    CangBaoGeEventNtf ntf;
    ntf.type = u8(type);
    ntf.result = u8(result);
    ntf.itemguid = item;
    client.Send(ntf);
}

// ---- The way in

void OnStatus(Client& client, const CBGOpenStatusReq&)
{
    client.Send(CBGOpenStatusAck{.status = 3, .data = {}});
}

void OnConfig(Client& client, const CBGQueryConfigReq&)
{
    client.Send(CBGQueryConfigAck{
        nlohmann::json{{"commissionRate", 10}, {"roleMinimumServiceFee", 30}, {"TestEndTime", "0"}}.dump()});
}

// Good for one page.
void OnTicket(Client& client, const CBGTicketReq& request)
{
    client.Send(
        CBGTicketAck{fmt::format("{:08x}{:08x}", engine::Random::Int(0, INT32_MAX), engine::Random::Int(0, INT32_MAX)),
                     request.params_});
}

// ---- Lists

template <class Test>
std::vector<const SampleGood*> Find(Client& client, Test test)
{
    std::vector<const SampleGood*> found;
    for (const SampleGood& good : House(client).goods)
        if (test(good))
            found.push_back(&good);
    return found;
}

template <class T>
std::span<T> PageOf(std::vector<T>& all, u32 start, u32 count)
{
    const size_t first = std::min<size_t>(start, all.size());
    return std::span(all).subspan(first, std::min<size_t>(count, all.size() - first));
}

template <class Request>
bool Fits(const SampleGood& good, const Request& request)
{
    const ItemDB* const row = ItemDBMgr::Instance().Get(good.item.id);
    return good.roleGuid == 0 && row && row->Name.find(request.item_name) != std::string::npos &&
           (request.item_id == 0 || request.item_id == good.number) && (request.type == 0 || request.type == row->Type);
}

CANGBAOGE_SELL_ITEM_INFO_64 Shown(const SampleGood& good)
{
    return {std::to_string(good.number), good.number, good.seller, good.price, good.time, good.item};
}

void OnGoods(Client& client, const CangBaogeSellItemListReq& request)
{
    auto found = Find(client, [&](const SampleGood& good) { return good.buyer.empty() && Fits(good, request); });
    CangBaoGeSellItemListAck64 ack;
    ack.type = request.type;
    ack.subtype = request.subtype;
    ack.total = u32(found.size());
    ack.start = request.start;
    for (const SampleGood* const good : PageOf(found, request.start, request.count))
        ack.items.push_back(Shown(*good));
    client.Send(ack);
}

void OnMine(Client& client, const CangBaoGeMineReq& request)
{
    auto found = Find(client, [&](const SampleGood& good) {
        return good.owner == client.session->role && good.buyer.empty() && good.roleGuid == 0;
    });
    CangBaoGeMineAck64 ack;
    ack.total = u32(found.size());
    ack.start = request.start;
    for (const SampleGood* const good : PageOf(found, request.start, request.count))
        ack.trade.push_back(Shown(*good));
    client.Send(ack);
}

void OnRoles(Client& client, const CangBaogeSellRoleListReq& request)
{
    auto found = Find(client, [&](const SampleGood& good) {
        return good.roleGuid != 0 && good.buyer.empty() && (request.job == 0 || request.job == good.job) &&
               good.seller.find(request.role_name) != std::string::npos;
    });
    CangBaoGeSellRoleListAck ack;
    ack.total = u32(found.size());
    ack.start = request.start;
    for (const SampleGood* const good : PageOf(found, request.start, request.count)) {
        CANGBAOGE_SOLD_ROLE_INFO& role = ack.roles.emplace_back();
        role.trade_id = good->number;
        role.role_name = good->seller;
        role.price = good->price;
        role.time = good->time;
        role.job = good->job;
        role.level = good->level;
        role.userid = good->account;
        role.icon = 1800500230 + good->job; // his head
    }
    client.Send(ack);
}

// Records count from 1.
void OnRecords(Client& client, const CangBaogeSoldListReq& request)
{
    auto found = Find(client, [&](const SampleGood& good) { return !good.buyer.empty() && Fits(good, request); });
    CangBaoGeSoldListAck64 ack;
    ack.total = u32(found.size());
    for (const SampleGood* const good : PageOf(found, std::max(request.start, 1u) - 1, request.count)) {
        CANGBAOGE_SOLD_ITEM_INFO_64& sold = ack.items.emplace_back();
        Convert(Shown(*good), sold);
        sold.buyer_name = good->buyer;
    }
    client.Send(ack);
}

void OnNewRecords(Client& client, const CangBaogeSoldListReq2& request)
{
    auto found = Find(client, [&](const SampleGood& good) { return !good.buyer.empty() && Fits(good, request); });
    CangBaoGeSoldListAck2 ack;
    ack.total = u32(found.size());
    for (const SampleGood* const good : PageOf(found, std::max(request.start, 1u) - 1, request.count)) {
        CANGBAOGE_SOLD_GOOD_INFO& sold = ack.goods.emplace_back();
        sold.trade_id = good->number;
        sold.price = good->price;
        sold.time = good->time;
        sold.userid = good->buyerAccount;
        sold.buyer_name = good->buyer;
        sold.item.guid = good->item.guid;
        sold.item.id = good->item.id;
        sold.item.amount = good->item.amount;
    }
    client.Send(ack);
}

// ---- Things

void OnSell(Client& client, const CangBaoGeSellItemReq3& request)
{
    constexpr size_t kMost = 15;
    const ITEM_INFO_64* const thing = Belongings::Tradable(client, request.item_guid);
    const auto own =
        Find(client, [&](const SampleGood& good) { return good.owner == client.session->role && good.buyer.empty(); });
    const auto pictures = nlohmann::json::parse(request.buffer, nullptr, false);
    if (!thing || request.item_price == 0 || request.item_count != thing->amount || !pictures.is_object())
        return TellEvent(client, Up, Failed, request.item_guid);
    if (own.size() >= kMost)
        return TellEvent(client, Up, TooMany, request.item_guid);
    SampleHouse& house = House(client);
    SampleGood good;
    good.number = ++house.last;
    good.owner = client.session->role;
    good.account = AccountOf(client);
    if (const ROLE_BRIEF_INFO* const role = OwnRole(client, good.owner))
        good.seller = role->name;
    good.price = request.item_price;
    good.time = UnixTime();
    good.item = *Belongings::TakeOut(client, request.item_guid, thing->amount);
    house.goods.push_back(std::move(good));
    TellEvent(client, Up, Done, request.item_guid);
}

void OnTakeDown(Client& client, const CangBaoGeCancelSellReq& request)
{
    auto& goods = House(client).goods;
    const auto found = std::ranges::find_if(goods, [&](const SampleGood& good) {
        return std::to_string(good.number) == request.trade_id && good.owner == client.session->role &&
               good.buyer.empty();
    });
    if (found == goods.end() || !Belongings::PutIn(client, found->item))
        return TellEvent(client, Down, Failed);
    goods.erase(found);
    TellEvent(client, Down, Done);
}

// ---- Roles

void OnRefresh(Client& client, const RefreshCBGTicketReq&)
{
    client.Send(RefreshCBGTicketAck{1, {}});
}

void OnWho(Client& client, const GetCurrentLoginInfosReq&)
{
    GetCurrentLoginInfosAck ack;
    ack.success = 1;
    ack.phoneNumber = kPhone;
    ack.encryptPhoneNumber = "138****0000";
    ack.trueName = "苇小桥";
    ack.encryptTrueName = "苇**";
    ack.idCardNumber = kIdNumber;
    ack.encryptIdCardNumber = "1101**********123X";
    client.Send(ack);
}

void OnPrice(Client& client, const RoleOnPreCheckReq& request)
{
    constexpr i32 kLeast = 3000;
    RoleOnPreCheckAck ack;
    if (request.price < kLeast) {
        ack.code = 1;
        ack.message = "角色的售价不能低于30元。";
    }
    client.Send(ack);
}

void OnCodeWanted(Client& client, const SendVerifyCodeReq& request)
{
    SendVerifyCodeAck ack;
    ack.success = request.phone == kPhone;
    ack.code = !ack.success;
    ack.message = ack.success ? "验证码已发送：246810" : "手机号不对。"; // nobody has that phone
    client.Send(ack);
}

void OnCode(Client& client, const CheckVerifyCodeReq& request)
{
    CheckVerifyCodeAck ack;
    ack.success = 1;
    ack.result = request.verifyCode == "246810";
    ack.code = !ack.result;
    ack.message = ack.result ? "" : "验证码不对。";
    client.Send(ack);
}

void OnSellRole(Client& client, const CangBaoGeSellRoleReq& request)
{
    ROLE_BRIEF_INFO* const role = OwnRole(client, client.session->role);
    CangBaoGeSellRoleAck ack;
    if (!role || role->status == RoleStatusOnSale) {
        ack.result = 1;
        ack.message = "角色已经在出售。";
        return client.Send(ack);
    }
    role->status = RoleStatusOnSale;
    SampleHouse& house = House(client);
    SampleGood good;
    good.number = ++house.last;
    good.owner = good.roleGuid = role->guid;
    good.account = AccountOf(client);
    good.seller = role->name;
    good.price = request.price;
    good.time = UnixTime();
    good.job = u8(role->job);
    good.level = u32(role->level);
    house.goods.push_back(std::move(good));
    ack.message = "角色已上架。";
    client.Send(ack);
}

void OnTakeRoleBack(Client& client, const CangBaoGeCancelSellRoleReq& request)
{
    ROLE_BRIEF_INFO* const role = OwnRole(client, request.role_guid);
    CangBaoGeCancelSellRoleAck ack;
    ack.user_id = request.user_id;
    ack.role_guid = request.role_guid;
    if (role && role->status == RoleStatusOnSale) {
        role->status = 0;
        std::erase_if(House(client).goods, [&](const SampleGood& good) { return good.roleGuid == role->guid; });
        ack.result = 1;
        ack.message = "角色已经取回。";
    } else {
        ack.message = "这个角色没有在出售。";
    }
    client.Send(ack);
    GetRoleListAck list; // as they are now
    list.rolelist = client.OfAccount<SampleAccount>().roles;
    list.last_role = request.role_guid;
    client.Send(list);
}

void OnEnter(Client& client)
{
    GlobalNtf switches;
    for (const auto& [name, value] : {std::pair("ServerVersion", 2), {"CangBaoGeStatus", 3}}) {
        switches.int_data.emplace_back();
        switches.int_data.back().name = name;
        switches.int_data.back().value = value;
    }
    client.Send(switches);
}

const Enter s_house{{.loggedIn = {On(OnTakeRoleBack)},
                     .inWorld = {On(OnStatus), On(OnConfig), On(OnTicket), On(OnGoods), On(OnMine), On(OnRoles),
                                 On(OnRecords), On(OnNewRecords), On(OnSell), On(OnTakeDown), On(OnRefresh), On(OnWho),
                                 On(OnPrice), On(OnCodeWanted), On(OnCode), On(OnSellRole)},
                     .enters = OnEnter}};

} // namespace
} // namespace sample
