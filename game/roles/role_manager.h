// All roles that the client knows: by their ids in one table, and by kind in lists. Gone roles lend their objects to
// new ones. What the servers say of roles comes in here; a message for the hero companion fills lists of its own. Main
// thread only.
//
//     Role* role = Managers::Role()->FindRole(guid);      // never keep it beyond the call: see RoleRef
#pragma once

#include "game/base/door.h"
#include "game/framework/managers.h"
#include "game/roles/monster.h"
#include "game/roles/npc.h"
#include "game/roles/player.h"

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// type, member, the scripts' name, value when they don't say it
#define ROLE_MANAGER_SETTINGS(X)                                                                                       \
    X(uint32_t, m_RushFailedTime, "RushFailedTime", 1000)                                                              \
    X(int64_t, m_MissImageID, "MissImageID", 1900409300)                                                               \
    X(int64_t, m_ExpImageID, "ExpImageID", 1900409400)                                                                 \
    X(int64_t, m_KnockingImageID, "KnockingImageID2", 1904200001)                                                      \
    X(int64_t, m_OtherKnockingImageID, "OtherKnockingImageID2", 1904200001)                                            \
    X(int64_t, m_MianYiImageID, "MianYiImageID", 1900414500)                                                           \
    X(int64_t, m_OtherMianYiImageID, "OtherMianYiImageID", 1900414600)                                                 \
    X(int64_t, m_AttachHurtImageID, "AttachHurtImageID", 1900414800)                                                   \
    X(std::string, m_MpImageName, "MpImageName", "mp.png")                                                             \
    X(bool, m_PackItemCanDrag, "PackItemCanDrag", false)                                                               \
    X(std::string, m_PlayerBigHurtImageName, "PlayerBigHurtImageName", "5300.png")                                     \
    X(std::string, m_PlayerSelfHurtImageName, "PlayerSelfHurtImageName", "6300.png")                                   \
    X(std::string, m_PlayerSelfBigHurtImageName, "PlayerSelfBigHurtImageName", "7300.png")                             \
    X(std::string, m_AddHpImageName, "AddHpImageName", "13100.png")                                                    \
    X(std::string, m_PlayerHurtImageName, "PlayerHurtImageName", "power.png")                                          \
    X(std::string, m_MonsterHurtImageName, "MonsterHurtImageName", "power.png")                                        \
    X(float, m_HeroDelaySpeed, "HeroDelaySpeed", 0)                                                                    \
    X(bool, m_FirstShowNPCChangeName, "FirstShowNPCChangeName", false)                                                 \
    X(bool, m_OnlyHidePlayerInSafeZone, "OnlyHidePlayerInSafeZone", false)                                             \
    X(bool, m_ShowMonsterHpText, "ShowHpText", true)                                                                   \
    X(bool, m_UseMonsterEntityLevel, "UseMonsterEntityLevel", false)                                                   \
    X(bool, m_ShowPlayerHPText, "ShowPlayerHPText", false)                                                             \
    X(bool, m_ShowHeroCustomName, "ShowHeroCustomName", false)                                                         \
    X(bool, m_ForceShowPlayerHP, "ForceShowPlayerHP", false)                                                           \
    X(bool, m_ForceShowPlayerInner, "ShowInner", false)                                                                \
    X(bool, m_ShowInnerForce, "ShowInnerForce", false)                                                                 \
    X(int32_t, m_PlayerTitleOffsetVertical, "PlayerTitleOffsetVertical", 0)                                            \
    X(bool, m_ShowStallTitle, "ShowStallTitleWhenPlayerHide", true)                                                    \
    X(bool, m_ShowTitleWhenStall, "ShowTitleWhenStall", true)                                                          \
    X(int32_t, m_PlayerTextPosType, "PlayerTextPosType", 0)                                                            \
    X(int32_t, m_MonsterTextPosType, "MonsterTextPosType", 0)                                                          \
    X(bool, m_ShowPlayerFamilyName, "ShowPlayerFamilyName", true)                                                      \
    X(bool, m_ShowPlayerALiasName, "ShowPlayerALiasName", true)                                                        \
    X(bool, m_ShowPlayerMasterName, "ShowPlayerMasterName", true)                                                      \
    X(bool, m_ShowPlayerSpouseName, "ShowPlayerSpouseName", true)                                                      \
    X(bool, m_ShowPlayerCustomName, "ShowPlayerCustomeName", true)                                                     \
    X(bool, m_PlayerNameCenterInHorizontal, "PlayerNameCenterInHorizontal", false)                                     \
    X(bool, m_GhostHideBuffMagicEffect, "GhostHideBuffMagicEffect", false)                                             \
    X(int32_t, m_PlayerHPOffsetBasic, "PlayerHPPosOffset", 0)                                                          \
    X(int64_t, m_InnerImage, "InnerImage", 1850000544)                                                                 \
    X(bool, m_AllowAutoPickUpItem, "AllowAutoPickUpItem", true)                                                        \
    X(bool, m_ShowMissWhenHurtZero, "ShowMissWhenHurtZero", true)                                                      \
    X(bool, m_ShowMpHurt, "ShowMpHurt", false)                                                                         \
    X(bool, m_ShowMp, "ShowPlayerMP", false)                                                                           \
    X(int64_t, m_MPImage, "PlayerMPImage", 1850000545)                                                                 \
    X(int64_t, m_HPImage, "PlayerHPImage", 1850000039)                                                                 \
    X(int64_t, m_BKImage, "PlayerHPBKImage", 1850000038)                                                               \
    X(int64_t, m_PlayerSelfHPImage, "PlayerSelfHPImage", 0)                                                            \
    X(int64_t, m_MonsterHPImage, "MonsterHPImage", 1850000039)                                                         \
    X(int64_t, m_MonsterHPBackImage, "MonsterHPBackImage", 1850000038)                                                 \
    X(bool, m_ShowHpHeight, "ShowIsPlayerHPHeight", true)                                                              \
    X(int32_t, m_HurtNumStyle, "HurtNumStyle", 0)                                                                      \
    X(bool, m_EnableCustomFilterMethods, "EnableCustomFilterMethods", false)                                           \
    X(bool, m_IntelligentAutoFight, "IntelligentAutoFight", false)                                                     \
    X(uint32_t, m_IntelliAutoAtkLockTime, "IntelliAutoAtkLockTime", 3000)                                              \
    X(bool, m_SearchMonsterCheckCamp, "AutoAttacCheckCamp", false)                                                     \
    X(bool, m_ClickGroundCancleObj, "ClickGroundCancleObj", false)                                                     \
    X(int32_t, m_TargetSelectDistance, "TargetSelectDistance", 0)                                                      \
    X(int32_t, m_TargetSelectMagicID, "TargetSelectMagicID", 202)                                                      \
    X(bool, m_NPCChangeNameLineBreak, "NPCChangeNameLineBreak", false)                                                 \
    X(bool, m_IgnorePet, "IgnoreClickPet", false)                                                                      \
    X(bool, m_IgnoreInvisibleServant, "IgnoreInvisibleServant", false)                                                 \
    X(bool, m_ShowFamilyTitle, "PlayerShowFamilyTitle", false)                                                         \
    X(bool, m_CastleNameBeforeFamilyName, "PlayerCastleNameBeforeFamilyName", false)                                   \
    X(int32_t, m_PickUpAllItemType, "PickUpAllItemType", 0)                                                            \
    X(bool, m_PlayerNoHighlight, "PlayerNoHighlight", false)

