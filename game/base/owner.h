// Whose a state is. It goes with him: once he leaves it is as new, whichever way he went.
//
//     class RankDataMgr : public OwnedStore<RankDataMgr, Owner::Role> { ... }; // all that it has
//     static inline Owned<Owner::Role, std::string> m_SelfStallName;           // one value, or a struct of them
//     const AtLeaving s_ends(Owner::Role, [] { Managers::Record()->CancelRecord(); });
//
// An answer may come when somebody else is there. It counts only for the one who asked:
//
//     Ask(question, [stay = Stay(Owner::Account)](const Answer& answer) { if (stay) Show(answer); });
//
// Main thread only.
#pragma once

#include "game/base/singleton.h"

#include <cstdint>
#include <functional>
#include <type_traits>
#include <utility>

// From the narrowest to the widest. Whoever leaves takes along what belongs to those before him.
enum class Owner : uint8_t {
    Map,     // the player is on
    Role,    // from its entry into the world until it leaves it
    Account, // from one login to the next
};

void Leave(Owner owner);

// Something to do when he leaves, for as long as this lives.
class AtLeaving {
public:
    AtLeaving(Owner owner, std::function<void()> call);
    ~AtLeaving();
    AtLeaving(const AtLeaving&) = delete;
    AtLeaving& operator=(const AtLeaving&) = delete;

private:
    friend void Leave(Owner owner);
    const Owner m_owner;
    const std::function<void()> m_call;
};

// Whether he who was there when this was made still is.
class Stay {
public:
    explicit Stay(Owner owner);
    explicit operator bool() const;

private:
    Owner m_owner;
    uint32_t m_number;
};

// A value that is as at first once he has left. What has members is used like the value itself.
template <Owner owner, class T, bool hasMembers = std::is_class_v<T>>
class Owned : public T {
public:
    Owned() = default;
    using T::operator=;

private:
    const AtLeaving m_leaving{owner, [this] { static_cast<T&>(*this) = T(); }};
};

template <Owner owner, class T>
class Owned<owner, T, false> {
public:
    explicit(false) Owned(T first = {}) : m_value(first), m_leaving(owner, [this, first] { m_value = first; }) {}
    operator T&() { return m_value; }
    operator const T&() const { return m_value; }
    Owned& operator=(T value) { return m_value = value, *this; }

private:
    T m_value;
    const AtLeaving m_leaving;
};

// The one instance of a class that has an owner.
template <class T, Owner owner>
class OwnedStore : public Singleton<T> {
public:
    // As new. Who must do more for that has his own.
    void Forget() { static_cast<T&>(*this) = T(); }

protected:
    OwnedStore() = default;
    OwnedStore& operator=(OwnedStore&&) { return *this; } // what is assigned are T's members

private:
    const AtLeaving m_leaving{owner, [this] { static_cast<T&>(*this).Forget(); }};
};
