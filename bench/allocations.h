// Counts what the program takes from the heap. Include it in one file of a program.
#pragma once

#include <atomic>
#include <cstdint>
#include <cstdlib>
#include <new>

namespace allocations {
inline std::atomic<uint64_t> count{0};
}

struct AllocationCount {
    uint64_t start = allocations::count;
    uint64_t Since() const { return allocations::count - start; }
};

void* operator new(std::size_t size)
{
    ++allocations::count;
    if (void* memory = std::malloc(size ? size : 1))
        return memory;
    throw std::bad_alloc();
}

void operator delete(void* memory) noexcept
{
    std::free(memory);
}

void operator delete(void* memory, std::size_t) noexcept
{
    std::free(memory);
}
