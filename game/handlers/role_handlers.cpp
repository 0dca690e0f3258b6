#include "game/handlers/role_handlers.h"

#include "game/base/not_built.h"
#include "game/login/leave_game.h"
#include "game/player/player_self.h"
#include "game/protocol/handlers.h"
#include "game/protocol/role_messages.h"
#include "game/protocol/skill_messages.h"
#include "game/script/runtime/game_gui_data_bridge.h"
#include "game/stores/game_data_obsever.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"

#include <algorithm>

namespace {

using namespace protocol;

// The player's own record, when the message is about him.
CRoleProperty* RecordOf(u64 guid)
{
    PlayerSelf* const player = PlayerSelf::Get();
    if (player && player->GetID() == guid)
        return &player->m_RoleProperty;
    NotBuilt("the numbers of other roles");
    return nullptr;
}

// The scripts that hear of one value may end the role's stay in the world.
template <auto Values, class Message>
void Store(const Message& message, int event, u64 guid)
{
    for (size_t i = 0; i < message.attr_name.size(); ++i) {
        CRoleProperty* const record = RecordOf(guid);
        if (!record)
            return;
        if (message.attr_name[i] >= (record->*Values).size())
            continue;
        (record->*Values)[message.attr_name[i]] = message.attr_value[i];
        GameGUIDataBridge::Instance().OnGameLuaEvent(event, guid, message.attr_name[i], message.attr_value[i]);
    }
    GameDataObsever::Instance().RolePropertyUpdata();
}

void OnRecv_RoleAttrNtf64(RoleAttrNtf64& ntf)
{
    Store<&CRoleProperty::Property>(ntf, LUA_EVENT_PROPERTYDATA, ntf.role_guid);
    GameItemData::Instance().InvalidateGUIData(); // the bags may have other sizes
}

void OnRecv_RoleAttrExtNtf(RoleAttrExtNtf& ntf)
{
    Store<&CRoleProperty::Property64>(ntf, LUA_EVENT_PROPERTYDATA64, ntf.player_guid);
}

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

void HandleRoleMessages()
{
    Handlers::On<RoleAttrNtf64>(OnRecv_RoleAttrNtf64);
    Handlers::On<RoleAttrExtNtf>(OnRecv_RoleAttrExtNtf);
    Handlers::On<QuickBarSetNtf>(OnRecv_QuickBarSetNtf);
    Handlers::On<ShortcutNtf>(OnRecv_ShortcutNtf);
}
