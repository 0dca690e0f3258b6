/*
 * Keeps the byte counts of a download and derives its share and speed. The speed is measured only
 * in SetCompletedSize, so it keeps its last value while nobody calls that.
 */
#include "game/util/files/progress_info.h"

#include "engine/core/clock.h"

namespace {

float Scaled(double bytes, ProgressInfo::UNIT unit)
{
    // The product binds before the shift: BYTE divides by 1, KB by 1 << 10, MB by 1 << 20.
    return float(bytes / double(1ll << 10 * int(unit)));
}

} // namespace

ProgressInfo::ProgressInfo(int64_t totalSize, int64_t completedSize)
    : TotalSize(totalSize), m_completedSize(completedSize), m_last{engine::Clock::UtcMilliseconds(), completedSize},
      m_beforeLast(m_last)
{
}

void ProgressInfo::SetCompletedSize(int64_t size)
{
    m_completedSize = size;
    const int64_t now = engine::Clock::UtcMilliseconds();
    // Samples lie at least a second apart, and the speed counts from the older one. With samples
    // at 0 and 1 s, a call at 1.5 s measures from 0.
    if (now - m_last.time >= 1000) {
        m_beforeLast = m_last;
        m_last = {now, size};
    }
    // If no time has passed or the clock was set back, the old speed stays; this also prevents a
    // division by zero.
    if (now > m_beforeLast.time)
        m_speed = float(size - m_beforeLast.size) / (float(now - m_beforeLast.time) / 1000);
}

float ProgressInfo::Value() const
{
    return TotalSize >= 1 ? float(double(m_completedSize) / double(TotalSize)) : 0;
}

float ProgressInfo::GetTotalSize(UNIT unit) const
{
    return Scaled(double(TotalSize), unit);
}

float ProgressInfo::GetCompletedSize(UNIT unit) const
{
    return Scaled(double(m_completedSize), unit);
}

float ProgressInfo::GetSpeed(UNIT unit) const
{
    return Scaled(m_speed, unit);
}
