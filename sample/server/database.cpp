#include "sample/server/database.h"

#include <sqlite3.h>

#include <stdexcept>

namespace sample {
namespace {

constexpr int kPatienceMs = 5000; // while another server writes

} // namespace

std::string Database::Row::operator[](int column) const
{
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(m_row, column));
    return text ? std::string(text, size_t(sqlite3_column_bytes(m_row, column))) : std::string();
}

Database::Database(const std::string& file) : m_file(nullptr, sqlite3_close)
{
    sqlite3* opened = nullptr;
    const int result = sqlite3_open(file.empty() ? ":memory:" : file.c_str(), &opened);
    m_file.reset(opened);
    if (result != SQLITE_OK)
        throw std::runtime_error(file + " can't be used: " + sqlite3_errstr(result));
    // SQLite's own way looks only every 100 ms: whoever waits beside a crowd would never find the file free.
    sqlite3_busy_handler(
        opened, [](void*, int tries) { return int(tries < kPatienceMs && sqlite3_sleep(1)); }, nullptr);
    Run("PRAGMA journal_mode = WAL"); // who reads waits for nobody
}

void Database::Run(const char* sql, std::initializer_list<std::string_view> values,
                   const std::function<void(const Row&)>& row) const
{
    const std::lock_guard guard(m_lock);
    sqlite3_stmt* prepared = nullptr;
    int result = sqlite3_prepare_v2(m_file.get(), sql, -1, &prepared, nullptr);
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> statement(prepared, sqlite3_finalize);
    int place = 0;
    for (const std::string_view value : values)
        sqlite3_bind_text(prepared, ++place, value.data() ? value.data() : "", int(value.size()), SQLITE_TRANSIENT);
    while (result == SQLITE_OK || result == SQLITE_ROW) {
        result = sqlite3_step(prepared);
        if (result == SQLITE_ROW && row)
            row(Row(prepared));
    }
    if (result != SQLITE_DONE)
        throw std::runtime_error(std::string("the sample world's file ") + sqlite3_db_filename(m_file.get(), "main") +
                                 ": " + sqlite3_errmsg(m_file.get()));
}

void Database::Together(const std::function<void()>& change) const
{
    const std::lock_guard guard(m_lock);
    if (!sqlite3_get_autocommit(m_file.get()))
        return change();
    Run("BEGIN IMMEDIATE");
    try {
        change();
        Run("COMMIT");
    } catch (...) {
        sqlite3_exec(m_file.get(), "ROLLBACK", nullptr, nullptr, nullptr); // a full disk has done so already
        throw;
    }
}

} // namespace sample
