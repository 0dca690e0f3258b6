#include "game/windows/trade/game_stall.h"

#include "common/text.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/data/prohibited_words.h"
#include "game/data/quest_tables.h"
#include "game/framework/modules.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_check.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/controls/wnd_scroll_bar.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/mouse_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/text_tools.h"
#include "game/gui/ui_manager.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_module.h"
#include "game/player/player_self.h"
#include "game/protocol/trade_messages.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/prompts.h"
#include "game/windows/trade/stalls.h"

#include <fmt/format.h>

#include <algorithm>
#include <unordered_set>

using namespace protocol;

namespace {

constexpr int kNotReady = 100125, kIsBound = 100126, kNothingChosen = 100129;
constexpr const char* kLog = "StallLog";

auto& Places()
{
    return GUIDataManager::Instance().m_GameStallData.Data;
}

std::vector<StallItemData>& Goods()
{
    return GUIDataManager::Instance().m_StallItemData;
}

const StallItemData* PriceOf(uint64_t guid)
{
    const auto good = std::ranges::find(Goods(), guid, &StallItemData::ItemGUID);
    return good == Goods().end() ? nullptr : &*good;
}

void ForgetPrice(uint64_t guid)
{
    std::erase_if(Goods(), [&](const StallItemData& good) { return good.ItemGUID == guid; });
}

// The dialog's word counts for the thing that it asked about, wherever the window is by then.
void TakePrice(int place, uint64_t guid, const std::optional<StallPrice::Price>& price)
{
    ItemGUIDataCL& slot = Places()[size_t(place)];
    if (slot.ItemGUID != guid)
        return;
    if (price) {
        slot.ItemPrice = price->each;
        slot.ItemPriceType = price->type;
        ForgetPrice(guid);
        Goods().push_back({guid, price->each, price->type, 0});
    } else if (!PriceOf(guid)) {
        slot.ClearData();
    }
    GameItemData::Instance().InvalidateGUIData();
}

// Things that leave the bag can't be sold, unless they are being sold.
class StallTidier : ItemView {
    void OnItemGone(uint64_t guid) override
    {
        if (OwnStall::IsReady() && !OwnStall::IsSelling())
            Forget(guid);
    }
    // The smith has made something else of it: the price was for what it was before. Stacks only grow or shrink.
    void OnItemReplaced(const Item& item) override
    {
        const ItemDB* const row = ItemDBMgr::Instance().Get(item.id);
        if (!OwnStall::IsSelling() && (!row || row->Stack <= 1))
            Forget(item.guid);
    }
    static void Forget(uint64_t guid)
    {
        ForgetPrice(guid);
        for (ItemGUIDataCL& slot : Places())
            if (slot.ItemGUID == guid)
                slot.ClearData();
    }
} s_tidier;

const bool s_knowsGameStall = GUIFormManager::Know<GameStall>() && GUIFormManager::Know<GameStallUpload>();

} // namespace

GameStall::GameStall(const std::string& ID) : ItemWindow(ID, ITEMWINDOW_SELFSTALL, "GameStall")
{
    constexpr int kLongestName = 30, kHisStall = 192;
    m_SelectEffectImg = common::WholeNumber<int64_t>(LuaManager::Instance().GetLuaGlobal("VisitStall_SelectEffectImg",
                                                                                         std::string("3030001000")))
                            .value_or(0);
    OnChildClick("Close", [this] { CloseM(); });
    OnChildClick("CutDown", [this] { CutDown(m_SelectItemIdx); });
    OnChildClick("StartStall", [this] {
        if (m_glance.IsOver())
            StartStall();
    });
    OnChildClick("EndStall", [this] { EndStall(); });
    OnChildClick("UploadItem", [] { GUIFormManager::Instance().ShowClass<GameStallUpload>(); });
    OnChildClick("Log", [] {
        if (RDWndBase* const open = UIManager::The().GetDeskTopM()->FindChildM(kLog))
            open->CloseM();
        else
            new StallLog(kLog);
    });
    if (auto* const name = Part<RDWndEdit>("StallName")) {
        const PlayerSelf* const self = PlayerSelf::Get();
        name->SetMaxCharNum(kLongestName);
        name->SetTextM(!OwnStall::m_SelfStallName.empty() ? OwnStall::m_SelfStallName
                       : self                             ? self->name() + LanguageText(kHisStall)
                                                          : "");
    }
    EnableChild("ItemPrice", false);
    if (!OwnStall::IsSelling())
        CloseUp();
    for (int place = 0; place < GameStallData::SIZE; ++place) {
        ItemGUIDataCL& slot = Places()[size_t(place)];
        slot.Invalidate = true;
        if (slot.ItemGUID != 0 && !GameItemData::Instance().GetItemInfoByID(slot.ItemGUID))
            slot.ItemCount = 0;
        RDWndItemCtrl* const cell = GetItemCtrl(place);
        if (!cell)
            continue;
        cell->SetWndParam(uint32_t(place));
        cell->m_RButtonUse = cell->m_LDBButtonUse = false;
        cell->SetItemInfo(&slot);
        cell->SetMustInRect(m_canDrag);
        cell->SetDragItemIn(m_canDrag);
        cell->SetOnLButtonUp([this, place](EventDataD&) { OnCell(place); });
        cell->SetOnRButtonUp([this, place](EventDataD&) { CutDown(place); });
    }
}

