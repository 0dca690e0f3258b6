#include "game/windows/trade/dealer_wnd.h"

#include "common/text.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/framework/modules.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_combo_box.h"
#include "game/gui/controls/wnd_list_box.h"
#include "game/gui/controls/wnd_popup_menu.h"
#include "game/gui/controls/wnd_tree.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/text_tools.h"
#include "game/gui/ui_manager.h"
#include "game/net/net_module.h"
#include "game/player/player_self.h"
#include "game/stores/chat_data.h"
#include "game/stores/chat_sending.h"
#include "game/stores/friend_data.h"
#include "game/stores/game_item_data.h"
#include "game/stores/npc_talks.h"
#include "game/windows/trade/market_orders.h"

#include "engine/core/device.h"

#include <fmt/format.h>

#include <algorithm>

using namespace protocol;

namespace {

const bool s_knowsDealerWnd = GUIFormManager::Know<DealerWnd>();

// What can be traded, as the servers number it.
struct DealerTypes {
    const char* name;
    uint16_t type;
    std::span<const DealerTypes> subtypes = {};
};
constexpr DealerTypes kEquipment[] = {{"武器", 1}, {"衣服", 2}, {"头盔", 3}, {"项链", 4},
                                      {"护腕", 5}, {"戒指", 6}, {"靴子", 7}};
constexpr DealerTypes kMaterials[] = {{"图样", 1}, {"精元", 2}, {"矿石", 3}, {"精炼", 4}, {"其他", 5}};
constexpr DealerTypes kBooks[] = {{nullptr, 1}, {nullptr, 2}, {nullptr, 3}}; // texts 109, 108 and 107
constexpr DealerTypes kDrugs[] = {{"普通药", 1}, {"瞬回药", 2}, {"其他", 3}};
constexpr DealerTypes kTools[] = {{"符毒", 1}, {"传送", 2}, {"包裹扩展", 3}, {"其他", 4}};
constexpr DealerTypes kAll[] = {{"元宝", 1},
                                {"装备", 2, kEquipment},
                                {"材料", 3, kMaterials},
                                {"技能书", 4, kBooks},
                                {"药品", 5, kDrugs},
                                {"功能", 6, kTools},
                                {"杂货", 7}};
constexpr uint16_t kEquipmentType = 2; // nobody can wish for it

std::string SelfName()
{
    const PlayerSelf* const self = PlayerSelf::Get();
    return self ? self->name() : std::string();
}

// "4_2" is the second kind of the fourth.
std::pair<uint16_t, uint16_t> TypesOf(const std::string& ID)
{
    const size_t mark = std::min(ID.find('_'), ID.size());
    const auto number = [](std::string_view text) { return common::WholeNumber<uint16_t>(text).value_or(0); };
    return {number(std::string_view(ID).substr(0, mark)),
            number(std::string_view(ID).substr(std::min(mark + 1, ID.size())))};
}

// Orders name their kind as the server's tables do: by its key, or as players read it.
const ItemDB* KindOf(const std::string& name)
{
    const ItemDBMgr& rows = ItemDBMgr::Instance();
    if (const ItemDB* const row = rows.GetByKeyName(name))
        return row;
    const auto found = std::ranges::find_if(rows.Data(), [&](const auto& entry) { return entry.second->Name == name; });
    return found == rows.Data().end() ? nullptr : found->second;
}

// Beside the bag that its thing comes from.
template <class Dialog>
Dialog* OpenWithBag()
{
    GUIFormManager& forms = GUIFormManager::Instance();
    forms.ShowClass<Dialog>();
    forms.ShowByName("Package");
    return forms.GetClass<Dialog>();
}

} // namespace

