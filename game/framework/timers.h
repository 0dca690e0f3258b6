// Callbacks after some time, once or again and again, by key. Main thread only; callbacks may add and delete any timer.
//
//     Modules::Timer()->AddTimer("NET_CONNECT_TICK", [this](const std::string&) { Tick(); }, 800,
//     TimerEventType::Repeat);
#pragma once

#include "game/framework/behaviour_singleton.h"
#include "game/framework/modules.h"

#include <cstdint>
#include <functional>
#include <limits>
#include <string>
#include <utility>
#include <vector>

enum class TimerEventType : int { None, Once, Repeat };

// Counts any kind of time for any kind of key.
template <class Key, class Time>
class TimerTable {
public:
    using CallBack = std::function<void(const Key&)>;

    bool Add(Key key, CallBack call, Time period, TimerEventType type);
    bool Delete(const Key& key);
    bool Has(const Key& key) const { return FindKey(key) != kNone; }
    void Clear() { m_timers.clear(); }

    struct Rules {
        bool keepsRest = false;      // what overshot a period counts for the next
        bool endsBeforeCall = false; // a timer that fires once has left its key free when it calls
    };
    // All timers that exist now grow by `time`; those that are due call back, in the order in which they were added.
    void Advance(Time time, Rules rules);

private:
    struct Timer {
        uint64_t serial; // tells a timer from its successor under the same key
        Key key;
        CallBack call;
        Time period;
        Time elapsed;
        TimerEventType type;
    };
    static constexpr size_t kNone = size_t(-1);
    size_t FindKey(const Key& key) const;
    size_t FindSerial(uint64_t serial) const;
    void Erase(size_t index) { m_timers.erase(m_timers.begin() + ptrdiff_t(index)); }

    std::vector<Timer> m_timers;
    uint64_t m_lastSerial = 0;
};

// Milliseconds, counted in whole ticks of 100.
class TimerModule : public Module {
public:
    using CallBack = std::function<void(const std::string& key)>;

    ModuleType Type() const override { return ModuleType::TimerModule; }

    // False when the key is empty or taken, or the time isn't above 0.
    bool AddTimer(const std::string& eventKey, CallBack call, int milliseconds, TimerEventType type);
    void DelTimer(const std::string& eventKey) { m_timers.Delete(eventKey); }
    bool HasTimer(const std::string& eventKey) const { return m_timers.Has(eventKey); }
    void SetPeriod(int milliseconds); // the length of a tick

protected:
    engine::Routine OnStart() override;
    void OnUpdate() override;
    void OnStop() override;
    void OnRelease() override;

private:
    TimerTable<std::string, int64_t> m_timers;
    uint64_t m_lastTick = 0; // on the engine's clock
    int m_Period = 100;
};

// Milliseconds, counted frame by frame; a repeating timer keeps its rhythm.
class FrameTimerModule : public Module {
public:
    using CallBack = std::function<void(const std::string& key)>;

    ModuleType Type() const override { return ModuleType::FrameTimerModule; }

    bool AddTimer(const std::string& eventKey, CallBack call, int milliseconds, TimerEventType type);
    void DelTimer(const std::string& eventKey) { m_timers.Delete(eventKey); }
    bool HasTimer(const std::string& eventKey) const { return m_timers.Has(eventKey); }

protected:
    void OnUpdate() override;
    void OnRelease() override;

private:
    TimerTable<std::string, double> m_timers;
};

// Whole seconds of game time, with numbers above 0 as keys. Lives outside the kernel.
class SimpleTimerModule : public SingletonBehaviour<SimpleTimerModule> {
public:
    using CallBack = std::function<void(int key)>;

    bool AddTimer(int eventKey, CallBack call, int seconds, TimerEventType type);
    void DelTimer(int eventKey) { m_timers.Delete(eventKey); }
    void OnOneSecond();

private:
    engine::Routine Tick();

    TimerTable<int, int> m_timers;
    bool m_ticks = false;
};
