#include "game/windows/trade/cbg_dealer_wnd.h"

#include "common/json.h"
#include "common/text.h"
#include "game/data/item_tables.h"
#include "game/framework/managers.h"
#include "game/framework/modules.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/ui_manager.h"
#include "game/lua/game_base_bridge.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_module.h"
#include "game/platform/platform_sdk.h"
#include "game/protocol/protocol_tools.h"
#include "game/protocol/treasure_house.h"
#include "game/roles/role_manager.h"
#include "game/session/game_status.h"
#include "game/stores/chat_data.h"
#include "game/windows/trade/cbg_explanations.h"
#include "game/windows/trade/cbg_market.h"

#include <fmt/format.h>

#include <algorithm>

using namespace protocol;

namespace {

constexpr int kNotices[] = {6, 10, 11}; // "ColTitle6" and so on: a list is empty

// By e_ListSelect.
constexpr struct {
    const char* button;
    int notice;         // 0 for none
    const char* filter; // the panel with the filters of its list
} kPages[] = {{"SellBtn", 6, "BottomBuyWnd"},
              {"MyTradeBtn", 10, nullptr},
              {"RecordBtn", 11, "BottomRecordWnd"},
              {"SellRoleBtn", 0, nullptr},
              {"RoleSellBtn", 6, "BottomBuyWnd"}};

constexpr const char* kRowControls[] = {"Item",  "ItemBG",     "ItemName",  "ItemPrice",     "PlayerName",
                                        "SEdit", "OperateBtn", "ItemBkImg", "Buy_PlayerName"};

const bool s_knowsCBGDealerWnd = GUIFormManager::Know<CBGDealerWnd>();

std::string Named(std::string_view name, int number)
{
    return fmt::format("{}{}", name, number);
}

// The look's script reads them while it is built.
const std::string& TellScripts(const std::string& ID)
{
    const CBGRules& rules = CBGRules::The();
    LuaManager& scripts = LuaManager::Instance();
    scripts.SetLuaGlobal("CBGOpenStatus", int(rules.openStatus));
    scripts.SetLuaGlobal("CBGCommissionRate", rules.commissionRate);
    scripts.SetLuaGlobal("CBGRoleMinimumServiceFee", rules.roleMinimumServiceFee);
    return ID;
}

template <class Message>
void Send(const Message& message)
{
    Modules::Net()->Send(message);
}

} // namespace

CBGDealerWnd::CBGDealerWnd(const std::string& ID)
    : TradeDialog(TellScripts(ID), nullptr, "VeltorBaoku"),
      m_WndItemsCount(GameBaseBridge::CBGSellWndItemsCount() == 0 ? 5 : int(GameBaseBridge::CBGSellWndItemsCount())),
      m_IsNewCBG(FindChildM("ChangeBtn")), m_sale(*this, [this] { return m_ListSelect == e_ListSelect_MyTrade; }),
      m_role(*this, [this] { return m_ListSelect == e_ListSelect_Role; })
{
    OnChildUp("CloseBtn", [this] { CloseM(); });
    for (int page = 0; page < e_ListSelect_Total; ++page)
        OnChildUp(kPages[page].button, [this, page] { Enter(e_ListSelect(page)); });
    BindLists();
    BindExplanation();
    BindSigning();

    const CBGRules& rules = CBGRules::The();
    ForEachChild([](RDWndBase& child) {
        if (dynamic_cast<RDWndButton*>(&child) && child.GetTextArrangeType() == kHorizontalAlign)
            child.SetTextArrangeDistance(0);
    });
    for (const char* const control : {"SellBtn", "MyTradeBtn", "RecordBtn", "showinfo"})
        ShowChild(control, rules.SellsItems());
    ShowChild("SellRoleBtn", rules.SellsRoles());
    if (rules.openStatus == e_CBG_OPEN_NULL)
        Ask("宝库未开启", [] {});
    else
        Press(rules.SellsItems() ? "SellBtn" : "SellRoleBtn");
}

