// Whom the player wants to see, and how cheaply. A change reaches those who are there.
#include "game/roles/role_manager.h"

#include <algorithm>

void RoleManager::SetShowPlayerMaxNum(int32_t most)
{
    m_PlayerMaxNum = most;
    RefreshShowPlayer();
}

bool RoleManager::IsPlayerMax(const Role& except) const
{
    return std::ranges::count_if(m_PlayerList, [&except](const Player* player) {
               return player != &except &&
                      ((player->RoleAvatar() && player->RoleAvatar()->IsDone()) || player->IsAvatarLoading());
           }) >= m_PlayerMaxNum;
}

bool RoleManager::IsMasterModelHidden(std::string_view master) const
{
    const auto found = std::ranges::find_if(
        m_PlayerList, [master](const Player* player) { return player->m_RoleProperty.roleName == master; });
    return found == m_PlayerList.end() || (*found)->IsHiddenModel;
}

void RoleManager::RefreshShowPlayer()
{
    for (size_t i = 0; i < m_PlayerList.size(); ++i)
        m_PlayerList[i]->RefreshAvatar();
}

void RoleManager::ShowWithheldPlayers()
{
    for (size_t i = 0; i < m_PlayerList.size(); ++i)
        if (m_PlayerList[i]->IsHiddenModel)
            m_PlayerList[i]->RefreshAvatar();
}

void RoleManager::SetHideOtherPlayer(bool hide)
{
    if (std::exchange(m_HideOtherPlayer, hide) && !hide)
        RefreshShowPlayer();
}

void RoleManager::SetHideRoleFlag(int32_t flag)
{
    m_HideRoleFlag = flag;
    if (!(flag & 1))
        RefreshShowPlayer();
}

void RoleManager::SetRoleCanThrough(bool through)
{
    m_RoleCanThrough = through;
    for (const auto& [id, role] : m_Roles)
        if (id != GetPlayerSelfID() && !role->IsNpc())
            role->SetNeedReleaseGrid(through);
}

void RoleManager::SetMonsterStaticShadow(bool on)
{
    for (Monster* const monster : m_MonsterList)
        monster->SetStaticShadow(on);
    m_bMonsterStaticShadow = on;
}

void RoleManager::SetPlayerStaticShadow(bool on)
{
    if (m_PlayerSelf)
        m_PlayerSelf->SetStaticShadow(on);
    for (Player* const player : m_PlayerList)
        player->SetStaticShadow(on || player->IsHiddenModel);
    m_bPlayerStaticShadow = on;
}

void RoleManager::SetNPCStaticShadow(bool on)
{
    for (Npc* const npc : m_NpcList)
        npc->SetStaticShadow(on);
    m_bNPCStaticShadow = on;
}

void RoleManager::SetShowMonsterHpText(bool show)
{
    m_ShowMonsterHpText = show;
    for (Monster* const monster : m_MonsterList)
        monster->m_ShowHpText = show;
}

void RoleManager::SetBuffMagicVisible(bool visible)
{
    m_BuffMagicVisible = visible;
    for (const auto& [id, role] : m_Roles)
        role->ShowBuffMagic(visible);
}

bool RoleManager::IsMonsterNoHighLight(uint32_t kind) const
{
    return m_AllMonsterNoHighlight ||
           std::ranges::find(m_MonsterNoHighlightIDSet, kind) != m_MonsterNoHighlightIDSet.end();
}

bool RoleManager::IsJumpMapResetShowHide(const std::string& name) const
{
    const auto found = m_JumpMapResetShowHide.find(name);
    return found != m_JumpMapResetShowHide.end() && found->second;
}

void RoleManager::OnJumpMap()
{
    if (IsJumpMapResetShowHide("OnShowHide"))
        SetHideOtherPlayer(false);
    m_HideFamilyPlayer &= !IsJumpMapResetShowHide("OnShowHideFamilyPlayer");
    m_HideOtherMonster &= !IsJumpMapResetShowHide("OnShowHideOtherMonster");
}

void RoleManager::RefreshRolesHeight()
{
    for (const auto& [id, role] : m_Roles)
        role->SetHeightDirty();
}

void RoleManager::UpdateRolePos()
{
    for (const auto& [id, role] : m_Roles)
        if (!role->m_PlaceWaits) // the others are placed when their turn comes
            role->SetPositionTile(role->Tile.x, role->Tile.z, true, false);
}
