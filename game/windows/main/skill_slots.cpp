#include "game/windows/main/skill_slots.h"

#include "game/data/item_tables.h"
#include "game/data/skill_tables.h"
#include "game/framework/managers.h"
#include "game/gui/mouse_manager.h"
#include "game/gui/ui_manager.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_module.h"
#include "game/player/player_controls.h"
#include "game/player/player_self.h"
#include "game/protocol/skill_messages.h"
#include "game/roles/role_manager.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

std::vector<SkillSlots*> s_bars;

const bool s_fillsChangeSkillPrepareState = AutoFight::ChangeSkillPrepareState.Fill(SkillSlots::ChangeAllPrepareStates);

const SkillDB* RowOf(int id)
{
    return id > 0 && id <= 0xffff ? SkillDBMgr::Instance().Get(uint16_t(id)) : nullptr;
}

// Prepared by the first tap, used where the next one is.
bool IsTwoStage(const SkillDB& skill)
{
    return skill.UseTwoStage == 2 || (skill.UseTwoStage == 0 && skill.SkillOnGrid);
}

bool IsForbidden(int skill)
{
    return PlayerControls::SkillForbidInCurMap(uint16_t(skill));
}

} // namespace

SkillSlots::SkillSlots(const std::string& ID, RDWndBase* parent, Targeting targeting)
    : HudWindow(ID, parent), m_targeting(targeting),
      m_keepsLost(LuaManager::Instance().GetLuaGlobal("SkillBarTranslucentWhenSkillDeleted", false))
{
    s_bars.push_back(this);
}

SkillSlots::~SkillSlots()
{
    std::erase(s_bars, this);
}

ItemGUIDataCL& SkillSlots::Slot(int index)
{
    return GUIDataManager::Instance().m_SkillBarData.Data[size_t(index)];
}

bool SkillSlots::Takes(const MouseImageInfo& what)
{
    const ItemDB* const item =
        what.ItemType == GUIITEM_ITEM ? ItemDBMgr::Instance().Get(uint16_t(what.ItemID)) : nullptr;
    return !item || item->CanShortcut;
}

void SkillSlots::Fill(int index, const MouseImageInfo& what)
{
    ItemGUIDataCL& slot = Slot(index);
    slot.Type = what.ItemType;
    slot.ItemID = what.ItemID;
    slot.ImageID = what.ImageID;
    slot.ItemGUID = 0;
    slot.ItemCount = 1;
    slot.CDTime = what.CDTime;
    slot.CDStartTick = what.CDStartTick;
    slot.InCDState = what.InCDState;
}

void SkillSlots::RemoveOther(const MouseImageInfo& carried)
{
    if (!LuaManager::Instance().GetLuaGlobal("LimitQuickBarRepeatPlacement", false))
        return;
    for (int i = 0; i < SkillBarData::SIZE; ++i)
        if (ItemGUIDataCL& slot = Slot(i); slot.ItemID == carried.ItemID && slot.Type == carried.ItemType)
            return slot.ClearData();
}

int64_t SkillSlots::IconOf(int type, int id)
{
    const SkillDB* skill = type == GUIITEM_SKILL ? RowOf(id) : nullptr;
    const ItemDB* item = type == GUIITEM_ITEM ? ItemDBMgr::Instance().Get(uint16_t(id)) : nullptr;
    return skill ? skill->Icon : item ? item->Icon : 0;
}

RDWndItemCtrl* SkillSlots::AddCell(int slot, const RDWndBase& parent)
{
    auto* cell = parent.Part<RDWndItemCtrl>(fmt::format("Skill{}", slot));
    if (!cell)
        return nullptr;
    Slot(slot).Invalidate = true;
    cell->m_RButtonUse = cell->m_ShowTips = false;
    cell->SetLook(&RDWndItemCtrl::Look::ShowQuality, false);
    cell->SetLook(&RDWndItemCtrl::Look::BackImageIsAdapt,
                  LuaManager::Instance().GetLuaGlobal("SkillBarItemBackImageFitUISize", false));
    const WndRef count = Part(fmt::format("Edit{}", slot));
    if (RDWndBase* label = count.Get()) {
        label->SetEnableM(false);
        label->SetCanRevMsg(false);
        cell->SetLook(&RDWndItemCtrl::Look::ShowItemCount, false);
    }
    cell->SetItemInfo(&Slot(slot));
    m_cells.push_back({slot, cell, count, cell->FindChildM("SwitchTip")});
    return cell;
}

SkillSlots::Cell* SkillSlots::CellOf(int slot)
{
    const auto found = std::ranges::find(m_cells, slot, &Cell::slot);
    return found == m_cells.end() ? nullptr : &*found;
}

