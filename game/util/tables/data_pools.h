// The three kinds of configuration tables. A table is a class that names its file and, when keyed, says how a row
// yields its key:
//
//     class ItemDBMgr : public MapDataPool<uint16_t, ItemDB> {
//     public:
//         static ItemDBMgr& Instance(); // POOL_INSTANCE(ItemDBMgr) in the source
//         std::string Path() const override { return "db/item.xml"; }
//         std::string DesName() const override { return "道具表"; }
//         PathType CfgPathType() const override { return PathType::DB; }
//         uint16_t GetKey(const ItemDB& row) const override { return row.ID; }
//     };
//
// Rows live until the program ends, also those that a reload replaced: a pointer to a row may be kept, it only grows
// old. Look-ups are for the main thread. `Data` walks in the order of loading.
#pragma once

#include "game/util/tables/idata_pool.h"
#include "game/util/values/keyed_rows.h"
#include "game/util/values/record.h"

#include "game/base/debug.h"

#include <iterator>
#include <optional>
#include <type_traits>

// One for the process, never freed.
template <class Pool>
Pool& PoolInstance()
{
    static Pool* pool = new Pool;
    return *pool;
}

// Who makes a pool compiles all that it can do, a second for each: so `Instance` and constructors stand in a source.
#define POOL_INSTANCE(Pool)                                                                                            \
    Pool& Pool::Instance()                                                                                             \
    {                                                                                                                  \
        return PoolInstance<Pool>();                                                                                   \
    }

// What the three kinds share: memory of rows.
template <class Record>
class RowPool : public IDataPool {
public:
    // A row of the pool's own, not yet under any key.
    Record* New(Record row)
        requires std::copy_constructible<Record>
    {
        if constexpr (kManyTypes)
            return m_rows.emplace_back(std::make_unique<Record>(std::move(row))).get();
        else
            return &Chunk(m_rows, 1).emplace_back(std::move(row));
    }

    // Why a row that could be read must not be used; empty when it may. Refused rows are logged and left out. Asked on
    // the reader thread.
    virtual std::string Refuse(const Record&) const { return {}; }

protected:
    // Rows of several types stand alone; others side by side, in chunks that never move.
    static constexpr bool kManyTypes = std::is_polymorphic_v<Record>;
    using Store =
        std::conditional_t<kManyTypes, std::vector<std::unique_ptr<Record>>, std::vector<std::vector<Record>>>;

    static std::vector<Record>& Chunk(Store& rows, size_t more)
        requires(!kManyTypes)
    {
        if (rows.empty() || rows.back().size() == rows.back().capacity()) {
            size_t last = rows.empty() ? 0 : rows.back().capacity();
            rows.emplace_back().reserve(std::max(more, std::clamp<size_t>(last * 2, 4, 4096)));
        }
        return rows.back();
    }

    struct Generation : PoolGeneration {
        Store rows;
        Record* last = nullptr;

        void Reserve(size_t count) override
        {
            if constexpr (kManyTypes)
                rows.reserve(count);
            else if (count)
                Chunk(rows, count);
        }
        void* NewRow([[maybe_unused]] const RecordType& type) override
        {
            if constexpr (kManyTypes)
                last = rows.emplace_back(static_cast<Record*>(type.Make())).get();
            else
                last = &Chunk(rows, 1).emplace_back();
            return last;
        }
        void DropRow() override
        {
            if constexpr (kManyTypes)
                rows.pop_back();
            else
                rows.back().pop_back();
        }
    };

    const RecordType& RowType() const override { return Record::Layout(); }

    static std::string TextOf(const Record& row) { return TypeOfRow(row).ToString(&row); }
    static const RecordType& TypeOfRow(const Record& row)
    {
        if constexpr (kManyTypes)
            return row.RealLayout();
        else
            return Record::Layout();
    }
    static Row RowOf(const Record* row) { return {&TypeOfRow(*row), row}; }

