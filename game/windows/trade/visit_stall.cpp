#include "game/windows/trade/visit_stall.h"

#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/data/quest_tables.h"
#include "game/framework/modules.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_module.h"
#include "game/overhead/scene_player_stall_title.h"
#include "game/player/player_self.h"
#include "game/protocol/trade_messages.h"
#include "game/roles/role_manager.h"
#include "game/stores/chat_data.h"
#include "game/stores/chat_sending.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/prompts.h"
#include "game/stores/stalls.h"
#include "game/windows/trade/bulk_buy.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

const bool s_watched = ScenePlayerStallTitle::IsTakenCareOf.Fill([](uint64_t player) {
    const auto& watched = GUIDataManager::Instance().m_StallTakeCare;
    const auto found = watched.find(player);
    return found != watched.end() && found->second;
});

const bool s_knowsVisitStallNew = GUIFormManager::Know<VisitStallNew>();

std::string In(const char* name, int place)
{
    return "ItemList\\" + (name + std::to_string(place));
}

} // namespace

VisitStallNew::VisitStallNew(const std::string& ID) : TradeDialog(ID)
{
    OnChildUp("Buy", [this] { Buy(); });
    OnChildUp("PrivateChat", [this] {
        if (const Role* const owner = Managers::Role()->FindRole(m_MasterGUID))
            ChatSending::StartPrivateChat(owner->name());
    });
    OnChildUp("TakeCare", [this] { TakeCare(); });
    OnChildUp("PrevBtn", [this] { GoToStall(-1, "PrevBtn"); });
    OnChildUp("NextBtn", [this] { GoToStall(1, "NextBtn"); });
    OnChildUp("SubCountButton", [this] { SetCount(m_BuyCount - 1); });
    OnChildUp("AddCountButton", [this] { SetCount(m_BuyCount + 1); });
    EnableChild("StallName", false);
    if (auto* const amount = Part<RDWndEdit>("AmountEdit")) {
        amount->SetBNumber(true);
        amount->SetEventM(str_change, [this](EventDataD&) {
            if (m_SelectItemIdx >= 0 && NumberOf("AmountEdit") != m_BuyCount)
                SetCount(NumberOf("AmountEdit"));
        });
    }
    for (int place = 0; place < kPlaces; ++place) {
        for (const char* const control : {"Item", "ItemBtn"}) {
            OnChildUp(In(control, place), [this, place] { Select(place); });
            ShowChild(In(control, place), false);
        }
        if (auto* const cell = Part<RDWndItemCtrl>(In("Item", place))) {
            cell->m_LDBButtonUse = cell->m_RButtonUse = cell->m_ShowTips = false;
            cell->SetItemInfo(&m_goods[size_t(place)]);
        }
    }
}

void VisitStallNew::OnDestroy()
{
    ForgetGoods();
    TradeDialog::OnDestroy();
}

void VisitStallNew::UpDatedataM()
{
    if (m_MasterGUID != 0 && !Managers::Role()->FindRole(m_MasterGUID))
        return CloseM();
    if (AsksAnew() && m_MasterGUID != 0)
        Stalls::Query(m_MasterGUID, true);
    const Player* const next = m_nextGUID ? Managers::Role()->GetOtherPlayer(m_nextGUID, false) : nullptr;
    if (m_nextGUID != 0 && !(next && next->GetInStallState())) { // it has closed, and won't answer
        m_nextGUID = 0;
        UpdatePrevAndNextBtn();
    }
    const auto& watched = GUIDataManager::Instance().m_StallTakeCare;
    const auto found = watched.find(m_MasterGUID);
    SetChildText("TakeCare", LanguageText(found != watched.end() && found->second ? 84 : 83));
    const PlayerSelf* const self = PlayerSelf::Get();
    SetChildText("YinLiang", std::to_string(self ? self->GetProperty(protocol::role_gold) : 0));
    SetChildText("YuanBao", std::to_string(self ? self->GetProperty(protocol::role_ingot) : 0));
    TradeDialog::UpDatedataM();
}

