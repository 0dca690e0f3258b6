// The colours of players' names: who is a murderer, who is at war with whom.
#include "game/base/timer_manager.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/lua_help.h"
#include "game/roles/player.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/map_regions.h"
#include "game/settings/basic_setting.h"
#include "game/stores/family_data.h"
#include "game/util/guid_utility.h"

using namespace protocol;

namespace {

RDColor Named(const char* name)
{
    return RDColor(LuaHelp::Instance().GetColorByName(name));
}

} // namespace

// Only within the region of the fight, as far as the player himself is in it.
RDColor RoleManager::GetCastleWarPlayerNameColor(const Player& player, const RDColor& otherwise)
{
    FamilyDataMgr& families = FamilyDataMgr::Instance();
    const std::string& place = Managers::Scene()->GetMapKeyName();
    if (!families.IsCastleWarRunning(place)) {
        m_InAthleticsRegion = false;
        return otherwise;
    }
    const Player* const self = GetPlayerSelf();
    if (&player == self) {
        const ::Map& map = Managers::Scene()->Map;
        const ServerTile tile = map.ToServer(player.GetCurGridPos());
        const bool isIn = map.Regions().InAthleticsZone(tile.x, tile.y);
        if (std::exchange(m_InAthleticsRegion, isIn) != isIn)
            GameGUIDataBridge::Instance().OnGameLuaEvent(isIn ? LUA_EVENT_INATHLETICSREGION
                                                              : LUA_EVENT_OUTATHLETICSREGION);
    }
    if (!m_InAthleticsRegion || !self)
        return otherwise;
    constexpr const char* kNames[] = {"攻城战我方", "攻城战敌方", "攻城战第三方"}; // by CastleWarSide
    const bool isOwn = &player == self || player.DBID == m_CurHeroGUID;
    const CastleWarSide side =
        isOwn ? CastleWarSide::Own
              : families.GetCastleWarSide(place, self->m_RoleProperty.family_name, player.m_RoleProperty.family_name);
    return Named(kNames[size_t(side)]);
}

RDColor RoleManager::GetFamilyWarPlayerNameColor(const Player& player, const RDColor& otherwise) const
{
    const FamilyDataMgr& families = FamilyDataMgr::Instance();
    const std::string& family = player.m_RoleProperty.family_name;
    const Player* const self = GetPlayerSelf();
    if (!families.IsFamilyWarRunning() || family.empty() || !self || self->m_RoleProperty.family_name.empty())
        return otherwise;
    if (family == self->m_RoleProperty.family_name || families.IsFamilyWarAlly(family))
        return Named("行会战我方");
    return families.IsFamilyWarEnemy(family) ? Named("行会战敌方") : otherwise;
}

void Player::PlayerUpdataNameColor()
{
    constexpr uint32_t kWarTime = 1000, kTitleTime = 3000; // milliseconds
    if (m_IsForceNameColor) {
        m_PlayerNameColor = m_PlayerNameExColor = m_ForceNameColor;
        return;
    }
    RoleManager& roles = *Managers::Role();
    const RoleDataManager& settings = RoleDataManager::Instance();
    const Player* const self = roles.GetPlayerSelf();
    RDColor usual = GUIDUtility::IS_DUMMY_GUID(DBID) ? roles.m_HeroNameColor : ColorUtility::COLOR_WHITE_CONST;
    if (settings.SHOW_CAMPCOLOR && self && self->GetRoleCamp() != GetRoleCamp())
        usual = RDColor(249, 108, 15, 255);

    const uint32_t now = Now();
    if (now - m_LastUpdataFamilyWarColorTick > kWarTime || !m_LastUpdataFamilyWarColorTick) {
        m_LastUpdataFamilyWarColorTick = now;
        const RDColor castle = roles.GetCastleWarPlayerNameColor(*this, usual);
        m_IsWarColor = castle != usual;
        m_FamilyWarColor = m_IsWarColor ? castle : roles.GetFamilyWarPlayerNameColor(*this, usual);
        m_IsWarColor |= m_FamilyWarColor != usual;
    }
    const int64_t murders = m_RoleProperty.Property[role_pk];
    const bool isRed = murders > settings.RED_PKDATA, standsOut = this == self && IsOn(HIGHLIGHTSELF);
    if (m_IsWarColor) {
        m_PlayerNameColor = this != self ? m_FamilyWarColor
                            : isRed      ? ColorUtility::SYS_FILLCOLOR
                            : standsOut  ? ColorUtility::GetColor("GREENG")
                                         : m_FamilyWarColor;
    } else if (isRed) {
        m_PlayerNameColor = ColorUtility::SYS_FILLCOLOR;
    } else if (IsGrayName()) {
        m_PlayerNameColor = roles.m_PlayerNameGrayColor;
    } else if (murders > settings.YELLOW_PKDATA) {
        m_PlayerNameColor = ColorUtility::COLOR_YELLOW;
    } else if (!m_PlayerTitleColor.empty()) {
        m_PlayerNameColor = m_PlayerTitleColor[m_CurTitleColorIdx % m_PlayerTitleColor.size()];
        if (now - m_LastColorChangeTick > kTitleTime) {
            m_LastColorChangeTick = now;
            ++m_CurTitleColorIdx;
        }
    } else {
        m_PlayerNameColor = standsOut ? ColorUtility::GetColor("GREENG") : usual;
    }
    m_PlayerNameExColor = m_PlayerNameColor;
}
