#include "game/base/owner.h"

#include <algorithm>
#include <array>
#include <vector>

namespace {

// Ready before any constructor runs, and there until the process ends.
std::vector<AtLeaving*>& All()
{
    static auto* const all = new std::vector<AtLeaving*>; // none where one has ended
    return *all;
}

constinit std::array<uint32_t, size_t(Owner::Account) + 1> s_left{}; // how often each has

} // namespace

AtLeaving::AtLeaving(Owner owner, std::function<void()> call) : m_owner(owner), m_call(std::move(call))
{
    const auto free = std::ranges::find(All(), nullptr);
    free == All().end() ? All().push_back(this) : void(*free = this);
}

AtLeaving::~AtLeaving()
{
    std::ranges::replace(All(), this, nullptr);
}

void Leave(Owner owner)
{
    for (size_t each = 0; each <= size_t(owner); ++each) {
        ++s_left[each];
        for (size_t i = 0; i < All().size(); ++i) // one may end others, or begin some
            if (All()[i] && All()[i]->m_owner == Owner(each))
                All()[i]->m_call();
    }
}

Stay::Stay(Owner owner) : m_owner(owner), m_number(s_left[size_t(owner)]) {}

Stay::operator bool() const
{
    return s_left[size_t(m_owner)] == m_number;
}
