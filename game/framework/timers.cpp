#include "game/framework/timers.h"

#include "game/base/debug.h"

#include "engine/core/clock.h"

GAME_CLASS(Module, TimerModule)
GAME_CLASS(Module, FrameTimerModule)

template <class Key, class Time>
size_t TimerTable<Key, Time>::FindKey(const Key& key) const
{
    for (size_t i = 0; i < m_timers.size(); ++i)
        if (m_timers[i].key == key)
            return i;
    return kNone;
}

template <class Key, class Time>
size_t TimerTable<Key, Time>::FindSerial(uint64_t serial) const
{
    for (size_t i = 0; i < m_timers.size(); ++i)
        if (m_timers[i].serial == serial)
            return i;
    return kNone;
}

template <class Key, class Time>
bool TimerTable<Key, Time>::Add(Key key, CallBack call, Time period, TimerEventType type)
{
    if (!call || period <= 0 || type == TimerEventType::None || Has(key))
        return false;
    m_timers.push_back({++m_lastSerial, std::move(key), std::move(call), period, Time(0), type});
    return true;
}

template <class Key, class Time>
bool TimerTable<Key, Time>::Delete(const Key& key)
{
    const size_t index = FindKey(key);
    if (index == kNone)
        return false;
    const Timer removed = std::move(m_timers[index]); // what its callback holds is freed when the table is in order
    Erase(index);
    return true;
}

template <class Key, class Time>
void TimerTable<Key, Time>::Advance(Time time, Rules rules)
{
    std::vector<uint64_t> due;
    for (Timer& timer : m_timers) {
        timer.elapsed += time;
        if (timer.elapsed >= timer.period)
            due.push_back(timer.serial);
    }
    for (const uint64_t serial : due) {
        size_t index = FindSerial(serial);
        if (index == kNone) // an earlier callback deleted it
            continue;
        const bool isOver = m_timers[index].type == TimerEventType::Once;
        const Key key = m_timers[index].key;
        // The callback may delete its own timer or move the table: it runs from here.
        CallBack call = std::move(m_timers[index].call);
        if (isOver && rules.endsBeforeCall)
            Erase(index);
        Guarded("A timer's callback failed: ", [&] { call(key); });

        index = FindSerial(serial);
        if (index == kNone)
            continue;
        if (isOver) {
            Erase(index);
            continue;
        }
        Timer& timer = m_timers[index];
        timer.call = std::move(call);
        timer.elapsed = rules.keepsRest ? timer.elapsed - timer.period : Time(0);
    }
}

template class TimerTable<std::string, int64_t>;
template class TimerTable<std::string, double>;
template class TimerTable<int, int>;

namespace {

bool IsTime(int time)
{
    return time > 0 && time != std::numeric_limits<int>::max();
}

} // namespace

bool TimerModule::AddTimer(const std::string& eventKey, CallBack call, int milliseconds, TimerEventType type)
{
    return !eventKey.empty() && IsTime(milliseconds) && m_timers.Add(eventKey, std::move(call), milliseconds, type);
}

void TimerModule::SetPeriod(int milliseconds)
{
    if (milliseconds <= 0)
        return;
    m_Period = milliseconds;
    m_lastTick = engine::Clock::Milliseconds();
}

engine::Routine TimerModule::OnStart()
{
    m_lastTick = engine::Clock::Milliseconds();
    co_await engine::NextFrame();
}

void TimerModule::OnUpdate()
{
    if (!IsRuning())
        return;
    const uint64_t ticks = (engine::Clock::Milliseconds() - m_lastTick) / uint64_t(m_Period);
    if (ticks == 0)
        return;
    m_lastTick += ticks * uint64_t(m_Period);
    m_timers.Advance(int64_t(ticks) * m_Period, {});
}

void TimerModule::OnStop()
{
    CDebug::Log("关闭定时器线程");
}

void TimerModule::OnRelease()
{
    if (IsRuning())
        Stop();
    m_timers.Clear();
}

bool FrameTimerModule::AddTimer(const std::string& eventKey, CallBack call, int milliseconds, TimerEventType type)
{
    return !eventKey.empty() && IsTime(milliseconds) &&
           m_timers.Add(eventKey, std::move(call), milliseconds * 0.001, type);
}

void FrameTimerModule::OnUpdate()
{
    if (IsRuning())
        m_timers.Advance(engine::Clock::GameFrameTime(), {.keepsRest = true});
}

void FrameTimerModule::OnRelease()
{
    if (IsRuning())
        Stop();
    m_timers.Clear();
}

bool SimpleTimerModule::AddTimer(int eventKey, CallBack call, int seconds, TimerEventType type)
{
    if (eventKey < 1 || !IsTime(seconds) || !m_timers.Add(eventKey, std::move(call), seconds, type))
        return false;
    if (!m_ticks)
        StartRoutine(Tick());
    m_ticks = true;
    return true;
}

engine::Routine SimpleTimerModule::Tick()
{
    // Each second counts from the one before, not from the frame that came after it.
    double next = engine::Clock::GameTime() + 1;
    while (true) {
        const double rest = next - engine::Clock::GameTime();
        co_await engine::Seconds(rest);
        next += 1;
        OnOneSecond();
    }
}

void SimpleTimerModule::OnOneSecond()
{
    m_timers.Advance(1, {.endsBeforeCall = true});
}
