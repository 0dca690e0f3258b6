#include "game/overhead/hurt_info.h"

#include <fmt/format.h>

void HurtInfo::Updata(uint32_t now)
{
    const uint32_t elapsed = now - m_HurtStartTime;
    if (elapsed >= m_LifeTime) {
        m_Alpha = 0;
        return;
    }
    constexpr int kWays[8][2] = {{0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}};
    const bool drifts = m_CurDirection >= 0 && m_CurDirection < 8;
    const int x = drifts ? 75 * kWays[m_CurDirection][0] : 0, y = drifts ? 75 * kWays[m_CurDirection][1] : 100;
    const float t = float(elapsed) / float(m_LifeTime);
    const double out = t <= 0.1 ? t / 0.1 : 1;
    m_HurtPosX = int(out * x);
    m_HurtPosY = int(out * y);
    m_HurtScale = t <= 0.1   ? 1
                  : t <= 0.3 ? float(1 + (t - 0.1) * 2)
                  : t <= 0.6 ? 1.4f
                  : t < 0.75 ? float(1.4 - (t - 0.6) * 0.2 / 0.15)
                             : 1.2f;
    m_Alpha = t < 0.75f ? 1 : 1 - (t - 0.75f) * 4;
}

void HurtInfo::SetText(bool isAdd)
{
    if (isAdd && m_HurtNumber == 0) // nobody got anything
        return m_Sprite.m_Num.SetText("");
    char digits[24];
    const auto end = fmt::format_to(digits, "{}{}", isAdd ? '+' : '-', m_HurtNumber);
    m_Sprite.m_Num.SetText({digits, size_t(end - digits)});
}
