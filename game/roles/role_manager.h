// All roles that the client knows: by their ids in one table, and by kind in lists. Gone roles lend their objects to
// new ones. What the servers say of roles comes in here; a message for the hero companion fills lists of its own. Main
// thread only.
//
//     Role* role = Managers::Role()->FindRole(guid);      // never keep it beyond the call: see RoleRef
#pragma once

#include "game/base/door.h"
#include "game/base/owner.h"
#include "game/framework/managers.h"
#include "game/roles/monster.h"
#include "game/roles/npc.h"
#include "game/roles/player.h"
#include "game/roles/role_item.h"
#include "game/roles/role_table.h"

#include <array>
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
    X(bool, m_PlayerNoHighlight, "PlayerNoHighlight", false)                                                           \
    X(int32_t, m_PlayerTextOffsetBasic, "PlayerTextPosOffset", 0)                                                      \
    X(bool, m_WrapPlayerHp, "WrapPlayerHp", false)                                                                     \
    X(bool, m_ShowPlayerOtherNamesWhenSelected, "ShowPlayerOtherNamesWhenSelected", true)                              \
    X(bool, m_WrapMonsterHp, "WrapMonsterHp", false)                                                                   \
    X(bool, m_ShowMonsterHpPercentage, "ShowMonsterHpPercentage", false)                                               \
    X(bool, m_MonsterShowLevel, "MonsterShowLevel", false)                                                             \
    X(bool, m_ShowPetName, "AlwaysShowPetName", true)                                                                  \
    X(bool, m_ShowNpcSubName, "ShowNpcSubName", false)                                                                 \
    X(bool, m_TalkBubbleUseEnter, "TalkBubbleUseEnter", false)

struct RoleManagerSettings {
#define SETTING(type, member, global, missing) type member = missing;
    ROLE_MANAGER_SETTINGS(SETTING)
#undef SETTING
    int32_t m_InnerForceOffsetY = 0;
    RDColor m_PlayerNameGrayColor, m_NpcSubNameColor;
    std::vector<int32_t> m_TaoCustomDefensePhysicBuffID, m_TaoCustomDefenseMagicBuffID;
    std::vector<uint32_t> m_MonsterNoHighlightIDSet;
    bool m_AllMonsterNoHighlight = false;
};

// Whom the player wants to see. Change the switches through the manager, which tells the roles.
struct RoleVisibility {
    bool m_HideOtherPlayer = false, m_HideFamilyPlayer = false, m_HideSelfGuildPlayer = false;
    bool m_HideOtherMonster = false; // all but the player's own servants
    int32_t m_HideRoleFlag = 0;      // 1 other players, 2 their servants
    bool m_RoleCanThrough = false;   // one may walk through others
};

// How much of them the device shows.
struct RoleDetail {
    int32_t m_PlayerMaxNum = 100; // others with a model
    bool m_bMonsterStaticShadow = true, m_bPlayerStaticShadow = true, m_bNPCStaticShadow = true;
    int32_t m_MipMapLevel = 0;
    bool m_BuffMagicVisible = true; // effects of buffs
    RDColor m_HeroNameColor{255, 255, 255, 255};
};

// Labels and fonts of further kinds of damage, and where labels and numbers stand. Scripts fill them.
struct HurtNumberLooks {
    std::array<int64_t, 10> m_OtherAttachHurtImageID{1900414800}, m_OtherAttachHurtImageIDEx{1900414800};
    std::array<std::string, 10> m_OtherAttachHurtNumImg, m_OtherAttachHurtNumImgEx;
    // By the kind of number: x and y of its label, x and y of the number.
    std::array<std::array<int32_t, 4>, hurt_type_end> m_PictureNumOffset{};
};

// Tiles from the first corner on, without those of the second.
struct TileArea {
    int32_t x = 0, z = 0, width = 0, height = 0;
    static TileArea Around(::Tile middle, int32_t reach);
    bool Has(::Tile tile) const;
};

