// Roles walk, turn and cast as the game server decides.
#include "game/base/debug.h"
#include "game/data/skill_tables.h"
#include "game/handlers/role_handlers.h"
#include "game/handlers/shortcuts.h"
#include "game/net/net_manager.h"
#include "game/platform/cloud_player_data_report.h"
#include "game/player/player_self.h"
#include "game/player/skill_links.h"
#include "game/protocol/combat_messages.h"
#include "game/protocol/dialog_messages.h"
#include "game/protocol/handlers.h"
#include "game/protocol/map_messages.h"
#include "game/protocol/tunnel.h"
#include "game/roles/role_sounds.h"
#include "game/scene/game_scene_manager.h"
#include "game/session/game_status.h"
#include "game/stores/prompts.h"
#include "game/util/guid_utility.h"

#include "engine/core/clock.h"

#include "ClientGS.pb.h"

namespace {

using namespace protocol;

// Onto the tile at once; the dead come back to life with it.
void PlaceAtOnce(Player& player, const MoveNtf& move)
{
    player.ClearTakeGrid(false);
    if (!player.IsAlive()) {
        player.SetRoleAlive(true);
        player.m_DeadEnd = false;
        if (player.IsPlayerSelf())
            Managers::Net()->CloudLog("ClientGSImpl:OnRecv_MoveNtf Relive");
    }
    player.TakeGrid(move.dst_x, move.dst_y, false);
    player.SetServerPos(move.dst_x, move.dst_y, false);
    player.StopMove(true); // what he had asked for is void
    player.SetPositionTile(move.dst_x, move.dst_y, true, true);
    player.SetCurStatus(STATE_IDLE);
}

void OnRecv_MoveNtf(MoveNtf& move)
{
    if (IsForHero())
        return;
    const bool isPlayer = GUIDUtility::IS_CLIENT_PLAYER_GUID(move.guid);
    if (isPlayer && move.type == move_rush) {
        if (Player* const player = Roles().GetPlayerByGuid(move.guid))
            PlaceAtOnce(*player, move);
    } else if (isPlayer || GUIDUtility::IS_MONSTER_GUID(move.guid)) {
        Roles().OnMoveNtf(move.guid, {move.dst_x, move.dst_y}, move_type(move.type));
    }
}

// The answer to a step of the player's own.
void OnRecv_MoveAck(MoveAck& ack)
{
    PlayerSelf* const self = PlayerSelf::Get();
    if (!self || IsForHero()) // whom the server leads
        return;
    if (ack.ret != 0) {
        const ServerTile here = Managers::Scene()->Map.ToServer(self->GetServerPos());
        CDebug::Log("移动失败{0}", ack.ret);
        CDebug::Log("{0}移动到{1},{2}失败{3},{4},{5}", ack.idx, ack.dst_x, ack.dst_y, ack.ret,
                    fmt::format("{},{}", here.x, here.y), engine::Clock::GameTime());
    } else {
        CloudPlayerDataReport::Instance().PlayerMove();
    }
    self->OnMoveAck(ack.dst_x, ack.dst_y, ack.idx, ack.ret == 0);
}

void OnRecv_TurnNtf(TurnNtf& turn)
{
    if (IsForHero() || !GUIDUtility::IS_CLIENT_PLAYER_GUID(turn.guid))
        return;
    if (Player* const player = Roles().GetPlayerByGuid(turn.guid))
        player->OnServerTurnDir(turn.dir);
}

void OnRecv_SpellAck(SpellAck& ack)
{
    PlayerSelf* const self = IsForHero() ? nullptr : PlayerSelf::Get();
    if (!self)
        return;
    const bool isRefused = ack.ecode != 0;
    const SkillDB* const skill = SkillDBMgr::Instance().Get(ack.id);
    self->OnSpellAck(ack.idx);
    self->Spells.OnRoleSpellAck(ack.id, isRefused);
    if (isRefused) {
        Prompts::AddSysMsg(ack.detail);
        self->ClearSkillCD(ack.id);
    } else if (skill && skill->Linkage != FIRE_SKILLLINK) { // that one rests when its charge is spent
        self->SkillOnCD(ack.id);
    }
}

// The player's own began when he cast it, unless the server names those whom it hits, or had him cast it.
void ShowOwnSpell(PlayerSelf& self, const SkillDB& skill, const glm::vec3& place, const std::vector<u64>& targets)
{
    constexpr uint32_t kAfterBlow = 50, kAfterSpell = 100; // milliseconds
    std::vector<u64> living;
    if (!skill.SkillOnGrid)
        std::ranges::copy_if(targets, std::back_inserter(living), [](u64 target) {
            const Role* const role = Roles().FindRole(target);
            return role && role->IsAlive();
        });
    if (skill.CommonAttack) {
        self.Spells.SetPlayerRestData(skill.ClientStiffCD + kAfterBlow);
        if (skill.Id == DIGMINE_SKILLID)
            self.ShowSkill(skill, place, living);
        return;
    }
    if (!skill.Initiative && skill.FireTime == 0 && skill.ClientStiffCD != 0 && SkillUse::IsByItem(skill))
        self.ShowSkill(skill, self.GetPosition(), living);
    const bool isStrike = skill.Switch; // shown with the blow
    if (!isStrike && skill.NeedTargetClient && skill.NeedTarget && skill.MaxTarget >= 2 && skill.MaxCastDistance >= 2) {
        self.ShowSkill(skill, self.GetPosition(), living);
        self.SetCurStatus(STATE_SKILL);
    }
    if (skill.SeverDelay)
        self.Spells.RefreshTarget(targets);
    if (skill.Initiative)
        return;
    if (skill.FireTime == 0 && skill.Linkage != FIRE_SKILLLINK)
        self.SkillOnCD(skill.Id);
    if (skill.ClientStiffCD != 0) {
        self.Spells.OnSkillNtf(skill);
        self.Spells.SetPlayerRestData(skill.ClientStiffCD + kAfterSpell);
    }
}

void ShowSpell(u64 actor, u16 id, ServerTile at, const std::vector<u64>& targets)
{
    constexpr u16 kNeverShown = 62;
    const SkillDB* const skill = SkillDBMgr::Instance().Get(id);
    if (IsForHero() || !skill || id == kNeverShown || !Roles().GetPlayerSelf())
        return;
    const ::Map& map = Managers::Scene()->Map;
    if (PlayerSelf* const self = actor == Roles().GetPlayerSelfID() ? PlayerSelf::Get() : nullptr)
        return ShowOwnSpell(*self, *skill, map.TileToWorld(map.ToClient(at)), targets);
    Role* caster = nullptr;
    if (GUIDUtility::IS_MONSTER_GUID(actor)) {
        caster = Roles().GetMonster(actor, false);
    } else if (Player* const player = Roles().GetOtherPlayer(actor, false)) {
        if (skill->CommonAttack)
            player->SetAttacObj(targets.empty() ? Roles().GetRoleOnGrid(map.ToClient(at))
                                                : Roles().FindRole(targets.front()));
        else if (skill->Linkage == GONGSHA_SKILLLINK)
            RoleSounds::PlayGongShaSound(*player);
        caster = player;
    }
    if (!caster || !caster->IsAlive())
        return;
    caster->UseSkill(skill, map.TileToWorld(map.ToClient(at)), targets);
    caster->SetCurStatus(STATE_SKILL);
}

void OnRecv_SpellNtf(SpellNtf& spell)
{
    if (GameStatus::Instance().m_UseSpellNtf2 <= 0)
        ShowSpell(spell.actor, spell.id, {spell.target_x, spell.target_y}, spell.targets);
}

void OnRecv_SpellNtf(const pb::ClientGS::SpellNtf& spell)
{
    ShowSpell(spell.actor(), u16(spell.id()), {u16(spell.target_x()), u16(spell.target_y())},
              {spell.targets().begin(), spell.targets().end()});
}

// ---- What the server has the player do

void OnRecv_SpellGrid(SpellGrid& order)
{
    PlayerSelf* const self = PlayerSelf::Get();
    if (!self)
        return;
    if (order.target_x && order.target_y)
        self->m_LastClickTile = Managers::Scene()->Map.ToClient({order.target_x, order.target_y});
    self->Spells.UseSkill(order.id);
}

void OnRecv_SpellTarget(SpellTarget& order)
{
    PlayerSelf* const self = PlayerSelf::Get();
    Role* const target = order.target && self ? Roles().FindRole(order.target) : nullptr;
    if (!target)
        return;
    self->Targets.SetCurSelectRole(target);
    self->Spells.UseSkill(order.id, false, target);
}

void SwitchAutoFight(bool on)
{
    Managers::Net()->CloudLog(on ? "ClientGSImpl:OnRecv_AutoRunBeginNtf" : "ClientGSImpl:OnRecv_AutoRunEndNtf");
    if (PlayerSelf* const self = PlayerSelf::Get())
        self->Auto.SetAutoAttac(on);
}

} // namespace

void HandleMovementMessages()
{
    Handlers::On<MoveNtf>(OnRecv_MoveNtf);
    Handlers::On<MoveAck>(OnRecv_MoveAck);
    Handlers::On<SpellAck>(OnRecv_SpellAck);
    Handlers::On<TurnNtf>(OnRecv_TurnNtf);
    Handlers::On<SpellNtf>([](SpellNtf& spell) { OnRecv_SpellNtf(spell); });
    Handlers::On<SpellGrid>(OnRecv_SpellGrid);
    Handlers::On<SpellTarget>(OnRecv_SpellTarget);
    Handlers::On<AutoRunBeginNtf>([](AutoRunBeginNtf&) { SwitchAutoFight(true); });
    Handlers::On<AutoRunEndNtf>([](AutoRunEndNtf&) { SwitchAutoFight(false); });
    Tunnel::On<pb::ClientGS::SpellNtf>([](const pb::ClientGS::SpellNtf& spell) { OnRecv_SpellNtf(spell); });
}
