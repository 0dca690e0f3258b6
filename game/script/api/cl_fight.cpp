// CL: how scripts have the player's role fight: whom it chooses, which skills it uses by itself, and when it revives.
#include "common/text.h"
#include "game/base/timer_manager.h"
#include "game/data/map_tables.h"
#include "game/data/skill_tables.h"
#include "game/models/after_image_manager.h"
#include "game/net/net_module.h"
#include "game/player/assistant_ai.h"
#include "game/player/game_manager.h"
#include "game/player/game_proc.h"
#include "game/player/player_self.h"
#include "game/player/tools.h"
#include "game/protocol/role_messages.h"
#include "game/protocol/servant_messages.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/script/api/guid_argument.h"
#include "game/script/api/window_arguments.h"
#include "game/session/game_status.h"
#include "game/settings/battle_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/stores/auto_quest.h"
#include "game/util/guid_utility.h"
#include "game/util/values/utility.h"

#include <lua.hpp>

#include <algorithm>

using namespace protocol;

// 1 when it is left out.
struct TilesOrOne {
    int value;
};
template <>
struct ScriptArgument<TilesOrOne> {
    static TilesOrOne Read(lua_State* L, int index)
    {
        return {lua_isnoneornil(L, index) ? 1 : ScriptArgument<int>::Read(L, index)};
    }
};

