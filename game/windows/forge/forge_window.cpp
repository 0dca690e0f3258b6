#include "game/windows/forge/forge_window.h"

#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/framework/modules.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/mouse_manager.h"
#include "game/index/resource_index.h"
#include "game/net/net_module.h"
#include "game/net/submit_form.h"
#include "game/player/tools.h"
#include "game/protocol/protocol_tools.h"
#include "game/stores/game_item_data.h"
#include "game/stores/item_util.h"
#include "game/stores/npc_talks.h"

#include <algorithm>
#include <utility>

using namespace protocol;

namespace {

constexpr int64_t kNoPicture = 1990000000;

std::vector<ForgeWindow*>& All()
{
    static auto& all = *new std::vector<ForgeWindow*>;
    return all;
}

} // namespace

const std::vector<ForgeWindow*>& ForgeWindow::Open()
{
    return All();
}

ForgeWindow::ForgeWindow(const std::string& ID, const ForgeWork& work) : ItemWindow(ID, work.kind, ID), m_work(work)
{
    All().push_back(this);
    CalSize();
    SetMoveWithLBM();
    SetIsESCClose(true);
    if (RDWndBase* const frame = FindChildM("GUI_2"))
        frame->SetCanRevMsg(false);
    for (const char* const wayOut : {"Close", "Close1", "Cancle"})
        OnChildClick(wayOut, [this] { CloseM(); });
    for (const char* const shop : {"BuyGeam", "ToShopMall", "GoShop"})
        OnChildClick(shop, [] { GUIFormManager::Instance().ShowByName("GameMall"); });
    for (int cell = 0; cell < int(m_work.missing.size()); ++cell) {
        ItemGUIDataCL& slot = m_MItes[size_t(cell)];
        slot.ClearData();
        slot.Invalidate = true;
        RDWndItemCtrl* const control = GetItemCtrl(cell);
        if (!control)
            continue;
        control->SetWndParam(uint32_t(cell));
        control->m_RButtonUse = control->m_LDBButtonUse = false;
        control->SetDragItemIn(m_canDrag);
        control->SetItemInfo(&slot);
        control->SetOnLButtonUp([this, cell](EventDataD&) {
            if (const ItemGUIDataCL* const carried = Dropped())
                PutIn(*carried, cell);
            else
                TakeOut(cell);
        });
        control->SetOnRButtonUp([this, cell](EventDataD&) { TakeOut(cell); });
    }
    for (const char* const name : m_work.pictures)
        if (auto* const picture = Part<RDWndImage>(name)) {
            picture->SetVisibleM(false);
            picture->SetCheckTexturePoint(0);
            picture->SetCanRevMsg(false);
            picture->SetEnableM(false);
        }
}

void ForgeWindow::OnDestroy()
{
    std::erase(All(), this);
    m_CurRefineItemGUID = 0;                      // no news counts any more
    GameItemData::Instance().InvalidateGUIData(); // the bag lets go of its things
    ItemWindow::OnDestroy();
}

void ForgeWindow::OnItemReplaced(const ITEM_INFO_64& item)
{
    if (m_CurRefineItemGUID == item.guid)
        OnUpdataItem();
}

void ForgeWindow::UpDatedataM()
{
    if (m_AutoClose && !NpcTalks::CheckShowNPCWndForm())
        return CloseM();
    const uint32_t version = GameItemData::Instance().Version();
    const int64_t gold = Tools::GetPlayerSelfMoney();
    if (std::exchange(m_shownVersion, version) != version || std::exchange(m_shownGold, gold) != gold)
        UpdataProperty();
    StepPictures();
    ItemWindow::UpDatedataM();
}

// ---- Things

const ITEM_INFO_64* ForgeWindow::ItemIn(int cell) const
{
    const ItemGUIDataCL& slot = Cell(cell);
    const ITEM_INFO_64* const item =
        slot.HasData() ? GameItemData::Instance().GetItemInfoByIDNoTemp(slot.ItemGUID) : nullptr;
    return item && item->amount > 0 && ItemDBMgr::Instance().Get(item->id) ? item : nullptr;
}

std::optional<ForgeWindow::Thing> ForgeWindow::ThingIn(int cell) const
{
    const ITEM_INFO_64* const item = ItemIn(cell);
    if (!item)
        return std::nullopt;
    return Thing{*item, *ItemDBMgr::Instance().Get(item->id), ItemUtil::GetItemExt(item)};
}

void ForgeWindow::AddHeldItems(std::vector<uint64_t>& guids) const
{
    for (const ItemGUIDataCL& slot : m_MItes)
        if (slot.HasData())
            guids.push_back(slot.ItemGUID);
}

int ForgeWindow::CellFor(const Thing& thing, int droppedOn) const
{
    return droppedOn >= 0 ? droppedOn : thing.row.Type == item_type_material;
}

bool ForgeWindow::MoveItemIn(const ItemGUIData& item)
{
    if (item.Type != GUIITEM_ITEM)
        return false;
    PutIn(item, -1);
    return true;
}

