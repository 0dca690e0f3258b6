#include "sample/server/world_store.h"

#include <sqlite3.h>

#include <stdexcept>

namespace sample {
namespace {

constexpr int PatienceMs = 5000; // while another server writes

constexpr auto Nothing = [](sqlite3_stmt*) {};

std::string Column(sqlite3_stmt* row, int column)
{
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(row, column));
    return text ? std::string(text, size_t(sqlite3_column_bytes(row, column))) : std::string();
}

} // namespace

WorldStore::WorldStore(const std::string& file) : m_file(nullptr, sqlite3_close)
{
    sqlite3* opened = nullptr;
    const int result = sqlite3_open(file.empty() ? ":memory:" : file.c_str(), &opened);
    m_file.reset(opened);
    if (result != SQLITE_OK)
        throw std::runtime_error(file + " can't be used: " + sqlite3_errstr(result));
    sqlite3_busy_timeout(opened, PatienceMs);
    Run("CREATE TABLE IF NOT EXISTS records (kind TEXT, owner TEXT, key TEXT, record TEXT, UNIQUE (kind, owner, key))",
        {}, Nothing);
}

template <class Row>
void WorldStore::Run(const char* sql, std::initializer_list<std::string_view> values, Row row) const
{
    sqlite3_stmt* prepared = nullptr;
    int result = sqlite3_prepare_v2(m_file.get(), sql, -1, &prepared, nullptr);
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> statement(prepared, sqlite3_finalize);
    int place = 0;
    for (const std::string_view value : values)
        sqlite3_bind_text(prepared, ++place, value.data() ? value.data() : "", int(value.size()), SQLITE_TRANSIENT);
    while (result == SQLITE_OK || result == SQLITE_ROW) {
        result = sqlite3_step(prepared);
        if (result == SQLITE_ROW)
            row(prepared);
    }
    if (result != SQLITE_DONE)
        throw std::runtime_error(std::string("the sample world's file: ") + sqlite3_errmsg(m_file.get()));
}

nlohmann::json WorldStore::Get(std::string_view kind, std::string_view owner, std::string_view key) const
{
    nlohmann::json record;
    Run("SELECT record FROM records WHERE kind = ? AND owner = ? AND key = ?", {kind, owner, key},
        [&](sqlite3_stmt* row) { record = nlohmann::json::parse(Column(row, 0)); });
    return record;
}

std::vector<std::pair<std::string, nlohmann::json>> WorldStore::All(std::string_view kind, std::string_view owner) const
{
    std::vector<std::pair<std::string, nlohmann::json>> records;
    Run("SELECT key, record FROM records WHERE kind = ? AND owner = ? ORDER BY rowid", {kind, owner},
        [&](sqlite3_stmt* row) { records.emplace_back(Column(row, 0), nlohmann::json::parse(Column(row, 1))); });
    return records;
}

void WorldStore::Put(std::string_view kind, std::string_view owner, std::string_view key, const nlohmann::json& record)
{
    Run("INSERT INTO records VALUES (?, ?, ?, ?) ON CONFLICT (kind, owner, key) DO UPDATE SET record = excluded.record",
        {kind, owner, key, record.dump()}, Nothing);
}

void WorldStore::Remove(std::string_view kind, std::string_view owner, std::string_view key)
{
    Run("DELETE FROM records WHERE kind = ? AND owner = ? AND key = ?", {kind, owner, key}, Nothing);
}

void WorldStore::RemoveAll(std::string_view kind, std::string_view owner)
{
    Run("DELETE FROM records WHERE kind = ? AND owner = ?", {kind, owner}, Nothing);
}

} // namespace sample
