// How settings are read and written: as tables of one row. Only for the sources that define a group.
#pragma once

#include "game/settings/settings_group.h"
#include "game/util/tables/data_pools.h"

template <class Record>
class SettingPool : public ListDataPool<Record> {
public:
    // The texts are kept as pointers, not copied, so they must outlive the pool, as string
    // literals do.
    SettingPool(const char* name, const char* desName, PathType type, const char* rows = "root/class")
        : m_name(name), m_desName(desName), m_type(type), m_rows(rows)
    {
    }
    std::string Path() const override { return m_name; }
    std::string DesName() const override { return m_desName; }
    std::string ItemName() const override { return m_rows; }
    PathType CfgPathType() const override { return m_type; }

private:
    const char *m_name, *m_desName;
    PathType m_type;
    const char* m_rows;
};

template <class Record>
bool SettingsGroup<Record>::ReadFile(Record& record) const
{
    SettingPool<Record> file(m_Name, m_DesName, PathType::Config);
    if (!file.ReadOwnFile(Path()))
        return false;
    // The row is moved out because the table lives only for this call. On the failure above, the
    // caller's record stays untouched.
    record = std::move(*file.Get(0));
    return true;
}

template <class Record>
Record* SettingsGroup<Record>::Keep(Record record)
{
    // Forget clears only m_Loaded, so the next role's values are put into the same object and
    // pointers to it stay valid.
    if (!m_Record)
        m_Record = new Record;
    *m_Record = std::move(record);
    return m_Loaded = m_Record;
}

template <class Record>
std::string SettingsGroup<Record>::Text() const
{
    // The record is written as the single row of a table, the same form from which ReadFile takes
    // row 0.
    SettingPool<Record> file(m_Name, m_DesName, PathType::Config);
    file.Add(*m_Loaded);
    return file.XmlText();
}
