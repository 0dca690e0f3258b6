#include "game/skills/flower_windows.h"

#include "common/text.h"
#include "game/gui/app_delegate.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"

#include "engine/world/animation.h"
#include "engine/world/particles.h"

#include <algorithm>
#include <stdexcept>

// ---- Petals

void FlowerWndMagic::OnCreate()
{
    m_RenderTextureScale = 1;
    SetCanRevMsg(false);
    RDWndMagic::OnCreate();
}

void FlowerWndMagic::SetStartLifeTime(float a, float b)
{
    m_StartLifetimeMin = std::min(a, b);
    m_StartLifetimeMax = std::max(a, b);
}

void FlowerWndMagic::OnModelPrepared()
{
    constexpr float kUnit = 100; // pixels
    Magic* const magic = MagicObj();
    engine::GameObject* const place = magic ? magic->GetParticleSystemByName("Effect_luoye (1)") : nullptr;
    if (!place)
        return;
    engine::ParticleSystem& petals = *place->Get<engine::ParticleSystem>();
    petals.Clear();
    petals.most = m_MaxParticles;
    petals.duration = m_Duration;
    petals.loop = magic->Loop = false;
    magic->Duration = m_Duration + m_StartLifetimeMax; // the last ones fall
    glm::vec3 at = place->Place().WorldPosition();
    at.y = float(GetSizeM().cy) / kUnit / 2;
    place->Place().SetWorldPosition(at);
    petals.room = {float(GetSizeM().cx) / kUnit / 2, 0, 0};
    petals.rate = float(m_EmissionRate);
    petals.lifetime = m_StartLifetimeMax;
    petals.shortest = m_StartLifetimeMax > 0 ? m_StartLifetimeMin / m_StartLifetimeMax : 1;
    petals.Play();
}

// ---- The heart

void FlowerHeartWndMagic::OnCreate()
{
    m_RenderTextureScale = 1;
    SetCanRevMsg(false);
    RDWndMagic::OnCreate();
}

void FlowerHeartWndMagic::SetDuration(float seconds)
{
    m_Duration = seconds;
    m_UpdateDuration = true;
}

void FlowerHeartWndMagic::SetSpeed(float speed)
{
    RDWndMagic::SetSpeed(speed);
    m_Duration *= speed;
}

void FlowerHeartWndMagic::SetPlayCtrlType(int type)
{
    m_PlayType = type;
    m_UpdateDuration &= type != 0;
}

void FlowerHeartWndMagic::OnModelPrepared()
{
    RDWndMagic::OnModelPrepared();
    if (MagicObj() && std::exchange(m_UpdateDuration, false))
        MagicObj()->Duration = m_Duration;
}

void FlowerHeartWndMagic::HighDrawM()
{
    constexpr float kAlmostOver = 0.95f;
    if (m_PlayType == 1 && !m_ZeroSpeed && MagicObj()) {
        std::vector<engine::Animation*> animations;
        MagicObj()->go()->GetAll(animations);
        for (engine::Animation* const animation : animations)
            if (std::ranges::any_of(animation->States(), [](const engine::Animation::State& state) {
                    return state->enabled && state->NormalizedTime() >= kAlmostOver;
                })) {
                animation->speed = 0;
                m_ZeroSpeed = true;
            }
    }
    RDWndMagic::HighDrawM();
}

// ---- Both

bool BeginFlower(uint32_t effect, std::string_view settings)
{
    if (settings.empty())
        return false;
    const std::vector<std::string_view> parts = common::Split(settings, '#');
    RDCanvas* const canvas = UIManager::The().GetDeskTopM();
    if (!canvas)
        return true;
    const auto number = [&]<class T>(size_t index, T) {
        const auto value = common::WholeNumber<T>(parts[index]);
        if (!value)
            throw std::invalid_argument("\"" + std::string(parts[index]) + "\" is no number");
        return *value;
    };
    const int width = int(AppDelegate::GetVisibleSize().x), height = int(AppDelegate::GetVisibleSize().y);
    // All are read before anything falls.
    const int rate = number(0, 0), most = parts.size() > 1 ? number(1, 0) : 0;
    const float duration = parts.size() > 2 ? number(2, 0.f) : 0;
    const float shortest = parts.size() > 4 ? number(3, 0.f) : 0, longest = parts.size() > 4 ? number(4, 0.f) : 0;
    const int heartId = parts.size() > 5 ? number(5, 0) : 0;
    const float speed = parts.size() > 6 && heartId > 0 ? number(6, 0.f) : 0;
    const int control = parts.size() > 7 && heartId > 0 ? number(7, 0) : 0;

    auto* const petals = new FlowerWndMagic("FlowerWndMagic", canvas, effect, 0, 0, width, height);
    petals->SetEmissionRate(rate);
    if (parts.size() > 1)
        petals->SetMaxParticles(most);
    if (parts.size() > 2)
        petals->SetDuration(duration);
    if (parts.size() > 4)
        petals->SetStartLifeTime(shortest, longest);
    if (heartId <= 0)
        return true;
    auto* const heart = new FlowerHeartWndMagic("FlowerHeartWndMagic", canvas, uint32_t(heartId), (width - 1280) / 2,
                                                (height - 720) / 2, 1280, 720);
    heart->SetLoop(false);
    heart->SetDuration(duration);
    if (parts.size() > 6)
        heart->SetSpeed(speed);
    if (parts.size() > 7)
        heart->SetPlayCtrlType(control);
    return true;
}