namespace {

RoleManager& Roles()
{
    return *Managers::Role();
}

// Does nothing without the player's role in the world.
template <class Act>
void With(Act act)
{
    if (PlayerSelf* const self = PlayerSelf::Get())
        act(*self);
}

GameBattleSettingData* Battle()
{
    return GameSettingParse::Instance().GetGameBattleSettingData();
}

void SaveBattle()
{
    GameSettingParse::Instance().SaveGameBattleSettingData();
}

// ---- Skills that the role uses by itself

void SetAutoLockSkill(uint16_t skill, bool on)
{
    GameBattleSettingData* const battle = Battle();
    if (!battle)
        return;
    std::vector<uint16_t>& list = battle->m_AutoLockSKillList;
    if (on) {
        if (!std::ranges::count(list, skill))
            list.push_back(skill);
    } else {
        With([&](PlayerSelf& self) {
            if (self.Auto.AutoLockSkillId == skill)
                self.Auto.AutoLockSkillId = 0;
            std::erase(list, skill);
        });
    }
    SaveBattle();
}

// The numbers of the list in LuaArg.
void ForbidPlayerSelfSkill(bool forbid)
{
    With([forbid](PlayerSelf& self) {
        const LuaTable skills = LuaManager::Instance().GetLuaArg<LuaTable>();
        for (int i = 1; i <= skills.Length(); ++i)
            if (const double id = skills.Get<double>(i, 0); id > 0)
                self.Costs.SetForbidSkill(uint16_t(id), forbid);
    });
}

void SetAutoAttacSkill(int job, bool forMany, TextOrNil links)
{
    std::vector<int>* const list = AssistantAI::SkillList(job, forMany);
    if (!list)
        return;
    list->clear();
    if (links.empty())
        return;
    for (const std::string_view part : common::Split(links, ',')) {
        const std::optional<int> link = common::WholeNumber<int>(common::Trimmed(part));
        if (!link)
            throw ScriptError("\"" + std::string(part) + "\" is no skill's link");
        list->push_back(*link);
    }
}

void SetRedGreenSkillState(int state)
{
    if (GameBattleSettingData* const battle = Battle())
        battle->SetRedGreenState(state);
    SaveBattle();
}

const ClMembers s_skills = {
    Member("AddAttackAutoUseSkill",
           [](int link) { With([link](PlayerSelf& self) { self.Auto.AddAutoSkillLinkID(link); }); }),
    Member("DelAttackAutoUseSkill",
           [](int link) { With([link](PlayerSelf& self) { self.Auto.DelAutoSkillLinkID(link); }); }),
    Member("SetAutoUseSkillClickTick",
           [](int milliseconds) { RoleDataManager::Instance().AUTOUSESKILL_CLICKTICK = milliseconds; }),
    Member("GetAutoUseSkillClickTick", [] { return RoleDataManager::Instance().AUTOUSESKILL_CLICKTICK; }),
    Member("PlayerSelfAddAutoSkill",
           [](int skill) { With([skill](PlayerSelf& self) { self.Auto.AddAutoSkill(uint16_t(skill)); }); }),
    Member("PlayerSelfRemoveAutoSkill",
           [](int skill) { With([skill](PlayerSelf& self) { self.Auto.RemoveAutoSkill(uint16_t(skill)); }); }),
    Member("PlayerSelfAddAutoSkillInterval",
           [](int skill, int interval) {
               With([=](PlayerSelf& self) { self.Auto.AddAutoSkillInterval(uint16_t(skill), interval); });
           }),
    Member("SetAutoLockSkill", SetAutoLockSkill),
    Member("GetAutoLockSkill",
           [](uint16_t skill) { return Battle() && std::ranges::count(Battle()->m_AutoLockSKillList, skill) > 0; }),
    Member("SetAutoLockSkillEnable",
           [](bool on) { With([on](PlayerSelf& self) { self.Auto.AutoLockSkillEnable = on; }); }),
    Member("GetAutoLockSkillEnable", [] { return PlayerSelf::Get() && PlayerSelf::Get()->Auto.AutoLockSkillEnable; }),
    Member("ForbidPlayerSelfSkill", ForbidPlayerSelfSkill),
    Member("ForceSkillInCD",
           [](uint32_t skill) { With([skill](PlayerSelf& self) { self.SkillOnCD(uint16_t(skill)); }); }),
    Member(
        "SetSkillFirstID",
        [](int job, int skill) { With([=](PlayerSelf& self) { self.First.SetSkillFirstID(job, uint16_t(skill)); }); }),
    Member("SetAutoAttacSkill", SetAutoAttacSkill),
    Member("SetMobileTrainingSkillID", [](int skill) { GameStatus::Instance().m_MobilePracticeSkillID = skill; }),
    Member("SetRedGreenSkillState", SetRedGreenSkillState),
    Member("GetRedGreenSkillState", [] { return Battle() ? Battle()->GetRedGreenState() : 0; }),
    Member("GetPerManentSkillCDTime",
           [](uint16_t skill) {
               const auto length = PlayerSelf::Get() ? SkillCoolDowns::GetLasting(skill) : std::nullopt;
               return length && Return(*length);
           }),
    Member("GetPrestoredSkillList",
           [] {
               With([](PlayerSelf& self) {
                   LuaTable list = LuaTable::New();
                   int count = 0;
                   for (const PreStoredSkillData& stored : self.Charges.GetPreStoreSkillList())
                       list.Set(++count, int(stored.SkillID));
                   Return(list);
               });
           }),
    Member("ShowEnemyNearbyWnd", [](bool) {}),
    Member("SetSkillShortCut", [](uint32_t, int) { return false; }),
    Member("GetSkillShortCut", [](int) { return false; }),
};

// ---- Buffs of roles in view

RoleBuffState* BuffOf(uint64_t role, int buff)
{
    Role* const found = Roles().FindRole(role);
    if (!found)
        return nullptr;
    const auto state = std::ranges::find(found->m_RoleBuffInfo, uint16_t(buff), &RoleBuffState::BuffID);
    return state == found->m_RoleBuffInfo.end() ? nullptr : &*state;
}

int GetBuffLeftTime(std::string_view role, int buff)
{
    constexpr uint32_t kSecond = 1000;
    const RoleBuffState* const state = BuffOf(ScriptGuid::Read(role), buff);
    const BuffDB* const row = state ? BuffDBMgr::Instance().Get(state->BuffID) : nullptr;
    if (!row || row->TimeLimit == 0)
        return 0;
    const uint32_t gone = (TimerManager::Instance().g_curTime - state->BuffStartTime) / kSecond;
    return int(state->BuffLife - std::min(state->BuffLife, gone));
}

const ClMembers s_buffs = {
    Member("GetRoleBuffInfo",
           [](ScriptGuid role, int buff) {
               const RoleBuffState* const state =
                   BuffDBMgr::Instance().Get(uint16_t(buff)) ? BuffOf(role, buff) : nullptr;
               if (!state)
                   return false;
               return ReturnTable(int(state->BuffID), int(state->Stack));
           }),
    Member("GetBuffLeftTime", GetBuffLeftTime),
    Member("GetBuffIsExist",
           [](std::string_view role, int buff) {
               return BuffOf(ScriptGuid::Read(role), buff) && BuffDBMgr::Instance().Get(uint16_t(buff));
           }),
    Member("SetRoleBuffTipDesc",
           [](std::string_view role, int buff, TextOrNil text) {
               if (Role* const found = Roles().FindRole(ScriptGuid::Read(role)))
                   found->SetBuffTips(uint16_t(buff), std::string(text));
           }),
};

// ---- Whom the player chooses

void Choose(Role* role)
{
    Roles().SetCurSelect(role);
    if (role)
        With([role](PlayerSelf& self) { self.Targets.AttackAfterSwitchObject(*role); });
}

bool SetSelectPlayer(std::string_view name)
{
    Player* const player = Roles().GetPlayerByName(name);
    if (!player || player->IsPlayerSelf())
        return false;
    Choose(player);
    return true;
}

bool SetSelectByGuid(ScriptGuid guid)
{
    Role* const role = GUIDUtility::IS_CLIENT_PLAYER_GUID(guid) ? static_cast<Role*>(Roles().GetPlayerByGuid(guid))
                       : GUIDUtility::IS_MONSTER_GUID(guid)     ? Roles().GetMonster(guid, false)
                                                                : nullptr;
    if (!role || role->IsPlayerSelf() || !role->CanSelect())
        return false;
    Choose(role);
    return PlayerSelf::Get() != nullptr;
}

void CancelSelect(bool alsoShown, bool stops)
{
    if (alsoShown)
        Roles().SetCurSelect(nullptr);
    With([stops](PlayerSelf& self) {
        self.Targets.SetCurSelectRole(nullptr);
        if (stops)
            self.Commands.StopCommand();
    });
}

const ClMembers s_targets = {
    Member("SetSelectPlayer", SetSelectPlayer),
    Member("SetSelectByGuid", SetSelectByGuid),
    Member("CancelCurSelecet", [] { CancelSelect(true, false); }),
    Member("CancelCurSelect", [] { CancelSelect(false, false); }),
    Member("CancelCurSelectAndStopAttack", [] { CancelSelect(false, true); }),
    Member("AttackCurSelectObject",
           [] {
               With([](PlayerSelf& self) {
                   if (Role* const chosen = Roles().GetCurSelect()) {
                       self.Attack(chosen);
                       self.Targets.UseCommonAttack();
                   }
               });
           }),
    Member("SwitchAttacObj", [](int kind) { Roles().ChangeSelect(kind); }),
    Member("SwitchAttacObjD", [](int distance, int kind) { Roles().ChangeSelect(kind, distance); }),
    Member("ClickPlayerObj", [](TextOrNil, bool) { return false; }),
    Member("FollowRole",
           [](std::string_view role, bool abortOnFail) {
               const uint64_t id = ScriptGuid::Read(role);
               With([=](PlayerSelf& self) { self.SetFollowPlayerID(id, abortOnFail); });
           }),
    Member("SetClickUnSelect", [](bool on) { With([on](PlayerSelf& self) { self.Targets.m_ClickUnSelect = on; }); }),
    Member("SetCommonAttacType", [](TextOrNil) {}),
    Member("SetSkillAttacType", [](TextOrNil) {}),
};

// ---- Fighting alone, reviving, modes

// What the map's row allows.
bool MayRevive(int option, int type)
{
    enum { InPlace = 1, OnMap, InDungeon };
    switch (option) {
    case 1:
        return type == OnMap;
    case 2:
        return type == InPlace || type == OnMap;
    case 3:
        return type == InDungeon;
    case 4:
        return type == InPlace || type == InDungeon;
    default:
        return type == InPlace;
    }
}

void Revive(int type)
{
    Modules::Net()->Send(PlayerReliveReq{.relive_type = uint8_t(type)});
}

bool DoPlayerReliveByType(int type)
{
    const MapDB* const map = MapDBMgr::Instance().GetByKeyName(Managers::Scene()->GetMapKeyName());
    const PlayerSelf* const self = PlayerSelf::Get();
    if (!map || !self || self->IsAlive() || !MayRevive(map->Option, type))
        return false;
    Revive(type);
    return true;
}

void ChangeAccompanyAttacModel()
{
    if (!GameStatus::Instance().m_IsEnterGame)
        return;
    Modules::Net()->Send(ServantModeReq());
    if (const uint64_t hero = Tools::GetPlayerHeroGUID())
        Modules::Net()->SendDummyPkg(hero, ServantModeReq());
}

const ClMembers s_alone = {
    Member("SetPlayerAutoAttac", [](bool on) { With([on](PlayerSelf& self) { self.Auto.SetAutoAttac(on); }); }),
    Member("GetPlayerAutoAttac", [] { return PlayerSelf::Get() && PlayerSelf::Get()->Auto.IsAutoAttac(); }),
    Member("SetPlayerAutoQuest", [](int status) { AutoQuest::Instance().ChangeStatus(status); }),
    Member("ResetAutoQuestState", [] { With([](PlayerSelf& self) { self.ResetAutoQuestState(); }); }),
    Member("DoPlayerRelive",
           [] {
               constexpr int kOnMap = 2;
               With([](PlayerSelf& self) {
                   if (!self.IsAlive())
                       Revive(kOnMap);
               });
           }),
    Member("DoPlayerReliveByType", DoPlayerReliveByType),
    Member("ChangeAttacMod",
           [](int mode) {
               if (mode >= atk_mode_all && mode <= atk_mode_camp)
                   Tools::ChangeAttacMode(mode);
           }),
    Member("ChangeAccompanyAttacModel", ChangeAccompanyAttacModel),
    Member("SetAFKInterval", [](float seconds) { Managers::Game()->SetAFKInterval(seconds); }),
    Member("ForbidUseNormalAttack",
           [](int job, int skill) {
               With([=](PlayerSelf& self) { self.Targets.SetForbidAttackRoleIdSkillId(job, skill); });
           }),
    Member("SetAISafeDistance",
           [](bool on, TilesOrOne distance) { AssistantAI::SetAISafeDistance(on, distance.value); })
        .Optional(1),
    Member("SetAutoAttackBanMonster", [](TextOrNil names) { Roles().SetUnableAttackMonster(names); }),
    Member("SetAutoAttackSearchPlayer",
           [](bool on, int distance) {
               Roles().m_SearchPlayer = on;
               Roles().m_SearchPlayerDistance = std::clamp(distance, 1, 5000);
           }),
    Member("SetAutoAttackMonsterDetectionRange",
           [](int distance) {
               With([size = 2 * std::clamp(distance, 1, 5000)](PlayerSelf& self) {
                   self.Assistant().SetAutoAttackMonsterDetectionRange(size, size);
               });
           }),
};

// ---- How the player is led

void SetRushTrailConfig(std::string_view config)
{
    constexpr float kFull = 255, kSecond = 1000;
    const auto parts = common::Split(config, ',');
    if (parts.size() < 2)
        return;
    const auto number = [](std::string_view text) {
        const std::optional<int> value = common::WholeNumber<int>(common::Trimmed(text));
        if (!value)
            throw ScriptError("\"" + std::string(text) + "\" is no number");
        return float(*value);
    };
    AfterImageManager::Alpha = number(parts[0]) / kFull;
    AfterImageManager::FadeInterval = number(parts[1]) / kSecond;
}

const ClMembers s_control = {
    Member("SetCounterAttackType", [](int type) { RoleDataManager::Instance().CounterAttackType = type; }),
    Member(
        "SetCounterAttackSkillLinkID",
        [](int link) { With([link](PlayerSelf& self) { self.Targets.m_CounterAttackSkillLinkId = uint16_t(link); }); }),
    Member("SetPressWalk", [](bool on) { GameStatus::Instance().m_PressWalk = on; }),
    Member("IsPressWalk", [] { return GameStatus::Instance().m_PressWalk; }),
    Member("SetPressRun", [](bool on) { GameStatus::Instance().m_PressRun = on; }),
    Member("SetRushActionRate", [](float rate) { GameStatus::Instance().m_RushActionRate = rate; }),
    Member("SetRushTrailConfig", SetRushTrailConfig),
    Member("SetCanTouch", [](bool) {}),
    Member("AllowAutoPickUpItem", [](bool on) { Roles().m_AllowAutoPickUpItem = on; }),
    Member("UpdatePickUpAllItem", [](bool on) { GameStatus::Instance().m_PickUpAllItem = on; }),
    Member("SetNoPickupWhenMonstersAround",
           [](bool on, int distance) {
               GameStatus::Instance().m_NoPickUpWhenMonstersAround = on;
               GameStatus::Instance().m_CustomMonsterDistance = distance;
           }),
    Member("SetPickupAnimation", [](int window, int speed) { GameProc::Instance().SetPickupAnimation(window, speed); }),
};

} // namespace
