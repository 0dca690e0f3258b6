// A group of what the player chose: one record that everyone shares, and its file.
//
//     GameBasicSetting* basic = GameSettingParse::Instance().GetGameBasicSetting();
//     basic->m_BasicSettingData[HURTIMAGE] = false;
//     GameSettingParse::Instance().SaveGameBasicSetting();
//
// Main thread only.
#pragma once

#include "game/base/door.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

class SettingsFile {
public:
    enum class Whose { Area, Role };

    // The file is written once, at the end of the frame. Nothing happens while no record is loaded.
    void Save();
    // The next Get reads the file again, of the role that plays then. What waits to be written is written first.
    void Reset();
    // All that waits for the end of the frame, at once: before the phone may end the program.
    static void WriteChanged();

    const char* Name() const { return m_Name; }
    // Where the file stands: of the role that the record was loaded for.
    std::string Path() const;

    // Lets a cloud device put the choices that its player made elsewhere into a group, once it is loaded.
    static inline Door<void(SettingsFile& group)> TakeFromCloud{"the player's settings on a cloud device"};

protected:
    constexpr SettingsFile(const char* name, const char* desName, Whose whose)
        : m_Name(name), m_DesName(desName), m_Whose(whose)
    {
    }
    SettingsFile(const SettingsFile&) = delete;
    SettingsFile& operator=(const SettingsFile&) = delete;

    // From here on the file is that of the role that plays. False without one, for settings that each role has its own
    // of.
    bool ChooseRole();
    // On a cloud device only.
    void ApplyCloud();

    virtual bool IsLoaded() const = 0;
    virtual void Forget() = 0;
    virtual std::string Text() const = 0;

    const char* const m_Name;
    const char* const m_DesName; // for people

private:
    void Write();

    const Whose m_Whose;
    bool m_HasChanged = false;
    uint64_t m_Role = 0;
};

template <class Record>
class SettingsGroup : public SettingsFile {
public:
    // None while no role plays, for settings that each role has its own of.
    Record* Get() { return m_Loaded ? m_Loaded : Load(); }

protected:
    using SettingsFile::SettingsFile;

    // Ends with Keep, or answers none.
    virtual Record* Load() = 0;
    // The file's record. False when there is none; what it was stays then.
    bool ReadFile(Record& record) const;
    Record* Keep(Record record);
    // The same, and on a cloud device with what its player chose elsewhere.
    Record* KeepWithCloud(Record record)
    {
        Record* kept = Keep(std::move(record));
        ApplyCloud();
        return kept;
    }

    bool IsLoaded() const override { return m_Loaded; }
    void Forget() override { m_Loaded = nullptr; }
    std::string Text() const override;

    Record* m_Loaded = nullptr;

private:
    Record* m_Record = nullptr; // made once: whoever kept a pointer sees the next role's
};
