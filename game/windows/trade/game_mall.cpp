#include "game/windows/trade/game_mall.h"

#include "common/text.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/framework/modules.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_module.h"
#include "game/player/player_self.h"
#include "game/stores/game_item_data.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

using namespace protocol;

namespace {

constexpr const char* kBulk = "GameMallBulkBuy";
constexpr int kSoldOut = 472;

const bool s_knowsGameMall = GUIFormManager::Know<GameMall>();

// "要花费 80 元宝购买吗？"
std::string Question(int valueType, uint64_t total, const std::string& withoutName, const std::string& withName)
{
    constexpr int kCurrencies = 5;
    if (valueType < 0 || valueType >= kCurrencies)
        return {};
    std::string name;
    for (const char* const function : {"GetAttrRefNameCustom", "GetAttrRefName"})
        if (name.empty() && LuaManager::FunctionExist(function))
            name = LuaManager::CallFunctionAndReturn<std::string>(function, valueType + 1);
    return name.empty() ? common::FillText(withoutName, {total}) : common::FillText(withName, {total, name});
}

} // namespace

const GameMall::Parts GameMall::kList = {"Item", "Image", "Name", "Price", "NowPrice", true};
const GameMall::Parts GameMall::kChart = {"SortItem", "SortImage", "SortName", "SortPrice", "SortNowPrice", false};

GameMall::GameMall(const std::string& ID) : TradeDialog(ID)
{
    GuiCalls::Play2D("Sound/UI/mianbantanchu");
    LuaManager& scripts = LuaManager::Instance();
    m_PageItemCount = scripts.GetLuaGlobal("GameMallItemPageCount", m_PageItemCount);
    if (m_PageItemCount < 1)
        m_PageItemCount = 8;
    m_MallTabCount = scripts.GetLuaGlobal("GameMallTabCount", m_MallTabCount);
    m_ShowMessageBox = scripts.GetLuaGlobal("ShowMessageWhenBuyItemInGameMall", true);
    OnChildUp("Buy", [this] {
        if (const Good* const good = At(ChosenPlace()))
            ShowBulkBuyWnd(*good);
    });
    OnChildUp("Left", [this] { ShowPage(m_CurPageIdx - 1); });
    OnChildUp("Right", [this] { ShowPage(m_CurPageIdx + 1); });
    for (int tab = 0; tab < m_MallTabCount; ++tab)
        OnChildUp("Tab" + std::to_string(tab), [this, tab] { OnActivePage(tab); });
    const auto setUp = [this](const Parts& parts, int count, int64_t& back, auto select) {
        for (int place = 0; place < count; ++place) {
            const std::string number = std::to_string(place);
            if (auto* const cell = Part<RDWndItemCtrl>(parts.item + number)) {
                cell->m_RButtonUse = false;
                cell->SetLook(&RDWndItemCtrl::Look::EnableCD, false);
            }
            if (const RDWndBase* const image = Part(parts.image + number))
                back = image->GetImageID();
            for (const char* const part : {parts.item, parts.image})
                OnChildUp(part + number, [select, place] { select(place); });
            for (const char* const part : {parts.name, parts.price, parts.nowPrice})
                if (RDWndBase* const text = Part(part + number))
                    text->SetCanRevMsg(false);
        }
    };
    setUp(kList, m_PageItemCount, m_NormalBackImageID,
          [this](int place) { Choose({false, place + m_CurPageIdx * m_PageItemCount}); });
    setUp(kChart, CHARTITEM_COUNT, m_CharBackImageID, [this](int place) { Choose({true, place}); });
    for (int place = 0; place < m_PageItemCount; ++place)
        m_MallItem.push_back(std::make_unique<ItemGUIDataCL>());
    UpdataRoleProperty();
    OnActivePage(0);
    Modules::Net()->Send(TradeMallChartsReq());
}

void GameMall::OnDestroy()
{
    GuiCalls::Play2D("Sound/UI/guanbi");
    if (RDWndBase* const bulk = UIManager::The().GetDeskTopM()->FindChildM(kBulk))
        bulk->CloseM();
    TradeDialog::OnDestroy();
}

