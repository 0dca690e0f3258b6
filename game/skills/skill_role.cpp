/*
 * Keeps the timelines that a role shows and the effects bound to it. UseSkillEffect appends a
 * timeline, UpdateSkill steps them and drops those that ended, while stopping or clearing takes
 * them off the list before their end hooks run. Effects are known by pointer and number together,
 * as the same object may serve another effect later.
 */
#include "game/skills/skill_role.h"

#include "game/skills/magic_manager.h"
#include "game/skills/skill_player.h"

#include <algorithm>

MagicRef::MagicRef(Magic* magic) : m_Magic(magic), m_Id(magic ? magic->MagicID : 0) {}

Magic* MagicRef::Get() const
{
    Magic* const magic = m_Magic.Get();
    return magic && magic->MagicID == m_Id && !magic->isEnded() && !magic->isDestroyed() ? magic : nullptr;
}

SkillRole::SkillRole() = default;
SkillRole::~SkillRole() = default;

SkillPlayer* SkillRole::NewestSkill() const
{
    return m_SkillPlayers.empty() ? nullptr : m_SkillPlayers.back().get();
}

bool SkillRole::ShakesCamera() const
{
    const SkillRole* const self = Self();
    // Zero ids and empty names are ruled out, or a role without a master would match by those
    // defaults.
    return IsPlayerSelf() || (self && ((self->GetID() && self->GetID() == GetMasterGuid()) ||
                                       (!self->name().empty() && self->name() == GetMasterName())));
}

SkillPlayer* SkillRole::UseSkillEffect(int32_t effectId, const glm::vec3& point, const std::vector<uint64_t>& targets,
                                       std::shared_ptr<CustomMap> map, uint64_t refTarget, float speed)
{
    const SkillEffectCfg* const cfg = SkillEffectCfgMgr::Instance().Get(effectId);
    if (!cfg)
        return nullptr;
    const auto player = std::allocate_shared<SkillPlayer>(engine::Recycling<SkillPlayer>(), *cfg, *this);
    player->TargetPos = point;
    player->Targets.assign(targets.begin(), targets.end());
    player->Map = std::move(map);
    player->RefTarget = refTarget;
    player->Speed = speed;
    player->NeedShake = ShakesCamera();
    m_SkillPlayers.push_back(player);
    // It hasn't begun yet, so the caller can still set fields such as SkillState before the next
    // UpdateSkill. The list owns it.
    return player.get();
}

// Events may start further skills, end some, or kill the caster.
void SkillRole::UpdateSkill()
{
    for (size_t i = 0; i < m_SkillPlayers.size();) {
        const std::shared_ptr<SkillPlayer> player = m_SkillPlayers[i];
        player->Update();
        // If Update changed the list, slot i may hold another timeline, so i stays and that one is
        // stepped next. The copied pointer keeps this one alive meanwhile.
        if (i >= m_SkillPlayers.size() || m_SkillPlayers[i] != player)
            continue;
        if (player->IsEnded())
            m_SkillPlayers.erase(m_SkillPlayers.begin() + ptrdiff_t(i));
        else
            ++i;
    }
}

void SkillRole::StopSkillEffect(int32_t effectId)
{
    const auto found =
        std::ranges::find_if(m_SkillPlayers, [&](const auto& player) { return player->Cfg.m_Id == effectId; });
    if (found == m_SkillPlayers.end())
        return;
    const std::shared_ptr<SkillPlayer> player = *found;
    m_SkillPlayers.erase(found);
    player->End();
}

bool SkillRole::HasSkillEffect(int32_t effectId) const
{
    return std::ranges::any_of(m_SkillPlayers, [&](const auto& player) { return player->Cfg.m_Id == effectId; });
}

void SkillRole::ClearSkillEffect()
{
    for (const std::shared_ptr<SkillPlayer>& player : std::exchange(m_SkillPlayers, {}))
        player->End();
}

void SkillRole::SetBindMagic(Magic* magic)
{
    // Ended ones go first, or the list would grow with each effect ever bound.
    std::erase_if(m_BindMagicList, [](const MagicRef& bound) { return !bound; });
    m_BindMagicList.push_back(magic);
}

void SkillRole::DestroyBindMagic()
{
    for (const MagicRef& bound : std::exchange(m_BindMagicList, {}))
        Managers::Magic()->DestroyMagic(bound.Get());
}
