#include "game/windows/trade/stalls.h"

#include "common/encoding.h"
#include "common/text.h"
#include "game/base/timer_manager.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/data/prohibited_words.h"
#include "game/framework/modules.h"
#include "game/gui/gui_form_manager.h"
#include "game/lua/game_base_bridge.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/net/net_module.h"
#include "game/player/player_self.h"
#include "game/protocol/handlers.h"
#include "game/protocol/trade_messages.h"
#include "game/protocol/tunnel.h"
#include "game/roles/role_manager.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/item_util.h"
#include "game/stores/prompts.h"
#include "game/stores/stalls.h"
#include "game/windows/trade/game_stall.h"
#include "game/windows/trade/visit_stall.h"

#include "ClientGS.pb.h"

#include <algorithm>
#include <span>

using namespace protocol;

namespace {

constexpr size_t kMost = GameStallData::SIZE;
constexpr int kNothingToOffer = 100127;

GUIDataManager& Data()
{
    return GUIDataManager::Instance();
}

GUIFormManager& Forms()
{
    return GUIFormManager::Instance();
}

template <class... Values>
void TellScripts(int event, const Values&... values)
{
    GameGUIDataBridge::Instance().OnGameLuaEvent(event, values...);
}

std::string Cleaned(std::string_view name)
{
    return ProhibitWordCfgMgr::Instance().ReplaceBanChatWord(name);
}

// ---- Who has a stall

// The player's role, or another one in sight; none when he isn't.
Player* Owner(u64 guid)
{
    PlayerSelf* const self = PlayerSelf::Get();
    return self && self->DBID == guid ? self : Managers::Role()->GetOtherPlayer(guid, false);
}

bool IsSelf(u64 guid)
{
    return guid == Managers::Role()->GetPlayerSelfID();
}

std::string NameOf(u64 guid)
{
    constexpr int kSomebody = 355;
    const Player* const player = Owner(guid);
    return player ? player->name() : MultiLanguageManager::Instance().GetText(kSomebody);
}

void CloseVisit(u64 owner)
{
    if (VisitStallNew* const window = Forms().GetClass<VisitStallNew>(); window && window->GetStallGUID() == owner)
        Forms().CloseClass<VisitStallNew>();
}

void OnRecv_TradeStallNtf(TradeStallNtf& ntf)
{
    if (Player* const player = Owner(ntf.player_guid)) {
        player->SetInStallState(true);
        player->StartToStall();
        player->m_StallName = Cleaned(ntf.stall_name);
    }
    if (!IsSelf(ntf.player_guid))
        return;
    if (PlayerSelf* const self = PlayerSelf::Get())
        self->m_ReadyToStall = false;
    Forms().CloseByName("Package");
}

void EndStall(u64 guid)
{
    if (Player* const player = Owner(guid))
        player->SetInStallState(false);
    if (!IsSelf(guid))
        CloseVisit(guid);
}

void OnRecv_TradeStallCloseNtf(TradeStallCloseNtf& ntf)
{
    EndStall(ntf.player_guid);
    if (!IsSelf(ntf.player_guid))
        return;
    if (PlayerSelf* const self = PlayerSelf::Get())
        self->m_ReadyToStall = false;
    Data().m_GameStallData.ClearData();
}

void OnRecv_TradeStallReadyNtf(TradeStallReadyNtf& ntf)
{
    EndStall(ntf.player_guid);
    if (IsSelf(ntf.player_guid)) {
        if (PlayerSelf* const self = PlayerSelf::Get())
            self->m_ReadyToStall = true;
        if (GameStall* const window = Forms().GetClass<GameStall>()) {
            window->ClearSoldOutItem();
            std::erase_if(Data().m_StallSellData, [](const StallSellData& good) {
                return good.ItemGUID != 0 && !GameItemData::Instance().GetItemInfoByIDNoTemp(good.ItemGUID);
            });
        } else {
            Forms().ShowByName("Package");
            Stalls::ShowOwn();
        }
    }
    TellScripts(LUA_EVENT_STALLREADYNTF, std::to_string(ntf.player_guid));
}

// ---- What a stall has

void OnRecv_TradeStallQueryNtf(TradeStallQueryNtf64& ntf)
{
    const std::string name = Cleaned(ntf.stall_name);
    StallVisitData& visit = Data().m_StallVisitData;
    visit.PlayerGUID = ntf.player_guid;
    visit.StallName = name;
    visit.SellData.clear();
    for (size_t i = 0; i < std::min(ntf.item_info.size(), kMost); ++i) {
        ItemUtil::CheckEquipPropName(ntf.item_info[i]);
        StallVisitData::Sale& good = visit.SellData.emplace_back();
        good.ItemGUID = ntf.item_info[i].guid;
        good.ItemPrice = i < ntf.item_prices.size() ? u64(ntf.item_prices[i]) : 0;
        good.PriceType = i < ntf.price_types.size() ? ntf.price_types[i] : 0;
        good.Item = ntf.item_info[i];
    }
    Forms().ShowClass<VisitStallNew>();
    if (VisitStallNew* const window = Forms().GetClass<VisitStallNew>())
        window->ShowStall(visit);
    TellScripts(LUA_EVENT_STALLSELLQUERY, ntf.player_guid, name);
}

void OnRecv_TradeStallQueryBuyGoodsNtf(TradeStallQueryBuyGoodsNtf& ntf)
{
    std::vector<StallBuyData>& wishes = Data().m_StallVisitData.BuyData;
    wishes.clear();
    for (size_t i = 0; i < std::min(ntf.item_ids.size(), kMost); ++i)
        wishes.push_back({ntf.item_ids[i], ntf.item_nums[i], ntf.price_types[i], ntf.item_prices[i], 0});
    TellScripts(LUA_EVENT_STALLBUYQUERY, ntf.player_guid);
}

// ---- What is sold and bought

enum LogKind : int { STALL_LOG_BUY = 1, STALL_LOG_SELL };

template <class Ntf>
void Log(LogKind kind, u64 partner, const Ntf& ntf, const ItemDB& row)
{
    constexpr int kTexts[][3] = {{526, 527, 541}, {493, 494, 540}}; // for gold, ingots and points
    const std::string name = NameOf(partner);
    int64_t sum = 0;
    if (__builtin_mul_overflow(int64_t(ntf.price), int64_t(ntf.item_amount), &sum))
        sum = std::numeric_limits<int64_t>::max();
    std::string line = GameBaseBridge::GetCustomStallLog(int(kind), name, int64_t(ntf.item_amount), row.Name,
                                                         int64_t(ntf.price), int(ntf.price_type));
    if (line.empty())
        line = common::FillText(MultiLanguageManager::Instance().GetText(
                                    kTexts[kind - 1][ntf.price_type == 1 || ntf.price_type == 2 ? ntf.price_type : 0]),
                                {name, ntf.item_amount, row.Name, sum});
    GameStallLog::Instance().AddStallLog(std::move(line));
}

u16 Without(int64_t amount, u16 sold)
{
    return u16(std::max<int64_t>(amount - sold, 0));
}

void OnBought(const TradeStallBuyNtf& ntf, const ItemDB* row)
{
    GameItemData& store = GameItemData::Instance();
    if (const ITEM_INFO_64* const shown = store.GetTempItemInfoByID(ntf.item_guid)) {
        store.ChangeTempItem(ntf.item_guid, item_att_amount, Without(shown->amount, ntf.item_amount));
        if (VisitStallNew* const window = Forms().GetClass<VisitStallNew>())
            window->OnItemAttrChange();
    }
    auto& goods = Data().m_StallVisitData.SellData;
    const auto good = std::ranges::find(goods, ntf.item_guid, &StallVisitData::Sale::ItemGUID);
    if (good != goods.end())
        good->Item.amount = Without(good->Item.amount, ntf.item_amount);
    if (row)
        TellScripts(LUA_EVENT_STALLSELL, NameOf(ntf.buyer_guid), int(ntf.item_amount), row->Name);
}

void OnSold(const TradeStallBuyNtf& ntf, const ItemDB* row)
{
    for (ItemGUIDataCL& slot : Data().m_GameStallData.Data)
        if (slot.ItemGUID == ntf.item_guid) {
            slot.ItemCount = Without(slot.ItemCount, ntf.item_amount);
            break;
        }
    if (!row)
        return;
    Log(STALL_LOG_SELL, ntf.buyer_guid, ntf, *row);
    TellScripts(LUA_EVENT_STALLSELL, NameOf(ntf.buyer_guid), int(ntf.item_amount), row->Name);
}

void OnRecv_TradeStallBuyNtf(TradeStallBuyNtf& ntf)
{
    const ItemDB* const row = ItemDBMgr::Instance().Get(ntf.item_id);
    if (IsSelf(ntf.buyer_guid))
        OnBought(ntf, row);
    else if (IsSelf(ntf.seller_guid))
        OnSold(ntf, row);
}

// Somebody has brought what a stall wishes to buy.
void OnRecv_TradeStallSellNtf(TradeStallSellNtf& ntf)
{
    const bool isOwn = IsSelf(ntf.buyer_guid);
    auto& wishes = isOwn ? Data().m_StallBuyData : Data().m_StallVisitData.BuyData;
    const auto wish = std::ranges::find(wishes, ntf.item_id, &StallBuyData::ID);
    if (wish != wishes.end())
        wish->CurNum = std::min(wish->CurNum + ntf.item_amount, wish->Count);
    if (const ItemDB* const row = isOwn ? ItemDBMgr::Instance().Get(ntf.item_id) : nullptr)
        Log(STALL_LOG_BUY, ntf.seller_guid, ntf, *row);
    TellScripts(LUA_EVENT_STALLSELLNTF, ntf.buyer_guid, ntf.seller_guid, ntf.item_guid, int(ntf.item_id),
                int(ntf.item_amount), int(ntf.price_type), ntf.price);
}

// As it was when the player played last.
void OnRecv_StallInfoNtf(const pb::ClientGS::StallInfoNtf& ntf)
{
    PlayerSelf* const self = PlayerSelf::Get();
    if (!self)
        return;
    self->m_StallName = OwnStall::m_SelfStallName = Cleaned(ntf.stall_name());
    Data().m_StallSellData.clear();
    for (const auto& good : ntf.item_info())
        Data().m_StallSellData.push_back({good.item_guid(), u64(good.item_price()), good.price_type(), 0});
    Data().m_StallBuyData.clear();
    for (const auto& wish : ntf.buy_item_info())
        Data().m_StallBuyData.push_back({wish.id(), wish.amount(), wish.price_type(), wish.price(), 0});
}

void Query(uint64_t owner, bool forced)
{
    constexpr uint32_t kPause = 1001;
    static uint32_t s_last = 0;
    const uint32_t now = TimerManager::Instance().g_curTime;
    if (!forced && s_last != 0 && now - s_last < kPause)
        return;
    s_last = now;
    Modules::Net()->Send(TradeStallQuery{owner});
}

const bool s_fillsQuery = Stalls::Query.Fill(Query) && Stalls::ShowOwn.Fill([] {
    if (GameStall* const open = Forms().GetClass<GameStall>())
        open->ClearSoldOutItem();
    else
        Forms().ShowClass<GameStall>();
});

// The goods stay known by their numbers when they have left the bag.
Owned<Owner::Role, std::vector<u64>> s_offered;

void KeepInMind(u64 guid)
{
    GameItemData& store = GameItemData::Instance();
    const ITEM_INFO_64* const own = store.GetItemInfoByIDNoTemp(guid);
    if (!own)
        return;
    ITEM_INFO_64 item = *own;
    if (const std::optional<uint32_t> since = store.GetItemTime(guid))
        item.life -= std::min(item.life, (TimerManager::Instance().g_curTime - *since) / 1000);
    store.AddTempItem(std::move(item));
    s_offered.push_back(guid);
}

void ForgetGoods()
{
    for (const u64 guid : s_offered)
        GameItemData::Instance().DelTempItem(guid);
    s_offered.clear();
}

// What was bought already is wished for no more.
void SettleWishes()
{
    for (StallBuyData& wish : Data().m_StallBuyData)
        wish.Count -= std::min(wish.Count, std::exchange(wish.CurNum, 0));
    std::erase_if(Data().m_StallBuyData, [](const StallBuyData& wish) { return wish.Count == 0; });
}

} // namespace