void CBGDealerWnd::BindLists()
{
    const auto onClick = [this](const std::string& path, std::function<void(RDWndBase&)> call) {
        if (RDWndBase* const found = GetChildM(path))
            found->SetOnLButtonClick([found, call = std::move(call)](EventDataD&) { call(*found); });
    };
    for (int row = 1; row <= m_WndItemsCount; ++row) {
        onClick(Named("OperateBtn", row), [this, row](RDWndBase&) { Operate(row); });
        onClick(Named("ItemBkImg", row), [this, row](RDWndBase&) { ShowMenu(row); });
        if (auto* const cell = Part<RDWndItemCtrl>(Named("Item", row)))
            cell->SetItemDataAutoManager(true);
    }
    onClick("UpBtn", [this](RDWndBase&) { Turn(-1); });
    onClick("DownBtn", [this](RDWndBase&) { Turn(1); });
    for (const char* const button : {"menu\\BuyBtn", "menu\\DetailBtn"})
        onClick(button, [](RDWndBase& pressed) {
            CBGMarket::GetTicket("SellBuy|" + pressed.GetWndProperty("__id__"));
            UIManager::The().CloseMobilePopupMenu();
        });
    // Kinds are numbered by the look.
    const auto filter = [this](const std::string& path, bool isSub) {
        if (RDWndBase* const button = GetChildM(path))
            button->SetOnPress([this, button, isSub](EventDataD&) {
                m_SellWnd_SubType = isSub ? uint16_t(button->GetWndParam()) : 0;
                if (!isSub)
                    m_SellWnd_Type = uint16_t(button->GetWndParam());
                GetSellInfo();
            });
    };
    for (const std::string panel : {"BottomBuyWnd\\", "BottomRecordWnd\\"}) {
        onClick(panel + "BB_SearchBtn", [this](RDWndBase&) { GetSellInfo(); });
        filter(panel + "BackBtn", false);
        for (int kind = 0; kind < 12; ++kind) {
            filter(panel + Named("TypeBtnList\\MainType", kind), false);
            filter(panel + Named("JobTypeBtnList\\MainType", kind), false);
        }
        for (int kind = 1; kind < 62; ++kind)
            filter(panel + Named("TypeBtnList\\SubType", kind), true);
    }
}

void CBGDealerWnd::BindExplanation()
{
    auto* const text = Part<RDWndRichEdit>("CBGDealerExplain\\ScrollWnd\\RichEdit");
    if (!text)
        return;
    text->SetOnLButtonDown(
        [this](EventDataD& data) { RDWndRichEdit::OnRichEditDown(*static_cast<RDWndRichEdit*>(data.sender), this); });
    text->AppendString(CBGExplanation(false));
    CBGMarket::Ask("/api/services/app/Session/ZftScopeInfo", "CBGDealerWnd_ZftScopeInfo", *this,
                   [text = RefTo<RDWndRichEdit>(text)](const nlohmann::json& data) {
                       if (!text.Get() || !data.contains("showNewDescription") || data["showNewDescription"] != true)
                           return;
                       text.Get()->Clear();
                       text.Get()->AppendString(CBGExplanation(true));
                   });
}

void CBGDealerWnd::UpDatedataM()
{
    if (AsksAnew()) {
        m_role.ForgetChecks();
        Request();
    }
    TradeDialog::UpDatedataM();
    if (IsLiveM())
        m_sale.Step();
}

void CBGDealerWnd::Press(std::string_view button) const
{
    if (RDWndBase* const found = GetChildM(button))
        for (const int event : {mouse_lbUp, mouse_lbClick})
            found->RaiseEventM(event, {found, 0, {}});
}

// ---- Lists

