#include "game/windows/main/skill_hot_keys.h"

#include "common/text.h"
#include "engine/core/input.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>

using engine::Input;
namespace Key = engine::Key;

SkillHotKeyMgr::SkillHotKeyMgr()
{
    for (int slot = 0; slot < kSlots; ++slot)
        HotKeyList[size_t(slot)] = {std::to_string((slot + 1) % 10), slot / 10 == 1, slot / 10 == 2, false};
}

std::string SkillHotKeyMgr::KeyCodeToKeyName(int key)
{
    if (key >= Key::Keypad0 && key < Key::Keypad0 + 10)
        return std::to_string(key - Key::Keypad0);
    if (key >= Key::F1 && key < Key::F1 + 12)
        return fmt::format("F{}", key - Key::F1 + 1);
    return key > Key::Space && key < Key::Delete ? std::string(1, char(std::toupper(key))) : std::string();
}

HotKeyStruct SkillHotKeyMgr::CalculateHotKey(int key)
{
    const auto held = [](int left, int right) { return Input::IsKeyHeld(left) || Input::IsKeyHeld(right); };
    return {KeyCodeToKeyName(key), held(Key::LeftControl, Key::RightControl), held(Key::LeftAlt, Key::RightAlt),
            held(Key::LeftShift, Key::RightShift)};
}

bool SkillHotKeyMgr::IsHitHotKey(int key) const
{
    const std::string name = KeyCodeToKeyName(key);
    return !name.empty() && std::ranges::find(HotKeyList, name, &HotKeyStruct::Key) != HotKeyList.end();
}

int SkillHotKeyMgr::SlotOf(const HotKeyStruct& key) const
{
    const auto found = std::ranges::find(HotKeyList, key);
    return found == HotKeyList.end() ? -1 : int(found - HotKeyList.begin());
}

bool SkillHotKeyMgr::SetHotKeyMap(int slot, std::string_view text)
{
    HotKeyStruct key;
    const auto take = [&](std::string_view word) {
        std::string name(common::Trimmed(word));
        std::ranges::transform(name, name.begin(), [](unsigned char c) { return char(std::toupper(c)); });
        bool* const modifier = name == "CTRL"    ? &key.Ctrl
                               : name == "ALT"   ? &key.Alt
                               : name == "SHIFT" ? &key.Shift
                                                 : nullptr;
        if (modifier)
            *modifier = true;
        else
            key.Key = std::move(name);
        return modifier != nullptr;
    };
    const auto words = common::Split(text, '+');
    if (slot < 0 || slot >= kSlots || words.size() > 2)
        return false;
    int modifiers = 0;
    for (const std::string_view word : words)
        modifiers += take(word);
    if (modifiers != int(words.size()) - 1 || key.Key.empty())
        return false;
    HotKeyList[size_t(slot)] = std::move(key);
    return m_bSet = true;
}
