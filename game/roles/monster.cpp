#include "game/roles/monster.h"

#include "game/data/creature_tables.h"
#include "game/data/look_tables.h"
#include "game/lua/game_base_bridge.h"
#include "game/lua/lua_help.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/roles/role_sounds.h"
#include "game/session/cloud_mode.h"
#include "game/settings/basic_setting.h"
#include "game/util/guid_utility.h"

#include "engine/core/clock.h"
#include "engine/core/random.h"

#include <algorithm>

using namespace protocol;

namespace {

constexpr uint8_t kUntouchable = 3;        // MonsterDB::Transparency
constexpr uint16_t kLongestCorpse = 50000; // milliseconds; longer ones stay

} // namespace

// ---- Who

void Monster::Init(uint64_t id)
{
    Role::Init(id);
    SetName("Monster");
    m_RoleType = type_monster;
    m_MasterName.clear();
    m_CustomMonsterName.clear();
    m_CustomModel = 0;
    m_AttackPlayerMap.clear();
    m_TemplateID = 0;
    m_MonsterLevel = 0;
    m_RoleDieTick = 0;
    m_LevelColor = {};
    m_CanSelect = true;
    m_IgnoreUniformAvatar = false;
    m_MaxAttackPlayer = 1;
    m_ShowHpText = Managers::Role()->m_ShowMonsterHpText;
    m_UseEntityLevel = Managers::Role()->m_UseMonsterEntityLevel;
    m_BaseRunSpeed = RoleDataManager::ROLE_WALKSPEED;
    m_BattleIdleTime = 500;
    m_CurState = STATE_IDLE;
}

const MonsterDB* Monster::GetMonsterDB() const
{
    return MonsterDBMgr::Instance().Get(uint16_t(m_TemplateID));
}

void Monster::SetTemplateID(uint32_t id)
{
    m_TemplateID = id;
    m_BubbleOffsetY = GameBaseBridge::GetMonsterBubbleOffsetY(int(id));
    const MonsterDB* const kind = GetMonsterDB();
    if (!kind)
        return;
    SetName(kind->Name);
    m_CanSelect = kind->Transparency != kUntouchable;
    if (Managers::Role()->m_IntelligentAutoFight)
        m_MaxAttackPlayer = LuaHelp::Instance().GetMaxAutoAttackPlayer(kind->Type, kind->KeyName);
}

std::string Monster::GetMonsterName(bool removeLineBreaks) const
{
    const MonsterDB* const kind = GetMonsterDB();
    const AvatarDB* const shape = GetAvatarData();
    std::string name = shape && shape->ModifyName              ? shape->Name
                       : !m_CustomMonsterName.empty() || !kind ? m_CustomMonsterName
                                                               : kind->Name;
    for (size_t at; removeLineBreaks && (at = name.find("\\n")) != name.npos;)
        name.erase(at, 2);
    return name;
}

uint32_t Monster::GetMonsterLevel() const
{
    const MonsterDB* const kind = GetMonsterDB();
    if (const AvatarDB* const shape = GetAvatarData(); shape && shape->ModifyName)
        return shape->ChangeLevel;
    return !kind ? 0 : m_UseEntityLevel && m_MonsterLevel >= 1 ? uint32_t(m_MonsterLevel) : kind->Level;
}

bool Monster::IsMyServant() const
{
    const Role* const self = Managers::Role()->GetPlayerSelf();
    return self &&
           ((!m_MasterName.empty() && m_MasterName == self->name()) || (m_MasterGuid && m_MasterGuid == self->DBID));
}

Role* Monster::Master() const
{
    return m_MasterName.empty() ? nullptr : Managers::Role()->FindRoleByName(m_MasterName);
}

bool Monster::IsHightLightSpriteWhenSelected() const
{
    return !Managers::Role()->IsMonsterNoHighLight(m_TemplateID);
}