DealerWnd::DealerWnd(const std::string& ID) : TradeDialog(ID)
{
    const std::pair<const char*, Dealer_Page_Type> tabs[] = {{"BTN_SELLLIST", ePage_Dealer_Type_Selllist},
                                                             {"BTN_BUYLIST", ePage_Dealer_Type_Buylist},
                                                             {"BTN_MINELIST", ePage_Dealer_Type_Mine}};
    for (const auto& [tab, page] : tabs)
        OnChildUp(tab, [this, page = page] { OpenPage(page); });
    OnChildUp("BTN_SEARCH", [this] { Ask(0, ChildText("EDT_SEARCH")); });
    OnChildUp("BTN_SHOWALL", [this] {
        SetChildText("EDT_SEARCH", "");
        Ask(0, "");
    });
    OnChildUp("BTN_PREV", [this] { TurnPage(-1); });
    OnChildUp("BTN_NEXT", [this] { TurnPage(1); });
    OnChildUp("BTN_DSELL", [] { OpenWithBag<DelegateSell>(); });
    OnChildUp("BTN_DBUY", [] { GUIFormManager::Instance().ShowClass<DelegateBuy>(); });
    OnChildUp("CANCEL", [this] { CancelOrder(); });
    for (const Dealer_Page_Type page : {ePage_Dealer_Type_Selllist, ePage_Dealer_Type_Buylist}) {
        m_PageType = page; // whose controls Button and Cell name
        for (int row = 0; row < kRows; ++row) {
            OnChildUp(Button(row), [this, row] { OpenOrder(row); });
            if (RDWndItemCtrl* const cell = Cell(row)) {
                cell->m_RButtonUse = false;
                cell->SetItemInfo(&m_MItes[size_t(row)]);
            }
        }
    }
    if (RDWndBase* const search = Part("EDT_SEARCH"))
        search->SetEventM(str_change, [this](EventDataD&) { FillSortChoices(); });
    if (auto* const sort = Part<RDWndComboBox>("SORT"))
        sort->SetOnStringChange([this](EventDataD&) { UpdatePage(); });
    if (auto* const tree = Part<RDWndTree>("GUI_TREE"))
        tree->SetEventM(click_item, [this, tree](EventDataD&) {
            std::tie(m_type, m_subtype) = TypesOf(tree->GetCurSelectItemID());
            SetChildText("EDT_SEARCH", "");
            Ask(0, "");
        });
    if (auto* const list = Part<RDWndListBox>("ORDERS")) {
        constexpr int kColumns[] = {0, 168, 290, 340, 439, 496};
        if (list->GetColumnNum() != int(std::size(kColumns))) { // the layout hasn't placed them
            list->SetColumnNum(int(std::size(kColumns)));
            for (int column = 0; column < int(std::size(kColumns)); ++column)
                list->SetColumnPos(column, kColumns[column]);
        }
        list->SetOnRButtonUp([this, list](EventDataD&) { ShowMenu(list->GetCurSel().y); });
        list->TakeTouches(LongTap);
    }
    FillSortChoices();
    OpenPage(ePage_Dealer_Type_Selllist);
}

void DealerWnd::UpDatedataM()
{
    if (!NpcTalks::CheckShowNPCWndForm())
        return CloseM();
    TradeDialog::UpDatedataM();
}

void DealerWnd::OnDestroy()
{
    BeginRows();
    CloseMarketDialogs();
    TradeDialog::OnDestroy();
}

// ---- Pages

void DealerWnd::OpenPage(Dealer_Page_Type page)
{
    BeginRows();
    CloseMarketDialogs();
    m_PageType = page;
    m_type = 1;
    m_subtype = 0;
    const bool isMine = page == ePage_Dealer_Type_Mine;
    for (const auto& [tab, own] : {std::pair("BTN_SELLLIST", ePage_Dealer_Type_Selllist),
                                   {"BTN_BUYLIST", ePage_Dealer_Type_Buylist},
                                   {"BTN_MINELIST", ePage_Dealer_Type_Mine}})
        if (auto* const button = Part<RDWndButton>(tab))
            button->SetIsActivePageBtn(own == page);
    for (const char* const part : {"BTN_SEARCH", "BTN_SHOWALL", "BTN_PREV", "BTN_NEXT", "GUI_TREE", "EDT_GOLD",
                                   "EDT_YB", "EDT_PAGE", "EDT_SEARCH", "ORDERS", "SORT"})
        ShowChild(part, !isMine);
    ShowChild("GUI_SELL", page == ePage_Dealer_Type_Selllist);
    ShowChild("GUI_BUY", page == ePage_Dealer_Type_Buylist);
    for (const char* const part : {"GUI_MINE", "GUI_MINELIST", "CANCEL"})
        ShowChild(part, isMine);
    FillTree();
    Ask(0, "");
}

