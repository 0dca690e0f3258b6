// The keys of the skill bar: 1 to 0 for the first ten slots, with Ctrl and Alt for the others, unless scripts chose
// others.
#pragma once

#include "game/base/singleton.h"

#include <array>
#include <string>
#include <string_view>

struct HotKeyStruct {
    std::string Key; // "1", "Q", "F5"
    bool Ctrl = false, Alt = false, Shift = false;
    friend bool operator==(const HotKeyStruct&, const HotKeyStruct&) = default;
};

class SkillHotKeyMgr : public Singleton<SkillHotKeyMgr> {
public:
    static constexpr int kSlots = 30;

    // "Ctrl+Q" and "Q+Ctrl" are the same. False for anything else than a key with at most one of Ctrl, Alt and Shift,
    // and for a slot that there isn't.
    bool SetHotKeyMap(int slot, std::string_view text);
    bool UseNewSet() const { return m_bSet; } // scripts chose some

    static std::string KeyCodeToKeyName(int key);
    static HotKeyStruct CalculateHotKey(int key); // with what is held beside it
    bool IsHitHotKey(int key) const;              // whatever is held
    int SlotOf(const HotKeyStruct& key) const;    // -1 for none

private:
    friend class Singleton<SkillHotKeyMgr>;
    SkillHotKeyMgr();

    std::array<HotKeyStruct, kSlots> HotKeyList;
    bool m_bSet = false;
};
