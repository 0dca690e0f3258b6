// A map that keeps the order in which its keys came: a new value for a known key stays in the place of the old one.
//
//     OrderedMap<std::string, Friend> friends;
//     friends.Put("小棠", {...});
//     for (const auto& [name, one] : friends) ...
//
// Values move when others come and go: don't keep pointers to them.
#pragma once

#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

template <class Key, class Value>
class OrderedMap {
public:
    using Entry = std::pair<Key, Value>;

    bool Contains(const Key& key) const { return m_places.contains(key); }
    const Value* Find(const Key& key) const
    {
        const auto place = m_places.find(key);
        return place == m_places.end() ? nullptr : &m_entries[place->second].second;
    }
    Value* Find(const Key& key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }

    Value& Put(const Key& key, Value value)
    {
        const auto [place, isNew] = m_places.try_emplace(key, m_entries.size());
        if (isNew)
            return m_entries.emplace_back(key, std::move(value)).second;
        return m_entries[place->second].second = std::move(value);
    }
    // The value keeps its place. Another one that had the new key goes.
    void Rename(const Key& from, const Key& to)
    {
        if (from == to || !Contains(from))
            return;
        Erase(to);
        const size_t place = m_places.at(from);
        m_places.erase(m_places.find(from)); // `from` may be the entry's own key
        m_entries[place].first = to;
        m_places[m_entries[place].first] = place;
    }
    bool Erase(const Key& key)
    {
        const auto found = m_places.find(key);
        if (found == m_places.end())
            return false;
        const size_t place = found->second;
        m_places.erase(found);
        m_entries.erase(m_entries.begin() + ptrdiff_t(place)); // `key` may have been in it
        for (size_t i = place; i < m_entries.size(); ++i)
            m_places[m_entries[i].first] = i;
        return true;
    }
    void Clear()
    {
        m_places.clear();
        m_entries.clear();
    }

    size_t Size() const { return m_entries.size(); }
    bool IsEmpty() const { return m_entries.empty(); }
    const std::vector<Entry>& Entries() const { return m_entries; }
    auto begin() const { return m_entries.begin(); }
    auto end() const { return m_entries.end(); }

private:
    std::vector<Entry> m_entries;
    std::unordered_map<Key, size_t> m_places;
};
