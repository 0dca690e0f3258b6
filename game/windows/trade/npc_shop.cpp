#include "game/windows/trade/npc_shop.h"

#include "common/text.h"
#include "game/cells/wnd_item_ctrl.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/framework/modules.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/controls/wnd_slider.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/gui/window_script.h"
#include "game/net/net_module.h"
#include "game/player/player_self.h"
#include "game/stores/game_item_data.h"
#include "game/stores/npc_shops.h"
#include "game/windows/trade/bulk_buy.h"

#include <fmt/format.h>

#include <algorithm>

using namespace protocol;

namespace {

constexpr uint64_t kFirst = 110000; // goods have numbers like things, from here on
constexpr int kMost = 480;
constexpr const char* kBulk = "NpcShopBulkBuy";

NpcShop* Open()
{
    return GUIFormManager::Instance().GetClass<NpcShop>();
}

const bool s_fillsShow = GUIFormManager::Know<NpcShop>() && NpcShops::Show.Fill([](const TradeNpcShopNtf& goods) {
    GUIFormManager::Instance().ShowClass<NpcShop>();
    if (NpcShop* const shop = Open())
        shop->SetGoods(goods);
}) && NpcShops::SetStock.Fill([](const TradeNpcShopNumNtf& stock) {
    if (NpcShop* const shop = Open())
        shop->SetStock(stock);
}) && NpcShops::ShowPieces.Fill([](const TaobaoNpcShopAck64& pieces) {
    if (NpcShop* const shop = Open())
        shop->SetPieces(pieces);
});

} // namespace

NpcShop::NpcShop(const std::string& ID) : RDWndBase(ID, UIManager::The().GetDeskTopM())
{
    GuiCalls::Play2D("Sound/UI/mianbantanchu");
    OpenWindowScript(*this, "NpcShop");
    OnChildUp("Close", [this] { CloseM(); });
    OnChildUp("ShopPage", [this] { OpenTab(false); });
    OnChildUp("TaobaoPage", [this] { OpenTab(true); });
    OnChildUp("PageLeft", [this] { ShowPage(m_CurPageIdx - 1); });
    OnChildUp("PageRight", [this] { ShowPage(m_CurPageIdx + 1); });
    OnChildUp("GoldBuy", [this] { Buy(1, false); });
    OnChildUp("BindGoldBuy", [this] { Buy(1, true); });
    OnChildUp("buyGold_Btn", [this] { Buy(Amount(), false); });
    OnChildUp("buyBindGold_Btn", [this] { Buy(Amount(), true); });
    OnChildUp("GoldBulkBuy", [this] { BuyMany(false); });
    OnChildUp("BindGoldBulkBuy", [this] { BuyMany(true); });
    OnChildUp("increaseBtn", [this] { SetAmount(Amount() + 1); });
    OnChildUp("decreaseBtn", [this] { SetAmount(Amount() - 1); });
    if (auto* const slide = Part<RDWndSlider>("slide")) {
        const auto follow = [this, slide](EventDataD&) { SetAmount(slide->GetPercent()); };
        slide->SetOnLButtonUp(follow);
        slide->SetEventM(mouse_move, follow);
    }
    for (const char* const text : {"PageEdit", "GlodEdit", "BindGlodEdit"})
        EnableChild(text, false);
    for (int place = 0; place < kPage; ++place)
        for (const char* const part : {"ItemBtn", "Item", "Image"})
            if (RDWndBase* const control = Entry(part, place))
                control->SetOnLButtonUp([this, place](EventDataD&) {
                    Select(place);
                    m_bought = {}; // what he pays for next is something else
                });
    UpdataRoleProperty();
}

void NpcShop::OnDestroy()
{
    ForgetPieces();
    GuiCalls::Play2D("Sound/UI/guanbi");
    RDWndBase::OnDestroy();
}