bool Monster::SelectCanTalk() const
{
    if (const AvatarDB* const shape = GetAvatarData(); shape && shape->CanTalk)
        return shape->CanTalk != 1;
    const MonsterDB* const kind = GetMonsterDB();
    return kind && kind->CanTalk == 1;
}

// ---- What it does

void Monster::Update()
{
    Role::Update();
    UpdateState();
    if (const auto speed = uint32_t(m_RoleProperty.Property[role_attack_speed]))
        m_CurAttackStillTick = speed;
    if (!m_AttackPlayerMap.empty())
        UpdateAttackPlayerMap();
}

void Monster::UpdateState()
{
    switch (m_CurState) {
    case STATE_IDLE:
        return IdleProc();
    case STATE_IDLE2:
        return IdleProc2();
    case STATE_BATIDLE:
        return BattleIdleProc();
    case STATE_RUN:
        return MoveProc();
    case STATE_DAMAGE:
        return DamageProc();
    case STATE_DIE:
        return DieProc();
    case STATE_SKILL:
        return SkillProc();
    case STATE_BACK:
        return AttactBackProc();
    case STATE_MORPH:
        return MorphProc();
    default:
        return;
    }
}

void Monster::IdleProc()
{
    if (!IsBetweenSteps())
        Keep(AVATARACTION_STAND);
}

void Monster::MoveProc()
{
    Keep(m_ModelRoleType == type_player ? AVATARACTION_RUN : AVATARACTION_WALK);
    const MonsterDB* const kind = m_ModelRoleType == type_player ? nullptr : GetMonsterDB();
    if (!kind || !kind->RandPlayStandSoundInMoving || !RoleAvatar())
        return;
    // At the beginning of a round of steps it makes itself heard, now and then.
    const AnimationCtrl::State walk = RoleAvatar()->animationCtrl.GetAnimationState(AVATARACTION_WALK);
    if (walk && walk->time > 0 && walk->time <= float(engine::Clock::GameFrameTime()) + 0.01f &&
        engine::Random::Int(0, 7) == 1)
        PlayRoleSound(STATE_IDLE);
}

void Monster::DamageProc()
{
    const MonsterDB* const kind = GetMonsterDB();
    if (m_CurAction != AVATARACTION_DAMAGE && !(kind && kind->ShowBeAttackedAction))
        SetCurAction(AVATARACTION_DAMAGE);
    StopMove(true);
    if (!IsEndFrame())
        return;
    m_CurState = STATE_IDLE;
    if (const ::Tile told = GetServerPos(); told != ::Tile::invalid && told != Tile)
        MoveTo(told, m_CurrentMoveType);
}

void Monster::DieProc()
{
    if (IsAvatarLoading())
        return;
    if (m_DeadEnd && IsDrawn() && !IsPlayingAnim(AVATARACTION_DIE)) {
        m_CurAction = AVATARACTION_DIE;
        if (PlayAnimation(AVATARACTION_DIE, 1, 1))
            m_DeadEnd = false;
    } else if (m_CurAction != AVATARACTION_DIE) {
        SetCurAction(AVATARACTION_DIE);
    }
}

void Monster::OnMoveAckNtf(int32_t x, int32_t y, int32_t, bool forHero)
{
    TakeServerPos(x, y, forHero);
    if (!World().Data())
        return SetPositionTile(x, y, true, true);
    const ::Tile tile = World().ToClient({x, y});
    if (m_InAttackBackState)
        return DoRoleBack(tile);
    SetCurStatus(STATE_RUN);
    DirectMoveTo(tile.x, tile.z, move_run);
}

void Monster::UseSkill(const SkillDB* skill, const glm::vec3& point, const std::vector<uint64_t>& targets,
                       const SkillCast& use)
{
    Role::UseSkill(skill, point, targets, use);
    PlayRoleSound(STATE_ATTACK);
}

