// What the sample world remembers when its server starts anew: records of any type, each with an owner, in a database
// file that has them as texts. People may read and change it while no server runs.
//
//     Purse& purse = kept.Of<Purse>("1001");
//     purse.gold += 5; // that's all
#pragma once

#include "game/protocol/codec.h"
#include "sample/server/world_store.h"

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

namespace sample {

class KeptRecords {
public:
    // Without a file everything is forgotten at the end. Throws when the file can't be read or understood.
    explicit KeptRecords(const std::string& file = {});
    ~KeptRecords();

    // Made blank when the owner has none. Stays where it is; don't keep it over a poll, or changes may not be saved.
    template <protocol::Declared T>
    T& Of(std::string_view owner)
    {
        return *static_cast<T*>(Find(T::kLayout, owner));
    }

    // Those of all owners.
    template <protocol::Declared T, class Function>
    void ForEach(Function function)
    {
        const std::string_view type = T::kLayout.name;
        for (auto entry = m_entries.lower_bound({type, ""}); entry != m_entries.end() && entry->first.first == type;
             ++entry) {
            entry->second.isTouched = true;
            function(entry->first.second, *entry->second.record.template As<T>());
        }
    }

    // Who the people are, for identities.h: kept in the same file, unless they are the portal's too.
    const std::shared_ptr<WorldStore>& World() const { return m_world; }
    void Join(std::shared_ptr<WorldStore> world) { m_world = std::move(world); }

    // Writes what has changed since.
    void Save();

private:
    using Key = std::pair<std::string_view, std::string>; // the type and the owner
    struct Entry {
        protocol::AnyMessage record;
        std::string saved; // as it stands in the file
        bool isTouched = false;
    };

    void* Find(const protocol::Layout& layout, std::string_view owner);

    Database m_file;
    std::shared_ptr<WorldStore> m_world;
    std::map<Key, Entry> m_entries;
};

} // namespace sample
