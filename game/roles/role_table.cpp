#include "game/roles/role_table.h"

#include <algorithm>

void RoleTable::Put(uint64_t id, const NodeRef<Role>& role)
{
    if (m_Places.size() < 2 * (m_Entries.size() + 1))
        Grow();
    Place& place = m_Places[PlaceOf(id)];
    if (place.role)
        std::ranges::find(m_Entries, id, &Entry::first)->second = role;
    else
        m_Entries.emplace_back(id, role);
    place = {id, role.Get()};
}

NodeRef<Role> RoleTable::Take(uint64_t id)
{
    if (!Find(id))
        return nullptr;
    size_t gap = PlaceOf(id);
    const size_t last = m_Places.size() - 1;
    for (size_t at = (gap + 1) & last; m_Places[at].role; at = (at + 1) & last)
        // Those behind it move up, unless they would come before their home.
        if (((at - Home(m_Places[at].id)) & last) >= ((at - gap) & last)) {
            m_Places[gap] = m_Places[at];
            gap = at;
        }
    m_Places[gap] = {};
    // Mostly it is one of those who came last: dropped things, say.
    const auto found =
        std::find_if(m_Entries.rbegin(), m_Entries.rend(), [id](const Entry& one) { return one.first == id; });
    NodeRef<Role> role = std::move(found->second);
    *found = std::move(m_Entries.back());
    m_Entries.pop_back();
    return role;
}

void RoleTable::Grow()
{
    constexpr size_t kFirst = 64;
    m_Places.assign(std::max(kFirst, 2 * m_Places.size()), {});
    m_Shift = 64 - __builtin_ctzll(m_Places.size());
    for (const auto& [id, role] : m_Entries)
        m_Places[PlaceOf(id)] = {id, role.Get()};
}
