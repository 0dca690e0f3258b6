#include "game/handlers/role_handlers.h"

#include "game/login/leave_game.h"
#include "game/player/player_self.h"
#include "game/protocol/handlers.h"
#include "game/protocol/skill_messages.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"

#include <algorithm>

namespace {

using namespace protocol;

void OnRecv_QuickBarSetNtf(QuickBarSetNtf& ntf)
{
    auto& slots = GUIDataManager::Instance().m_SkillBarData.Data;
    for (const QUICK_BAR_INFO& entry : ntf.info) {
        if (entry.slot >= slots.size())
            continue;
        ItemGUIDataCL& slot = slots[entry.slot];
        slot.Type = entry.type;
        slot.ItemID = entry.id;
        slot.ItemGUID = entry.guid;
        slot.Invalidate = true;
    }
    GameItemData::Instance().InvalidateGUIData();
}

void OnRecv_ShortcutNtf(ShortcutNtf& ntf)
{
    GUIDataManager& slots = GUIDataManager::Instance();
    std::ranges::copy(ntf.info, slots.m_SkillHotKey.HotKeySkill.begin());
    slots.m_HasSkillHotKeys = true;
}

const bool s_filled = LeaveGame::OnQuiteGame.Fill([] { PlayerSelf::Leave(); });

} // namespace

void HandleSkillBarMessages()
{
    Handlers::On<QuickBarSetNtf>(OnRecv_QuickBarSetNtf);
    Handlers::On<ShortcutNtf>(OnRecv_ShortcutNtf);
}