void CBGDealerWnd::Enter(e_ListSelect page)
{
    m_ListSelect = page;
    m_pages[page].current = 0;
    for (const int notice : kNotices)
        if (notice != kPages[page].notice)
            ShowChild(Named("ColTitle", notice), false);
    if (page == e_ListSelect_Record || page == e_ListSelect_Role)
        for (int row = 1; row <= m_WndItemsCount; ++row) {
            ShowRow(row, nullptr);
            ShowChild(Named("MySellTip", row), false);
        }
    if (page == e_ListSelect_Role)
        m_role.Enter();
    else if (page == e_ListSelect_MyTrade)
        Request();
    else if (const std::string search = std::string(kPages[page].filter) + "\\BB_SearchBtn"; GetChildM(search))
        GetChildM(search)->RaiseEventM(mouse_lbClick);
}

void CBGDealerWnd::GetSellInfo()
{
    const char* const panel = kPages[m_ListSelect].filter;
    if (!panel || !FindChildM(panel))
        return;
    m_pages[m_ListSelect].current = 0;
    const std::string name = std::string(panel) + "\\BB_KeyNameEdit", number = name + "2";
    if (GetChildM(name))
        m_SellWnd_ItemName = ChildText(name);
    if (GetChildM(number))
        m_SellWnd_ItemID = common::WholeNumber<uint32_t>(ChildText(number)).value_or(0);
    Request();
}

void CBGDealerWnd::Request()
{
    const u32 count = u32(m_WndItemsCount), start = count * u32(m_pages[m_ListSelect].current);
    const u16 type = m_SellWnd_Type, subtype = m_SellWnd_SubType;
    switch (m_ListSelect) {
    case e_ListSelect_Sell:
        return Send(CangBaogeSellItemListReq{start, count, type, subtype, m_SellWnd_ItemName, m_SellWnd_ItemID, 0});
    case e_ListSelect_RoleSell:
        return Send(CangBaogeSellRoleListReq{start, count, type, m_SellWnd_ItemID, m_SellWnd_ItemName, 0});
    case e_ListSelect_MyTrade:
        return Send(CangBaoGeMineReq{start, count, 0});
    case e_ListSelect_Record: // counts from 1
        if (m_IsNewCBG)
            return Send(
                CangBaogeSoldListReq2{start + 1, count, type, subtype, m_SellWnd_ItemName, m_SellWnd_ItemID, 0, {}});
        return Send(CangBaogeSoldListReq{start + 1, count, type, subtype, m_SellWnd_ItemName, m_SellWnd_ItemID, 0, {}});
    default:
        return;
    }
}

void CBGDealerWnd::Turn(int pages)
{
    Page& page = m_pages[m_ListSelect];
    const int wanted = page.current + pages;
    if (m_ListSelect == e_ListSelect_Role || wanted < 0 || wanted >= page.total)
        return;
    page.current = wanted;
    Request();
}

void CBGDealerWnd::Fill(e_ListSelect page, uint32_t total, const std::vector<Good>& goods)
{
    if (m_ListSelect != page)
        return;
    m_pages[page].total = int((uint64_t(total) + uint64_t(m_WndItemsCount) - 1) / uint64_t(m_WndItemsCount));
    for (int row = 1; row <= m_WndItemsCount; ++row)
        ShowRow(row, row <= int(goods.size()) ? &goods[size_t(row - 1)] : nullptr);
    ShowChild(Named("ColTitle", kPages[page].notice), total == 0);
    SetChildText("ColTitle5", page == e_ListSelect_MyTrade ? "操作" : "编号");
    ShowPageNumber();
}