// ---- Goods

std::string VisitStallNew::PriceText(const ItemGUIData& good, uint64_t count) const
{
    return fmt::format("{} {}", LanguageText(good.ItemPriceType == 0 ? 437 : 438), good.ItemPrice * count);
}

void VisitStallNew::ForgetGoods()
{
    for (int place = 0; place < m_ItemCount; ++place)
        GameItemData::Instance().DelTempItem(m_goods[size_t(place)].ItemGUID);
    for (ItemGUIDataCL& slot : m_goods)
        slot.ClearData();
    m_ItemCount = 0;
}

void VisitStallNew::ShowStall(const StallVisitData& stall)
{
    ForgetGoods();
    m_MasterGUID = stall.PlayerGUID;
    m_nextGUID = 0;
    const Player* const owner = Managers::Role()->GetOtherPlayer(m_MasterGUID, false);
    SetChildText("StallName", stall.StallName);
    SetChildText("Edit0", owner ? owner->name() : "");
    m_ItemCount = int(std::min(stall.SellData.size(), m_goods.size()));
    for (int place = 0; place < m_ItemCount; ++place) {
        const StallVisitData::Sale& good = stall.SellData[size_t(place)];
        ItemGUIDataCL& slot = m_goods[size_t(place)];
        slot.ItemPos = GameStallData::VISITSTALL_STARTPOS + place;
        Fill(slot, good.Item);
        slot.ItemPrice = good.ItemPrice;
        slot.ItemPriceType = good.PriceType;
        protocol::ITEM_INFO_64 item = good.Item;
        item.site = 0;
        GameItemData::Instance().AddTempItem(std::move(item)); // its tip shows all of it
    }
    for (int place = 0; place < kPlaces; ++place)
        ShowGood(place);
    Select(-1);
    UpdatePrevAndNextBtn();
}

void VisitStallNew::ShowGood(int place)
{
    constexpr int kSoldOut = 31;
    const ItemGUIDataCL& slot = m_goods[size_t(place)];
    for (const char* const control : {"Item", "ItemBtn", "Name", "Price"})
        ShowChild(In(control, place), place < m_ItemCount);
    const ItemDB* const row = ItemDBMgr::Instance().Get(uint16_t(slot.ItemID));
    SetChildText(In("Name", place), place < m_ItemCount && row ? row->Name : "");
    SetChildText(In("Price", place), place >= m_ItemCount ? ""
                                     : slot.ItemCount < 1 ? LanguageText(kSoldOut)
                                                          : PriceText(slot, slot.ItemCount));
}

void VisitStallNew::OnItemAttrChange()
{
    for (int place = 0; place < m_ItemCount; ++place)
        if (const auto* const item = GameItemData::Instance().GetTempItemInfoByID(m_goods[size_t(place)].ItemGUID)) {
            m_goods[size_t(place)].ItemCount = item->amount;
            ShowGood(place);
        }
    if (m_SelectItemIdx >= 0)
        SetCount(m_BuyCount);
}

// ---- The chosen one

void VisitStallNew::Select(int place)
{
    m_SelectItemIdx = place < m_ItemCount ? place : -1;
    for (int i = 0; i < kPlaces; ++i)
        if (auto* const cell = Part<RDWndItemCtrl>(In("Item", i)))
            cell->SetSelect(i == m_SelectItemIdx);
    if (m_SelectItemIdx >= 0)
        ShowItemIn("GUITipPanel", m_goods[size_t(m_SelectItemIdx)]);
    else
        ShowChild("GUITipPanel", false);
    SetCount(1);
}