void NpcShop::UpDatedataM()
{
    GUIFormManager::Instance().CloseByName("NpcTalk"); // who sells has said enough
    RDWndBase::UpDatedataM();
}

void NpcShop::UpdataRoleProperty()
{
    const PlayerSelf* const player = PlayerSelf::Get();
    for (const auto& [name, money] : {std::pair("GlodEdit", role_gold), {"BindGlodEdit", role_bind_gold}})
        SetChildText(name, std::to_string(player ? player->GetProperty(money) : 0));
}

// ---- Goods

void NpcShop::SetGoods(const TradeNpcShopNtf& goods)
{
    m_ShopID = goods.shop_id;
    m_goods.clear();
    for (const SHOP_ITEM_INFO& one : goods.item_list) {
        const ItemDB* const row = ItemDBMgr::Instance().Get(one.id);
        m_goods.emplace_back();
        if (!row || m_goods.size() > size_t(kMost))
            continue;
        m_goods.back() = std::make_unique<Good>();
        Good& good = *m_goods.back();
        good.slot.ItemGUID = kFirst + m_goods.size() - 1;
        good.slot.ItemPos = int(good.slot.ItemGUID);
        good.slot.ItemID = one.id;
        good.slot.ItemCount = one.num;
        good.slot.ImageID = row->Icon;
        good.slot.Invalidate = true;
        good.price = one.value;
        good.index = one.index;
    }
    if (const uint32_t picture = ShopDBMgr::Instance().PictureOf(uint16_t(m_ShopID)))
        if (RDWndBase* const title = FindChildM("TitleImage")) {
            title->SetEnableM(false);
            title->SetImageID(picture);
        }
    OpenTab(false);
}

void NpcShop::SetStock(const TradeNpcShopNumNtf& stock)
{
    if (stock.shop_id != m_ShopID && !m_isPieces) // beside the pieces it may name another one
        return;
    for (const std::unique_ptr<Good>& good : m_goods)
        if (good && good->index == stock.item_index)
            good->slot.ItemCount = stock.item_amount;
}

void NpcShop::AskForPieces(int first)
{
    TaobaoNpcShopReq request;
    request.shop_id = u16(m_ShopID);
    request.item_index = u8(first);
    request.item_count = kPage;
    Modules::Net()->Send(request);
}

void NpcShop::SetPieces(const TaobaoNpcShopAck64& pieces)
{
    if (pieces.shop_id != m_ShopID)
        return;
    if (pieces.total_count != 0 && pieces.item_list.empty()) { // behind the last one
        m_CurPageIdx = 0;
        return AskForPieces(0);
    }
    if (pieces.item_index / kPage != m_CurPageIdx)
        return;
    const bool isSamePage = m_isPieces && pieces.item_index == m_ItemIndex;
    const Good* const before = Selected();
    const uint64_t chosen = before ? before->slot.ItemGUID : 0;
    ForgetPieces();
    m_TotalCount = pieces.total_count;
    m_ItemIndex = pieces.item_index;
    for (const TAOBAO_ITEM_INFO_64& one : pieces.item_list) {
        const ItemDB* const row = ItemDBMgr::Instance().Get(one.item.id);
        if (m_pieces.size() >= size_t(kPage))
            break;
        m_pieces.emplace_back();
        if (!row)
            continue;
        GameItemData::Instance().AddTempItem(one.item); // its cell shows all of it
        m_pieces.back() = std::make_unique<Good>();
        Good& good = *m_pieces.back();
        good.slot.ItemGUID = one.item.guid;
        good.slot.ItemID = one.item.id;
        good.slot.ItemCount = one.item.amount;
        good.slot.ImageID = row->Icon;
        good.slot.Invalidate = true;
        good.price = one.value;
        good.index = int(m_pieces.size()) - 1;
    }
    m_isPieces = true;
    ShowList();
    if (!isSamePage)
        return;
    // Another press buys nothing that nobody chose.
    const auto same =
        std::ranges::find_if(m_pieces, [&](const auto& good) { return good && good->slot.ItemGUID == chosen; });
    Select(same == m_pieces.end() ? -1 : int(same - m_pieces.begin()));
}