struct RoleManagerSettings {
#define SETTING(type, member, global, missing) type member = missing;
    ROLE_MANAGER_SETTINGS(SETTING)
#undef SETTING
    int32_t m_InnerForceOffsetY = 0;
    std::vector<int32_t> m_TaoCustomDefensePhysicBuffID, m_TaoCustomDefenseMagicBuffID;
    std::vector<uint32_t> m_MonsterNoHighlightIDSet;
    bool m_AllMonsterNoHighlight = false;
};

// Whom the player wants to see. Change the switches through the manager, which tells the roles.
struct RoleVisibility {
    int32_t m_PlayerMaxNum = 100; // others with a model
    bool m_HideOtherPlayer = false, m_HideFamilyPlayer = false, m_HideSelfGuildPlayer = false;
    bool m_HideOtherMonster = false; // all but the player's own servants
    int32_t m_HideRoleFlag = 0;      // 1 other players, 2 their servants
    bool m_RoleCanThrough = false;   // one may walk through others
    bool m_bMonsterStaticShadow = true, m_bPlayerStaticShadow = true, m_bNPCStaticShadow = true;
    int32_t m_MipMapLevel = 0;
    RDColor m_HeroNameColor{255, 255, 255, 255};
};

class RoleManager : public Manager, public RoleManagerSettings, public RoleVisibility {
public:
    RoleManager();
    ~RoleManager() override;