const std::vector<GameMall::Good>& GameMall::Goods() const
{
    return GameItemData::Instance().m_MallItemDataList;
}

void GameMall::UpdataRoleProperty()
{
    const PlayerSelf* const self = PlayerSelf::Get();
    if (!self)
        return;
    SetChildText("YuanBao", std::to_string(self->GetProperty(role_ingot)));
    SetChildText("BindYuanBao", std::to_string(self->GetProperty(role_bind_ingot)));
    SetChildText("JiFen", std::to_string(self->GetProperty(role_integral)));
}

// ---- Goods

void GameMall::OnActivePage(int tab)
{
    if (tab == m_TabIndex)
        return;
    m_TabIndex = tab;
    m_CurPageIdx = -1;
    Forget(false);
    for (int i = 0; i < m_MallTabCount; ++i)
        if (auto* const button = Part<RDWndButton>("Tab" + std::to_string(i)))
            button->SetIsActivePageBtn(i == tab);
    if (auto* const detail = Part<RDWndRichEdit>("DetailText"))
        detail->Clear();
    Modules::Net()->Send(TradeMallListReq{u8(tab)});
}

// Another tab, or the same goods after a purchase: then the player stays where he is, or goes along with what he has
// chosen.
void GameMall::UpdataItemData()
{
    const Place chosen = ChosenPlace();
    const int page = std::exchange(m_CurPageIdx, -1);
    ShowPage(0);
    ShowPage(chosen.index >= 0 && !chosen.isInChart ? chosen.index / m_PageItemCount : page);
}

void GameMall::ShowPage(int page)
{
    const int count = std::min(int(Goods().size()), ITEM_MAX_COUNT);
    const int pages = std::max((count + m_PageItemCount - 1) / m_PageItemCount, 1);
    if (page < 0 || page >= pages || page == m_CurPageIdx)
        return;
    m_CurPageIdx = page;
    SetChildText("PageEdit", fmt::format("{} / {}", page + 1, pages));
    for (int place = 0; place < m_PageItemCount; ++place) {
        const int index = page * m_PageItemCount + place;
        ShowCell(kList, place, index < count ? &Goods()[size_t(index)] : nullptr, *m_MallItem[size_t(place)]);
    }
    ShowChoice();
}

void GameMall::ShowCell(const Parts& parts, int place, const Good* good, ItemGUIDataCL& slot)
{
    const std::string number = std::to_string(place);
    const ItemDB* const row = good ? ItemDBMgr::Instance().Get(good->item_id) : nullptr;
    slot.ClearData();
    slot.Invalidate = good;
    if (good) {
        slot.ItemGUID = 1;
        slot.ItemID = good->item_id;
        slot.ItemCount = good->num;
        slot.ImageID = row ? row->Icon : 0;
    }
    if (auto* const cell = Part<RDWndItemCtrl>(parts.item + number))
        cell->SetItemInfo(&slot);
    SetChildText(parts.name + number, row ? row->Name : "");
    const std::string unit =
        good && parts.showsUnit ? GameMallBulkBuy::GetUnitString(ConvertValueTypeToPriceType(good->value_type)) : "";
    const auto write = [&](const char* part, const std::string& text) {
        auto* const edit = Part<RDWndRichEdit>(part + number);
        if (!edit)
            return;
        edit->Clear();
        edit->SetEditEnable(false);
        if (!text.empty())
            edit->AppendString(text);
    };
    write(parts.price,
          good && good->discount < good->price
              ? fmt::format("#COLOR<A:255,R:158,G:156,B:150>#{}{}{}#COLOREND#", LanguageText(196), good->price, unit)
              : "");
    write(parts.nowPrice,
          good ? fmt::format("#COLOR<A:255,R:255,G:146,B:0>#{}#COLOREND##COLORCOLOR_WHITE#{}{}#COLOREND#",
                             LanguageText(195), good->discount, unit)
               : "");
}

