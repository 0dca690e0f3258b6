#include "game/roles/equipment_effects.h"

#include "game/roles/role_effects.h"
#include "game/skills/magic_manager.h"

#include <algorithm>

template <class Test>
void EquipmentEffects::RemoveIf(Test test)
{
    std::erase_if(m_Effects, [&](const Effect& effect) {
        const bool goes = test(effect);
        if (goes)
            RoleEffects::Remove(effect.shown);
        return goes;
    });
}

void EquipmentEffects::Add(int part, uint32_t magic)
{
    const auto isSame = [&](const Effect& effect) { return effect.part == part && effect.magic == magic; };
    if (std::ranges::none_of(m_Effects, isSame) && MagicCfgMgr::Instance().Get(int32_t(magic)))
        m_Effects.push_back({part, magic});
}

void EquipmentEffects::Remove(int part, uint32_t magic)
{
    RemoveIf([&](const Effect& effect) { return effect.part == part && effect.magic == magic; });
}

void EquipmentEffects::Clear(int part)
{
    RemoveIf([part](const Effect& effect) { return effect.part == part; });
}

void EquipmentEffects::Clear()
{
    RemoveIf([](const Effect&) { return true; });
}

void EquipmentEffects::Set(int part, const std::vector<uint32_t>& magics)
{
    RemoveIf([&](const Effect& effect) { return effect.part == part && !std::ranges::count(magics, effect.magic); });
    for (const uint32_t magic : magics)
        Add(part, magic);
}

std::vector<uint32_t> EquipmentEffects::Of(int part) const
{
    std::vector<uint32_t> magics;
    for (const Effect& effect : m_Effects)
        if (effect.part == part)
            magics.push_back(effect.magic);
    return magics;
}

void EquipmentEffects::Update(Avatar& figure, const Make& make)
{
    for (Effect& effect : m_Effects) {
        const bool isLeft = effect.part == AVATAR_WEAP && !figure.GetAvatarComponent(AVATAR_WEAP, false);
        const AvatarComponent* const part = figure.GetAvatarComponent(isLeft ? AVATAR_LEFTHAND : effect.part, false);
        const bool isWorn = effect.part == AVATAR_BODY ? figure.IsDone() : part && part->Model();
        const bool isShown = Managers::Magic()->GetMagicByID(effect.shown); // it goes with the body that it hangs on
        if (isWorn && !isShown)
            effect.shown = make(effect.magic);
        else if (!isWorn && isShown)
            RoleEffects::Remove(std::exchange(effect.shown, 0));
    }
}