class RoleManager : public Manager,
                    public RoleManagerSettings,
                    public Owned<Owner::Role, RoleVisibility>,
                    public RoleDetail,
                    public HurtNumberLooks {
public:
    RoleManager();
    ~RoleManager() override;

    std::map<uint64_t, std::string> m_RoleNameMap; // the account's roles by their ids
    Owned<Owner::Role, std::set<uint16_t>>
        m_NeedIgnoreItems; // templates that the bag has no room for; nobody reaches for them

    // Whoever plays makes the role of his own.
    static inline Door<NodeRef<Player>()> MakePlayerSelf{"the player's own role"};
    static inline Door<NodeRef<Player>()> MakePlayerHero{"the hero companion"};

    void OnEnterGame();
    void OnExitGame();
    void SetActive(bool active) { m_IsActive = active; }
    void InitStaticVarsByLua(); // the scripts' settings, here and in RoleDataManager

    // ---- The table

    const RoleTable& Roles() const
    {
        Settle();
        return m_Roles;
    }
    // The one that has the id, else a new one. None for a kind that isn't made here.
    Role* AddRole(uint64_t id, eRoleType type);
    Role* FindRole(uint64_t id) const
    {
        Role* const role = m_Roles.Find(id);
        if (role)
            role->TakeStep();
        return role;
    }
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

    const std::vector<Player*>& GetNearbyPlayers() const
    {
        Settle();
        return m_PlayerList;
    }
    const std::vector<Monster*>& GetAllMonsters() const
    {
        Settle();
        return m_MonsterList;
    }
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
    std::vector<Role*> TestDistance(const glm::vec3& point, float distance) const;
    int32_t GetMonsterCountByDistance(const Role* target, int32_t distance) const;
    int32_t AroundMonsterCount(Role* role) const;
    Player* GetFirstAlivePlayer(int32_t distance) const; // -1 is any
    Monster* GetFirstAliveMonster(int32_t distance) const;

    // ---- What the servers say

    void OnPlayerAppear(Player* known, const CRoleProperty& record, bool hero);
    void OnMonsterAppear(const SMonsterAppear& record, bool hero);
    void OnNPCAppear(const NPCAppear& record);
    // Others go there when all messages of the frame are handled, or when somebody asks for them: see Role::TellStep.
    void OnMoveNtf(uint64_t id, ServerTile tile, protocol::move_type type);
    void TakeSteps();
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
    void SetBuffMagicVisible(bool visible);
    bool IsMonsterNoHighLight(uint32_t kind) const;
    // Switches by their scripts' names that a new map turns off.
    void JumpMapResetShowHide(const std::string& name, bool reset) { m_JumpMapResetShowHide[name] = reset; }
    bool IsJumpMapResetShowHide(const std::string& name) const;
    void OnJumpMap();
    void RefreshRolesHeight();
    void UpdateRolePos(); // a map that was there before is entered again

    RDColor GetCastleWarPlayerNameColor(const Player& player, const RDColor& otherwise);
    RDColor GetFamilyWarPlayerNameColor(const Player& player, const RDColor& otherwise) const;

    // ---- Who is chosen

    void SetCurSelect(Role* role); // nothing for a thing on the ground
    Role* GetCurSelect() const { return m_RoleSelected.Role(); }
    bool IsPlayersTarget(const Role& role) const;

    // Under the last touch. Toggle takes another one than the chosen where several overlap, Retain stays with it.
    enum FindRoleMouseOnType : int32_t { Nearest, Toggle, ToggleAttackAble, Retain };
    Role* FindRoleMouseOn(FindRoleMouseOnType type);
    Role* FindRoleOnRay(FindRoleMouseOnType type, const glm::vec3& from, const glm::vec3& way); // `way` has length 1
    static bool IsUnderPointer(const Role& role);
    // The thing on the ground that lay there.
    const RoleItem* ItemMouseOn() const { return static_cast<const RoleItem*>(m_ItemMouseOn.Get()); }

    static inline Door<Role*()> SkillLockRole{"the target that spells are locked on"};
    static inline Door<bool()> IsAutoFighting{"whether the player fights by himself"};

    // ---- Whom to strike next

    bool IsAttackableMonster(const Monster& monster) const;
    bool IsAttackablePlayer(const Player& player) const; // in the player's attack mode
    Role* GetNearestMonster() const;                     // right beside him
    Monster* GetNearestMonster(const TileArea& area, bool hero) const;
    Player* GetNearestAttackablePlayer() const;
    bool CheckCanReachMonster(Role* role, bool force) const; // looks for a way only with `force`
    void SetUnableAttackMonster(std::string_view names);     // separated by commas; nobody attacks these by himself
    std::string GetUnableAttackMonster() const;
    Owned<Owner::Role, bool> m_SearchPlayer;
    Owned<Owner::Role, int32_t> m_SearchPlayerDistance = 10;
    // One after the other, those with the shortest way first. False when there is none.
    bool OnSelectTargetMonster();
    bool OnSelectTargetPlayer();
    void ClearSelectTarget(); // begins anew: the player goes elsewhere
    void ChangeSelect(int32_t kind, int32_t distance = -1);
    // After such a choice: the player may strike at once, and a window shows whom.
    static inline Door<void(Role& role)> TargetSwitched{"what happens when the player takes the next target"};
    // What he does to the one before ends.
    static inline Door<void()> StopCommand{"what ends when the player chooses another target"};

    // ---- Things on the ground

    void ItemAppear(RoleItem& item); // its members are set
    std::vector<RoleItem*> GetItemOnGrid(::Tile tile) const;
    bool IsItemOnGrid(::Tile tile) const;
    void ReDrawItemName();
    // Those that couldn't be picked up aren't reached for again.
    void InsertDirtyItem(uint64_t player);
    void ClearDirtyItemMap() { m_UnQualifyIDMap.clear(); }
    bool QualifyToPickUpItem(uint64_t item) const { return !m_UnQualifyIDMap.contains(item); }
    bool FilterUnAutoPickupItem(const RoleItem& item) const; // the player may take it by himself
    RoleItem* GetNearestSenceItem(int32_t radius) const;     // of those
    // Pictures of what was just taken fly into the bag.
    bool m_bPickupAnimation = false;
    struct ItemFlyPackage {
        RoleItem::DrawInfo seen;
        uint32_t time = 0; // game clock
    };
    std::map<uint64_t, ItemFlyPackage>& GetPickupAnimationCache() { return m_FlyItemMap; }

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
    template <class Skip, class Step>
    void Walk(Skip skip, Step step);
    template <class T>
    T* Seen(uint64_t id, bool hero) const;
    // Everyone is where the server has told, for whoever looks at more than one.
    void Settle() const
    {
        if (std::exchange(m_AreStepsTold, false))
            for (const NodeRef<Role>& role : m_Stepping)
                role->TakeStep();
    }
    void ItemDisappear(RoleItem& item);
    void UpdataItemStackIndex(::Tile tile);
    void CacheFlyItem(RoleItem& item);
    void UpdateFlyItemCache();
    void UpdateSelectRole();
    TileArea CycleArea() const;
    void ShowSelectTargetMagic();
    void SelectTarget(Role& role);
    struct Cycle {
        std::vector<RoleRef> roles;
        size_t current = 0;
    };
    template <class Fill>
    bool SelectNext(Cycle& cycle, Fill fill);
    void FireDelayAttac();
    void ShowWithheldPlayers();
    void Place(Player& player, const CRoleProperty& record, bool hero);
    bool IsOwn(uint64_t id) const { return id && (id == GetPlayerSelfID() || id == m_CurHeroGUID); }

    bool m_IsActive = false;
    bool m_IsUpdating = false;
    RoleTable m_Roles;
    std::vector<NodeRef<Role>> m_Walked; // the same, for the frames' passes
    bool m_HasChanged = false;           // the table since the last of them
    std::vector<uint64_t> m_RolesToRemove;
    std::vector<NodeRef<Role>> m_Stepping; // were told a step since the last time that all took theirs
    mutable bool m_AreStepsTold = false;   // and some of them may still have to take it
    bool m_HasModelToSpare = false;        // a player went, and others may still be without one
    NodeRef<Player> m_PlayerSelf, m_PlayerHero;
    uint64_t m_CurHeroGUID = 0;

    std::vector<Player*> m_PlayerList, m_HeroPlayerList;
    std::vector<Monster*> m_MonsterList, m_HeroMonsterList;
    std::vector<Npc*> m_NpcList;
    Pool<Player> m_PlayerPool{1000, {}};
    Pool<Monster> m_MonsterPool{500, {}};
    Pool<Npc> m_NpcPool{10, {}};
    Pool<RoleItem> m_ItemPool{100, {}};

    std::vector<DelayAttac> m_DelayAttacList;
    Owned<Owner::Role, std::unordered_map<uint32_t, int32_t>> m_NPCQuestStatusMap;
    std::map<std::string, bool> m_JumpMapResetShowHide;

    SavedRole m_RoleSelected;
    uint64_t m_SelectedEffect = 0, m_TargetSelectMagic = 0; // see RoleEffects
    RoleRef m_ItemMouseOn;
    Owned<Owner::Role, Cycle> m_TargetMonsters, m_TargetPlayers;
    std::set<std::string> m_UnAttackMonsterSet;
    bool m_InAthleticsRegion = false;

    std::vector<RoleItem*> m_SenceItemList;
    Owned<Owner::Role, std::set<uint64_t>> m_UnQualifyIDMap;
    Owned<Owner::Role, std::map<uint64_t, ItemFlyPackage>> m_FlyItemMap;
};