void GameMall::SetSortMallItemInfo(const std::vector<Good>& chart)
{
    m_ChartMallItemInfo.assign(chart.begin(),
                               chart.begin() + std::min<std::ptrdiff_t>(std::ssize(chart), CHARTITEM_COUNT));
    LuaTable rows = LuaTable::New();
    for (int place = 0; place < CHARTITEM_COUNT; ++place) {
        const Good* const good =
            size_t(place) < m_ChartMallItemInfo.size() ? &m_ChartMallItemInfo[size_t(place)] : nullptr;
        ShowCell(kChart, place, good, m_ChartMallItem[size_t(place)]);
        if (good)
            rows.Set(place + 1, LuaTable::Of(good->item_index, int(good->item_id), int(good->is_hot), int(good->num),
                                             int(good->value_type), good->price, good->discount));
    }
    ShowChoice();
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_UPDATE_MALL_CHARTS_DATA, int(m_ChartMallItemInfo.size()),
                                                 rows);
}

void GameMall::SetItemDetail(const MALL_ITEM_DETAIL& detail) const
{
    auto* const text = Part<RDWndRichEdit>("DetailText");
    if (!text || !ItemDBMgr::Instance().Get(detail.item_id))
        return;
    text->Clear();
    text->AppendString(detail.text_desc);
}

// ---- The chosen one. Its place changes whenever the server sorts anew.

const GameMall::Good* GameMall::At(Place place) const
{
    const std::vector<Good>& goods = place.isInChart ? m_ChartMallItemInfo : Goods();
    return place.index >= 0 && size_t(place.index) < goods.size() ? &goods[size_t(place.index)] : nullptr;
}

GameMall::Place GameMall::ChosenPlace() const
{
    if (!m_chosen)
        return {};
    const std::vector<Good>& goods = m_chosen->isInChart ? m_ChartMallItemInfo : Goods();
    const auto found = std::ranges::find(goods, m_chosen->good, &Good::item_index);
    return {m_chosen->isInChart, found == goods.end() ? -1 : int(found - goods.begin())};
}

void GameMall::Choose(Place place)
{
    const Good* const good = At(place);
    const std::optional<Choice> before = m_chosen;
    m_chosen.reset();
    if (good)
        m_chosen = Choice{place.isInChart, good->item_index};
    if (good && m_chosen != before)
        Modules::Net()->Send(TradeMallItemDetailReq{good->item_index});
    ShowChoice();
}

void GameMall::Forget(bool isInChart)
{
    if (m_chosen && m_chosen->isInChart == isInChart)
        m_chosen.reset();
}

void GameMall::ShowChoice() const
{
    const Place chosen = ChosenPlace();
    const auto light = [&](const Parts& parts, int count, int place, int64_t back) {
        for (int i = 0; i < count; ++i)
            if (RDWndBase* const image = Part(parts.image + std::to_string(i)))
                image->SetImageID(back == 0 ? 0 : back + (i == place));
    };
    const bool isListed = chosen.index >= 0 && !chosen.isInChart;
    light(kList, m_PageItemCount, isListed ? chosen.index - m_CurPageIdx * m_PageItemCount : -1, m_NormalBackImageID);
    light(kChart, CHARTITEM_COUNT, chosen.isInChart ? chosen.index : -1, m_CharBackImageID);
    auto* const detail = Part<RDWndRichEdit>("DetailText");
    if (detail && chosen.index < 0)
        detail->Clear();
}

// ---- Lines through old prices

void GameMall::UpDatedataM()
{
    if (AsksAnew()) {
        Modules::Net()->Send(TradeMallListReq{u8(m_TabIndex)});
        Modules::Net()->Send(TradeMallChartsReq());
    }
    StrikeOldPrices();
    TradeDialog::UpDatedataM();
}