// The goods that the player still has stand side by side, from the first place on.
void GameStall::CloseUp()
{
    const GameItemData& store = GameItemData::Instance();
    std::erase_if(Goods(), [&](const StallItemData& good) {
        const ITEM_INFO_64* const item = store.GetItemInfoByIDNoTemp(good.ItemGUID);
        return !item || !GameItemData::IsOf(*item, ItemOwner::Player);
    });
    GUIDataManager::Instance().m_GameStallData.ClearData();
    for (size_t i = 0; i < std::min(Goods().size(), Places().size()); ++i) {
        const StallItemData& good = Goods()[i];
        const ITEM_INFO_64& item = *store.GetItemInfoByIDNoTemp(good.ItemGUID);
        ItemGUIDataCL& slot = Places()[i];
        slot.ItemGUID = item.guid;
        slot.ItemID = item.id;
        slot.ItemCount = item.amount;
        slot.ItemPrice = good.ItemPrice;
        slot.ItemPriceType = good.PriceType;
    }
}

void GameStall::ClearSoldOutItem()
{
    for (ItemGUIDataCL& slot : Places())
        if (slot.ItemGUID != 0 &&
            (slot.ItemCount == 0 || !GameItemData::Instance().GetItemInfoByIDNoTemp(slot.ItemGUID))) {
            ForgetPrice(slot.ItemGUID);
            slot.ClearData();
        }
}

void GameStall::UpDatedataM()
{
    if (!OwnStall::IsReady() && !OwnStall::IsSelling())
        return CloseM(); // the servers have ended it: with a cut line, or when he fell
    if (std::exchange(m_isSelling, OwnStall::IsSelling()) != m_isSelling)
        m_glance.BeginAtFinger();
    SetChildText("StartStall", LanguageText(m_isSelling ? 191 : 190));
    ItemWindow::UpDatedataM();
}

void GameStall::OnDestroy()
{
    if (OwnStall::IsReady() && !OwnStall::IsSelling())
        OwnStall::Close(); // it isn't set up any more
    if (RDWndBase* const price = UIManager::The().GetDeskTopM()->FindChildM("StallPrice"))
        price->CloseM();
    ItemWindow::OnDestroy();
}

// ---- Goods

void GameStall::OnCell(int place)
{
    const ItemGUIDataCL* const carried = Dropped();
    if (!carried)
        return Select(place);
    ItemGUIData dropped;
    dropped.Copy(*carried);
    MouseManager::Instance().RestoreDrag(); // it stays in the bag, locked
    Offer(place, dropped);
}

bool GameStall::MoveItemIn(const ItemGUIData& item)
{
    const auto free =
        std::ranges::find_if(Places(), [](const auto& slot) { return slot.Invalidate && !slot.HasData(); });
    return free != Places().end() && Offer(int(free - Places().begin()), item);
}