void CBGDealerWnd::ShowRow(int row, const Good* good)
{
    for (const char* const control : kRowControls)
        ShowChild(Named(control, row), good != nullptr);
    if (!good)
        return;
    const bool isOwn = m_ListSelect == e_ListSelect_MyTrade;
    const std::pair<const char*, const std::string&> texts[] = {{"ItemName", good->name},
                                                                {"ItemPrice", good->price},
                                                                {"PlayerName", good->seller},
                                                                {"Buy_PlayerName", good->buyer},
                                                                {"SEdit", good->number}};
    for (const auto& [control, text] : texts)
        SetChildText(Named(control, row), text);
    ShowChild(Named("PlayerName", row), !good->seller.empty());
    ShowChild(Named("Buy_PlayerName", row), !good->buyer.empty());
    if (RDWndBase* const button = GetChildM(Named("OperateBtn", row))) {
        button->SetTextM(isOwn ? "下架" : "购买");
        if (isOwn && button->GetWndProperty("__id__") != good->id)
            m_glance.BeginAtFinger();
        button->AddWndProperty("__id__", good->id);
        button->SetEnableM(true);
        button->SetVisibleM(isOwn);
    }
    if (RDWndBase* const back = GetChildM(Named("ItemBkImg", row))) {
        back->AddWndProperty("__id__", good->id);
        back->AddWndProperty("__user__", good->seller);
    }
    if (auto* const cell = Part<RDWndItemCtrl>(Named("Item", row)); cell && cell->GetItemData()) {
        const int site = cell->GetItemData()->ItemPos;
        cell->GetItemData()->Copy(good->cell);
        cell->GetItemData()->ItemPos = site;
    }
}

void CBGDealerWnd::ShowPageNumber()
{
    const Page& page = m_pages[m_ListSelect];
    const bool hasPages = m_ListSelect != e_ListSelect_Role && page.total > 0;
    SetChildText("PageEdit", hasPages ? fmt::format("{}/{}", page.current + 1, page.total) : "0/0");
    int number = 0;
    for (const char* const control : {"PageEdit", "UpBtn", "DownBtn", "PageEditBG"})
        ShowChild(Named(control, ++number), true);
}

CBGDealerWnd::Good CBGDealerWnd::GoodOf(const ITEM_INFO_64& item, uint32_t price) const
{
    Good good{.price = PriceText(price)};
    good.cell.ImageID = 0;
    if (const ItemDB* const row = ItemDBMgr::Instance().Get(item.id)) {
        good.name = row->Name;
        good.cell.ImageID = row->Icon;
        good.cell.ItemID = item.id;
        good.cell.ItemGUID = item.guid;
        good.cell.ItemCount = item.amount;
    }
    good.cell.Invalidate = true;
    good.cell.IsNewCBG = m_IsNewCBG;
    return good;
}

CBGDealerWnd::Good CBGDealerWnd::RoleOf(const std::string& name, uint32_t price, uint32_t level, int64_t icon) const
{
    Good good{.name = name, .price = PriceText(price)};
    good.cell.ImageID = icon;
    good.cell.ItemCount = level;
    good.cell.Invalidate = good.cell.IsRoleIcon = true;
    good.cell.IsNewCBG = m_IsNewCBG;
    return good;
}

void CBGDealerWnd::UpdateGoodsInfoToGUI(const CangBaoGeSellItemListAck64& ack)
{
    std::vector<Good> goods;
    for (const CANGBAOGE_SELL_ITEM_INFO_64& one : ack.items) {
        Good& good = goods.emplace_back(GoodOf(one.item, one.item_price));
        good.seller = one.seller;
        good.id = good.number = std::to_string(one.item_id);
    }
    Fill(e_ListSelect_Sell, ack.total, goods);
}

void CBGDealerWnd::UpdateRoleInfoToGUI(const CangBaoGeSellRoleListAck& ack)
{
    std::vector<Good> goods;
    for (const CANGBAOGE_SOLD_ROLE_INFO& one : ack.roles) {
        Good& good = goods.emplace_back(RoleOf(one.role_name, one.price, one.level, one.icon));
        good.seller = std::to_string(one.userid);
        good.id = good.number = std::to_string(one.trade_id);
    }
    Fill(e_ListSelect_RoleSell, ack.total, goods);
}

void CBGDealerWnd::UpdateSellRecordToGUI(const CangBaoGeSoldListAck64& ack)
{
    std::vector<Good> goods;
    for (const CANGBAOGE_SOLD_ITEM_INFO_64& one : ack.items) {
        Good& good = goods.emplace_back(GoodOf(one.item, one.item_price));
        good.seller = one.seller;
        good.buyer = one.buyer_name;
        good.number = std::to_string(one.item_id);
    }
    Fill(e_ListSelect_Record, ack.total, goods);
}

