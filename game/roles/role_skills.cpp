// What a role's spells look like, on him and on those whom they hit.
#include "game/base/debug.h"
#include "game/data/item_tables.h"
#include "game/data/skill_tables.h"
#include "game/roles/role.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/skills/magic_manager.h"
#include "game/skills/skill_player.h"

#include "engine/core/random.h"

#include <algorithm>

using namespace protocol;

namespace {

const bool s_find = SkillRole::Find.Fill([](uint64_t id) -> SkillRole* { return Managers::Role()->FindRole(id); });
const bool s_self = SkillRole::Self.Fill([]() -> SkillRole* { return Managers::Role()->GetPlayerSelf(); });

// Blows along a line begin beside the caster, whatever was aimed at.
bool BeginsBeside(const SkillDB& skill)
{
    return !skill.NeedTargetClient && skill.Shape != shape_type_null && skill.Shape != shape_type_rect &&
           skill.Shape != shape_type_script;
}

} // namespace

bool Role::ShowsSkillEffects() const
{
    return RoleDataManager::Instance().EnableSkillEffect;
}

float Role::GetSkillTimeRate(const SkillDB* skill, int32_t spellSpeedPercent)
{
    const bool follows = skill && !skill->UseAttackSpeed && spellSpeedPercent >= -99;
    return follows ? 100 / (float(spellSpeedPercent) + 100) : 1.f;
}

int32_t Role::GetEffectID(const SkillDB* skill, bool beAttack) const
{
    if (!skill)
        return 0;
    const bool rides = RidesLoadedMount();
    const uint32_t number = skill->SkillId; // of any size: tables come from servers
    const int32_t usual = int32_t(number * (rides ? 10000 : 100));
    if (skill->Id != RoleDataManager::COMMON_ATTACK_SKILLID)
        return usual;
    const auto look = [](const Role& role) { return role.Job() * 20 + role.Gender() * 10; };
    if (const Role* const self = Managers::Role()->GetPlayerSelf(); beAttack && self)
        return int32_t(look(*self) + number * 1000 - 29);
    if (!beAttack && m_RandomMotionIndex)
        return int32_t(look(*this) + m_RandomMotionIndex + number * (rides ? 10000 : 1000) - 30);
    return usual;
}

// A skill that takes a red charm looks like that charm's.
int32_t Role::CharmEffectID(const SkillDB& skill, uint64_t item) const
{
    constexpr int kCharm = 2, kRed = 1;
    const RoleDataManager& settings = RoleDataManager::Instance();
    if (uint16_t(item) == 0 || settings.REDDRUG_SKILLID <= 0 || skill.JuJuType != kCharm)
        return 0;
    const ItemDB* const charm = ItemDBMgr::Instance().Get(uint16_t(item));
    if (!charm || charm->JuJuSubType != kRed)
        return 0;
    return (skill.MaxTarget < 2 ? settings.REDDRUG_SKILLID : settings.MULTIREDDRUG_SKILLID) *
           (RidesLoadedMount() ? 10000 : 100);
}

float Role::SkillSpeed(const SkillDB& skill, const SkillEffectCfg& effect) const
{
    constexpr float kMost = 10;
    if (!skill.UseAttackSpeed && effect.m_StiffPost != -1)
        return 1;
    const float faster = float(m_RoleProperty.Property[role_spell_speed_pct]) / 100;
    const float usual = RoleDataManager::Instance().SpellActionSpeed;
    const float speed = Job() == job_warrior || (faster == 0 && usual == 0)
                            ? 1000 / float(std::max(m_CurAttackStillTick, 1u))
                            : (faster + 1) * (usual == 0 ? 1 : usual);
    return std::min(speed, kMost);
}

