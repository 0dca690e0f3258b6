#include "game/settings/game_setting_parse.h"

#include "game/session/account_setting.h"
#include "game/session/server_list.h"
#include "game/session/start_setting.h"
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
#include "game/settings/setting_templates.h"
#include "game/settings/trace_quest_setting.h"

const GameInitSetting& GameSettingParse::GetGameInitSetting() const
{
    return GameInitSettingDataPool::Instance().First();
}

GameStartSetting& GameSettingParse::GetGameStartSetting() const
{
    return GameStartConfigDataPool::Instance().GetGameStartSetting();
}

void GameSettingParse::SaveGameStartSetting() const
{
    GameStartConfigDataPool::Instance().SaveGameStartSetting();
}

AccountSetting& GameSettingParse::GetAccountSetting() const
{
    return AccountSettingDataPool::Instance().GetAccountSetting();
}

void GameSettingParse::SaveAccountSetting() const
{
    AccountSettingDataPool::Instance().SaveAccountSetting();
}

// What the game and its role have chosen: a group's record, its name in the calls, and where it is kept.
#define GROUP(Record, Name, Pool)                                                                                      \
    Record* GameSettingParse::Get##Name() const                                                                        \
    {                                                                                                                  \
        return Pool::Instance().Get();                                                                                 \
    }                                                                                                                  \
    void GameSettingParse::Save##Name() const                                                                          \
    {                                                                                                                  \
        Pool::Instance().Save();                                                                                       \
    }
GROUP(GameBasicSetting, GameBasicSetting, GameBasicConfigDataPool)
GROUP(GameAudioSetting, GameAudioSetting, GameAudioConfigDataPool)
GROUP(GameGraphicsQualitySettingData, GameGraphicsQualitySettingData, GameGraphicsQualityConfigDataPool)
GROUP(GameItemSettingData, GameItemSettingData, GameItemConfigDataPool)
GROUP(GameBattleSettingData, GameBattleSettingData, GameBattleConfigDataPool)
GROUP(GameProtectSettingData, GameProtectSettingData, GameProtectConfigDataPool)
GROUP(GameProtectSettingData, HeroProtectSettingData, HeroProtectConfigDataPool)
GROUP(GameItemSettingData2, GameItemSettingData2, GameItemConfigData2Pool)
GROUP(GameAutoChatSetting, GameAutoChatSetting, GameAutoChatConfigDataPool)
GROUP(GameTraceQuestSetting, GameTraceQuestSetting, GameTraceQuestConfigPool)
GROUP(GameSettingDataExt, GameSettingDataExt, GameConfigDataExtPool)
#undef GROUP

const std::vector<DefaultItemData>& GameSettingParse::GetDefalultItemSettingData() const
{
    return GameItemConfigDataPool::Instance().GetDefalultItemSettingData();
}

void GameSettingParse::ReloadAgentSetting() const
{
    const auto reload = [](auto& group) {
        group.Reset();
        group.Get();
    };
    reload(GameProtectConfigDataPool::Instance());
    reload(HeroProtectConfigDataPool::Instance());
    reload(GameBattleConfigDataPool::Instance());
    reload(GameItemConfigDataPool::Instance());
    reload(GameConfigDataExtPool::Instance());
}

namespace {

enum : int {
    FirstBasicExt = 101,
    LastBasicExt = 999,
    UseHPRate = 2001,
    FirstBattle = 3001,
    FirstBattleExt = 3012,
    LastBattleExt = 3999
};

// The extension's list that has the id, and where in it; none past its end.
std::vector<bool>* ExtList(int id, size_t& index)
{
    const bool isBasic = id >= FirstBasicExt && id <= LastBasicExt;
    if (!isBasic && (id < FirstBattleExt || id > LastBattleExt))
        return nullptr;
    GameSettingDataExt* ext = GameConfigDataExtPool::Instance().Get();
    if (!ext)
        return nullptr;
    std::vector<bool>& list = isBasic ? ext->m_BasicSettingData.SettingList : ext->m_BattleSettingData.SettingList;
    index = size_t(id - (isBasic ? FirstBasicExt : FirstBattleExt));
    return index < list.size() ? &list : nullptr;
}

// The record's own switch, for those that are stored as one.
bool* PlainSwitch(int id)
{
    if (id == UseHPRate) {
        GameProtectSettingData* protect = GameProtectConfigDataPool::Instance().Get();
        return protect ? &protect->m_UseHPRate : nullptr;
    }
    if (id >= FirstBattle && id < FirstBattleExt) {
        GameBattleSettingData* battle = GameBattleConfigDataPool::Instance().Get();
        return battle ? &battle->m_BattleSettingData[size_t(id - FirstBattle)] : nullptr;
    }
    if (id >= 0 && id < FirstBasicExt - 1)
        return &GameBasicConfigDataPool::Instance().Get()->m_BasicSettingData[size_t(id)];
    return nullptr;
}

} // namespace

std::optional<bool> GameSettingParse::GetSwitch(int id) const
{
    if (const bool* isOn = PlainSwitch(id))
        return *isOn;
    size_t index = 0;
    if (const std::vector<bool>* list = ExtList(id, index))
        return (*list)[index];
    return std::nullopt;
}

void GameSettingParse::TurnSwitch(int id, bool isOn) const
{
    size_t index = 0;
    if (id < FirstBasicExt) {
        GameBasicConfigDataPool::Instance().Turn(id, isOn, false);
    } else if (bool* plain = PlainSwitch(id)) {
        *plain = isOn;
    } else if (std::vector<bool>* list = ExtList(id, index)) {
        (*list)[index] = isOn;
        if (id <= LastBasicExt)
            SaveGameSettingDataExt();
    }
}

const std::vector<LoginServerInfo>& GameSettingParse::GetServerInfoList() const
{
    return ServerList::Instance().GetServerInfoList();
}

const std::map<int, std::vector<LoginServerInfo>>& GameSettingParse::GetJumpServerInfoList() const
{
    return ServerList::Instance().GetJumpServerInfoList();
}