void DealerWnd::FillTree()
{
    constexpr int kFirstBook = 109; // the texts count downwards
    constexpr int kLine = 30;
    auto* const tree = Part<RDWndTree>("GUI_TREE");
    if (!tree || m_PageType == ePage_Dealer_Type_Mine)
        return;
    tree->ClearAll();
    tree->SetLineHeight(tree->GetUserData() ? int(tree->GetUserData()) : kLine);
    tree->SetRootIsVisible(false);
    RDWndTreeItem& root = *tree->GetRoot();
    root.SetStatus(tree_open);
    const auto add = [](RDWndTreeItem& parent, std::string ID, const std::string& title) {
        auto item = std::make_shared<RDWndTreeItem>();
        item->SetID(std::move(ID));
        item->SetTitle(title);
        parent.AddChild(item);
        return item;
    };
    for (const DealerTypes& one : kAll) {
        if (m_PageType == ePage_Dealer_Type_Buylist && one.type == kEquipmentType)
            continue;
        const auto item = add(root, fmt::format("{}_0", one.type), one.name);
        for (const DealerTypes& below : one.subtypes)
            add(*item, fmt::format("{}_{}", one.type, below.type),
                below.name ? below.name : LanguageText(kFirstBook + 1 - below.type));
    }
    tree->FoldItem("1_0", tree_open);
}

void DealerWnd::FillSortChoices()
{
    auto* const sort = Part<RDWndComboBox>("SORT");
    if (!sort)
        return;
    const bool searches = !ChildText("EDT_SEARCH").empty();
    sort->Clear();
    sort->AddString(searches ? "按价格从低到高" : "按时间最新在后", 0);
    sort->AddString(searches ? "按价格从高到低" : "按时间最新在前", 1);
    sort->SetCurSelect(searches ? 0 : 1);
}

template <class Request>
void DealerWnd::SendRequest(int start, const std::string& name) const
{
    const auto* const sort = Part<RDWndComboBox>("SORT");
    Request request;
    request.start = u32(start);
    request.count = kRows;
    request.type = m_type;
    request.subtype = m_subtype;
    request.item_name = name;
    request.is_reverse = sort && sort->GetCurSelectID() != 0;
    Modules::Net()->Send(request);
}

void DealerWnd::Ask(int start, const std::string& name)
{
    switch (m_PageType) {
    case ePage_Dealer_Type_Selllist:
        return SendRequest<DelegateSellListReq>(start, name);
    case ePage_Dealer_Type_Buylist:
        return SendRequest<DelegateBuyListReq>(start, name);
    case ePage_Dealer_Type_Mine:
        return Modules::Net()->Send(DelegateMineReq()), void();
    }
}

void DealerWnd::UpdatePage()
{
    Ask(m_curStartIndex, ChildText("EDT_SEARCH"));
}

void DealerWnd::UpdateOpenPage()
{
    if (DealerWnd* const open = GUIFormManager::Instance().GetClass<DealerWnd>())
        open->UpdatePage();
}

void DealerWnd::TurnPage(int by)
{
    const int start = std::max(m_curStartIndex + by * kRows, 0);
    if (by < 0 || start < m_total)
        Ask(start, ChildText("EDT_SEARCH"));
}

// ---- Rows

std::string DealerWnd::Button(int row) const
{
    return (m_PageType == ePage_Dealer_Type_Selllist ? "BTN_BUY" : "BTN_SELL") + std::to_string(row + 1);
}