    std::map<uint64_t, std::string> m_RoleNameMap; // the account's roles by their ids
    std::set<uint16_t> m_NeedIgnoreItems;          // templates that the bag has no room for; nobody reaches for them

    // Whoever plays makes the role of his own.
    static inline Door<NodeRef<Player>()> MakePlayerSelf{"the player's own role"};
    static inline Door<NodeRef<Player>()> MakePlayerHero{"the hero companion"};

    void OnEnterGame();
    void OnExitGame();
    void SetActive(bool active) { m_IsActive = active; }
    void InitStaticVarsByLua(); // the scripts' settings, here and in RoleDataManager

    // ---- The table

    const std::unordered_map<uint64_t, NodeRef<Role>>& Roles() const { return m_Roles; }
    // The one that has the id, else a new one. None for a kind that isn't made here.
    Role* AddRole(uint64_t id, eRoleType type);
    Role* FindRole(uint64_t id) const;
    Role* FindOrAddRole(uint64_t id, eRoleType type)
    {
        Role* const role = FindRole(id);
        return role ? role : AddRole(id, type);
    }
    // During the frame's update it goes when that is over.
    void RemoveRole(Role* role);
    void RemoveRole(uint64_t id) { RemoveRole(FindRole(id)); }
    void RemoveAllRoles();
    void RemoveAllRolesExceptMe(); // the player and the hero

    Player* GetPlayerSelf() const { return m_PlayerSelf.Get(); }
    uint64_t GetPlayerSelfID() const { return m_PlayerSelf ? m_PlayerSelf->DBID : 0; }
    void ReCreatePlayerInstance(uint64_t id) { AddRole(id, eRoleType::PlayerSelf); }
    Player* GetPlayerHero() const { return m_PlayerHero.Get(); }
    uint64_t GetPlayerHeroGUID() const { return m_CurHeroGUID; }
    // The hero's role comes with its own message. False when it is that hero already.
    bool CreateHero(uint64_t id);
    void DestroyHero(uint64_t id);

    const std::vector<Player*>& GetNearbyPlayers() const { return m_PlayerList; }
    const std::vector<Monster*>& GetAllMonsters() const { return m_MonsterList; }
    const std::vector<Npc*>& GetNpcList() const { return m_NpcList; }

    // ---- Looking for someone. `hero` looks among those whom only the hero sees.

    Role* FindRoleByName(std::string_view name) const;
    Monster* GetMonster(uint64_t id, bool hero) const;
    Npc* GetNPC(uint64_t id) const;
    Player* GetOtherPlayer(uint64_t id, bool hero) const;
    Player* GetPlayerByGuid(uint64_t id) const;
    Player* GetPlayerByName(std::string_view name) const;
    Player* FindMaster(const Role& servant) const;
    Monster* GetServant(std::string_view masterName) const;
    Role* GetRoleOnGrid(::Tile tile) const;
    Role* GetOtherRoleOnGrid(::Tile tile) const;
    Role* GetAliveRoleOnServerGrid(::Tile tile) const;
    Role* GetPlayerCorpseOnGrid(::Tile tile) const;
    std::vector<Role*> TestCollide(const glm::vec3& point, bool ignoreHeight) const;
    // The nearest one whose body the ray meets. `way` has length 1.
    Role* RoleOnRay(const glm::vec3& from, const glm::vec3& way, float most) const;
    std::vector<Role*> TestDistance(const glm::vec3& point, float distance) const;
    int32_t GetMonsterCountByDistance(const Role* target, int32_t distance) const;
    int32_t AroundMonsterCount(Role* role) const;
    Player* GetFirstAlivePlayer(int32_t distance) const; // -1 is any
    Monster* GetFirstAliveMonster(int32_t distance) const;

