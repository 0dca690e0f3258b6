// The rows of the data tables, each declared once as its list of columns:
//
//     TABLE_ROW(MapDB, (u16,Id)(text,KeyName)(flag,Dark)(u8,Scale,100))
//
// becomes a plain struct with one member for each column, and its fields follow from the list: column names are
// exactly the members' names. A type is u8 … i64, text, or flag, which is a byte that scripts see as a truth value.
// The third item is what an XML row without the column has, `strict` when an unreadable value is an error of its row,
// or `hidden` for a column that scripts don't see.
//
// How to add a table, say that of ships:
//   1. ship_tables.h lists the row, with `// clang-format off` in front, and declares the table's class.
//   2. ship_tables.cpp includes row_fields.h and then its header, which defines the fields, and says
//      TABLE_INSTANCE(ShipDBMgr, "db/ship.xml", "船表"). Headers with rows of other tables stand in front of
//      row_fields.h there.
//   3. Its line in game/data/table_lists.cpp loads it at the start.
#pragma once

#include "game/util/tables/data_pools.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>

namespace table_types {
using u8 = uint8_t;
using i8 = int8_t;
using u16 = uint16_t;
using i16 = int16_t;
using u32 = uint32_t;
using i32 = int32_t;
using u64 = uint64_t;
using i64 = int64_t;
using text = std::string;
using flag = uint8_t;
} // namespace table_types

// Two macros that call each other walk the list; the last call stands alone and is pasted away.
#define ROW_CLOSE(...) ROW_PASTE(__VA_ARGS__)
#define ROW_PASTE(...) __VA_ARGS__##_END
#define ROW_MEMBER_A(type, name, ...)                                                                                  \
    table_types::type name{};                                                                                          \
    ROW_MEMBER_B
#define ROW_MEMBER_B(type, name, ...)                                                                                  \
    table_types::type name{};                                                                                          \
    ROW_MEMBER_A
#define ROW_MEMBER_A_END
#define ROW_MEMBER_B_END

#define ROW_STRUCT(Name, ...)                                                                                          \
    struct Name {                                                                                                      \
        ROW_CLOSE(ROW_MEMBER_A __VA_ARGS__)                                                                            \
        static const RecordType& Layout();                                                                             \
    };
#define TABLE_ROW(Name, ...) ROW_STRUCT(Name, __VA_ARGS__)

// A table of the folder "db": any kind of pool with its file and its name for people.
template <class Pool>
class DbTable : public Pool {
public:
    DbTable(const char* path, const char* desName, const char* rows = "root/content")
        : m_path(path), m_desName(desName), m_rows(rows)
    {
    }
    std::string Path() const override { return m_path; }
    std::string DesName() const override { return m_desName; }
    std::string ItemName() const override { return m_rows; }
    PathType CfgPathType() const override { return PathType::DB; }

private:
    const char *m_path, *m_desName, *m_rows;
};

// The key columns, from which everything else follows: KeyedTable<&ItemDB::Id>.
template <auto Column>
class KeyedTable;
template <class Row, class Key, Key Row::* Column>
class KeyedTable<Column> : public DbTable<MapDataPool<Key, Row>> {
public:
    using DbTable<MapDataPool<Key, Row>>::DbTable;
    using Base = KeyedTable;
    Key GetKey(const Row& row) const override { return row.*Column; }
};

template <auto Column1, auto Column2>
class TwoKeyTable;
template <class Row, class Key1, class Key2, Key1 Row::* Column1, Key2 Row::* Column2>
class TwoKeyTable<Column1, Column2> : public DbTable<MapDataPoolEx<Key1, Key2, Row>> {
public:
    using DbTable<MapDataPoolEx<Key1, Key2, Row>>::DbTable;
    using Base = TwoKeyTable;
    Key1 GetKey1(const Row& row) const override { return row.*Column1; }
    Key2 GetKey2(const Row& row) const override { return row.*Column2; }
};

template <class Row>
class ListTable : public DbTable<ListDataPool<Row>> {
public:
    using DbTable<ListDataPool<Row>>::DbTable;
    using Base = ListTable;
};

// A table whose rows have a key name beside their key. Of several rows with one name the first answers.
template <auto Column>
class NamedTable;
template <class Row, class Key, Key Row::* Column>
class NamedTable<Column> : public KeyedTable<Column> {
public:
    using KeyedTable<Column>::KeyedTable;
    using Base = NamedTable;

    Row* GetByKeyName(std::string_view keyName) const
    {
        if (m_indexed != this->m_Data.size()) { // rows were added since
            m_names.clear();
            for (const auto& [key, row] : this->m_Data)
                m_names.try_emplace(row->KeyName, row);
            m_indexed = this->m_Data.size();
        }
        const auto found = m_names.find(keyName);
        return found == m_names.end() ? nullptr : found->second;
    }
    void Clear() override
    {
        KeyedTable<Column>::Clear();
        m_indexed = 0;
        m_names.clear();
    }

private:
    mutable std::unordered_map<std::string_view, Row*> m_names; // the texts are the rows' own
    mutable size_t m_indexed = 0;
};

// A list of rows with an index from a text column to all rows of that text, in the order of the file.
template <class Row, std::string Row::* Column>
class GroupedTable : public ListTable<Row> {
public:
    using ListTable<Row>::ListTable;
    using Base = GroupedTable;

    // None when no row has it.
    const std::vector<Row*>* Get(std::string_view text) const { return m_groups.Find(text); }
    void OnItemLoadDone(Row& row) override
    {
        if (std::vector<Row*>* group = m_groups.Find(row.*Column))
            group->push_back(&row);
        else
            m_groups.Put(row.*Column, {&row});
    }
    void Clear() override
    {
        ListTable<Row>::Clear();
        m_groups.clear();
    }

private:
    KeyedRows<std::string, std::vector<Row*>> m_groups;
};
