// Numbers and texts that scripts keep for a role, by keys of their own.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>

class PlayerSelfCustomData {
public:
    static PlayerSelfCustomData& Own(); // of the role that plays

    // Another role starts without the values of the last one. What the file has takes the place of values with the same
    // key; then the scripts are told.
    void Load(uint64_t role);
    // Under the role that was loaded last.
    void Save() const;

    bool GetINTData(std::string_view key, int32_t& value) const;
    bool GetStringData(std::string_view key, std::string& value) const;
    void SetINTData(std::string_view key, int32_t value) { m_IntData.insert_or_assign(std::string(key), value); }
    void SetStringData(std::string_view key, std::string_view value)
    {
        m_StringData.insert_or_assign(std::string(key), std::string(value));
    }
    const std::map<std::string, int32_t, std::less<>>& GetIntData() const { return m_IntData; }
    const std::map<std::string, std::string, std::less<>>& GetStringData() const { return m_StringData; }

private:
    uint64_t m_Role = 0;
    std::map<std::string, int32_t, std::less<>> m_IntData;
    std::map<std::string, std::string, std::less<>> m_StringData;
};