void SkillSlots::UpdataGUIFromData()
{
    for (const Cell& one : m_cells)
        if (RDWndItemCtrl* cell = one.cell.Get())
            cell->SetItemInfo(&Slot(one.slot));
}

void SkillSlots::ShowStates()
{
    if (!UIManager::The().MounseLBtnDown())
        m_pressedSlot = -1;
    ShowCounts();
    ShowSwitchedOff();
    for (const Cell& one : m_cells)
        if (RDWndItemCtrl* cell = one.cell.Get()) {
            cell->SetLook(&RDWndItemCtrl::Look::Zoom, one.slot == m_pressedSlot ? 1.2f : 1);
            cell->SetLook(&RDWndItemCtrl::Look::IsDim, IsLost(Slot(one.slot)));
        }
}

bool SkillSlots::IsLost(const ItemGUIDataCL& slot) const
{
    const SkillDB* skill = m_keepsLost && slot.Type == GUIITEM_SKILL ? RowOf(slot.ItemID) : nullptr;
    const PlayerSelf* self = PlayerSelf::Get();
    return skill && self && skill->Id != kCommonAttack && self->GetSkillIDByLinkID(skill->Linkage) == 0;
}

void SkillSlots::ShowCounts()
{
    for (const Cell& one : m_cells) {
        RDWndBase* label = one.count.Get();
        if (!label)
            continue;
        const ItemGUIDataCL& slot = Slot(one.slot);
        std::string text = slot.Type == GUIITEM_ITEM && slot.HasData() ? std::to_string(slot.ItemCount) : std::string();
        if (label->GetTextM() != text)
            label->SetTextM(std::move(text));
    }
}

void SkillSlots::ShowSwitchedOff() const
{
    for (const Cell& one : m_cells) {
        RDWndBase* tip = one.switchTip.Get();
        if (!tip)
            continue;
        const ItemGUIDataCL& slot = Slot(one.slot);
        const SkillDB* skill = slot.Type == GUIITEM_SKILL ? RowOf(slot.ItemID) : nullptr;
        PlayerSelf* self = PlayerSelf::Get();
        const PlayerSkillInfo* learned = self && skill && skill->Switch ? self->FindSkill(skill->Id) : nullptr;
        const bool isOff = learned && !learned->Active;
        if (const char* text = isOff ? "已关闭" : ""; tip->GetTextM() != text)
            tip->SetTextM(text);
    }
}

void SkillSlots::ChangeSkillPrepareState()
{
    for (const Cell& one : m_cells)
        if (RDWndItemCtrl* cell = one.cell.Get(); cell && Slot(one.slot).Type == GUIITEM_SKILL)
            cell->SetPareparedState(Slot(one.slot).ItemID == PlayerControls::m_PrepareSkillID);
}

void SkillSlots::ChangeAllPrepareStates()
{
    for (SkillSlots* bar : s_bars)
        bar->ChangeSkillPrepareState();
}

void SkillSlots::UpdateAll()
{
    for (SkillSlots* bar : s_bars)
        bar->UpdataGUIFromData();
    ChangeAllPrepareStates();
}

void SkillSlots::SaveToServer()
{
    for (int i = 0; i < SkillBarData::SIZE; ++i)
        SaveToServer(i);
}

void SkillSlots::SaveToServer(int index)
{
    const ItemGUIDataCL& slot = Slot(index);
    protocol::QuickBarSet request;
    request.slot = uint8_t(index);
    if (slot.ItemID != 0) {
        request.type = uint8_t(slot.Type);
        request.id = uint16_t(slot.ItemID);
        request.guid = slot.ItemGUID;
    }
    Modules::Net()->Send(request);
}

// ---- Targets

// Someone is chosen who can be hit; anyone else is forgotten.
bool SkillSlots::HasTarget() const
{
    RoleManager& roles = *Managers::Role();
    Role* chosen = roles.GetCurSelect();
    if (!chosen)
        return false;
    const bool isFoe = chosen->RoleType() == eRoleType::Monster || chosen->IsPlayer();
    const bool isThere = m_targeting.corpses ? chosen->IsAliveOrAllowSelectCorpse() : chosen->IsAlive();
    constexpr int kSight = 15; // tiles: whoever is off the screen isn't meant
    const PlayerSelf* const self = PlayerSelf::Get();
    const bool isSeen = !self || chosen->Tile.Distance(self->Tile) <= kSight;
    if (isFoe && isThere && isSeen && PlayerControls::CanReach(*chosen))
        return true;
    roles.SetCurSelect(nullptr);
    return false;
}

