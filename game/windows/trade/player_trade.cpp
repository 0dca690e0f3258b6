#include "game/windows/trade/player_trade.h"

#include "common/text.h"
#include "game/data/language_texts.h"
#include "game/data/quest_tables.h"
#include "game/framework/modules.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/guid_argument.h"
#include "game/net/net_module.h"
#include "game/player/tools.h"
#include "game/protocol/handlers.h"
#include "game/protocol/protocol_tools.h"
#include "game/protocol/trade_messages.h"
#include "game/roles/role_manager.h"
#include "game/stores/call_back_mgr.h"
#include "game/stores/player_requests.h"
#include "game/stores/prompts.h"
#include "game/util/guid_utility.h"
#include "game/windows/trade/item_exchange.h"

using namespace protocol;

namespace {

constexpr int kMostRequests = 3;
constexpr int kGone = 100144, kDead = 100145, kTooFar = 100072, kCancelled = 100064;

TradeP2PDataMgr& Trade()
{
    return TradeP2PDataMgr::Instance();
}

template <class... Values>
void TellScripts(int event, const Values&... values)
{
    GameGUIDataBridge::Instance().OnGameLuaEvent(event, values...);
}

uint64_t SelfID()
{
    return Managers::Role()->GetPlayerSelfID();
}

void Answer(u64 requestor, bool accepts)
{
    Modules::Net()->Send(TradeP2PResponse{requestor, accepts});
}

void Refuse(u64 requestor, const std::string& name)
{
    Prompts::Show(PromptKind::ChatLine, common::FillText(LanguageText(496), {name}));
    Answer(requestor, false);
}

// Puts the request before the player; it waits no more.
void AskPlayer(u64 requestor, const std::string& name)
{
    while (CallBackMgr::Instance().PopNextCallBack(TradeP2PDataMgr::kRequests, std::to_string(requestor)))
        ;
    MessageBox::Ask(
        LanguageText(375) + name + LanguageText(376),
        [=] {
            if (TradeP2PDataMgr::MayTradeWith(requestor, kGone))
                Answer(requestor, true);
            else
                Refuse(requestor, name);
        },
        [=] { Refuse(requestor, name); });
}

void OnRecv_TradeP2PRequestNtf(TradeP2PRequestNtf& ntf)
{
    CallBackMgr& requests = CallBackMgr::Instance();
    const std::string from = std::to_string(ntf.requestor);
    if (!requests.Has(TradeP2PDataMgr::kRequests, from))
        requests.AddCallBack(TradeP2PDataMgr::kRequests, {from, [requestor = ntf.requestor, name = ntf.requestor_name] {
                                                              AskPlayer(requestor, name);
                                                          }});
    if (requests.GetCallBackCount(TradeP2PDataMgr::kRequests) > kMostRequests)
        if (const auto oldest = requests.PopNextCallBack(TradeP2PDataMgr::kRequests))
            Answer(common::WholeNumber<u64>(oldest->_DataFlag).value_or(0), false);
    TellScripts(LUA_EVENT_P2PINVITE, from, ntf.requestor_name);
}

void OnRecv_TradeP2POpenNtf(TradeP2POpenNtf& ntf)
{
    GUIFormManager& forms = GUIFormManager::Instance();
    Trade().self = Trade().target = {};
    forms.ShowClass<ItemExchange>();
    ItemExchange* const window = forms.GetClass<ItemExchange>();
    if (!window)
        return Trade().InterruptTradeP2P();
    for (const char* const inTheWay : {"NpcTalk", "NpcShop", "OtherRoleEquiment"})
        forms.CloseByName(inTheWay);
    if (ntf.requestor == SelfID())
        window->SetTarPlayerInfo(ntf.responsor, ntf.responsor_name);
    else
        window->SetTarPlayerInfo(ntf.requestor, ntf.requestor_name);
}

// Without the window nobody sees what is agreed on: the trade ends.
template <class Ntf>
void OnTrade(void (*show)(ItemExchange& window, const Ntf& ntf))
{
    Handlers::On<Ntf>([show](Ntf& ntf) {
        if (ItemExchange* const window = GUIFormManager::Instance().GetClass<ItemExchange>())
            show(*window, ntf);
        else
            Trade().InterruptTradeP2P();
    });
}

// What is opened anew may be changed: nobody has agreed to it any more.
void ShowLock(ItemExchange& window, const TradeP2PLockNtf& ntf)
{
    TradeP2PDataMgr& trade = Trade();
    const bool isSelf = ntf.player_guid == SelfID(), isLocked = ntf.locked != 0;
    window.Lock(ntf.player_guid, isLocked);
    (isSelf ? trade.self : trade.target).isLocked = isLocked;
    if (!isLocked)
        trade.self.isConfirmed = trade.target.isConfirmed = false;
    TellScripts(LUA_EVENT_P2PLOCK, isSelf ? 1 : 2, int(isLocked));
    if (ItemExchange* const open = GUIFormManager::Instance().GetClass<ItemExchange>())
        open->CanConfirm(trade.self.isLocked && trade.target.isLocked);
}

void ShowConfirmation(ItemExchange& window, const TradeP2PConfirmeNtf& ntf)
{
    const bool isSelf = ntf.player_guid == SelfID();
    (isSelf ? Trade().self : Trade().target).isConfirmed = true;
    window.Confirm(ntf.player_guid);
    if (!isSelf)
        TellScripts(LUA_EVENT_P2PCONFIRM);
}

void OnRecv_TradeP2PCloseNtf(TradeP2PCloseNtf&)
{
    if (Trade().self.isConfirmed && Trade().target.isConfirmed)
        TellScripts(LUA_EVENT_ONP2PTRADEOK);
    else
        Prompts::Show(kCancelled);
    Trade().self = Trade().target = {};
    GUIFormManager::Instance().CloseClass<ItemExchange>();
}

// ---- Scripts

u64 NumberOrNone(std::string_view text)
{
    return common::WholeNumber<u64>(text).value_or(0);
}

void AcceptInvitation(ScriptGuid requestor, int accepts)
{
    CallBackMgr& requests = CallBackMgr::Instance();
    if (!requests.PopNextCallBack(TradeP2PDataMgr::kRequests, std::to_string(requestor)))
        requests.PopNextCallBack(TradeP2PDataMgr::kRequests);
    if (GUIDUtility::IS_PLAYER_GUID(requestor) && Managers::Role()->GetOtherPlayer(requestor, false))
        Modules::Net()->Send(TradeP2PResponse{requestor, u8(accepts)});
    else
        MessageBox::Tell(LanguageText(373));
}

const bool s_trades = PlayerRequests::Trade.Fill([](u64 player) { Trade().DoTradeP2PRequest(player); });

const ClMembers s_scripts = {
    Member("DoTrade", [](TextOrNil player) { Trade().DoTradeP2PRequest(NumberOrNone(player)); }),
    Member("AcceptP2pInvite", AcceptInvitation),
    Member("SetP2pGold", [](ScriptGold gold) { Modules::Net()->Send(TradeP2PGold{gold}); }),
    Member("OnLockP2p", [](int state) { Modules::Net()->Send(TradeP2PLock{u8(state)}); }),
    Member("OnConfirmP2p",
           [] {
               if (Trade().self.isLocked && Trade().target.isLocked)
                   Modules::Net()->Send(TradeP2PConfirme());
           }),
    Member("OnCancelP2p", [] { Modules::Net()->Send(TradeP2PClose()); }),
    Member("GetCallBackCount", [](TextOrNil kind) { return CallBackMgr::Instance().GetCallBackCount(kind); }),
};

} // namespace

