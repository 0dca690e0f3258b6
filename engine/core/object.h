// What engine objects have in common: an id, and references that test as none once the object is destroyed.
// Main thread only.
#pragma once

#include "engine/core/recycled.h"

#include <cstdint>
#include <utility>

namespace engine {

class Object : public Recycled {
public:
    Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    // Unique among all objects of this run, never 0.
    uint32_t InstanceId() const { return m_instanceId; }

    // Destroyed, though its memory may last until the end of the frame.
    bool IsDestroyed() const { return m_destroyed; }

protected:
    // From here on every reference tests as none.
    void MarkDestroyed();

private:
    template <class T>
    friend class Ref;

    // Shared by all references to one object; outlives it.
    struct Life : Recycled {
        bool alive = true;
        uint32_t references = 0;
    };
    Life* SharedLife() const;

    mutable Life* m_life = nullptr;
    uint32_t m_instanceId;
    bool m_destroyed = false;
};

// A weak reference: ask it each time, never keep what it answers beyond the call.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : m_object(object), m_life(object ? static_cast<const Object*>(object)->SharedLife() : nullptr)
    {
        if (m_life)
            ++m_life->references;
    }
    Ref(const Ref& other) : m_object(other.m_object), m_life(other.m_life)
    {
        if (m_life)
            ++m_life->references;
    }
    Ref(Ref&& other) noexcept
        : m_object(std::exchange(other.m_object, nullptr)), m_life(std::exchange(other.m_life, nullptr))
    {
    }
    Ref& operator=(Ref other) noexcept
    {
        std::swap(m_object, other.m_object);
        std::swap(m_life, other.m_life);
        return *this;
    }
    ~Ref()
    {
        if (m_life && --m_life->references == 0 && !m_life->alive)
            delete m_life;
    }

    T* Get() const { return m_life && m_life->alive ? m_object : nullptr; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }
    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

private:
    T* m_object = nullptr;
    Object::Life* m_life = nullptr;
};

} // namespace engine
