// Switches of display and control, shared by all roles.
#pragma once

#include "game/settings/settings_group.h"

#include <array>

class RecordType;

// The switches that the game itself reads; what else a page or a script stores, only they know.
enum BasicSetting : int {
    SHOWPLAYERNAME = 0, // unless the two switches of the extension decide
    HIGHLIGHTSELF = 1,
    HIGHLIGHTNPC = 2, // names of people in their own colour
    HURTIMAGE = 3,    // damage numbers
    NOSHIFTKEY = 4,
    SHOWSYSINFO = 5,    // system messages in the chat
    SHOWDURABILITY = 6, // the notice of worn equipment
    ITEMSHINING = 7,    // on the ground
    SHOWHPIMAGE = 8,    // health above wounded monsters, and above players where the role data says so
    SHOWEQUIPCMPHINT = 9,
    SHOWFAMILYNAME = 10,
    SHOWALIAS = 11, // of master, apprentice and spouse
    SHOWOTHARDMAGEACTION = 12,
    SHOWCHISHAALWAYS = 13,
    ITEMOVERLAP = 14, // what arrives in the bag is stacked
    SHOWDIEBODY = 15,
    GEWEICISHA = 16,
    HIDEOTHERROLEWING = 18,
    SHOWMONSTERNAME = 19,
    FIXEDROCKER = 20,
    HIDEHAT = 21,
    SHOWTWOROCKER = 22,
    SHOWMONSTERHPTEXT = 23,
    USENEWSKILLBARTYPE = 24,
    ALLOWDOWNLOAD = 25,
    UNIFORMAVATAR_MONSTER = 26,
    UNIFORMAVATAR_PLAYER = 27,
    HIDEOTHERROLETITLE = 28,
    NOT_UNIFORMAVATAR_FAMILY_PLAYER = 29,
    ZHOUWEICISHAM = 30, // the smart thrust at monsters
    ZHOUWEICISHAP = 31, // and at players
    SHOW_JOB_LEVEL = 32,
    HIDEPETNAME = 33,
    HIDEHP = 34,
    HIDEMP = 35,
    HIDEFORCE = 36,
    HIDESHIELD = 40,
};

struct GameBasicSetting {
    std::array<bool, 100> m_BasicSettingData{};
    bool m_AutoPopCampaign = true;
    bool m_SettedTwoRocker = false; // in this run; not stored
    bool m_HideBuffMagic = false;   // in this run; not stored
    static const RecordType& Layout();
};

class GameBasicConfigDataPool : public SettingsGroup<GameBasicSetting> {
public:
    static GameBasicConfigDataPool& Instance() { return s_Instance; }

    // Stores the switch and lets it take effect. Nothing for another index.
    void Turn(int index, bool isOn, bool save);

    // What some switches do at once. The others are looked at when they matter.
    static inline Door<void(bool isOn)> UsesNoShiftKey{"the shift key of the player's role"};
    static inline Door<void(bool isOn)> FixesRocker{"joysticks that stay in their place"};
    static inline Door<void(bool isOn)> HidesHats{"hats that aren't shown"};
    static inline Door<void(bool isOn)> ShowsTwoRockers{"the second joystick"};
    static inline Door<void(bool isOn)> ShowsMonsterHealth{"the health of monsters in numbers"};
    static inline Door<void()> RebuildsSkillBar{"the bar of skills"};
    static inline Door<void(bool isOn)> HidesShields{"shields that aren't shown"};
    static inline Door<void(bool isOn)> HidesBuffMagic{"effects of buffs that aren't shown"};

private:
    constexpr GameBasicConfigDataPool() : SettingsGroup("GameBasicSetting.xml", "基本设置", Whose::Area) {}
    GameBasicSetting* Load() override;

    static GameBasicConfigDataPool s_Instance;
};