void SkillSlots::FindTarget(const SkillDB* skill) const
{
    bool needsOne = !HasTarget();
    if (skill && skill->Id != kCommonAttack && !skill->CommonAttack) {
        if (skill->Shape == shape_type_line)
            needsOne = needsOne && skill->NeedTargetClient;
        if (skill->SkillOnGrid || (skill->NeedTarget && skill->Type == skill_type_restore))
            needsOne = false;
    }
    if (!needsOne)
        return;
    Role* found = PlayerControls::GetNearestMonster();
    if (!found && m_targeting.nearestPlayer)
        found = PlayerControls::GetNearestAttackablePlayer();
    if (found)
        Managers::Role()->SetCurSelect(found);
}

// ---- Use

SkillSlots::Used SkillSlots::Use(int index)
{
    if (index < 0 || index >= SkillBarData::SIZE)
        return Used::Yes;
    ItemGUIDataCL& slot = Slot(index);
    const bool isEmptyAttack = index == 0 && slot.ItemID == 0;
    if (!isEmptyAttack && slot.Type == GUIITEM_ITEM)
        return UseItem(slot);
    if (!isEmptyAttack && (slot.Type != GUIITEM_SKILL || slot.ItemID == 0))
        return Used::Nothing;
    if (!PlayerSelf::Get())
        return Used::Yes;
    const SkillDB* skill = RowOf(slot.ItemID);
    FindTarget(skill);
    const bool strikes = isEmptyAttack || slot.ItemID == kCommonAttack;
    const bool isFirst = strikes || index == 0 || (PlayerControls::IsMageTaoFirstSkill(uint16_t(slot.ItemID)));
    if (isFirst && PlayerControls::CheckMageTaoUseFirstSkill())
        return Used::Yes;
    if (strikes)
        Strike();
    else if (skill)
        UseSkill(slot, *skill);
    return Used::Yes;
}

void SkillSlots::Strike() const
{
    if (IsForbidden(kCommonAttack))
        return;
    PlayerControls::UseCommonAttack(Managers::Role()->GetCurSelect());
}

void SkillSlots::UseSkill(ItemGUIDataCL& slot, const SkillDB& skill)
{
    const uint16_t learned = PlayerSelf::Get()->GetSkillIDByLinkID(skill.Linkage);
    if (learned == 0)
        return;
    int& prepared = PlayerControls::m_PrepareSkillID;
    if (IsForbidden(learned)) {
        // It stays as it is.
    } else if (IsTwoStage(skill)) {
        prepared = prepared == skill.Id ? -1 : skill.Id;
    } else {
        prepared = -1;
        slot.ItemID = learned;
        PlayerSelf::Get()->UseSkill(learned);
    }
    ChangeAllPrepareStates();
}

SkillSlots::Used SkillSlots::UseItem(ItemGUIDataCL& slot)
{
    GameItemData& items = GameItemData::Instance();
    const PlayerSelf* self = PlayerSelf::Get();
    if (slot.ItemGUID != 0 && self) {
        const auto* item = items.GetItemInfoByIDNoTemp(slot.ItemGUID);
        if (item && GameItemData::IsOf(*item, self) && GameItemData::IsInPackage(*item)) {
            items.UseItemByItemGUIID(slot.ItemGUID);
            return Used::Yes;
        }
    }
    if (slot.IsCoolingDown())
        return Used::Yes;
    const uint16_t kind = uint16_t(slot.ItemID);
    if (kind != 0 && (items.UseItemByItemID(kind) || items.UNPackItemByItemID(kind)))
        return Used::Yes;
    const bool hadOne = slot.ItemGUID != 0;
    OnUsedUp(slot);
    return hadOne ? Used::Yes : Used::Nothing;
}

SkillSlots::Used SkillSlots::UseUntargeted(int index, bool repeats)
{
    ItemGUIDataCL& slot = Slot(index);
    if (slot.Type == GUIITEM_ITEM)
        return repeats ? Used::Yes : UseItem(slot);
    const SkillDB* skill = slot.Type == GUIITEM_SKILL ? RowOf(slot.ItemID) : nullptr;
    if (!skill || (repeats && skill->Switch) || !PlayerSelf::Get())
        return Used::Yes;
    if (skill->Id == kCommonAttack) {
        Strike();
        return Used::Yes;
    }
    const uint16_t learned = PlayerSelf::Get()->GetSkillIDByLinkID(skill->Linkage);
    if (learned == 0 && m_keepsLost)
        return Used::Yes;
    slot.ItemID = learned;
    if (learned != 0)
        PlayerSelf::Get()->UseSkill(learned);
    return Used::Yes;
}