    // ---- What the servers say

    void OnPlayerAppear(Player* known, const CRoleProperty& record, bool hero);
    void OnMonsterAppear(const SMonsterAppear& record, bool hero);
    void OnNPCAppear(const NPCAppear& record);
    void OnObjDisappearNtf(uint64_t id, bool hero, bool tellsOfNpc = true);
    void ClearSceneObj(); // all but the player and the hero
    void OnMonsterServant(uint64_t monster, std::string_view master, int32_t level);
    void OnMonsterServantEx(uint64_t monster, uint64_t master);
    void SetNPCQuestStatus(uint32_t npc, int32_t status); // holds for those who come later
    void AddDelayAttac(uint64_t actor, uint64_t target, int64_t hp, int64_t mp, int32_t type, int32_t skill);
    void RefreshShowDieBody(::Tile tile); // at most five bodies lie on one

    // ---- Whom the player sees

    void SetShowPlayerMaxNum(int32_t most);
    bool IsPlayerMax(const Role& except) const; // the others are as many as may have a model
    bool IsMasterModelHidden(std::string_view master) const;
    void RefreshShowPlayer();
    void SetHideOtherPlayer(bool hide);
    void SetHideRoleFlag(int32_t flag);
    void SetRoleCanThrough(bool through);
    void SetMonsterStaticShadow(bool on);
    void SetPlayerStaticShadow(bool on);
    void SetNPCStaticShadow(bool on);
    void SetShowMonsterHpText(bool show);
    bool IsMonsterNoHighLight(uint32_t kind) const;
    // Switches by their scripts' names that a new map turns off.
    void JumpMapResetShowHide(const std::string& name, bool reset) { m_JumpMapResetShowHide[name] = reset; }
    bool IsJumpMapResetShowHide(const std::string& name) const;
    void OnJumpMap();
    void RefreshRolesHeight();
    void UpdateRolePos(); // a map that was there before is entered again

    // ---- Who is chosen

    void SetCurSelect(Role* role);
    Role* GetCurSelect() const { return m_RoleSelected.Role(); }

protected:
    bool OnInitialization() override;
    void OnUpdate() override;
    void OnLateUpdate() override;

private:
    // Objects of roles that are gone.
    template <class T>
    struct Pool {
        size_t most;
        std::vector<NodeRef<T>> free;
        NodeRef<T> Take();
        void Give(T* role);
    };
    template <class Step>
    void Walk(Step step);
    void FireDelayAttac();
    void ShowWithheldPlayers();
    void Place(Player& player, const CRoleProperty& record, bool hero);
    bool IsOwn(uint64_t id) const { return id && (id == GetPlayerSelfID() || id == m_CurHeroGUID); }

    bool m_IsActive = false;
    bool m_IsUpdating = false;
    std::unordered_map<uint64_t, NodeRef<Role>> m_Roles;
    std::vector<NodeRef<Role>> m_Walked; // the same, for the frames' passes
    bool m_HasChanged = false;           // the table since the last of them
    std::vector<uint64_t> m_RolesToRemove;
    bool m_HasModelToSpare = false; // a player went, and others may still be without one
    NodeRef<Player> m_PlayerSelf, m_PlayerHero;
    uint64_t m_CurHeroGUID = 0;

    std::vector<Player*> m_PlayerList, m_HeroPlayerList;
    std::vector<Monster*> m_MonsterList, m_HeroMonsterList;
    std::vector<Npc*> m_NpcList;
    Pool<Player> m_PlayerPool{1000, {}};
    Pool<Monster> m_MonsterPool{500, {}};
    Pool<Npc> m_NpcPool{10, {}};

    std::vector<DelayAttac> m_DelayAttacList;
    std::unordered_map<uint32_t, int32_t> m_NPCQuestStatusMap;
    std::map<std::string, bool> m_JumpMapResetShowHide;
    SavedRole m_RoleSelected;
};
