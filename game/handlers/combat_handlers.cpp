// Hits, buffs, deaths and shields, as the game server has computed them.
#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/data/map_tables.h"
#include "game/data/skill_tables.h"
#include "game/handlers/role_handlers.h"
#include "game/handlers/shortcuts.h"
#include "game/lua/script_changes.h"
#include "game/net/net_manager.h"
#include "game/platform/cloud_player_data_report.h"
#include "game/player/player_self.h"
#include "game/protocol/combat_messages.h"
#include "game/protocol/handlers.h"
#include "game/protocol/map_messages.h"
#include "game/protocol/skill_messages.h"
#include "game/protocol/tunnel.h"
#include "game/roles/role_data.h"
#include "game/roles/role_data_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/session/cloud_config.h"
#include "game/session/game_status.h"
#include "game/skills/magic_manager.h"
#include "game/stores/friend_data.h"
#include "game/stores/team_data.h"
#include "game/util/guid_utility.h"

#include "ClientGS.pb.h"

namespace {

using namespace protocol;

// ---- Hits

void ShowSkillEffect(const SkillDB* skill, u64 target)
{
    if (skill && skill->SeverDelay && skill->ProEffectID)
        Managers::Magic()->AddMagicToRole(int32_t(skill->ProEffectID), Roles().FindRole(target));
}

struct Hit {
    u64 actor, target;
    u16 skill;
    u8 type;
    i64 actorHp, actorMp, targetHp, targetMp; // changes
    i64 hp;                                   // left
    std::optional<i64> mp;                    // left, when it is told: by the plain notice
    bool showsAll;                            // also what changes nothing
    int32_t delay;                            // of the health that is left
};

void ShowHit(const Hit& hit)
{
    if (IsForHero())
        return;
    const SkillDB* const skill = SkillDBMgr::Instance().Get(hit.skill);
    const bool isShown = hit.showsAll || hit.targetHp != 0 || (skill && skill->Type == skill_type_fight);
    if (Role* const target = Roles().FindRole(hit.target)) {
        const bool isSelf = target->IsPlayerSelf();
        if (isSelf) {
            if (hit.mp && hit.targetHp != 0) // lands with the weapon
                Roles().AddDelayAttac(hit.actor, hit.target, hit.targetHp, 0, hit.type, hit.skill);
            else if (isShown)
                target->BeAttack(hit.actor, hit.targetHp, hit.targetMp, hit.type, hit.skill);
            target->m_RoleProperty.Property[role_hp] = hit.hp;
            if (hit.mp)
                target->m_RoleProperty.Property[role_mp] = *hit.mp;
            RoleData::PropertyChanged(false);
        } else {
            if (isShown)
                Roles().AddDelayAttac(hit.actor, hit.target, hit.targetHp, hit.targetMp, hit.type, hit.skill);
            if (isShown || target->IsMonster())
                target->AddHPDelayData(hit.hp, hit.delay);
            if (target->IsMonster() && hit.actor == Roles().GetPlayerSelfID())
                CloudPlayerDataReport::Instance().AttackNewMonster(static_cast<Monster*>(target));
        }
    }
    Role* const actor = hit.actor == hit.target && !hit.mp ? nullptr : Roles().FindRole(hit.actor);
    if (actor && (hit.actorHp != 0 || hit.showsAll)) {
        if (actor->IsPlayerSelf())
            actor->BeAttack(0, hit.actorHp, hit.actorMp, 0, 0);
        else
            Roles().AddDelayAttac(hit.actor, hit.actor, hit.actorHp, hit.actorMp, hit.type, 0);
    }
    ShowSkillEffect(skill, hit.target);
}

bool ShowsHitsOfNothing()
{
    return LuaManager::Instance().GetLuaGlobal("ShowRoleMPRefWithZeroHPRef", 0) != 0;
}

void OnRecv_AttrShowNtf(AttrShowNtf64& ntf)
{
    ShowHit({ntf.actor, ntf.target, ntf.skill_id, ntf.type, ntf.actor_hp_ref, 0, ntf.target_hp_ref, 0, ntf.target_hp,
             ntf.target_mp, false, RoleDataManager::ATTR_DELAYTIME});
}

void OnRecv_AttrShowNtfEx(AttrShowNtfEx64& ntf)
{
    const bool showsAll = UntilScriptsRun<ShowsHitsOfNothing>();
    ShowHit({ntf.actor, ntf.target, ntf.skill_id, ntf.type, ntf.actor_hp_ref, ntf.actor_mp_ref, ntf.target_hp_ref,
             ntf.target_mp_ref, ntf.target_hp, std::nullopt, showsAll, 600});
}

void OnRecv_MissNtf(MissNtf& miss)
{
    if (IsForHero())
        return;
    if (Role* const target = Roles().FindRole(miss.target))
        target->OnAttacMiss(miss.type);
    ShowSkillEffect(SkillDBMgr::Instance().Get(miss.skill_id), miss.target);
}

// ---- Buffs

void RunScript(const BuffDB* buff, std::string BuffDB::* script, const char* fault)
{
    if (!buff || !buff->ClientShow || (buff->*script).empty() || buff->*script == "0")
        return;
    if (!LuaManager::CallFunction(buff->*script))
        CDebug::LogError("{0}{1}", fault, buff->Id);
}

void AddBuff(Role& role, const BUFF_INFO& info)
{
    if (role.IsNpc())
        return;
    role.AddBuffState(RoleBuffState::From(info));
    if (role.IsPlayerSelf())
        TellScripts(LUA_EVENT_ONADDBUFF, info.id);
    else
        TeamDataMgr::Instance().UpdateTeamMemberBuff(role.DBID, info, false);
}

void OnRecv_BuffAddAck(BuffAddAck& ack)
{
    if (IsForHero())
        return;
    for (const BUFF_INFO& info : ack.info)
        RunScript(BuffDBMgr::Instance().Get(info.id), &BuffDB::BuffAddScript, "BuffAdd脚本出错 : ");
    for (const BUFF_INFO& info : ack.info)
        if (Role* const role = Roles().FindRole(ack.role_guid)) // the scripts may have removed it
            AddBuff(*role, info);
}

void OnRecv_BuffUpdateNtf(BuffUpdateNtf& ntf)
{
    if (Role* const role = IsForHero() ? nullptr : Roles().FindRole(ntf.role_guid))
        AddBuff(*role, ntf.info);
}

void OnRecv_BuffDestroyAck(BuffDestroyAck& ack)
{
    if (IsForHero())
        return;
    RunScript(BuffDBMgr::Instance().Get(ack.id), &BuffDB::BuffDestroyScript, "Buff脚本出错 : ");
    if (Role* const role = Roles().FindRole(ack.role_guid); role && !role->IsNpc()) {
        role->EndBuffState(ack.id);
        TeamDataMgr::Instance().UpdateTeamMemberBuff(ack.role_guid, {.id = ack.id}, true);
    }
}

// ---- Deaths

void OnOwnDeath(PlayerSelf& self, const ObjDieNtf& death)
{
    self.m_KillerName = death.kill_name;
    CloudConfig::Instance().died_tick = TimerManager::Instance().g_curTime;
    CloudConfig::Instance().killer_name = death.kill_name;
    if (NetManager* const net = Managers::Net())
        net->CloudLog(fmt::format("ClientGSImpl:OnRecv_ObjDieNtf Playerself Died. killer_guid:{}, killer_name:{}",
                                  death.kill_guid, death.kill_name));
    CloudPlayerDataReport::Instance().Death(death.kill_name);
    const MapDB* const map = MapDBMgr::Instance().GetByKeyName(Managers::Scene()->GetMapKeyName());
    if (map && !map->PKeffectsocial && GUIDUtility::IS_PLAYER_GUID(death.kill_guid))
        FriendDataMgr::ReqForAddBlackList(death.kill_name);
}

void OnRecv_ObjDieNtf(ObjDieNtf& death)
{
    const bool isForHero = IsForHero();
    if (GUIDUtility::IS_CLIENT_PLAYER_GUID(death.die_guid)) {
        const bool isSelf = death.die_guid == Roles().GetPlayerSelfID();
        Player* const player = isSelf ? Roles().GetPlayerSelf() : Roles().GetOtherPlayer(death.die_guid, isForHero);
        if (player) {
            player->SetCurStatus(STATE_DIE);
            player->PlayPlayerSound(STATE_DIE, 0, 0);
            player->ClearTakeGrid(isForHero);
            player->OnRoleDie();
        }
        if (PlayerSelf* const self = isSelf ? PlayerSelf::Get() : nullptr)
            OnOwnDeath(*self, death);
    } else if (Monster* const monster = Roles().GetMonster(death.die_guid, isForHero)) {
        monster->OnRoleDie();
        monster->ClearTakeGrid(false);
        if (death.kill_guid == Roles().GetPlayerSelfID())
            CloudPlayerDataReport::Instance().KillNewMonster(monster);
    }
    const Role* const chosen = Roles().GetCurSelect();
    if (death.die_guid != Roles().GetPlayerSelfID() && (!chosen || chosen->DBID != death.die_guid))
        return;
    if (RoleDataManager::Instance().SELECT_CORPSE_TYPE == 0)
        Roles().SetCurSelect(nullptr);
    else if (PlayerSelf* const self = PlayerSelf::Get())
        self->Targets.SetCurSelectRole(nullptr);
}

// ---- Blows of two, shields, effects

void OnRecv_JointHitNtf(JointHitNtf& ntf)
{
    const JoinHitData* const blow = JoinHitTable::Instance().Get(ntf.id);
    const SkillDB* const skill = SkillDBMgr::Instance().Get(ntf.id);
    if (IsForHero() || !blow || !skill)
        return;
    Player* const actor = Roles().GetPlayerByGuid(ntf.actor);
    Player* const helper = Roles().GetPlayerByGuid(ntf.helper);
    if (!actor || !helper)
        return;
    // With the hero he strikes the place when the message names nobody; others strike whoever stands there.
    const ::Tile place = Managers::Scene()->Map.ToClient({ntf.target_x, ntf.target_y});
    const bool isOwn = actor->IsPlayerSelf() || helper->IsPlayerSelf(), isAtPlace = skill->SkillOnGrid;
    std::vector<u64> targets;
    for (const u64 id : ntf.targets)
        if (Roles().FindRole(id) && !(isOwn && isAtPlace))
            targets.push_back(id);
    if (const Role* const there = isOwn || !ntf.targets.empty() ? nullptr : Roles().GetAliveRoleOnServerGrid(place))
        targets.push_back(there->DBID);
    const ::Tile aim = isOwn && targets.empty() ? place : ::Tile::invalid;
    std::vector<u64> helped = targets;
    if (blow->HelperAttacToActor == 1)
        helped = {ntf.actor};
    else if (blow->HelperAttacToActor == 2)
        targets = helped = {ntf.helper};
    actor->ReadyToJoinHit(blow->ActorSkillID, std::move(targets), blow->ActorDelayTick, aim);
    helper->ReadyToJoinHit(blow->HelperSkillID, std::move(helped), blow->HelperDelayTick, aim);
}

void OnRecv_ShieldActiveNtf(ShieldActiveNtf& ntf)
{
    constexpr int32_t kShield = 100100042;
    Managers::Magic()->AddMagicToRole(kShield, Roles().FindRole(ntf.role_guid));
}

void OnRecv_NotifyMapEffect(NotifyMapEffect& ntf)
{
    const ::Map& map = Managers::Scene()->Map;
    if (!GameStatus::Instance().m_IsEnterMap)
        return;
    const glm::vec3 place = map.TileToWorld(map.ToClient({ntf.effect_x, ntf.effect_y}));
    if (Magic* const magic =
            Managers::Magic()->GetMagicByID(Managers::Magic()->AddMagicToPoint(int32_t(ntf.effect_id), place)))
        magic->SetAutoHeight(true);
}

void OnRecv_ShieldRemoveNtf(ShieldRemoveNtf& ntf)
{
    if (ntf.role_guid == Roles().GetPlayerSelfID())
        TellScripts(LUA_EVENT_SHIELDREMOVE);
}

void OnRecv_ShieldAddNtf(const pb::ClientGS::ShieldAddNtf& ntf)
{
    if (ntf.role_guid() == Roles().GetPlayerSelfID())
        TellScripts(LUA_EVENT_SHIELDADD);
}

void OnRecv_MonsterDistanceNtf(MonsterDistanceNtf& ntf)
{
    TellScripts(LUA_EVENT_MONSTER_DISTANCE, ntf.template_id, ntf.guid, ntf.type, ntf.x, ntf.y);
}

} // namespace

void HandleCombatMessages()
{
    Handlers::On<AttrShowNtf64>(OnRecv_AttrShowNtf);
    Handlers::On<AttrShowNtfEx64>(OnRecv_AttrShowNtfEx);
    Handlers::On<MissNtf>(OnRecv_MissNtf);
    Handlers::On<BuffAddAck>(OnRecv_BuffAddAck);
    Handlers::On<BuffUpdateNtf>(OnRecv_BuffUpdateNtf);
    Handlers::On<BuffDestroyAck>(OnRecv_BuffDestroyAck);
    Handlers::On<ObjDieNtf>(OnRecv_ObjDieNtf);
    Handlers::On<JointHitNtf>(OnRecv_JointHitNtf);
    Handlers::On<ShieldActiveNtf>(OnRecv_ShieldActiveNtf);
    Handlers::On<NotifyMapEffect>(OnRecv_NotifyMapEffect);
    Handlers::On<ShieldRemoveNtf>(OnRecv_ShieldRemoveNtf);
    Handlers::On<MonsterDistanceNtf>(OnRecv_MonsterDistanceNtf);
    Tunnel::On<pb::ClientGS::ShieldAddNtf>(OnRecv_ShieldAddNtf);
}