void Monster::BeAttack(uint64_t attacker, int64_t hp, int64_t mp, int32_t type, int32_t skill)
{
    if (!IsAlive())
        return;
    ShowHit(attacker, hp, mp, type, hp < 0 && m_CurState != STATE_SKILL);
    if (hp < 0) {
        if (skill > 0)
            PlayRoleSound(STATE_DAMAGE);
        if (RoleDataManager::IsRoleBePhyAttac(skill))
            RoleSounds::PlayItemSound(*this, RoleSounds::Hit, nullptr, attacker);
        SetAttackPlayerMap(attacker);
    }
}

void Monster::PlayRoleSound(RoleState state)
{
    const MonsterDB* const kind = GetMonsterDB();
    if (!kind)
        return;
    const std::string& name = state == STATE_ATTACK   ? kind->AttackSound
                              : state == STATE_DAMAGE ? kind->DamageSound
                              : state == STATE_DIE    ? kind->DieSound
                                                      : kind->StandSound;
    if (!name.empty() && name != "0")
        PlaySound((name.find('/') == name.npos ? "Sound/Monster/" : "Sound/") + name);
}

void Monster::UpdateModelScale()
{
    const MonsterDB* const kind = IsNpc() ? nullptr : GetMonsterDB();
    const NpcDB* const person = IsNpc() ? NpcDBMgr::Instance().Get(uint16_t(m_TemplateID)) : nullptr;
    const AvatarDB* const shape = GetAvatarData();
    const int size = m_UniformState ? 0
                     : shape        ? shape->Bodysize
                     : kind         ? kind->BodySize
                     : person       ? person->BodySize
                                    : 0;
    SetAvatarScale(size ? float(size) / 100 : 1);
}

// Some kinds have none. The player's own servants throw a real one.
void Monster::SetStaticShadow(bool on)
{
    enum : uint16_t { kNotPlain = 1, kNone = 2 }; // MonsterDB::ShadowImage
    const MonsterDB* const kind = IsNpc() ? nullptr : GetMonsterDB();
    const AvatarDB* const shape = GetAvatarData();
    const uint16_t image = shape && !shape->ShadowShow ? uint16_t(kNone) : kind ? kind->ShadowImage : uint16_t(0);
    const bool isPlain = on && !IsMyServant();
    ShowShadow(image == kNone || (isPlain && image == kNotPlain) ? Shadow::None
               : isPlain                                         ? Shadow::Plain
                                                                 : Shadow::Thrown);
}

// The player may want all of them to look alike.
void Monster::UpdateAvatarPart()
{
    if (IsNpc())
        return;
    const uint32_t uniform = RoleDataManager::Instance().UniformAvatarMonster[AVATAR_BODY];
    const bool isUniform = uniform && !m_IgnoreUniformAvatar && IsOn(UNIFORMAVATAR_MONSTER);
    const bool wasUniform = std::exchange(m_UniformState, isUniform);
    if (isUniform ? m_AvatarPartList[AVATAR_BODY] == uniform : !wasUniform)
        return;
    m_DeadEnd |= IsDead;
    if (isUniform)
        SetModel(uniform);
    else if (InAvatarBuffState())
        UpdateAvatarBuffProperty();
    else if (const uint32_t own = OwnModel())
        SetModel(own);
}

uint32_t Monster::OwnModel() const
{
    const MonsterDB* const kind = m_CustomModel ? nullptr : GetMonsterDB();
    return kind ? kind->Model : m_CustomModel;
}

void Monster::SetCustomModel(uint32_t model)
{
    m_CustomModel = model;
    if (!m_UniformState && !InAvatarBuffState())
        SetModel(OwnModel());
}

