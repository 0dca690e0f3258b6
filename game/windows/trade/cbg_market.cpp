#include "game/windows/trade/cbg_market.h"

#include "common/cipher_keys.h"
#include "common/digest.h"
#include "common/encoding.h"
#include "common/json.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/base/now.h"
#include "game/framework/modules.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/login/id_card_verify.h"
#include "game/login/leave_game.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/lua_manager.h"
#include "game/net/http_client_manager.h"
#include "game/net/net_module.h"
#include "game/platform/platform_sdk.h"
#include "game/platform/urls_manager.h"
#include "game/player/player_self.h"
#include "game/player/tools.h"
#include "game/protocol/handlers.h"
#include "game/protocol/protocol_tools.h"
#include "game/protocol/real_name_messages.h"
#include "game/protocol/treasure_house.h"
#include "game/protocol/treasure_house_messages.h"
#include "game/session/game_status.h"
#include "game/session/server_list.h"
#include "game/stores/chat_data.h"
#include "game/stores/game_item_data.h"
#include "game/stores/item_util.h"
#include "game/stores/treasure_house.h"
#include "game/windows/trade/cbg_dealer_wnd.h"

#include "engine/core/clock.h"

#include <fmt/format.h>

using namespace protocol;
using nlohmann::json;

namespace {

CBGDealerWnd* Open()
{
    return GUIFormManager::Instance().GetClass<CBGDealerWnd>();
}

template <class Message>
void Send(const Message& message)
{
    Modules::Net()->Send(message);
}

// ---- The way in: the player's real name, whether the market is open, what it says of itself

void AskForTheWay()
{
    if (GameStatus::Instance().m_ServerVersion == 0)
        GUIFormManager::Instance().ShowClass<CBGDealerWnd>();
    else
        Send(CBGOpenStatusReq());
}

void Toggle()
{
    constexpr int kUnderWay = 1, kNotProven = 3;
    if (CBGDealerWnd* const open = Open())
        return open->CloseOrBringUp();
    IdCardVerify::Instance().CheckVerifyStateAPI("", [](int state) {
        if (state == kUnderWay)
            ChatDataMgr::Instance().AddSystemInfo("实名验证中,请稍后再试");
        else if (state == kNotProven)
            MessageBox::Ask("开启此功能需通过实名认证,是否前往认证?", [] { IdCardVerify::VerifyInGame(); });
        else
            AskForTheWay();
    });
}
const bool s_toggles = TreasureHouse::Toggle.Fill(Toggle);

void OnRecv_CBGOpenStatusAck(CBGOpenStatusAck& ack)
{
    if (ack.status == e_CBG_OPEN_NULL)
        return MessageBox::Ask("宝库未开启", {});
    CBGRules::The().openStatus = ack.status;
    if (GameStatus::Instance().m_ServerVersion < 2)
        GUIFormManager::Instance().ShowClass<CBGDealerWnd>();
    else
        Send(CBGQueryConfigReq());
}

void OnRecv_CBGQueryConfigAck(CBGQueryConfigAck& ack)
{
    CBGRules& rules = CBGRules::The();
    rules.Read(ack.data);
    if (rules.errCode < 0)
        MessageBox::Tell(rules.errMsg);
    else if (UnixTime() < rules.testEndTime)
        MessageBox::Tell("正式开区后才可使用宝库功能");
    else
        GUIFormManager::Instance().ShowClass<CBGDealerWnd>();
}

// ---- Lists. The store knows their things, so that tips can show them.

template <class Item>
void Keep(Item& item)
{
    ItemUtil::CheckEquipPropName(item);
    GameItemData::Instance().DelTempItem(item.guid);
    GameItemData::Instance().AddTempItem(item);
}

LuaTable GoodsTable(std::vector<CANGBAOGE_SELL_ITEM_INFO_64>& goods)
{
    LuaTable list = LuaTable::New();
    int place = 0;
    for (CANGBAOGE_SELL_ITEM_INFO_64& good : goods) {
        Keep(good.item);
        list.Set(++place, LuaTable::Of(good.trade_id, good.item_id, std::to_string(good.item.guid), good.seller,
                                       good.item_price, good.time));
    }
    return list;
}

void OnRecv_CangBaoGeSellItemListAck(CangBaoGeSellItemListAck64& ack)
{
    const LuaTable goods = GoodsTable(ack.items);
    LuaManager::Instance().SetLuaRet(goods);
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_CANGBAOGE_SELL_LIST, int(ack.type), int(ack.subtype),
                                                 ack.total, ack.start, ack.count, goods);
    if (CBGDealerWnd* const window = Open())
        window->UpdateGoodsInfoToGUI(ack);
}