void NpcShop::ForgetPieces()
{
    for (const std::unique_ptr<Good>& good : m_pieces)
        if (good)
            GameItemData::Instance().DelTempItem(good->slot.ItemGUID);
    m_pieces.clear();
}

// ---- The list

int NpcShop::PageCount() const
{
    return ((m_isPieces ? m_TotalCount : int(m_goods.size())) + kPage - 1) / kPage;
}

// The page with the pieces opens when they are there.
void NpcShop::OpenTab(bool isPieces)
{
    m_CurPageIdx = 0;
    if (isPieces)
        return AskForPieces(0);
    m_isPieces = false;
    ForgetPieces();
    ShowList();
}

void NpcShop::ShowPage(int page)
{
    if (page < 0 || page >= PageCount())
        return;
    m_CurPageIdx = page;
    m_isPieces ? AskForPieces(page * kPage) : ShowList();
}

// Layouts have one page of controls.
RDWndBase* NpcShop::Entry(const char* part, int place) const
{
    const RDWndBase* const list = FindChildM("ItemList");
    return (list ? list : this)->FindChildM(part + std::to_string(place));
}

void NpcShop::ShowList()
{
    const Goods& goods = m_isPieces ? m_pieces : m_goods;
    const int first = m_isPieces ? 0 : m_CurPageIdx * kPage, pages = PageCount();
    for (int place = 0; place < kPage; ++place) {
        Good* const good = size_t(first + place) < goods.size() ? goods[size_t(first + place)].get() : nullptr;
        const ItemDB* const row = good ? ItemDBMgr::Instance().Get(uint16_t(good->slot.ItemID)) : nullptr;
        const std::pair<const char*, std::string> texts[] = {{"Name", row ? row->Name : ""},
                                                             {"Level", row ? fmt::format("Lv.{}", row->Level) : ""},
                                                             {"Price", good ? std::to_string(good->price) : ""}};
        for (const auto& [part, text] : texts)
            if (RDWndBase* const control = Entry(part, place)) {
                control->SetVisibleM(good);
                control->SetTextM(text);
            }
        for (const char* const part : {"ItemBtn", "Item", "lineImg", "JBPrice"})
            if (RDWndBase* const control = Entry(part, place))
                control->SetVisibleM(good);
        if (auto* const cell = dynamic_cast<RDWndItemCtrl*>(Entry("Item", place)))
            cell->SetItemInfo(good ? &good->slot : nullptr);
    }
    for (const auto& [tab, isActive] : {std::pair("ShopPage", !m_isPieces), {"TaobaoPage", m_isPieces}})
        if (auto* const button = Part<RDWndButton>(tab))
            button->SetIsActivePageBtn(isActive);
    SetChildText("PageEdit", fmt::format("{} / {}", pages ? m_CurPageIdx + 1 : 0, pages));
    for (const auto& [name, isEnabled] : {std::pair("PageLeft", m_CurPageIdx > 0),
                                          {"PageRight", m_CurPageIdx + 1 < pages},
                                          {"BindGoldBuy", !m_isPieces},
                                          {"BindGoldBulkBuy", !m_isPieces},
                                          {"GoldBulkBuy", !m_isPieces},
                                          {"buyBindGold_Btn", !m_isPieces}})
        EnableChild(name, isEnabled);
    Select(0);
}

// ---- The chosen one