void GameMall::StrikeOldPrices()
{
    constexpr uint32_t kGrey = 0xff959595;
    const auto strike = [&](const Parts& parts, int count) {
        for (int place = 0; place < count; ++place) {
            const std::string name = parts.price + std::to_string(place);
            const auto* const price = Part<RDWndRichEdit>(name);
            if (!price)
                continue;
            WndRef& line = m_lines[name];
            const bool isShown = price->GetVisibleM() && price->GetTextItemCount() > 0;
            if (isShown && !line) {
                auto* const button = new RDWndButton("Line" + name, this, 0, 0, 0, 1, 1);
                button->SetBackFillColor(RDColor(kGrey));
                button->SetCanRevMsg(false);
                line = button;
            }
            RDWndBase* const shown = line.Get();
            if (!shown)
                continue;
            shown->SetVisibleM(isShown);
            int width = 0;
            for (const auto& piece : price->GetRenderItemList())
                width = std::max(width, piece->GetPosX() + piece->GetWidth());
            const RDPoint at = price->GetPosM();
            shown->SetPosM(at.x - 5, at.y + price->GetSizeM().cy / 2);
            shown->SetSizeM(width + 10, 1);
        }
    };
    strike(kList, m_PageItemCount);
    strike(kChart, CHARTITEM_COUNT);
}

// ---- Buying

PRICE_TYPE GameMall::ConvertValueTypeToPriceType(int valueType)
{
    constexpr PRICE_TYPE kTypes[] = {PRICE_TYPE::ingot, PRICE_TYPE::bind_ingot, PRICE_TYPE::integral, PRICE_TYPE::gold,
                                     PRICE_TYPE::bind_gold};
    return valueType >= 0 && size_t(valueType) < std::size(kTypes) ? kTypes[valueType] : PRICE_TYPE::ingot;
}

void GameMall::ShowBulkBuyWnd(const Good& good)
{
    if (UIManager::The().GetDeskTopM()->FindChildM(kBulk))
        return;
    if (good.num == 0)
        return MessageBox::Tell(LanguageText(kSoldOut));
    auto* const dialog = new GameMallBulkBuy(kBulk);
    dialog->SetUnitPrice(good.discount, ConvertValueTypeToPriceType(good.value_type));
    dialog->SetMaxCount(good.num);
    ItemGUILook look;
    look.Invalidate = true;
    look.ItemGUID = 1;
    look.ItemID = good.item_id;
    if (const ItemDB* const row = ItemDBMgr::Instance().Get(good.item_id))
        look.ImageID = row->Icon;
    dialog->SetItemInfo(look);
    const WndRef self = this;
    dialog->SetOnPurchase([this, self, good](uint32_t count) {
        if (self)
            BuyItem(good, count, m_ShowMessageBox);
    });
}

void GameMall::BuySortItem(int index, bool useBulkWnd, bool asks)
{
    if (index < 0 || size_t(index) >= m_ChartMallItemInfo.size())
        return;
    const Good& good = m_ChartMallItemInfo[size_t(index)];
    useBulkWnd ? ShowBulkBuyWnd(good) : BuyItem(good, 1, asks);
}

bool GameMall::CostsStill(const Good& good) const
{
    for (const std::vector<Good>* const goods : {&Goods(), &m_ChartMallItemInfo})
        if (const auto now = std::ranges::find(*goods, good.item_index, &Good::item_index); now != goods->end())
            return now->discount == good.discount && now->value_type == good.value_type;
    return true;
}

void GameMall::BuyItem(const Good& good, uint32_t count, bool asks) const
{
    const auto buy = [this, self = WndRef(this), good, count] {
        if (self && !CostsStill(good))
            return TellChanged();
        Modules::Net()->Send(TradeMallBuy{good.item_index, u16(std::min<uint32_t>(count, UINT16_MAX))});
    };
    if (!asks || !MessageBox::GetNeedShow(BUY_GAMEMALL_ITEM))
        return buy();
    auto* const box = new MessageBox("MessageBox", BUY_GAMEMALL_ITEM, MESSAGE_STYLE_OKCANCEL);
    box->SetMessageParam(MessageBox::Call(buy));
    box->SetMessageText(Question(good.value_type, uint64_t(count) * good.discount,
                                 LanguageText(465 + good.value_type % 5), LanguageText(470)));
}