void HandleStallMessages()
{
    Handlers::On<TradeStallNtf>(OnRecv_TradeStallNtf);
    Handlers::On<TradeStallCloseNtf>(OnRecv_TradeStallCloseNtf);
    Handlers::On<TradeStallReadyNtf>(OnRecv_TradeStallReadyNtf);
    Handlers::On<TradeStallQueryNtf64>(OnRecv_TradeStallQueryNtf);
    Handlers::On<TradeStallQueryBuyGoodsNtf>(OnRecv_TradeStallQueryBuyGoodsNtf);
    Handlers::On<TradeStallBuyNtf>(OnRecv_TradeStallBuyNtf);
    Handlers::On<TradeStallSellNtf>(OnRecv_TradeStallSellNtf);
    Tunnel::On<pb::ClientGS::StallInfoNtf>(OnRecv_StallInfoNtf);
}

bool OwnStall::IsSelling()
{
    return ItemOwner::Player && ItemOwner::Player->IsInStall();
}

bool OwnStall::IsReady()
{
    const PlayerSelf* const self = PlayerSelf::Get();
    return self && self->m_ReadyToStall;
}

bool OwnStall::StartAs(const std::string& name, const std::vector<StallItemData>& goods)
{
    constexpr int kNoName = 100128, kBadName = 41;
    if (!name.empty() && !ProhibitWordCfgMgr::Instance().IsBanAccountWordRegex(name))
        return Start(Cleaned(name), goods);
    Prompts::Show(name.empty() ? kNoName : kBadName);
    return false;
}