// The table of shapes says what it becomes; without a row, or when the buff has gone, it is itself again.
void Monster::UpdateAvatarBuffProperty()
{
    const AvatarDB* const shape = GetAvatarData();
    const MonsterDB* const kind = GetMonsterDB();
    const uint32_t own = OwnModel();
    uint8_t transparency = kind ? kind->Transparency : 0;
    if (!shape) {
        Morph(own);
    } else {
        transparency = shape->Transparency;
        if (!shape->ModelShow) {
            SetModel(0);
        } else if (!RoleDataManager::Instance().IsPlayerBody(shape->ModelID)) {
            Morph(shape->ModelID ? shape->ModelID : own);
        } else {
            const auto wear = [this](int part, bool shows, uint32_t model) { SetAvatarPart(part, shows ? model : 0); };
            wear(AVATAR_ARMET, shape->HairShow, shape->HairID);
            wear(AVATAR_WING, shape->WingShow, shape->WingID);
            wear(AVATAR_WEAP, shape->WeaponsShow, shape->WeaponsID);
            wear(AVATAR_SHIELD, shape->ShieldShow, shape->ShieldID);
            SetModel(shape->ModelID);
        }
    }
    m_CanSelect = transparency != kUntouchable;
    UpdateModelScale();
}

// ---- Death

void Monster::OnRoleDie()
{
    PlayRoleSound(STATE_DIE);
    m_RoleDieTick = Now();
    Die();
}

void Monster::Die()
{
    Role::Die();
    Managers::Role()->RefreshShowDieBody(Tile);
}

void Monster::OnDeleteRole()
{
    if (m_StartDieTime == 0)
        m_StartDieTime = std::max(Now(), 1u);
}

bool Monster::CorpseStays() const
{
    const MonsterDB* const kind = GetMonsterDB();
    const uint16_t time = kind ? uint16_t(kind->CorpseTime) : uint16_t(1);
    return IsOn(SHOWDIEBODY) || time == 0 || time > kLongestCorpse;
}

void Monster::UpdateDieEffect()
{
    if (m_StartDieTime == 0)
        return;
    const uint32_t since = Now() - m_StartDieTime;
    if (since >= m_DieStTime)
        Managers::Role()->RemoveRole(this);
    else
        m_AvatarAlpha = float(m_DieStTime - since) / float(m_DieStTime);
}

// ---- Who fights it

void Monster::SetAttackPlayerMap(uint64_t attacker)
{
    RoleManager& roles = *Managers::Role();
    if (!roles.m_IntelligentAutoFight || !GUIDUtility::IS_PLAYER_GUID(attacker))
        return;
    m_Pace = Busy;
    Player* const self = roles.GetPlayerSelf();
    const bool isOwnBlow = self && attacker == self->DBID;
    if (!isOwnBlow)
        m_AttackPlayerMap[attacker] = Now();
    // He who fights by himself leaves it to those who struck it first.
    if (self && self->IsAlive() && roles.IsAutoFighting() && (isOwnBlow || roles.GetCurSelect() == this) &&
        !m_AttackPlayerMap.contains(self->DBID) && IsAttackByOtherPlayer()) {
        self->ClearAllAttacObject();
        roles.SetCurSelect(nullptr);
        RoleManager::StopCommand();
        self->StopMove(false);
    } else if (isOwnBlow) {
        m_AttackPlayerMap[attacker] = Now();
    }
}

bool Monster::IsAttackByOtherPlayer() const
{
    const RoleManager& roles = *Managers::Role();
    return roles.m_IntelligentAutoFight && std::ranges::count_if(m_AttackPlayerMap, [&](const auto& hit) {
                                               const Role* const player = roles.FindRole(hit.first);
                                               return player && !player->IsPlayerSelf() && player->IsAlive();
                                           }) >= m_MaxAttackPlayer;
}

void Monster::UpdateAttackPlayerMap()
{
    const RoleManager& roles = *Managers::Role();
    std::erase_if(m_AttackPlayerMap, [&](const auto& hit) {
        const Role* const player = roles.FindRole(hit.first);
        return !player || !player->IsAlive() || Now() - hit.second >= roles.m_IntelliAutoAtkLockTime;
    });
}