void HandlePlayerTradeMessages()
{
    Handlers::On<TradeP2PRequestNtf>(OnRecv_TradeP2PRequestNtf);
    Handlers::On<TradeP2POpenNtf>(OnRecv_TradeP2POpenNtf);
    OnTrade<TradeP2PArrangeNtf64>([](ItemExchange& window, const TradeP2PArrangeNtf64& ntf) { window.Arrange(ntf); });
    OnTrade<TradeP2PGoldNtf>(
        [](ItemExchange& window, const TradeP2PGoldNtf& ntf) { window.SetPlayerGold(ntf.player_guid, ntf.gold); });
    OnTrade<TradeP2PLockNtf>(ShowLock);
    OnTrade<TradeP2PConfirmeNtf>(ShowConfirmation);
    Handlers::On<TradeP2PCloseNtf>(OnRecv_TradeP2PCloseNtf);
}

bool TradeP2PDataMgr::MayTradeWith(uint64_t role, int notThere)
{
    const int32_t distance = Tools::GetPlayerGridDisToSelf(role);
    const int why = !Managers::Role()->FindRole(role)                          ? notThere
                    : !Tools::IsTarAndSelfAlive(role)                          ? kDead
                    : distance == -1 || distance > Tools::MAX_TRADEP2P_GRIDDIS ? kTooFar
                                                                               : 0;
    if (why)
        Prompts::Show(uint32_t(why));
    return why == 0;
}

void TradeP2PDataMgr::DoTradeP2PRequest(uint64_t target)
{
    if (const ItemExchange* const open = GUIFormManager::Instance().GetClass<ItemExchange>())
        return MessageBox::Tell(LanguageText(open->GetTarPlayerGuid() == target ? 379 : 378));
    if (!GUIDUtility::IS_PLAYER_GUID(target) || target == SelfID() || !MayTradeWith(target, kGone))
        return;
    Modules::Net()->Send(TradeP2PRequest{target});
    Prompts::Show(PromptKind::ChatLine, LanguageText(377));
}

void TradeP2PDataMgr::InterruptTradeP2P()
{
    Modules::Net()->Send(TradeP2PClose());
    GUIFormManager::Instance().CloseClass<ItemExchange>();
}
