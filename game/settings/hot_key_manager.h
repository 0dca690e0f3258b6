// Turns keys into texts such as "CTRL + B" and runs what is bound to them: a function of the game, or one of the
// scripts. Main thread only.
#pragma once

#include "game/base/door.h"
#include "game/base/singleton.h"
#include "game/settings/hot_key_setting.h"

#include <functional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

enum class HotKeyType { HotKeyInvalidate, HotKeyNormal, HotKeyTest, HotKeyInternal, HotKeyScript };

struct HotKeyHandleInfo {
    std::string Name; // as in the settings file
    std::function<void(bool isDown)> Handler;
    HotKeyType Type = HotKeyType::HotKeyInvalidate;
    std::string Desc; // for people; of a script's hot key the function that it calls
};

struct HotKeyInfo {
    std::string HotKeyStr; // empty while no key is bound
    HotKeyHandleInfo HandleInfo;
};

class HotKeyManager : public Singleton<HotKeyManager> {
public:
    static inline Door<std::vector<HotKeyHandleInfo>()> Functions{"what the game does at keys"};
    // The game's functions. The keys come from the settings file; false when it can't be used, and no key works then.
    bool LoadConfig(std::span<const HotKeyHandleInfo> functions);
    bool LoadConfig() { return LoadConfig(Functions()); }
    // Binds each of the list to its key. Those that nobody knows are passed over.
    void SetHotkeyByList(const std::vector<HotKeySettingInfo>& list);
    bool SetHotKey(std::string_view name, std::string_view key, std::string_view desc);

    // The game's first, then those of scripts; none when there is no such.
    HotKeyInfo* GetHotKeyByName(std::string_view name);
    HotKeyInfo* GetInfoByHotKeyString(std::string_view key);

    // Each press that no window took goes to the first two in this order, each release to the third. True when a
    // function of the game ran.
    bool OnSysKeyDown(int key);
    bool OnChar(int key);
    void OnSysKeyUp(int key);

    // Of scripts. Another one of the same name moves to the new key.
    void ResigisterScriptHotKey(std::string_view key, std::string_view name, std::string_view function);
    void DelScriptHotKey(std::string_view name);
    void DelAllScriptHotKey() { m_ScriptHotKeyInfo.clear(); }

    // "TAB", "~", "HOME", "END", "A"; empty for keys that can't be bound so.
    static std::string KeyName(int key);
    // "F1" to "F12"; empty for other keys.
    static std::string FunctionKeyName(int key);
    static bool IsControlHeld();
    static bool IsAltHeld();

private:
    std::string Prefix() const;
    bool Run(const std::string& text);

    std::vector<HotKeyInfo> m_HotKeyInfo, m_ScriptHotKeyInfo;
    // Keys that have done their work and wait for their release; and, by its left key, which modifier counts.
    std::set<int> m_Marks;
};