bool GameStall::Offer(int place, const ItemGUIData& item)
{
    const ITEM_INFO_64* const record = GameItemData::Instance().GetItemInfoByIDNoTemp(item.ItemGUID);
    ItemGUIDataCL& slot = Places()[size_t(place)];
    if (!OwnStall::IsReady() || OwnStall::IsSelling())
        return Prompts::Show(kNotReady), false;
    if (!record || slot.HasData() || PriceOf(item.ItemGUID))
        return false;
    if (record->is_bound)
        return Prompts::Show(kIsBound), false;
    const int site = slot.ItemPos;
    slot.Copy(item);
    slot.ItemPos = site;
    slot.Invalidate = true;
    slot.ItemLock = false;
    slot.ItemCount = record->amount;
    m_SelectItemIdx = place;
    new StallPrice("StallPrice", [place, guid = item.ItemGUID](const auto& price) { TakePrice(place, guid, price); });
    GameItemData::Instance().InvalidateGUIData();
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_STALLSETPRICE, item.ItemGUID);
    return true;
}

void GameStall::Select(int place)
{
    m_SelectItemIdx = place;
    const ItemGUIDataCL& slot = Places()[size_t(place)];
    for (int i = 0; i < GameStallData::SIZE; ++i)
        if (RDWndItemCtrl* const cell = GetItemCtrl(i))
            cell->SetLook(&RDWndItemCtrl::Look::FrontImage, i == place && slot.HasData() ? m_SelectEffectImg : 0);
    const StallItemData* const price = slot.HasData() ? PriceOf(slot.ItemGUID) : nullptr;
    SetChildText("ItemPrice",
                 price ? fmt::format("{} {}", LanguageText(price->PriceType == 0 ? 437 : 438), price->ItemPrice) : "");
}

void GameStall::CutDown(int place)
{
    if (OwnStall::IsSelling())
        return;
    if (place < 0)
        return Prompts::Show(kNothingChosen);
    ItemGUIDataCL& slot = Places()[size_t(place)];
    ForgetPrice(slot.ItemGUID);
    slot.ClearData();
    Select(place);
    m_SelectItemIdx = -1;
    GameItemData::Instance().InvalidateGUIData();
}

// ---- Business

bool GameStall::StartStall()
{
    auto* const edit = Part<RDWndEdit>("StallName");
    if (!edit)
        return false;
    if (OwnStall::IsSelling()) {
        Modules::Net()->Send(TradeStallArrange());
        return true;
    }
    const bool hasBegun = OwnStall::StartAs(edit->GetTextM(), Goods());
    edit->SetTextM(ProhibitWordCfgMgr::Instance().ReplaceBanChatWord(edit->GetTextM()));
    OwnStall::m_SelfStallName = edit->GetTextM();
    return hasBegun;
}

void GameStall::EndStall()
{
    OwnStall::Close();
    CloseM();
}

// ---- Prices

StallPrice::StallPrice(const std::string& ID, Answer answer) : TradeDialog(ID), m_answer(std::move(answer))
{
    PutInMiddle();
    SetUpNumber("Price", GetInputMoneyMaxCharNum(), "");
    for (const char* const one : {"Check0", "Check1"})
        if (auto* const check = Part<RDWndCheck>(one)) {
            check->SetAutoChange(false);
            check->SetOnCheckChange([this, one](EventDataD&) {
                for (const char* const other : {"Check0", "Check1"})
                    if (auto* const box = Part<RDWndCheck>(other))
                        box->SetCheckM(std::string_view(other) == one);
            });
        }
    OnChildUp("OK", [this] { Ok(); });
    OnChildUp("Cancle", [this] { CloseM(); });
    UIManager::The().PushPopUpDialogM(*this);
}

void StallPrice::Ok()
{
    const auto isTicked = [this](const char* name) {
        const auto* const check = Part<RDWndCheck>(name);
        return check && check->GetCheckM();
    };
    if (!isTicked("Check0") && !isTicked("Check1"))
        return MessageBox::Tell(LanguageText(91));
    const std::optional<uint64_t> price = common::WholeNumber<uint64_t>(ChildText("Price"));
    if (!price)
        return MessageBox::Tell(LanguageText(90));
    if (const Answer answer = std::exchange(m_answer, {}))
        answer(Price{*price, !isTicked("Check0")});
    RaiseEventM(StallPrice_Ok);
    CloseM();
}

void StallPrice::OnDestroy()
{
    UIManager::The().PopPopUpDialogM(*this);
    if (const Answer answer = std::exchange(m_answer, {})) {
        RaiseEventM(StallPrice_Cancle);
        answer({});
    }
    TradeDialog::OnDestroy();
}