void CBGDealerWnd::UpdateSellRecordToGUI(const CangBaoGeSoldListAck2& ack)
{
    std::vector<Good> goods;
    for (const CANGBAOGE_SOLD_GOOD_INFO& one : ack.goods) {
        ITEM_INFO_64 item;
        ProtocolTools::ItemInfoTo64(one.item, item);
        Good& good = goods.emplace_back(one.type == kRole ? RoleOf(one.role_name, one.price, one.level, one.icon)
                                                          : GoodOf(item, one.price));
        good.buyer = std::to_string(one.userid);
        good.number = std::to_string(one.trade_id);
    }
    Fill(e_ListSelect_Record, ack.total, goods);
}

void CBGDealerWnd::UpdateMyGoodsInfoToGUI(const CangBaoGeMineAck64& ack)
{
    std::vector<Good> goods;
    for (const CANGBAOGE_SELL_ITEM_INFO_64& one : ack.trade) {
        Good& good = goods.emplace_back(GoodOf(one.item, one.item_price));
        good.seller = one.seller;
        good.number = std::to_string(one.item_id);
        good.id = one.trade_id;
    }
    Fill(e_ListSelect_MyTrade, ack.total, goods);
}

// ---- What can be done with a row

void CBGDealerWnd::Operate(int row)
{
    RDWndBase& button = *GetChildM(Named("OperateBtn", row));
    const std::string id = button.GetWndProperty("__id__");
    if (m_ListSelect != e_ListSelect_MyTrade)
        return CBGMarket::GetTicket("SellBuy|" + id);
    if (!m_glance.IsOver())
        return;
    m_pages[m_ListSelect].current = 0;
    button.SetEnableM(false);
    Send(CangBaoGeCancelSellReq{id});
}

void CBGDealerWnd::ShowMenu(int row)
{
    RDWndBase* const menu = FindChildM("menu");
    if (m_ListSelect != e_ListSelect_Sell && m_ListSelect != e_ListSelect_RoleSell)
        return;
    const RDWndBase& pressed = *GetChildM(Named("ItemBkImg", row));
    const std::string seller = pressed.GetWndProperty("__user__");
    const auto& roles = Managers::Role()->m_RoleNameMap;
    const bool isOwn =
        !roles.empty() && (seller == std::to_string(GameStatus::Instance().m_CurLoginUserID) ||
                           std::ranges::any_of(roles, [&](const auto& role) { return role.second == seller; }));
    if (isOwn)
        ChatDataMgr::Instance().AddSystemInfo("不可购买自己的商品");
    if (!menu)
        return;
    menu->SetVisibleM(!isOwn);
    if (isOwn)
        return;
    UIManager::The().SetMobilePopupMenu(menu);
    for (const char* const button : {"BuyBtn", "DetailBtn"})
        if (RDWndBase* const found = menu->FindChildM(button))
            found->AddWndProperty("__id__", pressed.GetWndProperty("__id__"));
}

void CBGDealerWnd::GetServerMsg(const CangBaoGeEventNtf& ntf)
{
    enum Type { CANGBAOGE_UP, CANGBAOGE_CANCEL, CANGBAOGE_VERIFY };
    enum Result { CANGBAOGE_FAILED, CANGBAOGE_SUCESS, CANGBAOGE_IS_TESTSERVER = 3, CANGBAOGE_OVER_MAX };
    if (ntf.type == CANGBAOGE_VERIFY)
        return Ask("为了保证您的账号和资金的安全性，开启此功能前请先前往绑定安全手机!",
                   [] { CBGMarket::GetTicket("BindPhone"); });
    if (ntf.type != CANGBAOGE_UP && ntf.type != CANGBAOGE_CANCEL)
        return;
    const bool isUp = ntf.type == CANGBAOGE_UP;
    if (ntf.result == CANGBAOGE_FAILED) {
        MessageBox::Tell(isUp ? "上架失败！" : "下架失败 。");
        if (!isUp && m_ListSelect == e_ListSelect_MyTrade)
            Request(); // the pressed button wakes with the list
    } else if (ntf.result == CANGBAOGE_SUCESS) {
        if (!isUp)
            ChatDataMgr::Instance().AddSystemInfo("下架成功");
        Press("MyTradeBtn");
    } else if (isUp && ntf.result == CANGBAOGE_IS_TESTSERVER) {
        MessageBox::Tell("未正式开服，无法上架！");
    } else if (isUp && ntf.result == CANGBAOGE_OVER_MAX) {
        MessageBox::Tell("上架中商品数量已达上限！");
    }
}

