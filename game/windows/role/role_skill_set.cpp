#include "game/windows/role/role_skill_set.h"

#include "game/gui/convert_image_id.h"
#include "game/gui/mouse_manager.h"
#include "game/gui/ui_manager.h"
#include "game/lua/lua_manager.h"
#include "game/player/player_controls.h"
#include "game/stores/game_item_data.h"
#include "game/windows/main/skill_slots.h"

#include <fmt/format.h>

#include <cstdlib>
#include <utility>

namespace {

// What a control of the palette offers: an item or a skill behind one of these numbers.
MouseImageInfo OfferOf(uint32_t param)
{
    constexpr uint32_t kItems = 1'000'000, kSkills = 2'000'000;
    MouseImageInfo offer;
    if (param <= kItems)
        return offer;
    offer.ItemType = param > kSkills ? GUIITEM_SKILL : GUIITEM_ITEM;
    offer.ItemID = int(param - (param > kSkills ? kSkills : kItems));
    offer.ImageID = SkillSlots::IconOf(offer.ItemType, offer.ItemID);
    return offer;
}

bool IsSlot(uint32_t number)
{
    return number < SkillBarData::SIZE;
}

void Carry(const MouseImageInfo& what)
{
    MouseManager::Instance().SetMouseImageInfo(what);
}

} // namespace

RoleSkillSet::RoleSkillSet(const std::string& ID, RDWndBase* parent)
    : HudWindow(ID, parent), m_AllowSameSkill(LuaManager::Instance().GetLuaGlobal("AllowSameSkill", true))
{
    Build("RoleSkillSet");
    CalSize();
    if (const RDWndBase* const palette = Part("RoleSkillSetClipWnd"))
        palette->ForEachChild([](RDWndBase& control) {
            if (!control.GetIDM().starts_with("SkillItemImg"))
                return;
            control.SetMustInRect(true); // it is let go over a slot
            control.SetOnLButtonDown([](EventDataD& data) { Carry(OfferOf(data.sender->GetWndParam())); });
            control.SetOnLButtonUp([](EventDataD&) { Carry({}); });
        });
    BindSlots();
}

// A number that there isn't does nothing.
void RoleSkillSet::BindSlots()
{
    for (int i = 0; i < SkillBarData::SIZE; ++i) {
        if (RDWndBase* const clear = Part(fmt::format("ClearBtn{}", i)); clear && IsSlot(clear->GetWndParam()))
            clear->SetOnLButtonClick([this, slot = int(clear->GetWndParam())](EventDataD&) { Clear(slot); });
        for (const char* const name : {"SkillDestBtn{}", "SkillImg{}"}) {
            RDWndBase* const control = Part(fmt::format(fmt::runtime(name), i));
            if (!control || !IsSlot(control->GetWndIDParam()))
                continue;
            const int slot = int(control->GetWndIDParam());
            control->SetMustInRect(true);
            control->SetDragItemIn(true);
            control->SetOnLButtonDown(
                [this, slot](EventDataD& data) { PickUp(slot, data.sender->GetPosInScreenM(data.pos.x, data.pos.y)); });
            control->SetOnLButtonUp([this, slot](EventDataD&) { PutDown(slot); });
        }
    }
}

void RoleSkillSet::OnDestroy()
{
    EndDrag();
    Carry({});
    HudWindow::OnDestroy();
}

void RoleSkillSet::UpDatedataM()
{
    if (m_lifted && !UIManager::The().IsTouchHeld(m_lifted->touchID))
        EndDrag();
    if (GetVisibleM())
        ShowSlots();
    HudWindow::UpDatedataM();
}

void RoleSkillSet::ShowSlots() const
{
    for (int i = 0; i < SkillBarData::SIZE; ++i)
        if (RDWndBase* const picture = Part(fmt::format("SkillImg{}", i))) {
            const ItemGUIDataCL& slot = SkillSlots::Slot(i);
            const int64_t icon =
                ConvertImageId::GetSkillIconImageID(slot.ItemID ? SkillSlots::IconOf(slot.Type, slot.ItemID) : 0);
            if (picture->GetImageID() != icon)
                picture->SetImageID(icon);
        }
}

// ---- Fingers

void RoleSkillSet::PickUp(int index, RDPoint onScreen)
{
    ItemGUIDataCL& slot = SkillSlots::Slot(index);
    const int64_t icon = slot.ItemID ? SkillSlots::IconOf(slot.Type, slot.ItemID) : 0;
    if (icon == 0 || m_lifted)
        return;
    m_lifted = {index, UIManager::The().GetCurTouchID(), onScreen, GUIITEM_TYPE(slot.Type), slot.ItemID};
    Carry({.ImageID = icon, .ItemID = slot.ItemID, .ItemType = GUIITEM_TYPE(slot.Type)});
    slot.ClearData();
}

void RoleSkillSet::PutDown(int index)
{
    const MouseImageInfo carried = MouseManager::Instance().GetMouseImageInfo();
    Carry({});
    if (carried.ImageID == 0 || (!m_lifted && !SkillSlots::Takes(carried)))
        return;
    m_lifted.reset();
    const ItemGUIDataCL& there = SkillSlots::Slot(index);
    if (there.Type == GUIITEM_SKILL && there.ItemID && there.ItemID == PlayerControls::m_PrepareSkillID)
        PlayerControls::m_PrepareSkillID = -1;
    SkillSlots::RemoveOther(carried);
    SkillSlots::Fill(index, carried);
    CheckAndRemoveSameSkill(index);
    Save();
}

// It was let go where there is no slot: far away it is gone, close by it goes back.
void RoleSkillSet::EndDrag()
{
    constexpr int kClose = 100;
    const std::optional<Lifted> lifted = std::exchange(m_lifted, std::nullopt);
    if (!lifted)
        return;
    const RDPoint way = MouseManager::Instance().GetMousePos() - lifted->from;
    if (std::abs(way.x) <= kClose && std::abs(way.y) <= kClose)
        SkillSlots::Fill(
            lifted->slot,
            {.ImageID = SkillSlots::IconOf(lifted->type, lifted->id), .ItemID = lifted->id, .ItemType = lifted->type});
    Save();
}

void RoleSkillSet::Clear(int index)
{
    ItemGUIDataCL& slot = SkillSlots::Slot(index);
    slot.ClearData();
    slot.Type = GUIITEM_NONE;
    Save();
}

void RoleSkillSet::CheckAndRemoveSameSkill(int index) const
{
    const ItemGUIDataCL& placed = SkillSlots::Slot(index);
    if (m_AllowSameSkill || placed.Type != GUIITEM_SKILL || placed.ItemID < 1)
        return;
    for (int i = 0; i < SkillBarData::SIZE; ++i)
        if (ItemGUIDataCL& other = SkillSlots::Slot(i);
            i != index && other.Type == GUIITEM_SKILL && other.ItemID == placed.ItemID)
            other.ClearData();
}

void RoleSkillSet::Save()
{
    SkillSlots::SaveToServer();
    GameItemData::Instance().InvalidateGUIData();
    SkillSlots::UpdateAll();
}
