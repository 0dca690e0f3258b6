// The pages of the settings dialog that are made of switches, numbers and texts.
#pragma once

#include "game/settings/protect_setting.h"
#include "game/windows/settings/setting_page.h"

// Display and control, loudness, and for who came through WeChat the id there.
class GameSettingBasic : public SettingPage {
public:
    explicit GameSettingBasic(RDWndBase* layer);

private:
    void PrepareRockers();
    void PrepareSounds();
    void PrepareAccount();
};

// Which potions a role takes by itself, and when: the player's, or his hero's, who is also sent home in time.
class ProtectPage : public SettingPage {
protected:
    ProtectPage(const std::string& ID, RDWndBase* layer, ProtectGroup& rules);
    void OnDestroy() override;

private:
    template <class T, class List>
    auto Entry(List list, int row);
    void TieThreshold(int row);
    void TieItems(int row);

    ProtectGroup& m_rules;
};

class GameProtectSetting : public ProtectPage {
public:
    explicit GameProtectSetting(RDWndBase* layer)
        : ProtectPage("GameProtectSetting", layer, GameProtectConfigDataPool::Instance())
    {
    }
};

class HeroProtectSetting : public ProtectPage {
public:
    explicit HeroProtectSetting(RDWndBase* layer)
        : ProtectPage("HeroProtectSetting", layer, HeroProtectConfigDataPool::Instance())
    {
    }
};

// What the role does by itself in a fight.
class GameBattleSetting : public SettingPage {
public:
    explicit GameBattleSetting(RDWndBase* layer);
};

// What is picked up and named.
class GameItemSetting : public SettingPage {
public:
    explicit GameItemSetting(RDWndBase* layer);
};

// The same by classes of items, which the scripts know.
class GameItemSetting2 : public SettingPage {
public:
    explicit GameItemSetting2(RDWndBase* layer) : SettingPage("GameItemSetting2", layer) {}
};

// Lines that are said by themselves.
class GameChatSetting : public SettingPage {
public:
    explicit GameChatSetting(RDWndBase* layer);
};

// Its switches are the scripts'.
class GameGraphicsQualitySetting : public SettingPage {
public:
    explicit GameGraphicsQualitySetting(RDWndBase* layer) : SettingPage("GameGraphicsQualitySetting", layer) {}

protected:
    void OnDestroy() override;
};
