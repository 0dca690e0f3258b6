// A call from a lower room to a higher one. The lower room declares what it needs and what is missing without it; the
// higher room fills it in while the program starts:
//
//     static inline Door<bool()> LowersQuality{"whether the user lets the quality go down"};   // in the lower room
//     const bool s_fillsQuality = GameManager::LowersQuality.Fill([] { return …; });   // in the higher one
//
// An empty door says what isn't built, once, and answers the result's default. It is ready before any constructor runs.
#pragma once

#include "game/base/not_built.h"

#include <functional>
#include <utility>

template <class Signature>
class Door;

template <class Result, class... Args>
class Door<Result(Args...)> {
public:
    using Call = std::function<Result(Args...)>;

    constexpr explicit Door(const char* missing) : m_Missing(missing) {}
    Door(const Door&) = delete;
    Door& operator=(const Door&) = delete;

    // True, so that a constant can fill it. An empty call empties the door.
    bool Fill(Call call)
    {
        delete std::exchange(m_Call, call ? new Call(std::move(call)) : nullptr);
        return true;
    }
    // Empties it and answers what was in it.
    Call Take()
    {
        Call call = m_Call ? std::move(*m_Call) : Call();
        Fill(nullptr);
        return call;
    }
    explicit operator bool() const { return m_Call; }

    Result operator()(Args... args) const
    {
        if (m_Call) {
            return (*m_Call)(std::forward<Args>(args)...);
        }
        NotBuilt(m_Missing);
        return Result();
    }

private:
    const char* m_Missing;
    Call* m_Call = nullptr; // lives as long as the process
};

// Fills a door for as long as a test needs it.
template <class Signature>
class DoorFilled {
public:
    DoorFilled(Door<Signature>& door, typename Door<Signature>::Call call) : m_Door(door), m_Before(door.Take())
    {
        door.Fill(std::move(call));
    }
    ~DoorFilled() { m_Door.Fill(std::move(m_Before)); }
    DoorFilled(const DoorFilled&) = delete;
    DoorFilled& operator=(const DoorFilled&) = delete;

private:
    Door<Signature>& m_Door;
    typename Door<Signature>::Call m_Before;
};
