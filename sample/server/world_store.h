// What the sample world remembers of its people for the portal's backend and for the game's login: JSON records in one
// SQLite file, which several servers may use at once.
//
//     store.Put("follow", "ache", "11", {{"groupName", "浮灯"}});
//     store.All("follow", "ache");
#pragma once

#include "common/json.h"
#include "sample/server/database.h"

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace sample {

class WorldStore {
public:
    // Without a file everything is forgotten at the end. Throws when the file can't be used.
    explicit WorldStore(const std::string& file = {});

    // Null when there is none.
    nlohmann::json Get(std::string_view kind, std::string_view owner, std::string_view key) const;
    // Those of an owner by their keys, in the order in which they came.
    std::vector<std::pair<std::string, nlohmann::json>> All(std::string_view kind, std::string_view owner) const;
    void Put(std::string_view kind, std::string_view owner, std::string_view key, const nlohmann::json& record);
    void Remove(std::string_view kind, std::string_view owner, std::string_view key);
    void RemoveAll(std::string_view kind, std::string_view owner);
    // All that it changes, or nothing.
    void Together(const std::function<void()>& change) { m_file.Together(change); }

private:
    Database m_file;
};

} // namespace sample
