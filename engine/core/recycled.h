// Memory for what comes and goes all the time, as in a fight: what one leaves serves the next of its size, and the heap
// isn't asked. Main thread only.
//
//     class Blow : public engine::Recycled { … };   // made and ended as ever
//     engine::RecycledList<int> targets;            // std::vector; other containers take engine::Recycling<int>
#pragma once

#include <cstddef>
#include <vector>

namespace engine {

class RecycledMemory {
public:
    static void* Take(size_t size);
    static void Give(void* memory, size_t size) noexcept; // with the size that it was taken with
};

struct Recycled {
    static void* operator new(size_t size) { return RecycledMemory::Take(size); }
    static void operator delete(void* memory, size_t size) noexcept { RecycledMemory::Give(memory, size); }
};

template <class T>
struct Recycling {
    using value_type = T;

    Recycling() = default;
    template <class U>
    Recycling(const Recycling<U>&)
    {
    }
    T* allocate(size_t count) { return static_cast<T*>(RecycledMemory::Take(count * sizeof(T))); }
    void deallocate(T* memory, size_t count) noexcept { RecycledMemory::Give(memory, count * sizeof(T)); }
    friend bool operator==(const Recycling&, const Recycling&) { return true; }
};

template <class T>
using RecycledList = std::vector<T, Recycling<T>>;

} // namespace engine
