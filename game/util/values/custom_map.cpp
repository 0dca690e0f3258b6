#include "game/util/values/custom_map.h"

namespace {

std::string_view ReadText(BinaryReader& reader)
{
    return reader.Bytes(reader.Count(1));
}

void WriteText(BinaryWriter& writer, std::string_view text)
{
    writer.Write(int32_t(text.size()));
    writer.Bytes(text);
}

void ReadValue(BinaryReader& reader, int32_t& value)
{
    value = reader.Read<int32_t>();
}

void ReadValue(BinaryReader& reader, std::string& value)
{
    value = ReadText(reader);
}

void WriteValue(BinaryWriter& writer, int32_t value)
{
    writer.Write(value);
}

void WriteValue(BinaryWriter& writer, const std::string& value)
{
    WriteText(writer, value);
}

template <class Value>
bool ReadEntries(BinaryReader& reader, KeyedRows<std::string, Value>& map)
{
    for (int left = reader.Read<uint16_t>(); left > 0; --left) {
        std::string key(ReadText(reader));
        Value value{};
        ReadValue(reader, value);
        if (reader.Failed() || map.Find(key))
            return false;
        map.Put(key, std::move(value));
    }
    return !reader.Failed();
}

template <class Value>
void WriteEntries(BinaryWriter& writer, const KeyedRows<std::string, Value>& map)
{
    writer.Write(uint16_t(map.size()));
    for (const auto& [key, value] : map) {
        WriteText(writer, key);
        WriteValue(writer, value);
    }
}

} // namespace

void CustomMap::Clear()
{
    m_IntMap.clear();
    m_StrMap.clear();
}

bool CustomMap::GetInt(std::string_view key, int32_t& value) const
{
    const int32_t* const found = m_IntMap.Find(key);
    if (found)
        value = *found;
    return found;
}

int32_t CustomMap::GetInt(std::string_view key) const
{
    int32_t value = 0;
    GetInt(key, value);
    return value;
}

bool CustomMap::GetStr(std::string_view key, std::string& value) const
{
    const std::string* const found = m_StrMap.Find(key);
    if (found)
        value = *found;
    return found;
}

std::string CustomMap::GetStr(std::string_view key) const
{
    std::string value;
    GetStr(key, value);
    return value;
}

void CustomMap::Merge(const CustomMap& other)
{
    for (const auto& [key, value] : other.m_IntMap)
        m_IntMap.Put(key, value);
    for (const auto& [key, value] : other.m_StrMap)
        m_StrMap.Put(key, value);
}

bool CustomMap::ToStream(std::string& bytes) const
{
    bytes.clear();
    if (m_IntMap.empty() && m_StrMap.empty())
        return true;
    BinaryWriter writer;
    WriteEntries(writer, m_IntMap);
    WriteEntries(writer, m_StrMap);
    bool fits = m_IntMap.size() <= 0xFFFF && m_StrMap.size() <= 0xFFFF && writer.bytes.size() <= 0xFFFF;
    if (fits)
        bytes = std::move(writer.bytes);
    return fits;
}

bool CustomMap::FromStream(std::string_view bytes)
{
    Clear();
    BinaryReader reader(bytes);
    return bytes.empty() || (ReadEntries(reader, m_IntMap) && ReadEntries(reader, m_StrMap));
}