void OnRecv_CangBaoGeMineAck(CangBaoGeMineAck64& ack)
{
    const LuaTable goods = GoodsTable(ack.trade);
    LuaManager::Instance().SetLuaRet(goods);
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_CANGBAOGE_MINE_TRADE_INFO, ack.start, ack.count, ack.total,
                                                 goods);
    if (CBGDealerWnd* const window = Open())
        window->UpdateMyGoodsInfoToGUI(ack);
}

void OnRecv_CangBaoGeSoldListAck(CangBaoGeSoldListAck64& ack)
{
    for (CANGBAOGE_SOLD_ITEM_INFO_64& good : ack.items)
        Keep(good.item);
    if (CBGDealerWnd* const window = Open())
        window->UpdateSellRecordToGUI(ack);
}

void OnRecv_CangBaoGeSoldListAck2(CangBaoGeSoldListAck2& ack)
{
    for (const CANGBAOGE_SOLD_GOOD_INFO& good : ack.goods)
        if (good.type != CBGDealerWnd::kRole) {
            ITEM_INFO_64 item;
            ProtocolTools::ItemInfoTo64(good.item, item);
            Keep(item);
        }
    if (CBGDealerWnd* const window = Open())
        window->UpdateSellRecordToGUI(ack);
}

void OnRecv_CangBaoGeEventNtf(CangBaoGeEventNtf& ntf)
{
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_CANGBAOGE_EVENT, u32(ntf.type), u32(ntf.result), ntf.data,
                                                 ntf.itemguid);
    if (CBGDealerWnd* const window = Open())
        window->GetServerMsg(ntf);
}

// The steps of a role's sale are told to the window alone.
template <class Ack>
void OnRoleSale()
{
    Handlers::On<Ack>([](Ack& ack) {
        if (CBGDealerWnd* const window = Open())
            window->Role().OnAnswer(ack);
    });
}

} // namespace

void HandleTreasureHouseMessages()
{
    Handlers::On<CBGOpenStatusAck>(OnRecv_CBGOpenStatusAck);
    Handlers::On<CBGQueryConfigAck>(OnRecv_CBGQueryConfigAck);
    Handlers::On<CangBaoGeSellItemListAck64>(OnRecv_CangBaoGeSellItemListAck);
    Handlers::On<CangBaoGeMineAck64>(OnRecv_CangBaoGeMineAck);
    Handlers::On<CangBaoGeSoldListAck64>(OnRecv_CangBaoGeSoldListAck);
    Handlers::On<CangBaoGeSoldListAck2>(OnRecv_CangBaoGeSoldListAck2);
    Handlers::On<CangBaoGeSellRoleListAck>([](CangBaoGeSellRoleListAck& ack) {
        if (CBGDealerWnd* const window = Open())
            window->UpdateRoleInfoToGUI(ack);
    });
    Handlers::On<CangBaoGeEventNtf>(OnRecv_CangBaoGeEventNtf);
    Handlers::On<CBGTicketAck>([](CBGTicketAck& ack) {
        GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_CANGBAOGE_TICKET, ack.ticket, ack.params_);
        CBGMarket::OnTicket(ack.ticket, ack.params_);
    });
    OnRoleSale<RefreshCBGTicketAck>();
    OnRoleSale<GetCurrentLoginInfosAck>();
    OnRoleSale<RoleOnPreCheckAck>();
    OnRoleSale<SendVerifyCodeAck>();
    OnRoleSale<CheckVerifyCodeAck>();
    OnRoleSale<CangBaoGeSellRoleAck>();
}

