#include "game/roles/role_data.h"

#include "common/text.h"
#include "game/gui/color_utility.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/session/game_status.h"
#include "game/stores/game_data_obsever.h"
#include "game/stores/game_item_data.h"
#include "game/util/guid_utility.h"

using namespace protocol;

namespace {

void TellScripts(int event)
{
    GameGUIDataBridge::Instance().OnGameLuaEvent(event);
}

// A master or spouse who wasn't there before is an event.
void SetRelation(const CustomMap& values, std::string_view key, std::string& name, int event)
{
    std::string now;
    if (!values.GetStr(key, now))
        return;
    const bool isNew = name.empty();
    name = std::move(now);
    if (isNew)
        TellScripts(event);
}

void ParsePlayer(Player& player, const CustomMap& values, bool isSelf)
{
    player.m_CustomData.Merge(values);
    CRoleProperty& property = player.m_RoleProperty;
    SetRelation(values, "master_name", property.master_name, LUA_EVENT_ONFINISHMASTER);
    SetRelation(values, "配偶姓名", property.lover_name, LUA_EVENT_ONFINISHMARRY);
    RoleData::ShowCustomNames(player, values);
    if (int32_t lock = 0; isSelf && values.GetInt("set_lock_pwd", lock))
        GameStatus::Instance().m_DefendLockState = lock == 0;
    const std::array hasNumbers{values.GetInt("intimacy", property.LoverRelation),
                                values.GetInt("jjc_rongyao", property.Glory),
                                values.GetInt("shengwang", player.m_PrestigeData)};
    if (std::ranges::find(hasNumbers, true) != hasNumbers.end())
        RoleData::PropertyChanged(player.RoleType() == eRoleType::PlayerHero);
    player.RefreshAvatarList();
}

void ParseMonster(Monster& monster, const CustomMap& values)
{
    const auto model = [&](std::initializer_list<const char*> keys) {
        int32_t id = 0;
        for (const char* const key : keys)
            if (values.GetInt(key, id))
                break;
        return uint32_t(id);
    };
    if (const uint32_t body = model({"_m_bd_"}))
        monster.SetCustomModel(body);
    const std::pair<int, uint32_t> parts[] = {{AVATAR_ARMET, model({"_m_hd_", "_m_hr_"})},
                                              {AVATAR_WEAP, model({"_m_wp_"})},
                                              {AVATAR_WING, model({"_m_wg_"})}};
    for (const auto& [part, id] : parts)
        if (id)
            monster.SetAvatarComponent(part, id);
    if (std::string name = values.GetStr("_m_na_"); !name.empty())
        monster.m_CustomMonsterName = std::move(name);
}

} // namespace

void RoleData::PropertyChanged(bool hero)
{
    GameDataObsever& windows = GameDataObsever::Instance();
    hero ? windows.HeroPropertyUpdata() : windows.RolePropertyUpdata();
    GameItemData::Instance().InvalidateGUIData(); // the bags may have other sizes
}

void RoleData::ParseCustomData(const CUSTOM_INFO& info, uint64_t id, bool hero)
{
    if (GUIDUtility::IS_ITEM_GUID(id))
        return ItemCustomData(info, id);
    CustomMap values;
    if (!values.Deserialize(info))
        return;
    const RoleManager& roles = *Managers::Role();
    if (GUIDUtility::IS_CLIENT_PLAYER_GUID(id)) {
        if (Player* const player = roles.GetPlayerByGuid(id))
            ParsePlayer(*player, values, id == roles.GetPlayerSelfID());
    } else if (Monster* const monster = GUIDUtility::IS_MONSTER_GUID(id) ? roles.GetMonster(id, hero) : nullptr) {
        ParseMonster(*monster, values);
    }
}

void RoleData::ShowCustomNames(Player& player, const CustomMap& values)
{
    if (std::string lines; values.GetStr("_na_", lines))
        player.UpdatePlayerCustomNames(lines);
    if (std::string colours; values.GetStr("_tc_", colours)) {
        player.m_PlayerTitleColor.clear();
        for (const std::string_view colour : common::Split(colours, ','))
            if (!colour.empty())
                player.m_PlayerTitleColor.push_back(ColorUtility::GetColor(colour));
    }
}

void RoleData::ConvertData2Client(Role& role, const RoleAttrNtf64& ntf, bool atOnce)
{
    constexpr i64 kMost = 1'000'000'000'000'000; // so that sums and products of what a server says stay numbers
    const size_t count = std::min(ntf.attr_name.size(), ntf.attr_value.size());
    if (count >= role_attr_max)
        return;
    CRoleProperty& record = role.m_RoleProperty;
    const bool isSelf = role.IsPlayerSelf();
    GameGUIDataBridge& scripts = GameGUIDataBridge::Instance();
    for (size_t i = 0; i < count; ++i) {
        const u16 name = ntf.attr_name[i];
        const i64 value = std::clamp(ntf.attr_value[i], -kMost, kMost);
        if (name >= role_attr_max)
            continue;
        if (name == role_hp && !atOnce) {
            role.AddHPDelayData(value, RoleDataManager::ATTR_DELAYTIME);
        } else {
            record.Property[name] = value;
        }
        switch (name) {
        case role_hp:
            if (atOnce)
                role.InvalidHPDelayData();
            break;
        case role_level:
            record.Level = uint32_t(value);
            if (auto* const monster = dynamic_cast<Monster*>(&role); monster && monster->m_UseEntityLevel)
                monster->m_MonsterLevel = int32_t(value);
            break;
        case role_attack_speed:
            role.InitBaseAttackStillTick();
            break;
        case role_can_through:
            if (isSelf)
                Managers::Role()->SetRoleCanThrough(value == 1);
            break;
        case role_can_be_through:
            role.SetNeedTakeGrid(value == 0);
            break;
        default:
            break;
        }
        scripts.OnGameLuaEvent(LUA_EVENT_PROPERTYDATA, ntf.role_guid, name, value);
    }
}