// ---- Selling in the newer look: the account must have signed first

void CBGDealerWnd::BindSigning()
{
    OnChildUp("ChangeBtn", [this](EventDataD& data) { SwitchToSelling(data); });
}

// The scripts' own handler, which shows the goods to sell, waits until then.
void CBGDealerWnd::SwitchToSelling(EventDataD& data)
{
    RDWndBase& button = *FindChildM("ChangeBtn");
    if (const auto own = button.GetNewScriptEvents().find(mouse_lbUp); own != button.GetNewScriptEvents().end()) {
        m_ChangeBtnLBtnUpLuaEvent = own->second;
        button.NewClearScriptEvent(mouse_lbUp);
    }
    const auto go = [this, lParam = data.lParam, pos = data.pos] {
        if (const ScriptEventItemD& own = m_ChangeBtnLBtnUpLuaEvent; !own.ScriptHandle.empty())
            GameGUIDataBridge::Instance().CallUIEventLuaFunc(own.ScriptHandle, FindChildM("ChangeBtn")->GetGUIID(),
                                                             lParam, pos.x, pos.y, own.ScriptParam);
    };
    if (m_IsSellWndNow)
        return go();
    CBGMarket::Ask("/api/services/app/Session/ZftSignPreCheck", "CBGDealerWnd_ZftSignPreCheck", *this,
                   [this, go](const nlohmann::json& answer) {
                       if (answer.contains("isNeedPrompt") && answer["isNeedPrompt"] == true)
                           return AskToSign(common::WholeNumber<int>(::TextOf(answer, "promptType")).value_or(0),
                                            ::TextOf(answer, "promptText"), ::TextOf(answer, "latestAppUrl"));
                       m_IsSellWndNow = true;
                       go();
                   });
}

void CBGDealerWnd::AskToSign(int type, const std::string& text, const std::string& appAddress)
{
    enum { InApp = 1, OnPage, Guide };
    if (type < InApp || type > Guide)
        return;
    auto* const box =
        new MessageBox("MessageBox", MESSAGE_DEFAULT, type == InApp ? MESSAGE_STYLE_OKCANCEL : MESSAGE_STYLE_OK);
    box->SetMessageText(
        type == Guide ? text + "#UILINK<STR:点击查看签约攻略,WND:执行脚本,PARAM:OnCBGZftSigningIllus()>#" : text);
    box->SetChildText("MessageBox_OK", type == InApp ? "APP内开通" : type == OnPage ? "打开网页端" : "我知道了");
    box->SetChildText("MessageBox_Cancle", "网页端开通");
    const auto sign = [](EventDataD&) { CBGMarket::GetTicket("ZFT_WITHDRAWAL_SIGN"); };
    if (type == InApp) {
        box->SetOnCloseOK([appAddress](EventDataD&) { CBGMarket::OpenPage(appAddress); });
        box->SetOnCloseCancel(sign);
    } else if (type == OnPage) {
        box->SetOnCloseOK(sign);
    } else if (auto* const message = box->Part<RDWndRichEdit>("MessageText")) {
        message->SetEnableM(true);
        message->SetCanRevMsg(true);
        message->SetOnLButtonUp(
            [box](EventDataD& data) { RDWndRichEdit::OnRichEditDown(*static_cast<RDWndRichEdit*>(data.sender), box); });
    }
}