RDWndItemCtrl* DealerWnd::Cell(int row) const
{
    return Part<RDWndItemCtrl>(m_PageType == ePage_Dealer_Type_Selllist ? "ITEM" + std::to_string(row + 1)
                                                                        : "ITEM_" + std::to_string(row));
}

// All rows are empty until the next ones come.
void DealerWnd::BeginRows()
{
    m_BuyItems.clear();
    m_SellItems.clear();
    for (ItemGUIDataCL& slot : m_MItes) {
        GameItemData::Instance().DelTempItem(slot.ItemGUID);
        slot.ClearData();
    }
    if (auto* const list = Part<RDWndListBox>("ORDERS"))
        list->Clear();
    for (int row = 0; row < kRows; ++row)
        for (const std::string& control : {"BTN_BUY" + std::to_string(row + 1), "BTN_SELL" + std::to_string(row + 1),
                                           "ITEM" + std::to_string(row + 1), "ITEM_" + std::to_string(row)})
            ShowChild(control, false);
    const PlayerSelf* const self = PlayerSelf::Get();
    SetChildText("EDT_GOLD", std::to_string(self ? self->GetProperty(role_gold) : 0));
    SetChildText("EDT_YB", std::to_string(self ? self->GetProperty(role_ingot) : 0));
}

template <class Order>
void DealerWnd::AddRow(int row, const Order& order, const std::string& name, uint32_t amount, const std::string& player)
{
    if (auto* const list = Part<RDWndListBox>("ORDERS"))
        for (const std::string& cell :
             {name, fmt::format("每{}个{}{}", order.item_unit, order.item_value, Currency(order.value_type)),
              std::to_string(amount), player, GetTimeDesc(order.time), std::string()})
            list->ListAddString(cell);
    ShowChild(Button(row), true);
    EnableChild(Button(row), player != SelfName());
    if (RDWndItemCtrl* const cell = Cell(row))
        cell->SetVisibleM(true);
}

template <class Reply>
void DealerWnd::ShowPaging(const Reply& rows)
{
    m_type = rows.type;
    m_subtype = rows.subtype;
    m_total = int(rows.total);
    m_curStartIndex = m_total > 0 ? int(rows.start) : 0;
    const int page = m_curStartIndex / kRows + 1, pages = (m_total + kRows - 1) / kRows;
    EnableChild("BTN_PREV", pages > 1 && page > 1);
    EnableChild("BTN_NEXT", pages > 1 && page < pages);
    SetChildText("EDT_PAGE", fmt::format("{}/{}", pages ? page : 0, pages));
}

void DealerWnd::UpdateUI(const DelegateSellListAck64& rows)
{
    if (m_PageType != ePage_Dealer_Type_Selllist)
        return;
    BeginRows();
    for (const DELEGATE_SELL_ITEM_64& order : std::span(rows.items).first(std::min<size_t>(rows.items.size(), kRows))) {
        const int row = int(m_SellItems.size());
        ItemGUIDataCL& slot = m_MItes[size_t(row)];
        Fill(slot, order.item);
        GameItemData::Instance().AddTempItem(order.item); // its tip shows all of it
        AddRow(row, order, order.item.name, order.item.amount, order.seller);
        m_SellItems.push_back(order);
    }
    ShowPaging(rows);
}

void DealerWnd::UpdateUI(const DelegateBuyListAck& rows)
{
    if (m_PageType != ePage_Dealer_Type_Buylist)
        return;
    BeginRows();
    for (const DELEGATE_BUY_ITEM& order : std::span(rows.items).first(std::min<size_t>(rows.items.size(), kRows))) {
        const int row = int(m_BuyItems.size());
        if (const ItemDB* const kind = KindOf(order.item_name)) {
            ItemGUIDataCL& slot = m_MItes[size_t(row)];
            slot.ItemID = kind->Id;
            slot.ImageID = kind->Icon;
            slot.ItemCount = 0;
            slot.Invalidate = true;
        }
        AddRow(row, order, order.item_name, order.item_num, order.buyer);
        m_BuyItems.push_back(order);
    }
    ShowPaging(rows);
}

