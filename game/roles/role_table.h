// Roles by their ids: looked up for every message and every blow, and side by side for whoever goes through all of
// them. Who adds or removes one ends such a walk.
#pragma once

#include "game/roles/role.h"

#include <cstdint>
#include <utility>
#include <vector>

class RoleTable {
public:
    using Entry = std::pair<uint64_t, NodeRef<Role>>;

    auto begin() const { return m_Entries.begin(); }
    auto end() const { return m_Entries.end(); }
    size_t size() const { return m_Entries.size(); }

    Role* Find(uint64_t id) const { return m_Places.empty() ? nullptr : m_Places[PlaceOf(id)].role; }
    // In place of the one that had the id.
    void Put(uint64_t id, const NodeRef<Role>& role);
    // Answers who it was.
    NodeRef<Role> Take(uint64_t id);
    std::vector<Entry> TakeAll()
    {
        m_Places.clear();
        return std::exchange(m_Entries, {});
    }

private:
    struct Place {
        uint64_t id = 0;
        Role* role = nullptr; // a free place has none
    };

    // Ids of one kind are numbered through: the highest bits of the product spread them.
    size_t Home(uint64_t id) const { return size_t(id * 0x9e3779b97f4a7c15u >> m_Shift); }
    // Where it is, or where it would be.
    size_t PlaceOf(uint64_t id) const
    {
        size_t at = Home(id);
        while (m_Places[at].role && m_Places[at].id != id)
            at = (at + 1) & (m_Places.size() - 1);
        return at;
    }
    void Grow();

    std::vector<Entry> m_Entries;
    std::vector<Place> m_Places; // a power of two, at least half of it free
    int m_Shift = 64;
};