    // Keeps the rows of a generation and calls `done` for each, in file order.
    template <class Done>
    void Keep(Generation& generation, Done done)
    {
        size_t before = m_rows.size();
        m_rows.insert(m_rows.end(), std::make_move_iterator(generation.rows.begin()),
                      std::make_move_iterator(generation.rows.end()));
        std::vector<Record*> read; // `done` may add rows of its own, which aren't the file's
        for (size_t i = before; i < m_rows.size(); ++i)
            if constexpr (kManyTypes)
                read.push_back(m_rows[i].get());
            else
                for (Record& row : m_rows[i])
                    read.push_back(&row);
        for (Record* row : read)
            done(*row);
    }

private:
    Store m_rows;
};

// Rows by one key. Of two rows with the same key the later one stays.
template <class Key, class Record>
class MapDataPool : public RowPool<Record> {
public:
    using Map = KeyedRows<Key, Record*>;

    const Map& Data() const { return m_Data; }
    int Count() const override { return int(m_Data.size()); }

    template <class Wanted>
    Record* Get(const Wanted& key) const
    {
        Record* const* found = m_Data.Find(key);
        return found ? *found : nullptr;
    }
    template <class Wanted>
    bool Has(const Wanted& key) const
    {
        return m_Data.Find(key) != nullptr;
    }
    template <class Wanted>
    bool TryGetValue(const Wanted& key, Record*& row) const
    {
        row = Get(key);
        return row != nullptr;
    }
    // False when the key was there; the new row has taken its place.
    bool Add(const Key& key, Record* row) { return m_Data.Put(key, row); }
    bool Add(const Key& key, Record row)
        requires std::copy_constructible<Record>
    {
        return Add(key, this->New(std::move(row)));
    }
    virtual bool Remove(const Key& key) { return m_Data.Remove(key); }
    void Clear() override { m_Data.clear(); }

    // Asked on the reader thread.
    virtual Key GetKey(const Record&) const { return Key{}; }
    // All keys of a row that has several; GetKey isn't asked then.
    virtual std::optional<std::vector<Key>> GetKeys(const Record&) const { return std::nullopt; }
    // Main thread, once for each row of a file, after all of them are in.
    virtual void OnItemLoadDone(Record&) {}

protected:
    struct Generation : RowPool<Record>::Generation {
        explicit Generation(const MapDataPool& owner) : pool(owner) {}
        const MapDataPool& pool;
        Map data;

        void Reserve(size_t count) override
        {
            RowPool<Record>::Generation::Reserve(count);
            data.reserve(count);
        }
        std::string StoreRow() override
        {
            std::string repeated = pool.Refuse(*this->last);
            if (!repeated.empty()) {
                this->DropRow();
                return repeated;
            }
            auto put = [&](const Key& key) {
                if (!data.Put(key, this->last))
                    repeated += fmt::format("{}Key {} is already exist! by {}", repeated.empty() ? "" : "\n", key,
                                            RowPool<Record>::TextOf(*this->last));
            };
            if (std::optional<std::vector<Key>> keys = pool.GetKeys(*this->last))
                std::for_each(keys->begin(), keys->end(), put);
            else
                put(pool.GetKey(*this->last));
            return repeated;
        }
    };
    std::unique_ptr<PoolGeneration> NewGeneration() const override { return std::make_unique<Generation>(*this); }
    void Adopt(PoolGeneration& read) override
    {
        Generation& rows = static_cast<Generation&>(read);
        if (m_Data.empty())
            m_Data = std::move(rows.data);
        else
            for (const auto& [key, row] : rows.data)
                if (!m_Data.Put(key, row))
                    CDebug::Log("Key {} is already exist! by {}", key, this->TextOf(*row));
        this->Keep(rows, [this](Record& row) { OnItemLoadDone(row); });
    }
    std::vector<IDataPool::Row> Rows() const override
    {
        std::vector<IDataPool::Row> rows;
        for (const auto& [key, row] : m_Data)
            rows.push_back(this->RowOf(row));
        return rows;
    }

