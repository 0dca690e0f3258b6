// CL: the slots of the skill bars, and how the parts of the main interface look.
#include "game/data/skill_tables.h"
#include "game/gui/hud.h"
#include "game/player/player_controls.h"
#include "game/script/runtime/script_api.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/windows/main/game_wnd_lib_api.h"
#include "game/windows/main/little_map.h"
#include "game/windows/main/other_role_head_info.h"
#include "game/windows/main/rocker_wnd.h"
#include "game/windows/main/skill_hot_keys.h"
#include "game/windows/main/skill_slots.h"

namespace {

// ---- What lies on the skill bars

bool IsSlot(int place)
{
    return place >= 0 && place < SkillBarData::SIZE;
}

// 0 for an empty slot, and for one of another kind.
template <bool (*IsOfKind)(int type)>
int IdAt(int place)
{
    return IsSlot(place) && IsOfKind(SkillSlots::Slot(place).Type) ? SkillSlots::Slot(place).ItemID : 0;
}

int TypeAt(int place)
{
    return IsSlot(place) && SkillSlots::Slot(place).HasData() ? SkillSlots::Slot(place).Type : int(GUIITEM_NONE);
}

// Which of the items lay there before is no matter: it is found by its kind.
bool Put(int place, int type, int id)
{
    if (!IsSlot(place) || (type != GUIITEM_ITEM && type != GUIITEM_SKILL))
        return false;
    ItemGUIDataCL& slot = SkillSlots::Slot(place);
    slot.Type = type;
    slot.ItemID = id;
    slot.ItemGUID = 0;
    if (Hud::Find("SkillBar"))
        SkillSlots::SaveToServer();
    GameItemData::Instance().InvalidateGUIData();
    SkillSlots::UpdateAll();
    return true;
}

bool Clear(int place)
{
    if (!IsSlot(place))
        return false;
    ItemGUIDataCL& slot = SkillSlots::Slot(place);
    if (slot.Type == GUIITEM_SKILL && slot.ItemID == PlayerControls::m_PrepareSkillID)
        PlayerControls::m_PrepareSkillID = -1;
    slot.ClearData();
    SkillSlots::SaveToServer(place);
    GameItemData::Instance().InvalidateGUIData();
    SkillSlots::UpdateAll();
    return true;
}

const ClMembers s_slots = {
    Member("SkillBarGetTypeByPos", TypeAt),
    Member("SkillBarGetItemIdByPos", IdAt<ItemGUIData::IsItemType>),
    Member("SkillBarGetSkillIdByPos", IdAt<[](int type) { return type == GUIITEM_SKILL; }>),
    Member("SkillBarSetDataByPos", Put),
    Member("SkillBarClearDataByPos", Clear),
    Member("OpenSkillSet", GameWndLibAPI::OpenSkillSet),
    Member("SetSkillHotKeyMap", [](int slot, TextOrNil key) { SkillHotKeyMgr::Instance().SetHotKeyMap(slot, key); }),
};

// ---- Looks

template <class Part, auto Change>
void With(const char* ID, auto... values)
{
    if (auto* part = Hud::Find<Part>(ID))
        (part->*Change)(values...);
}

const ClMembers s_looks = {
    Member("SetLittleMapMaskImage",
           [](int64_t image, int, int) { With<LittleMap, &LittleMap::SetMaskImageID>("LittleMap", image); }),
    Member("SetLittleMapHighlightImage",
           [](int64_t image, int x, int y) {
               With<LittleMap, &LittleMap::SetHighlightImageID>("LittleMap", image, x, y);
           }),
    Member("LittleMapShowNpc", [](bool on) { LittleMap::ShowNpc(on); }),
    Member("SetHPMPMaskImage", [](int64_t, int, int) {}), // the globes have the shape of their pictures
    Member(
        "AddMultiHPColor",
        [](uint32_t bar, uint32_t decrease) { OtherRoleHeadInfo::AddMultiHPColor(RDColor(bar), RDColor(decrease)); }),
    Member("SetRockerParam",
           [](int walkDistance, int radius) {
               RockerWnd::WALK_DIS = walkDistance;
               RockerWnd::ROCK_RADIUS = radius;
           }),
    Member("GetRockerWaklDis", [] { return RockerWnd::WALK_DIS; }),
    Member("GetRockerRadiusDis", [] { return RockerWnd::ROCK_RADIUS; }),
    Member("UpdateRockerWndRect",
           [](int left, int top, int right, int bottom) {
               With<RockerWnd, &RockerWnd::UpdateRockerWndRect>("RockerWnd", left, top, right, bottom);
           }),
    Member("UpdateRockerWndAlpha",
           [](int percent) { With<RockerWnd, &RockerWnd::UpdateRockerWndAlpha>("RockerWnd", percent); }),
    Member("SetMoveRockerSize",
           [](int width, int height) { With<RockerWnd, &RockerWnd::SetMoveRockerSize>("RockerWnd", width, height); }),
};

} // namespace
