// Ten more slots in a row. Where the layout lets them be dragged, skills and items can be put into another order, and
// brought here from other windows.
#include "game/base/timer_manager.h"
#include "game/data/item_tables.h"
#include "game/data/skill_tables.h"
#include "game/gui/convert_image_id.h"
#include "game/gui/hud.h"
#include "game/gui/mouse_manager.h"
#include "game/player/player_controls.h"
#include "game/script/runtime/lua_manager.h"
#include "game/stores/game_item_data.h"
#include "game/windows/main/game_wnd_lib_api.h"
#include "game/windows/main/skill_slots.h"

#include <optional>
#include <utility>

namespace {

constexpr int First = 20, Last = 29;
constexpr uint32_t LongPress = 250; // milliseconds

int64_t IconOf(int type, int id)
{
    if (type == GUIITEM_SKILL) {
        const SkillDB* row = SkillDBMgr::Instance().Get(uint16_t(id));
        return row ? row->Icon : 0;
    }
    const ItemDB* row = type == GUIITEM_ITEM ? ItemDBMgr::Instance().Get(uint16_t(id)) : nullptr;
    return row ? row->Icon : 0;
}

class SkillBar2 : public SkillSlots {
public:
    SkillBar2(const std::string& ID, RDWndBase* parent) : SkillSlots(ID, parent, {false, false})
    {
        if (!Build("SkillBar2")) {
            CloseM();
            return;
        }
        for (int slot = First; slot <= Last; ++slot)
            if (RDWndItemCtrl* cell = AddCell(slot, *this)) {
                cell->SetOnLButtonDown([this, slot](EventDataD&) {
                    m_ButtonDownTick = TimerManager::Instance().g_curTime;
                    ShowPressed(slot);
                    PickUp(slot);
                });
                cell->SetOnLButtonUp([this, slot](EventDataD&) { OnRelease(slot); });
            }
        UpdataGUIFromData();
        ChangeSkillPrepareState();
    }

    void UpDatedataM() override
    {
        ShowStates();
        SkillSlots::UpDatedataM();
    }

private:
    void OnUsedUp(ItemGUIDataCL& slot) override { slot.ClearData(); }

    void OnRelease(int slot)
    {
        const bool wasLong = TimerManager::Instance().g_curTime - m_ButtonDownTick > LongPress;
        if (PutDown(slot) && wasLong)
            return;
        if (Use(slot) == Used::Nothing && !CheckCanDrag())
            GameWndLibAPI::OpenSkillSet(int(GetUserData(0)));
    }

    // The pointer takes it, and the slot is empty until the release.
    void PickUp(int index)
    {
        ItemGUIDataCL& slot = Slot(index);
        const int64_t icon = CheckCanDrag() && slot.ItemID ? IconOf(slot.Type, slot.ItemID) : 0;
        if (icon == 0)
            return;
        MouseManager::Instance().SetMouseImageInfo(
            {icon, slot.ItemID, GUIITEM_TYPE(slot.Type), slot.CDTime, slot.CDStartTick, slot.InCDState, index});
        slot.ClearData();
    }

    static std::optional<MouseImageInfo> Carried()
    {
        MouseManager& mouse = MouseManager::Instance();
        MouseImageInfo info = mouse.GetMouseImageInfo();
        if (const ItemGUIData& other = mouse.GetMouseGUIItemData(); other.HasData() && other.GUIDInvalidata()) {
            info = {ConvertImageId::GetSkillIconImageID(other.ImageID),
                    other.ItemID,
                    GUIITEM_TYPE(other.Type),
                    other.CDTime,
                    other.CDStartTick,
                    other.InCDState,
                    -1};
            mouse.RestoreDrag();
        }
        return info.ImageID ? std::optional(info) : std::nullopt;
    }

    // Changes places with what is there. False when nothing was carried.
    bool PutDown(int index)
    {
        if (!CheckCanDrag())
            return false;
        const std::optional<MouseImageInfo> carried = Carried();
        if (!carried)
            return false;
        if (LuaManager::Instance().GetLuaGlobal("LimitQuickBarRepeatPlacement", false))
            RemoveOther(*carried);
        const ItemGUIDataCL& there = Slot(index);
        if (there.ItemID != 0 && carried->LastPos >= 0) {
            if (there.Type == GUIITEM_SKILL && PlayerControls::m_PrepareSkillID == there.ItemID)
                PlayerControls::m_PrepareSkillID = -1;
            Fill(carried->LastPos, {IconOf(there.Type, there.ItemID), there.ItemID, GUIITEM_TYPE(there.Type),
                                    there.CDTime, there.CDStartTick, there.InCDState, -1});
        }
        Fill(index, *carried);
        MouseManager::Instance().SetMouseImageInfo({});
        SaveToServer();
        GameItemData::Instance().InvalidateGUIData();
        ChangeAllPrepareStates();
        return true;
    }

    static void RemoveOther(const MouseImageInfo& carried)
    {
        for (int i = 0; i < SkillBarData::SIZE; ++i)
            if (ItemGUIDataCL& slot = Slot(i); slot.ItemID == carried.ItemID && slot.Type == carried.ItemType)
                return slot.ClearData();
    }

    // Which of the items it was before is no matter: it is found by its kind.
    static void Fill(int index, const MouseImageInfo& what)
    {
        ItemGUIDataCL& slot = Slot(index);
        slot.Type = what.ItemType;
        slot.ItemID = what.ItemID;
        slot.ImageID = what.ImageID;
        slot.ItemGUID = 0;
        slot.CDTime = what.CDTime;
        slot.CDStartTick = what.CDStartTick;
        slot.InCDState = what.InCDState;
    }

    uint32_t m_ButtonDownTick = 0;
};

HUD_PART(SkillBar2);

} // namespace
