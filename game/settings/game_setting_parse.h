// The door to everything that the player chose.
//
// A Get answers the group's one record: read it, or change it in place and Save. Those of a role are none while no role
// plays. A Save writes the file at the end of the frame, however often it is called. Main thread only.
#pragma once

#include "game/base/door.h"

#include <map>
#include <optional>
#include <vector>

class GameItemSettingData2;
struct AccountSetting;
struct DefaultItemData;
struct GameAudioSetting;
struct GameAutoChatSetting;
struct GameBasicSetting;
struct GameBattleSettingData;
struct GameGraphicsQualitySettingData;
struct GameInitSetting;
struct GameItemSettingData;
struct GameProtectSettingData;
struct GameSettingDataExt;
struct GameStartSetting;
struct GameTraceQuestSetting;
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

    GameBasicSetting* GetGameBasicSetting() const;
    void SaveGameBasicSetting() const;
    GameAudioSetting* GetGameAudioSetting() const;
    void SaveGameAudioSetting() const;
    GameGraphicsQualitySettingData* GetGameGraphicsQualitySettingData() const;
    void SaveGameGraphicsQualitySettingData() const;
    GameItemSettingData* GetGameItemSettingData() const;
    void SaveGameItemSettingData() const;
    const std::vector<DefaultItemData>& GetDefalultItemSettingData() const;

    // ---- Of the role that plays

    GameBattleSettingData* GetGameBattleSettingData() const;
    void SaveGameBattleSettingData() const;
    GameProtectSettingData* GetGameProtectSettingData() const;
    void SaveGameProtectSettingData() const;
    GameProtectSettingData* GetHeroProtectSettingData() const;
    void SaveHeroProtectSettingData() const;
    GameItemSettingData2* GetGameItemSettingData2() const;
    void SaveGameItemSettingData2() const;
    GameAutoChatSetting* GetGameAutoChatSetting() const;
    void SaveGameAutoChatSetting() const;
    GameTraceQuestSetting* GetGameTraceQuestSetting() const;
    void SaveGameTraceQuestSetting() const;
    GameSettingDataExt* GetGameSettingDataExt() const;
    void SaveGameSettingDataExt() const;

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
