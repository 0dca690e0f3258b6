#include "engine/core/recycled.h"

#include <new>

namespace engine {
namespace {

constexpr size_t kStep = 32, kLargest = 4096; // bytes
constexpr size_t kMost = 1 << 16;             // of one size that wait; a crowd that goes leaves no more

struct Rest {
    Rest* next;
};
struct Shelf {
    Rest* first = nullptr;
    size_t bytes = 0;
};
constinit Shelf s_shelves[kLargest / kStep];

// Sanitizers shall see who uses what is gone.
#ifdef HALVRIC_SANITIZED
constexpr bool kIsKept = false;
#else
constexpr bool kIsKept = true;
#endif

constexpr bool IsKept(size_t size)
{
    return kIsKept && size > 0 && size <= kLargest;
}

} // namespace

void* RecycledMemory::Take(size_t size)
{
    if (!IsKept(size))
        return ::operator new(size);
    const size_t place = (size - 1) / kStep, whole = (place + 1) * kStep;
    Shelf& shelf = s_shelves[place];
    if (!shelf.first)
        return ::operator new(whole);
    shelf.bytes -= whole;
    Rest* const rest = shelf.first;
    shelf.first = rest->next;
    return rest;
}

void RecycledMemory::Give(void* memory, size_t size) noexcept
{
    if (!memory)
        return;
    if (!IsKept(size))
        return ::operator delete(memory);
    const size_t place = (size - 1) / kStep, whole = (place + 1) * kStep;
    Shelf& shelf = s_shelves[place];
    if (shelf.bytes + whole > kMost)
        return ::operator delete(memory);
    shelf.bytes += whole;
    shelf.first = new (memory) Rest{shelf.first};
}

} // namespace engine
