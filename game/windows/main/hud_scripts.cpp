// CL: the slots of the skill bars, and how the parts of the main interface look.
#include "game/data/skill_tables.h"
#include "game/gui/hud.h"
#include "game/lua/script_api.h"
#include "game/player/player_controls.h"
#include "game/roles/role_data_manager.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/windows/main/game_wnd_lib_api.h"
#include "game/windows/main/little_map.h"
#include "game/windows/main/rocker_wnd.h"
#include "game/windows/main/skill_hot_keys.h"
#include "game/windows/main/skill_slots.h"

#include <algorithm>
#include <utility>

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

const ClMembers s_looks = {
    Member("SetLittleMapMaskImage",
           [](int64_t image, int, int) {
               if (auto* map = Hud::Find<LittleMap>("LittleMap"))
                   map->SetMaskImageID(image);
           }),
    Member("SetLittleMapHighlightImage",
           [](int64_t image, int x, int y) {
               if (auto* map = Hud::Find<LittleMap>("LittleMap"))
                   map->SetHighlightImageID(image, x, y);
           }),
    Member("LittleMapShowNpc", [](bool on) { LittleMap::ShowNpc(on); }),
    Member("SetHPMPMaskImage", [](int64_t, int, int) {}), // the globes have the shape of their pictures
};

// ---- The stick

template <auto Method, class... Args>
ScriptMember OfStick(const char* name, void (RockerWnd::*)(Args...))
{
    return Member(name, [](Args... args) {
        if (auto* const stick = Hud::Find<RockerWnd>("RockerWnd"))
            (stick->*Method)(args...);
    });
}
template <auto Method>
ScriptMember OfStick(const char* name)
{
    return OfStick<Method>(name, Method);
}

const ClMembers s_stick = {
    OfStick<&RockerWnd::UpdateRockerWndRect>("UpdateRockerWndRect"),
    OfStick<&RockerWnd::UpdateRockerWndAlpha>("UpdateRockerWndAlpha"),
    OfStick<&RockerWnd::SetMoveRockerSize>("SetMoveRockerSize"),
    Member("SetRockerParam",
           [](int walk, int radius) {
               RockerWnd::WALK_DIS = walk;
               RockerWnd::ROCK_RADIUS = radius;
           }),
    Member("GetRockerWaklDis", [] { return RockerWnd::WALK_DIS; }),
    Member("GetRockerRadiusDis", [] { return RockerWnd::ROCK_RADIUS; }),
};

} // namespace