bool OwnStall::Start(std::string_view name, const std::vector<StallItemData>& goods)
{
    constexpr size_t kLongestName = 30;
    SettleWishes();
    const std::vector<StallBuyData>& wishes = Data().m_StallBuyData;
    if (goods.empty() && wishes.empty()) {
        Prompts::Show(kNothingToOffer);
        return false;
    }
    ForgetGoods();
    TradeStall stall;
    m_SelfStallName = stall.stall_name = common::Utf16Prefix(name, kLongestName);
    for (const StallItemData& good : std::span(goods).first(std::min(goods.size(), kMost))) {
        stall.item_guids.push_back(good.ItemGUID);
        stall.price_types.push_back(u8(good.PriceType));
        stall.item_prices.push_back(i64(good.ItemPrice));
        KeepInMind(good.ItemGUID);
    }
    SetCounts(stall);
    Modules::Net()->Send(stall);
    TradeStallSetBuyList list;
    for (const StallBuyData& wish : std::span(wishes).first(std::min(wishes.size(), kMost))) {
        list.item_ids.push_back(u16(wish.ID));
        list.item_nums.push_back(u16(wish.Count));
        list.price_types.push_back(u8(wish.Type));
        list.item_prices.push_back(wish.Price);
    }
    SetCounts(list);
    if (list.buy_num > 0)
        Modules::Net()->Send(list);
    return true;
}

void OwnStall::Close()
{
    if (PlayerSelf* const self = PlayerSelf::Get())
        self->m_ReadyToStall = false;
    Modules::Net()->Send(TradeStallClose());
}
