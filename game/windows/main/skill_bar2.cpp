// Ten more slots in a row. Where the layout lets them be dragged, skills and items can be put into another order, and
// brought here from other windows.
#include "game/base/timer_manager.h"
#include "game/gui/convert_image_id.h"
#include "game/gui/hud.h"
#include "game/gui/mouse_manager.h"
#include "game/player/player_controls.h"
#include "game/stores/game_item_data.h"
#include "game/windows/main/game_wnd_lib_api.h"
#include "game/windows/main/skill_slots.h"

#include <optional>
#include <utility>

namespace {

constexpr int kFirst = 20, kLast = 29;
constexpr uint32_t kLongPress = 250; // milliseconds

class SkillBar2 : public SkillSlots {
public:
    SkillBar2(const std::string& ID, RDWndBase* parent) : SkillSlots(ID, parent, {false, false})
    {
        if (!Build("SkillBar2")) {
            CloseM();
            return;
        }
        for (int slot = kFirst; slot <= kLast; ++slot)
            if (RDWndItemCtrl* cell = AddCell(slot, *this)) {
                cell->SetMustInRect(CheckCanDrag()); // it may be let go over another one
                cell->SetDragItemIn(CheckCanDrag());
                cell->SetOnLButtonDown([this, slot](EventDataD&) {
                    m_ButtonDownTick = TimerManager::Instance().g_curTime;
                    m_down = slot;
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
        const bool wasLong = TimerManager::Instance().g_curTime - m_ButtonDownTick > kLongPress;
        const bool beganHere = std::exchange(m_down, -1) == slot;
        if ((PutDown(slot) && wasLong) || !beganHere)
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
        if (carried->LastPos < 0 && !Takes(*carried))
            return true;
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

    uint32_t m_ButtonDownTick = 0;
    int m_down = -1; // where the finger came down
};

HUD_PART(SkillBar2);

} // namespace