void ForgeWindow::PutIn(const ItemGUIData& item, int droppedOn)
{
    const ITEM_INFO_64* const record = GameItemData::Instance().GetItemInfoByIDNoTemp(item.ItemGUID);
    const ItemDB* const row = record ? ItemDBMgr::Instance().Get(record->id) : nullptr;
    if (!row)
        return;
    if (!GameItemData::IsOf(*record, ItemOwner::Player))
        return Tell(m_work.notOwn);
    const Thing thing{*record, *row, ItemUtil::GetItemExt(record)};
    const int cell = CellFor(thing, droppedOn);
    const int refusal = cell < 0 ? Ignored : Refusal(cell, thing);
    if (refusal != kTakes) {
        if (refusal != Ignored)
            Tell(refusal);
        return;
    }
    for (ItemGUIDataCL& other : m_MItes)
        if (other.ItemGUID == record->guid)
            other.ClearData();
    ItemGUIDataCL& slot = m_MItes[size_t(cell)];
    slot.Copy(item);
    slot.ItemPos = -1;
    slot.Invalidate = true;
    slot.ItemLock = false;
    MouseManager::Instance().PutMouseGUIItem(&slot);
    Forget();
    UpdataProperty();
    GameItemData::Instance().InvalidateGUIData();
}

void ForgeWindow::TakeOut(int cell)
{
    m_MItes[size_t(cell)].ClearData();
    Forget();
    UpdataProperty();
    GameItemData::Instance().InvalidateGUIData();
}

void ForgeWindow::UpdataProperty()
{
    for (int cell = 0; cell < int(m_work.missing.size()); ++cell) {
        ItemGUIDataCL& slot = m_MItes[size_t(cell)];
        if (const ITEM_INFO_64* const item = ItemIn(cell)) {
            slot.ItemCount = item->amount;
            if (!GUIAtlasDataPool::Instance().Has(slot.ImageID))
                slot.ImageID = kNoPicture;
        } else if (slot.HasData()) {
            slot.ClearData();
            if (cell == 0)
                Forget();
        }
        if (RDWndItemCtrl* const control = GetItemCtrl(cell))
            control->UpdateRefineAnimate();
    }
    ShowCosts();
}

// ---- Requests

void ForgeWindow::Tell(int text)
{
    MessageBox::Tell(LanguageText(text));
}

bool ForgeWindow::HasAll() const
{
    for (int cell = 0; cell < int(m_work.missing.size()); ++cell)
        if (m_work.missing[size_t(cell)] != 0 && !ItemIn(cell)) {
            Tell(m_work.missing[size_t(cell)]);
            return false;
        }
    return true;
}

bool ForgeWindow::CanPay(int64_t gold) const
{
    if (Tools::GetPlayerSelfMoney() >= gold)
        return true;
    Tell(m_work.notEnoughGold);
    return false;
}

void ForgeWindow::Submit(Request request, std::function<void()> press)
{
    SubmitForm form{.script_name = m_work.form, .function_name = request.function};
    for (int cell = 0; cell < int(m_work.missing.size()); ++cell) {
        const ITEM_INFO_64* const item = ItemIn(cell);
        const std::string site = item ? std::to_string(item->site) : "";
        form.info.push_back(ProtocolTools::GetParmInfo(site));
        request.places.push_back(site + " " + std::to_string(item ? item->guid : 0));
    }
    for (const std::string& value : request.values)
        form.info.push_back(ProtocolTools::GetParmInfo(value));
    if (!request.question.empty() && m_agreed != request) {
        const WndRef self = this;
        return MessageBox::Ask(request.question,
                               [this, self, request, press = std::move(press)] {
                                   if (!self.Get() || !IsLiveM())
                                       return;
                                   m_agreed = request;
                                   press();
                                   m_agreed.reset();
                               },
                               {});
    }
    m_CurRefineItemGUID = Cell(0).ItemGUID;
    Sleep();
    SendSubmitForm(std::move(form));
    CDebug::Log("发送{0}请求", m_work.form);
}

// ---- What comes of them

void ForgeWindow::Sleep()
{
    constexpr int kPatience = 5000; // milliseconds; a server may refuse by a notice alone
    for (const char* const button : m_work.buttons)
        EnableChild(button, false);
    After(TimerWake, kPatience, [this] { Modules::Net()->IsStuck() ? Sleep() : Wake(); }); // he'd pay twice
}

void ForgeWindow::Wake()
{
    DelTimer(TimerWake);
    for (const char* const button : m_work.buttons)
        EnableChild(button, true);
}

void ForgeWindow::Forget()
{
    m_CurRefineItemGUID = 0;
    DelTimer(TimerStep);
    Wake();
}

void ForgeWindow::OnUpdataItem()
{
    m_CurRefineItemGUID = 0;
    Wake();
    UpdataProperty();
}

void ForgeWindow::OnAnswer(bool isDone)
{
    if (!isDone)
        Forget();
    else if (m_CurRefineItemGUID != 0) // the thing itself may come later, or stay as it is
        Wake();
}

void ForgeWindow::Play(std::string picture)
{
    Sleep();
    EnableAnimate(*this, picture, true);
    m_AnimateMagic.push_back(std::move(picture));
    m_playsSince = TimerManager::Instance().g_curTime;
}

void ForgeWindow::StepPictures()
{
    if (m_AnimateMagic.empty())
        return;
    const bool isOver = TimerManager::Instance().g_curTime - m_playsSince > m_work.longest;
    std::erase_if(m_AnimateMagic, [&](const std::string& picture) {
        if (isOver)
            EnableAnimate(*this, picture, false);
        return isOver || CheckAnimateEnd(*this, picture, true);
    });
    if (m_AnimateMagic.empty() && m_CurRefineItemGUID == 0) // else the next answer does
        Wake();
}

void ForgeWindow::After(int timer, int milliseconds, std::function<void()> call)
{
    DelTimer(timer);
    AddTimer(timer, milliseconds, [this, call = std::move(call)](int id) {
        DelTimer(id);
        call();
    });
}
