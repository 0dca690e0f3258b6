#include "engine/core/recycled.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdint>
#include <random>

namespace engine {
namespace {

// Whatever comes and goes in whatever order, each has its own memory, all of it.
TEST(RecycledMemory, NobodyTouchesWhatIsAnothers)
{
    struct Held {
        uint8_t* memory;
        size_t size;
        uint8_t mark;
    };
    std::mt19937 random(7);
    std::vector<Held> all;
    for (int step = 0; step < 20000; ++step) {
        if (all.size() < 400 && random() % 5 < 3) {
            const size_t size = random() % 8 ? random() % 700 : random() % 9000;
            const Held one{static_cast<uint8_t*>(RecycledMemory::Take(size)), size, uint8_t(step)};
            ASSERT_EQ(reinterpret_cast<uintptr_t>(one.memory) % alignof(std::max_align_t), 0u);
            std::fill_n(one.memory, size, one.mark);
            all.push_back(one);
        } else if (!all.empty()) {
            std::swap(all[random() % all.size()], all.back());
            const Held one = all.back();
            all.pop_back();
            ASSERT_EQ(std::count(one.memory, one.memory + one.size, one.mark), ptrdiff_t(one.size));
            RecycledMemory::Give(one.memory, one.size);
        }
    }
    for (const Held& one : all)
        RecycledMemory::Give(one.memory, one.size);
}

} // namespace
} // namespace engine
