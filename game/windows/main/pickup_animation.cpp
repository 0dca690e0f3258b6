#include "game/windows/main/pickup_animation.h"

#include "game/base/timer_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/player/game_proc.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>
#include <string>

PickupAnimation::PickupAnimation(RDWndBase* parent) : RDWndBase("PickupAnimation", parent)
{
    SetCanRevMsg(false);
    if (parent)
        parent->SetLocalZOrder(*this, 44); // above the bars
}

void PickupAnimation::Add(int64_t image, float scale, int speed, glm::vec2 from, glm::vec2 to)
{
    if (speed < 1)
        return;
    const float seconds = glm::distance(from, to) / float(speed);
    m_flying.push_back({image, scale, from, to, TimerManager::Instance().g_curTime, seconds, {}});
}

void PickupAnimation::RenderM()
{
    RDWndBase::RenderM();
    for (auto flight = m_flying.begin(); flight != m_flying.end();) {
        if (Step(*flight)) {
            ++flight;
            continue;
        }
        flight->part.Destroy();
        flight = m_flying.erase(flight);
    }
}

// It starts and ends slowly. While its picture is loading nothing is seen of it.
bool PickupAnimation::Step(Flight& flight)
{
    constexpr float kFade = 0.3f, kPi = 3.14159265f;
    if (!ComponentTransform)
        return true;
    if (!flight.part) {
        flight.part.Create(std::to_string(flight.image), *ComponentTransform);
        flight.part.Box().SetPivot(glm::vec2(0.5f));
        flight.part.Box().SetScale(glm::vec2(flight.scale));
    }
    if (flight.part.Show(m_Texture, flight.image))
        flight.part.UseSpriteSize();
    const float gone = float(TimerManager::Instance().g_curTime - flight.start) / 1000;
    const float share = gone < flight.seconds ? gone / flight.seconds : 1;
    const glm::vec2 at = glm::mix(flight.from, flight.to, (1 - std::cos(kPi * share)) / 2);
    flight.part.Place(at.x, at.y);
    const float left = 1 - (gone - flight.seconds) / kFade;
    flight.part.Box().SetAlpha(std::clamp(left, 0.f, 1.f));
    return left > 0;
}

namespace {

void Fly(const RoleItem::DrawInfo& item, int speed, glm::vec2 to)
{
    static RefTo<PickupAnimation> layer;
    if (!layer.Get())
        layer = new PickupAnimation(UIManager::The().GetDeskTopM());
    layer.Get()->Add(item.image, item.scale, speed, glm::vec2(item.place.x, item.place.y), to);
}

const bool s_fillsFlyToBag = GameProc::FlyToBag.Fill(Fly);

} // namespace