    Map m_Data;
};

// Rows by two keys. Of two rows with the same pair the earlier one stays.
template <class Key1, class Key2, class Record>
class MapDataPoolEx : public RowPool<Record> {
public:
    using Inner = KeyedRows<Key2, Record*>;
    using Map = KeyedRows<Key1, Inner>;

    const Map& Data() const { return m_Data; }
    // First keys, not rows.
    int Count() const override { return int(m_Data.size()); }

    template <class Wanted>
    const Inner* Get(const Wanted& key1) const
    {
        return m_Data.Find(key1);
    }
    template <class Wanted1, class Wanted2>
    Record* Get(const Wanted1& key1, const Wanted2& key2) const
    {
        const Inner* inner = m_Data.Find(key1);
        Record* const* found = inner ? inner->Find(key2) : nullptr;
        return found ? *found : nullptr;
    }
    template <class Wanted>
    bool Has(const Wanted& key1) const
    {
        return Get(key1) != nullptr;
    }
    template <class Wanted1, class Wanted2>
    bool Has(const Wanted1& key1, const Wanted2& key2) const
    {
        return Get(key1, key2) != nullptr;
    }
    template <class Wanted>
    bool TryGetValues(const Wanted& key1, const Inner*& rows) const
    {
        rows = Get(key1);
        return rows != nullptr;
    }
    template <class Wanted1, class Wanted2>
    bool TryGetValue(const Wanted1& key1, const Wanted2& key2, Record*& row) const
    {
        row = Get(key1, key2);
        return row != nullptr;
    }
    // False when the pair is there; nothing changes then.
    bool Add(const Key1& key1, const Key2& key2, Record* row) { return Put(m_Data, key1, key2, row); }
    bool Add(const Key1& key1, const Key2& key2, Record row)
        requires std::copy_constructible<Record>
    {
        return !Has(key1, key2) && Add(key1, key2, this->New(std::move(row)));
    }
    virtual bool Remove(const Key1& key1, const Key2& key2)
    {
        Inner* inner = m_Data.Find(key1);
        return inner && inner->Remove(key2);
    }
    void Clear() override { m_Data.clear(); }

    // As in MapDataPool.
    virtual Key1 GetKey1(const Record&) const { return Key1{}; }
    virtual Key2 GetKey2(const Record&) const { return Key2{}; }
    // Side by side: the first of one belongs to the first of the other. Used when both answer.
    virtual std::optional<std::vector<Key1>> GetKeys1(const Record&) const { return std::nullopt; }
    virtual std::optional<std::vector<Key2>> GetKeys2(const Record&) const { return std::nullopt; }
    virtual void OnItemLoadDone(Record&) {}

protected:
    static bool Put(Map& data, const Key1& key1, const Key2& key2, Record* row)
    {
        Inner* inner = data.Find(key1);
        if (!inner) {
            data.Put(key1, Inner{});
            inner = data.Find(key1);
        }
        if (inner->Find(key2))
            return false;
        return inner->Put(key2, row);
    }

    struct Generation : RowPool<Record>::Generation {
        explicit Generation(const MapDataPoolEx& owner) : pool(owner) {}
        const MapDataPoolEx& pool;
        Map data;