void DealerWnd::UpdateUI(const DelegateMineAck& own)
{
    constexpr int kIsSale = 1;
    m_TradeID.clear();
    auto* const list = Part<RDWndListBox>("GUI_MINELIST");
    if (!list)
        return;
    list->Clear();
    for (const DELEGATE_INFO& order : own.trade) {
        list->ListAddString(fmt::format("[{}]你在寄售行发布了{}的{}委托，每份({}件)单价{}{}，剩余{}件。",
                                        GetTimeStr(order.time), order.item_name,
                                        order.trade_type == kIsSale ? "寄售" : "收购", order.item_unit,
                                        order.item_value, Currency(order.value_type), order.item_num));
        m_TradeID.push_back(order.id);
    }
}

// ---- Orders

void DealerWnd::OpenOrder(int row)
{
    GUIFormManager& forms = GUIFormManager::Instance();
    if (m_PageType == ePage_Dealer_Type_Selllist && size_t(row) < m_SellItems.size()) {
        forms.ShowClass<MarketBuy>();
        if (MarketBuy* const dialog = forms.GetClass<MarketBuy>())
            dialog->UpdateUI(m_SellItems[size_t(row)]);
    } else if (m_PageType == ePage_Dealer_Type_Buylist && size_t(row) < m_BuyItems.size()) {
        if (MarketSell* const dialog = OpenWithBag<MarketSell>())
            dialog->UpdateUI(m_BuyItems[size_t(row)]);
    }
}

void DealerWnd::CancelOrder()
{
    const auto* const list = Part<RDWndListBox>("GUI_MINELIST");
    const int row = list ? list->GetCurSel().y : -1;
    if (row < 0 || size_t(row) >= m_TradeID.size())
        return;
    TradeDialog::Ask("确认撤销该委托?", [this, order = m_TradeID[size_t(row)]] {
        Modules::Net()->Send(DelegateCancel{order});
        UpdatePage();
    });
}

void DealerWnd::ShowMenu(int row)
{
    enum eDealerMenu { eDealer_Menu_AddFriend, eDealer_Menu_Private, eDealer_Menu_CopyName };
    const std::string name =
        row < 0                                                                        ? ""
        : m_PageType == ePage_Dealer_Type_Selllist && size_t(row) < m_SellItems.size() ? m_SellItems[size_t(row)].seller
        : m_PageType == ePage_Dealer_Type_Buylist && size_t(row) < m_BuyItems.size()   ? m_BuyItems[size_t(row)].buyer
                                                                                       : "";
    if (name.empty())
        return;
    constexpr const char* kMenu = "DealerWndMenu";
    RDWndBase* const desktop = UIManager::The().GetDeskTopM();
    if (RDWndBase* const last = desktop->FindChildM(kMenu))
        last->CloseM();
    auto* const menu = new PopupMenu(kMenu, desktop);
    for (const auto& [item, text] : {std::pair(eDealer_Menu_AddFriend, "加为好友"),
                                     {eDealer_Menu_Private, "私聊"},
                                     {eDealer_Menu_CopyName, "复制名字"}})
        menu->AddItem(item, text, 0, -1, PopupMenu::kItemPicture);
    menu->SetOnPopupMenuClick([name](EventDataD& data) {
        if (data.lParam == eDealer_Menu_Private)
            return ChatSending::StartPrivateChat(name);
        if (data.lParam == eDealer_Menu_AddFriend)
            return FriendDataMgr::ReqForAddFriend(name);
        engine::Device::SetClipboard(name);
        ChatDataMgr::Instance().AddSystemInfo("已复制玩家名字，可“CTRL+V”粘帖！");
    });
    menu->ShowPopupMenu(true);
}
