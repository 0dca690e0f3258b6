// A map that walks in the order of insertion. Its entries stand side by side; look-ups go through a small hash table of
// positions. Texts can be looked up by a string_view. Removing keeps the order and costs a walk.
#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

template <class Key, class Value>
class KeyedRows {
public:
    using value_type = std::pair<Key, Value>;

    bool empty() const { return m_entries.empty(); }
    size_t size() const { return m_entries.size(); }
    auto begin() const { return m_entries.begin(); }
    auto end() const { return m_entries.end(); }
    void clear()
    {
        m_entries.clear();
        m_slots.clear();
    }
    void reserve(size_t count)
    {
        m_entries.reserve(count);
        if (count * 3 / 2 >= m_slots.size())
            Rehash(count);
    }

    template <class Wanted>
    const Value* Find(const Wanted& key) const
    {
        if (m_slots.empty())
            return nullptr;
        uint32_t position = m_slots[SlotOf(key)];
        return position ? &m_entries[position - 1].second : nullptr;
    }
    template <class Wanted>
    Value* Find(const Wanted& key)
    {
        return const_cast<Value*>(std::as_const(*this).Find(key));
    }

    // True when the key is new; else the value takes the old one's place.
    bool Put(const Key& key, Value value)
    {
        if ((m_entries.size() + 1) * 3 / 2 >= m_slots.size())
            Rehash(m_entries.size() * 2 + 4);
        uint32_t& position = m_slots[SlotOf(key)];
        if (position) {
            m_entries[position - 1].second = std::move(value);
            return false;
        }
        m_entries.emplace_back(key, std::move(value));
        position = uint32_t(m_entries.size());
        return true;
    }

    template <class Wanted>
    bool Remove(const Wanted& key)
    {
        const Value* found = Find(key);
        if (!found)
            return false;
        auto entry = std::find_if(m_entries.begin(), m_entries.end(),
                                  [found](const value_type& each) { return &each.second == found; });
        m_entries.erase(entry);
        Rehash(m_entries.size());
        return true;
    }

private:
    template <class Wanted>
    static size_t Hash(const Wanted& key)
    {
        if constexpr (std::is_convertible_v<const Wanted&, std::string_view>) {
            return std::hash<std::string_view>{}(key);
        } else {
            // Numbers mostly run on: neighbours share a cache line.
            uint64_t number = uint64_t(Key(key));
            return size_t(((number >> 3) * 0x9E3779B97F4A7C15ull) >> 32 << 3 | (number & 7));
        }
    }
    template <class Wanted>
    static bool Same(const Key& key, const Wanted& wanted)
    {
        if constexpr (std::is_integral_v<Key> && std::is_integral_v<Wanted>)
            return std::cmp_equal(key, wanted);
        else
            return key == wanted;
    }
    // Where the key stands, or the free slot where it would.
    template <class Wanted>
    size_t SlotOf(const Wanted& key) const
    {
        size_t mask = m_slots.size() - 1;
        size_t slot = Hash(key) & mask;
        while (m_slots[slot] && !Same(m_entries[m_slots[slot] - 1].first, key))
            slot = (slot + 1) & mask;
        return slot;
    }
    void Rehash(size_t count)
    {
        size_t slots = 8;
        while (slots <= count * 3 / 2 + 2)
            slots *= 2;
        m_slots.assign(slots, 0);
        for (size_t i = 0; i < m_entries.size(); ++i)
            m_slots[SlotOf(m_entries[i].first)] = uint32_t(i + 1);
    }

    std::vector<value_type> m_entries;
    std::vector<uint32_t> m_slots; // position + 1, 0 when free; a power of two
};
