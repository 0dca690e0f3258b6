// The door to everything that the player chose.
//
// A Get answers the group's one record: read it, or change it in place and Save. Those of a role are none while no role
// plays. A Save writes the file at the end of the frame, however often it is called. Main thread only.
#pragma once

#include "game/settings/audio_setting.h"
#include "game/settings/auto_chat_setting.h"
#include "game/settings/basic_setting.h"
#include "game/settings/battle_setting.h"
#include "game/settings/graphics_setting.h"
#include "game/settings/init_setting.h"
#include "game/settings/item_classes.h"
#include "game/settings/item_setting.h"
#include "game/settings/protect_setting.h"
#include "game/settings/setting_data_ext.h"
#include "game/settings/trace_quest_setting.h"

#include <map>
#include <optional>
#include <vector>

struct AccountSetting;
struct GameStartSetting;
struct LoginServerInfo;

class GameSettingParse {
public:
    static GameSettingParse& Instance() { return s_Instance; }

    // ---- Of the device

    const GameInitSetting& GetGameInitSetting() const;
    GameStartSetting& GetGameStartSetting() const;
    void SaveGameStartSetting() const;
    AccountSetting& GetAccountSetting() const;
    void SaveAccountSetting() const;

    GameBasicSetting* GetGameBasicSetting() const { return GameBasicConfigDataPool::Instance().Get(); }
    void SaveGameBasicSetting() const { GameBasicConfigDataPool::Instance().Save(); }
    GameAudioSetting* GetGameAudioSetting() const { return GameAudioConfigDataPool::Instance().Get(); }
    void SaveGameAudioSetting() const { GameAudioConfigDataPool::Instance().Save(); }
    GameGraphicsQualitySettingData* GetGameGraphicsQualitySettingData() const
    {
        return GameGraphicsQualityConfigDataPool::Instance().Get();
    }
    void SaveGameGraphicsQualitySettingData() const { GameGraphicsQualityConfigDataPool::Instance().Save(); }
    GameItemSettingData* GetGameItemSettingData() const { return GameItemConfigDataPool::Instance().Get(); }
    void SaveGameItemSettingData() const { GameItemConfigDataPool::Instance().Save(); }
    const std::vector<DefaultItemData>& GetDefalultItemSettingData() const
    {
        return GameItemConfigDataPool::Instance().GetDefalultItemSettingData();
    }

    // ---- Of the role that plays

    GameBattleSettingData* GetGameBattleSettingData() const { return GameBattleConfigDataPool::Instance().Get(); }
    void SaveGameBattleSettingData() const { GameBattleConfigDataPool::Instance().Save(); }
    GameProtectSettingData* GetGameProtectSettingData() const { return GameProtectConfigDataPool::Instance().Get(); }
    void SaveGameProtectSettingData() const { GameProtectConfigDataPool::Instance().Save(); }
    GameProtectSettingData* GetHeroProtectSettingData() const { return HeroProtectConfigDataPool::Instance().Get(); }
    void SaveHeroProtectSettingData() const { HeroProtectConfigDataPool::Instance().Save(); }
    GameItemSettingData2* GetGameItemSettingData2() const { return GameItemConfigData2Pool::Instance().Get(); }
    void SaveGameItemSettingData2() const { GameItemConfigData2Pool::Instance().Save(); }
    GameAutoChatSetting* GetGameAutoChatSetting() const { return GameAutoChatConfigDataPool::Instance().Get(); }
    void SaveGameAutoChatSetting() const { GameAutoChatConfigDataPool::Instance().Save(); }
    GameTraceQuestSetting* GetGameTraceQuestSetting() const { return GameTraceQuestConfigPool::Instance().Get(); }
    void SaveGameTraceQuestSetting() const { GameTraceQuestConfigPool::Instance().Save(); }
    GameSettingDataExt* GetGameSettingDataExt() const { return GameConfigDataExtPool::Instance().Get(); }
    void SaveGameSettingDataExt() const { GameConfigDataExtPool::Instance().Save(); }

    // The templates were read anew in the middle of the game.
    void ReloadAgentSetting() const;

    // ---- Single switches by one numbering, for scripts and pages

    // 0–99 basic, from 101 the extension's basic list, 2001 percentages for potions, 3001–3011 battle, from 3012 the
    // extension's battle list. None for any other id, and while the group has no record.
    std::optional<bool> GetSwitch(int id) const;
    // Changes nothing for an unknown id. Only the extension's basic list is saved, the others by who wants it.
    void TurnSwitch(int id, bool isOn) const;

    // Pages that are open show anew what was changed without them.
    static inline Door<void()> RefreshPages{"the pages of the settings"};

    // ---- The server list

    const std::vector<LoginServerInfo>& GetServerInfoList() const;
    const std::map<int, std::vector<LoginServerInfo>>& GetJumpServerInfoList() const;

private:
    static GameSettingParse s_Instance;
};
inline GameSettingParse GameSettingParse::s_Instance;