void NpcShop::Select(int place)
{
    m_SelectIdx = place + (m_isPieces ? 0 : m_CurPageIdx * kPage);
    Good* const good = Selected();
    const ItemDB* const row = good ? ItemDBMgr::Instance().Get(uint16_t(good->slot.ItemID)) : nullptr;
    SetChildText("name", row ? row->Name : "");
    if (auto* const info = Part<RDWndRichEdit>("info")) {
        info->Clear();
        info->AppendString(row ? row->Desc : "");
    }
    if (RDWndBase* const price = FindChildM("price"))
        price->SetTextM(good ? std::to_string(good->price) : "");
    if (auto* const cell = Part<RDWndItemCtrl>("itemCtrl"))
        cell->SetItemInfo(good ? &good->slot : nullptr);
    MarkSelected(place);
    SetAmount(1);
}

// Looks with a picture behind each entry show there which one is chosen.
void NpcShop::MarkSelected(int place)
{
    constexpr const char* kMark = "Selected";
    constexpr int64_t kPicture = 1901040008;
    const RDWndBase* const back = FindChildM("Image" + std::to_string(place));
    RDWndBase* mark = FindChildM(kMark);
    if (mark)
        mark->SetVisibleM(back && Selected());
    if (!back)
        return;
    if (!mark) {
        mark = new RDWndImage(kMark, this, kPicture, 0, 0);
        mark->SetCanRevMsg(false);
    }
    mark->SetPosM(back->GetPosM().x, back->GetPosM().y);
    mark->SetVisibleM(Selected());
}

NpcShop::Good* NpcShop::Selected()
{
    const Goods& goods = m_isPieces ? m_pieces : m_goods;
    return m_SelectIdx >= 0 && size_t(m_SelectIdx) < goods.size() ? goods[size_t(m_SelectIdx)].get() : nullptr;
}

void NpcShop::SetAmount(int amount)
{
    constexpr int kMostAtOnce = 100;
    amount = std::clamp(amount, 1, kMostAtOnce);
    const Good* const good = Selected();
    if (auto* const slide = Part<RDWndSlider>("slide"))
        slide->SetPercent(amount);
    SetChildText("amount", std::to_string(amount));
    SetChildText("totalPrice", good ? std::to_string(uint64_t(amount) * good->price) : "");
}

int NpcShop::Amount() const
{
    const RDWndBase* const text = FindChildM("amount");
    return text ? common::WholeNumber<int>(text->GetTextM()).value_or(0) : 1;
}

void NpcShop::Buy(int amount, bool isBound)
{
    const Good* const good = Selected();
    if (!good)
        return MessageBox::Tell(MultiLanguageManager::Instance().GetText(125));
    if (amount < 1 || (m_isPieces && isBound) || !m_bought.IsOver() || !GameMallBulkBuy::MayPay())
        return;
    m_bought.BeginAtFinger(m_isPieces ? FirstGlance::kLasts : 200); // of goods he may want as many as he taps
    if (m_isPieces) {
        TaobaoNpcBuy request;
        request.shop_id = u16(m_ShopID);
        request.item_guid = good->slot.ItemGUID;
        Modules::Net()->Send(request);
        return AskForPieces(m_ItemIndex); // it is gone from there
    }
    TradeNpcBuy request;
    request.shop_id = u16(m_ShopID);
    request.item_index = u16(good->index);
    request.item_amount = u16(amount);
    request.is_bind = isBound;
    Modules::Net()->Send(request);
}

void NpcShop::BuyMany(bool isBound)
{
    const Good* const good = Selected();
    if (!good)
        return MessageBox::Tell(MultiLanguageManager::Instance().GetText(125));
    if (m_isPieces || GetParentM()->FindChildM(kBulk))
        return;
    auto* const dialog = new GameMallBulkBuy(kBulk);
    dialog->SetItemInfo(good->slot);
    dialog->SetUnitPrice(good->price, isBound ? PRICE_TYPE::bind_gold : PRICE_TYPE::gold);
    dialog->SetOnPurchase([shop = m_ShopID, index = good->index, isBound](uint32_t count) {
        TradeNpcBuy request;
        request.shop_id = u16(shop);
        request.item_index = u16(index);
        request.item_amount = u16(count);
        request.is_bind = isBound;
        Modules::Net()->Send(request);
    });
}