// From 1 to what there is.
void VisitStallNew::SetCount(uint64_t count)
{
    const uint64_t most = m_SelectItemIdx >= 0 ? m_goods[size_t(m_SelectItemIdx)].ItemCount : 1;
    m_BuyCount = std::clamp<uint64_t>(count, 1, std::max<uint64_t>(most, 1));
    SetChildText("AmountEdit", std::to_string(m_BuyCount));
    UpdataItemPrice();
}

void VisitStallNew::UpdataItemPrice() const
{
    const ItemGUIDataCL* const good = m_SelectItemIdx >= 0 ? &m_goods[size_t(m_SelectItemIdx)] : nullptr;
    SetChildText("Price", good ? PriceText(*good, 1) : "");
    SetChildText("TotalPrice", good ? PriceText(*good, m_BuyCount) : "");
}

// The question is about this thing at this price. When it costs something else by the time of the answer, nothing is
// bought.
void VisitStallNew::Buy()
{
    if (m_SelectItemIdx < 0)
        return;
    const ItemGUIDataCL& good = m_goods[size_t(m_SelectItemIdx)];
    if (good.ItemCount == 0)
        return MessageBox::Tell(LanguageText(86));
    if (GameItemData::Instance().IsItemTimeOut(good.ItemGUID))
        return MessageBox::Tell(LanguageText(85));
    const uint64_t amount = good.ItemCount == 1 ? 1 : m_BuyCount;
    Ask(fmt::format("{}#COLORCOLOR_GOLD#{}{}#COLOREND#{}", LanguageText(439), amount * good.ItemPrice,
                    LanguageText(good.ItemPriceType == 0 ? 437 : 438), LanguageText(440)),
        [this, owner = m_MasterGUID, guid = good.ItemGUID, price = good.ItemPrice, type = good.ItemPriceType, amount] {
            const auto same = std::ranges::find(m_goods, guid, &ItemGUIDataCL::ItemGUID);
            if (owner != m_MasterGUID || same == m_goods.end() || same->ItemPrice != price ||
                same->ItemPriceType != type || same->ItemCount < amount)
                return TellChanged();
            if (GameMallBulkBuy::MayPay())
                Modules::Net()->Send(protocol::TradeStallBuy{owner, guid, uint16_t(amount)});
        });
}

// ---- The stalls beside it

// From the left of the back row on.
std::vector<Player*> VisitStallNew::StallsInView()
{
    std::vector<Player*> stalls;
    std::ranges::copy_if(Managers::Role()->GetNearbyPlayers(), std::back_inserter(stalls), &Player::GetInStallState);
    std::ranges::stable_sort(stalls, {},
                             [](const Player* player) { return std::pair(-player->Tile.z, player->Tile.x); });
    return stalls;
}

void VisitStallNew::UpdatePrevAndNextBtn() const
{
    const std::vector<Player*> stalls = StallsInView();
    const auto at = std::ranges::find(stalls, m_MasterGUID, &Player::DBID) - stalls.begin();
    const bool isThere = size_t(at) < stalls.size();
    EnableChild("PrevBtn", isThere && at > 0);
    EnableChild("NextBtn", isThere ? size_t(at) + 1 < stalls.size() : !stalls.empty());
}

void VisitStallNew::GoToStall(int step, const char* button)
{
    const std::vector<Player*> stalls = StallsInView();
    const auto at = std::ranges::find(stalls, m_MasterGUID, &Player::DBID) - stalls.begin();
    const auto next = at + step;
    if (size_t(at) >= stalls.size() || next < 0 || size_t(next) >= stalls.size()) {
        EnableChild(button, false);
        return Prompts::Show(PromptKind::ChatLine, "摊位不存在或已超出查看范围");
    }
    m_nextGUID = stalls[size_t(next)]->DBID;
    Stalls::Query(m_nextGUID, true);
    EnableChild("PrevBtn", false); // until it answers
    EnableChild("NextBtn", false);
}

void VisitStallNew::TakeCare()
{
    bool& isWatched = GUIDataManager::Instance().m_StallTakeCare[m_MasterGUID];
    isWatched = !isWatched;
}
