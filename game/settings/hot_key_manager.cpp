#include "game/settings/hot_key_manager.h"

#include "engine/core/input.h"
#include "game/lua/lua_manager.h"

#include <algorithm>

namespace Key = engine::Key;

namespace {

std::string Upper(std::string_view text)
{
    std::string upper(text);
    std::ranges::transform(upper, upper.begin(), [](char c) { return c >= 'a' && c <= 'z' ? char(c - 32) : c; });
    return upper;
}

bool IsLetter(int key)
{
    return key >= 'a' && key <= 'z';
}

bool IsModifier(int key)
{
    return key >= Key::RightControl && key <= Key::LeftAlt;
}

} // namespace

std::string HotKeyManager::KeyName(int key)
{
    constexpr int kBackQuote = '`', kTilde = '~';
    switch (key) {
    case Key::Tab:
        return "TAB";
    case kBackQuote:
    case kTilde:
        return "~";
    case Key::Home:
        return "HOME";
    case Key::End:
        return "END";
    default:
        return IsLetter(key) ? std::string(1, char(key - 32)) : std::string();
    }
}

std::string HotKeyManager::FunctionKeyName(int key)
{
    return key >= Key::F1 && key < Key::F1 + 12 ? fmt::format("F{}", key - Key::F1 + 1) : std::string();
}

// A chord quicker than a frame is let go before anyone asks.
static bool IsDown(int key)
{
    return engine::Input::IsKeyHeld(key) || engine::Input::IsKeyPressed(key);
}

bool HotKeyManager::IsControlHeld()
{
    return IsDown(Key::LeftControl) || IsDown(Key::RightControl);
}

bool HotKeyManager::IsAltHeld()
{
    return IsDown(Key::LeftAlt) || IsDown(Key::RightAlt);
}

// ---- What is bound

bool HotKeyManager::LoadConfig(std::span<const HotKeyHandleInfo> functions)
{
    m_HotKeyInfo.clear();
    for (const HotKeyHandleInfo& function : functions)
        m_HotKeyInfo.push_back({{}, function});
    if (!HotKeyConfigDataPool::Instance().LoadConfig())
        return false;
    SetHotkeyByList(HotKeyConfigDataPool::Instance().Copies());
    return true;
}

void HotKeyManager::SetHotkeyByList(const std::vector<HotKeySettingInfo>& list)
{
    for (const HotKeySettingInfo& row : list)
        SetHotKey(row.Name, row.HotKeyStr, row.Desc);
}

bool HotKeyManager::SetHotKey(std::string_view name, std::string_view key, std::string_view desc)
{
    HotKeyInfo* info = GetHotKeyByName(name);
    if (!info)
        return false;
    info->HotKeyStr = Upper(key);
    if (info->HandleInfo.Type != HotKeyType::HotKeyScript) // there it is the function
        info->HandleInfo.Desc = desc;
    return true;
}

HotKeyInfo* HotKeyManager::GetHotKeyByName(std::string_view name)
{
    for (std::vector<HotKeyInfo>* list : {&m_HotKeyInfo, &m_ScriptHotKeyInfo})
        for (HotKeyInfo& info : *list)
            if (info.HandleInfo.Name == name)
                return &info;
    return nullptr;
}

HotKeyInfo* HotKeyManager::GetInfoByHotKeyString(std::string_view key)
{
    for (std::vector<HotKeyInfo>* list : {&m_HotKeyInfo, &m_ScriptHotKeyInfo})
        for (HotKeyInfo& info : *list)
            if (info.HotKeyStr == key)
                return &info;
    return nullptr;
}

void HotKeyManager::ResigisterScriptHotKey(std::string_view key, std::string_view name, std::string_view function)
{
    bool isKnown = false;
    for (HotKeyInfo& info : m_ScriptHotKeyInfo)
        if (info.HandleInfo.Name == name) {
            info.HotKeyStr = key;
            isKnown = true;
        }
    if (!isKnown)
        m_ScriptHotKeyInfo.push_back(
            {std::string(key), {std::string(name), {}, HotKeyType::HotKeyScript, std::string(function)}});
}

void HotKeyManager::DelScriptHotKey(std::string_view name)
{
    std::erase_if(m_ScriptHotKeyInfo, [&](const HotKeyInfo& info) { return info.HandleInfo.Name == name; });
}

// ---- Keys

std::string HotKeyManager::Prefix() const
{
    return m_Marks.contains(Key::LeftControl) ? "CTRL + " : m_Marks.contains(Key::LeftAlt) ? "ALT + " : "";
}

// Whoever runs may bind keys anew.
bool HotKeyManager::Run(const std::string& text)
{
    const HotKeyInfo* found = GetInfoByHotKeyString(text);
    if (!found)
        return false;
    const HotKeyHandleInfo info = found->HandleInfo;
    if (info.Type == HotKeyType::HotKeyScript && LuaManager::Instance().FunctionExist(info.Desc))
        LuaManager::CallFunction(info.Desc);
    if (info.Handler)
        info.Handler(true);
    return bool(info.Handler);
}

bool HotKeyManager::OnSysKeyDown(int key)
{
    const bool isControl = IsControlHeld(), isAlt = IsAltHeld();
    if (const std::string name = FunctionKeyName(key); !name.empty() && !isControl && !isAlt && Run(name))
        return true;
    if (IsModifier(key)) {
        m_Marks.insert(key <= Key::LeftControl ? Key::LeftControl : Key::LeftAlt);
        return true;
    }
    m_Marks.erase(Key::LeftControl);
    m_Marks.erase(Key::LeftAlt);
    if (isControl || isAlt)
        m_Marks.insert(isControl ? Key::LeftControl : Key::LeftAlt);
    // Letters count here only with Alt, when no character follows.
    const std::string name = KeyName(key);
    if (name.empty() || (IsLetter(key) && !m_Marks.contains(Key::LeftAlt)) || !m_Marks.insert(key).second)
        return false;
    return Run(Prefix() + name);
}

bool HotKeyManager::OnChar(int key)
{
    if (IsAltHeld() || !m_Marks.insert(key).second)
        return false;
    const std::string name = key == Key::End ? std::string() : KeyName(key);
    return !name.empty() && Run((IsControlHeld() ? "CTRL + " : "") + name);
}

void HotKeyManager::OnSysKeyUp(int key)
{
    std::vector<std::string> texts;
    const auto add = [&](int released) {
        if (const std::string name = KeyName(released); !name.empty())
            texts.push_back(Prefix() + name);
    };
    if (IsModifier(key))
        std::ranges::for_each(m_Marks, add);
    else
        add(key);
    for (const std::string& text : texts)
        for (size_t i = 0; i < m_HotKeyInfo.size(); ++i)
            if (const std::function<void(bool)> handler = m_HotKeyInfo[i].HandleInfo.Handler;
                handler && m_HotKeyInfo[i].HotKeyStr == text)
                handler(false);
    m_Marks.erase(key);
}
