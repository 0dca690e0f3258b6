#include "sample/server/world_store.h"

namespace sample {

WorldStore::WorldStore(const std::string& file) : m_file(file)
{
    m_file.Run("CREATE TABLE IF NOT EXISTS records "
               "(kind TEXT, owner TEXT, key TEXT, record TEXT, UNIQUE (kind, owner, key))");
}

nlohmann::json WorldStore::Get(std::string_view kind, std::string_view owner, std::string_view key) const
{
    nlohmann::json record;
    m_file.Run("SELECT record FROM records WHERE kind = ? AND owner = ? AND key = ?", {kind, owner, key},
               [&](const Database::Row& row) { record = nlohmann::json::parse(row[0]); });
    return record;
}

std::vector<std::pair<std::string, nlohmann::json>> WorldStore::All(std::string_view kind, std::string_view owner) const
{
    std::vector<std::pair<std::string, nlohmann::json>> records;
    m_file.Run("SELECT key, record FROM records WHERE kind = ? AND owner = ? ORDER BY rowid", {kind, owner},
               [&](const Database::Row& row) { records.emplace_back(row[0], nlohmann::json::parse(row[1])); });
    return records;
}

void WorldStore::Put(std::string_view kind, std::string_view owner, std::string_view key, const nlohmann::json& record)
{
    const std::string text =
        record.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace); // people write anything
    m_file.Run(
        "INSERT INTO records VALUES (?, ?, ?, ?) ON CONFLICT (kind, owner, key) DO UPDATE SET record = excluded.record",
        {kind, owner, key, text});
}

void WorldStore::Remove(std::string_view kind, std::string_view owner, std::string_view key)
{
    m_file.Run("DELETE FROM records WHERE kind = ? AND owner = ? AND key = ?", {kind, owner, key});
}

void WorldStore::RemoveAll(std::string_view kind, std::string_view owner)
{
    m_file.Run("DELETE FROM records WHERE kind = ? AND owner = ?", {kind, owner});
}

} // namespace sample