// ---- All that could be sold

GameStallUpload::GameStallUpload(const std::string& ID) : TradeDialog(ID)
{
    OnChildUp("EquipUpload", [this] { OpenStallPrice(); });
    if (GameStall* const stall = GUIFormManager::Instance().GetClass<GameStall>())
        stall->SetVisibleM(false);
    MakeCells();
}

void GameStallUpload::MakeCells()
{
    constexpr int kColumns = 5, kStep = 80, kSize = 66;
    constexpr int64_t kBack = 1850400004;
    RDWndBase* const list = Part("PackageItemList");
    if (!list)
        return;
    for (ItemGUIDataCL& slot : GUIDataManager::Instance().m_PackageData.Data) {
        const ITEM_INFO_64* const item =
            slot.ItemGUID != 0 ? GameItemData::Instance().GetItemInfoByID(slot.ItemGUID) : nullptr;
        if (!item || item->is_bound)
            continue;
        const int index = int(m_PakageItemList.size());
        auto* const cell = new RDWndItemCtrl("PakageItem" + std::to_string(index), list, kBack, 0xffffffff,
                                             index % kColumns * kStep, index / kColumns * kStep, kSize, kSize);
        cell->SetItemInfo(&slot);
        cell->SetLook(&RDWndItemCtrl::Look::ItemType, 1);
        cell->m_ShowTips = false;
        cell->SetOnLButtonUp([this, index](EventDataD&) { Select(index); });
        m_PakageItemList.emplace_back(cell);
    }
}

void GameStallUpload::Select(int index)
{
    m_selected = index;
    for (size_t i = 0; i < m_PakageItemList.size(); ++i)
        if (RDWndItemCtrl* const cell = m_PakageItemList[i].Get())
            cell->SetSelect(int(i) == index);
    const RDWndItemCtrl* const cell = m_PakageItemList[size_t(index)].Get();
    if (cell && cell->GetItemData())
        ShowItemIn("GUITipPanel", *cell->GetItemData());
}

// What has its price already says so.
void GameStallUpload::UpDatedataM()
{
    std::unordered_set<uint64_t> priced;
    for (const StallItemData& good : Goods())
        priced.insert(good.ItemGUID);
    for (const RefTo<RDWndItemCtrl>& one : m_PakageItemList)
        if (RDWndItemCtrl* const cell = one.Get(); cell && cell->GetItemData())
            cell->SetLook(&RDWndItemCtrl::Look::InStall, priced.contains(cell->GetItemData()->ItemGUID));
    TradeDialog::UpDatedataM();
}

void GameStallUpload::OpenStallPrice()
{
    constexpr int kIsThere = 189;
    const RDWndItemCtrl* const cell = m_selected < 0 ? nullptr : m_PakageItemList[size_t(m_selected)].Get();
    const ItemGUIData* const item = cell ? cell->GetItemData() : nullptr;
    if (!item || !item->HasData())
        return;
    if (PriceOf(item->ItemGUID))
        return Prompts::Show(PromptKind::ChatLine, LanguageText(kIsThere));
    if (GameStall* const stall = GUIFormManager::Instance().GetClass<GameStall>())
        stall->MoveItemIn(*item);
}

void GameStallUpload::OnDestroy()
{
    if (GameStall* const stall = GUIFormManager::Instance().GetClass<GameStall>())
        stall->SetVisibleM(true);
    TradeDialog::OnDestroy();
}

// ---- The log

StallLog::StallLog(const std::string& ID) : TradeDialog(ID)
{
    if (auto* const text = Part<RDWndRichEdit>("LogText"))
        text->SetEditEnable(false);
    AddTimer(1, 100, [this](int) { ShowNewLines(); });
}

void StallLog::ShowNewLines()
{
    auto* const text = Part<RDWndRichEdit>("LogText");
    const std::vector<std::string>& lines = GameStallLog::Instance().GetStallLogList();
    if (!text || lines.size() <= m_LogCount)
        return;
    for (; m_LogCount < lines.size(); ++m_LogCount) {
        text->AppendString(lines[m_LogCount]);
        text->ChangeLine(true);
    }
    SetRichEditScrollBarPos(text, Part<RDWndScrollBarV>("LogScroll"), true);
}
