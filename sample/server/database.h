// One SQLite file of the sample world, which several servers may use at once.
//
//     file.Run("SELECT record FROM records WHERE kind = ?", {"bank"}, [](const Database::Row& row) { use(row[0]); });
#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

struct sqlite3;
struct sqlite3_stmt;

namespace sample {

class Database {
public:
    // Without a file everything is forgotten at the end. Throws std::runtime_error when the file can't be used.
    explicit Database(const std::string& file);

    class Row {
    public:
        std::string operator[](int column) const;

    private:
        friend Database;
        explicit Row(sqlite3_stmt* row) : m_row(row) {}
        sqlite3_stmt* m_row;
    };
    // Throws std::runtime_error when it fails.
    void Run(const char* sql, std::initializer_list<std::string_view> values = {},
             const std::function<void(const Row&)>& row = {}) const;
    // Keeps either all that it changes or nothing, also when it throws or the server is killed in the middle. One
    // within another is a part of it.
    void Together(const std::function<void()>& change) const;

private:
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> m_file;
    mutable std::recursive_mutex m_lock; // another thread's change is no part of this one's
};

} // namespace sample