void Role::UseSkill(const SkillDB* skill, const glm::vec3& point, const std::vector<uint64_t>& targets,
                    const SkillCast& use)
{
    if (!skill)
        return CDebug::Log("不存在该技能!");
    if (skill->ShiftSpeed && skill->ShiftDistance) {
        m_ShiftAnimSpeed =
            float(RoleDataManager::SHIFT_MOTION_TIME) / float(skill->ShiftSpeed * skill->ShiftDistance + 130);
        m_ShiftMoveSpeed = skill->ShiftSpeed;
    }
    m_RandomMotionIndex = skill->Id == 25 || skill->Id == 26 ? engine::Random::Int(1, 2) : 0;
    const glm::vec3 way = point - m_Position;
    const bool isAimed = std::abs(way.x) > 0.01f || std::abs(way.z) > 0.01f;

    int32_t effect = use.isPrepareSkill ? int32_t(skill->BegEffectID) : GetEffectID(skill, false);
    if (const int32_t charm = CharmEffectID(*skill, use.itemID))
        effect = charm;
    if (const SkillEffectCfg* const cfg = SkillEffectCfgMgr::Instance().Get(effect)) {
        const float speed = SkillSpeed(*skill, *cfg);
        if (BeginsBeside(*skill)) {
            const eDirection8 direction = isAimed ? Direction8::GetDirectionByOffset(way.x, way.z) : m_DirValue;
            UseSkillEffect(effect, World().TileToWorld(Tile + Direction8::GetDirectionOffset(direction)), {}, use.map,
                           0, speed);
        } else {
            if (SkillPlayer* const shown = UseSkillEffect(effect, point, targets, use.map, use.refTarget, speed))
                shown->SkillState = use.part;
        }
    }

    const Role* const target = Managers::Role()->FindRole(targets.empty() ? LastTarget : targets.front());
    eDirection8 facing = eDirection8::Max;
    if (target && target->Tile != Tile)
        facing = Direction8::GetDirectionByOffset(target->Tile - Tile);
    else if (isAimed)
        facing = Direction8::GetDirectionByOffset(way.x, way.z);
    if (facing != eDirection8::Max)
        LookAtTile(Tile + Direction8::GetDirectionOffset(facing), true);
}

void Role::StopSkill(uint16_t id)
{
    if (const SkillDB* const skill = SkillDBMgr::Instance().Get(id))
        StopSkillEffect(int32_t(skill->SkillId ? skill->SkillId : skill->Id));
}

// ---- On whom they hit

void Role::PlayHitEffect(int32_t skill)
{
    const SkillEffectCfg* const effect = SkillEffectCfgMgr::Instance().Get((skill & 0xffff) * 100);
    if (effect && effect->m_HitMagicId)
        PlayMagic(effect->m_HitMagicId);
}

void Role::PlayMagic(int32_t magic, std::string_view bone)
{
    const MagicCfg* const cfg = MagicCfgMgr::Instance().Get(magic);
    if (const auto* const target = dynamic_cast<const TargetMagicCfg*>(cfg)) {
        std::shared_ptr<const TargetMagicCfg> shown = Magic::Shared(target);
        if (!bone.empty()) {
            const auto own = std::make_shared<TargetMagicCfg>(*target);
            own->bone = bone;
            shown = own;
        }
        Managers::Magic()->CreateTargetMagic(shown, this, GetPosition());
    } else if (cfg) {
        engine::GameObject* const place =
            bone.empty() || !m_RoleAvatar ? nullptr : m_RoleAvatar->FindChildByBoneName(bone, true);
        Managers::Magic()->CreateMagic(magic, 0, place ? place : go(), glm::vec3(0));
    }
}

void Role::ShowHurtMagic(const SkillDB* skill)
{
    constexpr uint32_t kUnhurt[] = {6255, 6256}; // models
    const bool isShown = !m_RoleAvatar || (RoleDataManager::Instance().EnableHurtEffect &&
                                           std::ranges::find(kUnhurt, m_RoleAvatar->modelID) == std::end(kUnhurt));
    const SkillEffectCfg* const effect =
        isShown && skill ? SkillEffectCfgMgr::Instance().Get(GetEffectID(skill, true)) : nullptr;
    if (!effect || !effect->m_HitMagicId)
        return;
    if (Magic* const magic = Managers::Magic()->CreateTargetMagic(
            effect->m_HitMagicId, this, m_Position + glm::vec3(0, GetColliderHeight() / 2, 0)))
        SetBindMagic(magic);
}