// ---- What it says of itself

CBGRules& CBGRules::The()
{
    static Owned<Owner::Account, CBGRules> rules;
    return rules;
}

void CBGRules::Read(std::string_view text)
{
    text = text.substr(0, text.find_last_not_of('\0') + 1);
    CDebug::Log("[CBGDealerWnd] SetConfig, Len:{0}, JsonString:{1}", text.size(), text);
    const json read = json::parse(text, nullptr, false);
    if (!read.is_object() || read.empty())
        return CDebug::LogError("the treasure house says nothing that can be read: {0}", text);
    const auto number = [&](const char* key, int& into) {
        const auto found = read.find(key);
        if (found != read.end() && found->is_number_integer() && *found >= INT32_MIN && *found <= INT32_MAX)
            into = found->get<int>();
    };
    number("commissionRate", commissionRate);
    number("roleMinimumServiceFee", roleMinimumServiceFee);
    number("CbgErrCode", errCode);
    if (const auto found = read.find("CbgErrMsg"); found != read.end() && found->is_string())
        errMsg = found->get<std::string>();
    if (const auto found = read.find("TestEndTime"); found != read.end() && found->is_string())
        testEndTime = common::WholeNumber<int64_t>(found->get<std::string>()).value_or(testEndTime);
}

// ---- Its pages

void CBGMarket::GetTicket(const std::string& params)
{
    Send(CBGTicketReq{params});
}

void CBGMarket::OnTicket(const std::string& ticket, const std::string& params)
{
    if (common::Split(params, '|').front() == "Forbidden")
        return MessageBox::Tell("由于当前账号在宝库存在违规行为，现已被禁用宝库功能，详情请咨询官方客服。");
    const PlayerSelf* const player = PlayerSelf::Get();
    const std::string address =
        CbgPageAddress(UrlsManager::Instance().GetUrlByUrlType(URL_TYPE::CBG_H5), params, ticket,
                       {GameStatus::Instance().m_CurUserName, ServerList::Instance().GetSiteValue("m_AreaID"),
                        player ? std::to_string(player->GetID()) : "", IdCardVerify::Instance().m_AccountId});
    OpenPage(address);
}

void CBGMarket::OpenPage(const std::string& address)
{
    if (GameStatus::Instance().CanOpenUrlWhenExit() || !LeaveGame::m_KwzCannotOpenUrl)
        Tools::OpenUrl(address);
}

// ---- Its web service

void CBGMarket::Ask(std::string_view path, const std::string& tag, const RDWndBase& window,
                    std::function<void(const json& data)> done)
{
    const uint32_t account = GameStatus::Instance().m_CurLoginUserID;
    const int64_t now = UnixTime() * 1000;
    const nlohmann::ordered_json body = {
        {"accountId", account},
        {"unixtime", now},
        {"sign", common::Md5Hex(fmt::format("{}{}{}", account, now, common::CipherKeys::Get("treasure_house.key")))}};
    HttpClientManager::Instance().Post(
        UrlsManager::Instance().GetUrlByUrlType(URL_TYPE::CBG_API) + std::string(path), body.dump(), tag,
        {{"Content-Type", "application/json"}},
        [done = std::move(done)](int code, const std::string&, const std::string&,
                                 const std::optional<std::string>& data) {
            const json answer = json::parse(data.value_or(""), nullptr, false);
            if (code != 200)
                return MessageBox::Tell(fmt::format("请求失败，网络错误({})！", code));
            if (!answer.is_object())
                return MessageBox::Tell("内部错误，请联系管理员。");
            if (!answer.contains("code"))
                return MessageBox::Tell("内部错误1，请联系管理员。");
            if (answer["code"] != 0)
                return MessageBox::Tell(TextOf(answer, "message"));
            if (const auto found = answer.find("data"); found != answer.end() && found->is_object())
                done(*found);
        },
        [asker = WndRef(&window)] { return asker && asker.Get()->IsLiveM(); });
}