        std::string StoreRow() override
        {
            const Record& row = *this->last;
            if (std::string refused = pool.Refuse(row); !refused.empty()) {
                this->DropRow();
                return refused;
            }
            std::optional<std::vector<Key1>> keys1 = pool.GetKeys1(row);
            std::optional<std::vector<Key2>> keys2 = pool.GetKeys2(row);
            if (!keys1 || !keys2) {
                Key1 key1 = pool.GetKey1(row);
                Key2 key2 = pool.GetKey2(row);
                if (Put(data, key1, key2, this->last))
                    return {};
                return fmt::format("{}  :  Key {} {} is already exist! by {}", pool.Path(), key1, key2,
                                   RowPool<Record>::TextOf(row));
            }
            if (keys1->size() != keys2->size()) {
                std::string error = "Keys error! by " + RowPool<Record>::TextOf(row);
                this->DropRow();
                return error;
            }
            std::string repeated;
            for (size_t i = 0; i < keys1->size(); ++i)
                if (!Put(data, (*keys1)[i], (*keys2)[i], this->last))
                    repeated += fmt::format("{}Key {} {} is already exist! by {}", repeated.empty() ? "" : "\n",
                                            (*keys1)[i], (*keys2)[i], RowPool<Record>::TextOf(row));
            return repeated;
        }
    };
    std::unique_ptr<PoolGeneration> NewGeneration() const override { return std::make_unique<Generation>(*this); }
    void Adopt(PoolGeneration& read) override
    {
        Generation& rows = static_cast<Generation&>(read);
        if (m_Data.empty())
            m_Data = std::move(rows.data);
        else
            for (const auto& [key1, inner] : rows.data)
                for (const auto& [key2, row] : inner)
                    if (!Put(m_Data, key1, key2, row))
                        CDebug::Log("Key {} {} is already exist! by {}", key1, key2, this->TextOf(*row));
        this->Keep(rows, [this](Record& row) { OnItemLoadDone(row); });
    }
    bool BadRowEndsLoad() const override { return true; }
    bool RepeatedKeyIsError() const override { return true; }
    std::vector<IDataPool::Row> Rows() const override
    {
        std::vector<IDataPool::Row> rows;
        for (const auto& [key1, inner] : m_Data)
            for (const auto& [key2, row] : inner)
                rows.push_back(this->RowOf(row));
        return rows;
    }

    Map m_Data;
};

// Rows in file order.
template <class Record>
class ListDataPool : public RowPool<Record> {
public:
    const std::vector<Record*>& Data() const { return m_Data; }
    int Count() const override { return int(m_Data.size()); }

    // None outside the list.
    Record* Get(int index) const { return index >= 0 && index < Count() ? m_Data[size_t(index)] : nullptr; }
    bool Has(const Record* row) const { return std::find(m_Data.begin(), m_Data.end(), row) != m_Data.end(); }
    bool Add(Record* row)
    {
        m_Data.push_back(row);
        return true;
    }
    bool Add(Record row)
        requires std::copy_constructible<Record>
    {
        return Add(this->New(std::move(row)));
    }
    virtual bool Remove(const Record* row)
    {
        auto found = std::find(m_Data.begin(), m_Data.end(), row);
        if (found == m_Data.end())
            return false;
        m_Data.erase(found);
        return true;
    }
    void Clear() override { m_Data.clear(); }

    // As in MapDataPool.
    virtual void OnItemLoadDone(Record&) {}

protected:
    struct Generation : RowPool<Record>::Generation {
        explicit Generation(const ListDataPool& owner) : pool(owner) {}
        const ListDataPool& pool;

        std::string StoreRow() override
        {
            std::string refused = pool.Refuse(*this->last);
            if (!refused.empty())
                this->DropRow();
            return refused;
        }
    };
    std::unique_ptr<PoolGeneration> NewGeneration() const override { return std::make_unique<Generation>(*this); }
    void Adopt(PoolGeneration& read) override
    {
        this->Keep(static_cast<Generation&>(read), [this](Record& row) {
            m_Data.push_back(&row);
            OnItemLoadDone(row);
        });
    }
    std::vector<IDataPool::Row> Rows() const override
    {
        std::vector<IDataPool::Row> rows;
        for (const Record* row : m_Data)
            rows.push_back(this->RowOf(row));
        return rows;
    }

    std::vector<Record*> m_Data;
};
