// Named numbers and texts that the server hangs on items, players and monsters. They travel as one block of bytes: a
// 16-bit count of numbers, each as name and value, then the same for texts. Names and texts have 32-bit lengths.
#pragma once

#include "game/util/values/binary.h"
#include "game/util/values/keyed_rows.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

class CustomMap {
public:
    const KeyedRows<std::string, int32_t>& IntMap() const { return m_IntMap; }
    const KeyedRows<std::string, std::string>& StrMap() const { return m_StrMap; }

    void Clear();
    bool Empty() const { return m_IntMap.empty() && m_StrMap.empty(); }

    void SetInt(std::string_view key, int32_t value) { m_IntMap.Put(std::string(key), value); }
    bool GetInt(std::string_view key, int32_t& value) const; // which stays when there is none
    int32_t GetInt(std::string_view key) const;              // 0 when there is none
    bool HasInt(std::string_view key) const { return m_IntMap.Find(key); }
    void SetStr(std::string_view key, std::string_view value) { m_StrMap.Put(std::string(key), std::string(value)); }
    bool GetStr(std::string_view key, std::string& value) const;
    std::string GetStr(std::string_view key) const; // empty when there is none
    bool HasStr(std::string_view key) const { return m_StrMap.Find(key); }

    // Takes over all of the other's entries.
    void Merge(const CustomMap& other);
    void CopyFrom(const CustomMap& other) { *this = other; }

    // The block of bytes. False when it can't be told in 16 bits.
    bool ToStream(std::string& bytes) const;
    // False for a damaged block; what stood before the fault is there.
    bool FromStream(std::string_view bytes);

    // The same with the record of the protocol, which has `num` bytes in `buf`.
    template <class CustomInfo>
    bool Serialize(CustomInfo& info) const
    {
        info.num = 0;
        std::string bytes;
        if (Empty())
            return true;
        if (!ToStream(bytes))
            return false;
        info.buf.assign(bytes.begin(), bytes.end());
        info.num = uint16_t(bytes.size());
        return true;
    }
    template <class CustomInfo>
    bool Deserialize(const CustomInfo& info)
    {
        size_t length = std::min(size_t(info.num), info.buf.size());
        return FromStream({reinterpret_cast<const char*>(info.buf.data()), length}) && length == info.num;
    }

private:
    KeyedRows<std::string, int32_t> m_IntMap;
    KeyedRows<std::string, std::string> m_StrMap;
};
