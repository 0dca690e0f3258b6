// CL: what the player chose, by numbers: the scripts' pages of the settings read and change it.
#include "common/text.h"
#include "game/player/player_self.h"
#include "game/script/api/shared_members.h"
#include "game/session/game_status.h"
#include "game/settings/audio_setting.h"
#include "game/settings/auto_battle_config.h"
#include "game/settings/battle_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/graphics_setting.h"
#include "game/settings/hot_key_manager.h"
#include "game/settings/protect_setting.h"
#include "game/settings/skill_locks.h"

namespace {

const GameSettingParse& Settings()
{
    return GameSettingParse::Instance();
}

// ---- Switches

constexpr int kLastBasic = 999;

void ChangeBasicSetting(int id, bool isOn)
{
    Settings().TurnSwitch(id, isOn);
}

void SetBasicSetting(int id, bool isOn)
{
    if (id > kLastBasic)
        return;
    Settings().TurnSwitch(id, isOn);
    Settings().SaveGameBasicSetting();
}

const ClMembers s_switches = {
    Member("GetBasicSetting",
           [](int id) {
               const std::optional<bool> isOn = Settings().GetSwitch(id);
               return isOn && Return(*isOn);
           }),
    Member("ChangeBasicSetting", ChangeBasicSetting),
    Member("SetBasicSetting", SetBasicSetting),
    Member("SetGraphicsQualitySetting",
           [](int index, bool isOn) { GameGraphicsQualityConfigDataPool::Instance().Turn(index, isOn); }),
    Member("GetGraphicsQualitySetting",
           [](int index) {
               const auto& switches = Settings().GetGameGraphicsQualitySettingData()->m_GraphicsQualityData;
               return index >= 0 && size_t(index) < switches.size() && Return(switches[size_t(index)]);
           }),
};

// ---- Potions: lists with a value for each row

enum ProtectList : int { Offered = 2002, Delays, Amounts, Percentages, Checks, Choices };

std::vector<int32_t>* NumbersOf(GameProtectSettingData& protect, int id)
{
    switch (id) {
    case Delays:
        return &protect.m_DelayTime;
    case Amounts:
        return &protect.m_HPData;
    case Percentages:
        return &protect.m_HPRateData;
    case Choices:
        return &protect.m_SelectDataIndex;
    default:
        return nullptr;
    }
}

template <class List>
LuaTable TableOf(const List& values)
{
    LuaTable table = LuaTable::New(int(values.size()));
    for (size_t i = 0; i < values.size(); ++i)
        table.Set(int(i) + 1, typename List::value_type(values[i]));
    return table;
}

bool GetProtectArr(int id)
{
    GameProtectSettingData* const protect = Settings().GetGameProtectSettingData();
    if (!protect)
        return false;
    if (id == Offered) {
        LuaTable rows = LuaTable::New(GameProtectSettingData::PROTECT_DATA_COUNT);
        for (int row = 0; row < GameProtectSettingData::PROTECT_DATA_COUNT; ++row)
            if (const std::vector<int32_t>& items = protect->Offered(row); !items.empty())
                rows.Set(row + 1, TableOf(items));
        Return(rows);
    } else if (const std::vector<int32_t>* const numbers = NumbersOf(*protect, id); numbers && !numbers->empty()) {
        Return(TableOf(*numbers));
    } else if (id == Checks && !protect->m_CheckData.empty()) {
        Return(TableOf(std::vector<bool>(protect->m_CheckData.begin(), protect->m_CheckData.end())));
    }
    return true;
}

bool SetProtectIndex(int id, int index, std::string_view text)
{
    GameProtectSettingData* const protect = Settings().GetGameProtectSettingData();
    if (!protect)
        return false;
    const auto fits = [index](const auto& list) { return index >= 0 && size_t(index) < list.size(); };
    if (std::vector<int32_t>* const numbers = NumbersOf(*protect, id); numbers && fits(*numbers)) {
        const std::optional<int32_t> number = common::WholeNumber<int32_t>(common::Trimmed(text));
        if (!number)
            throw ScriptError(fmt::format("\"{}\" is no number", text));
        (*numbers)[size_t(index)] = *number;
    } else if (id == Checks && fits(protect->m_CheckData)) {
        if (!TypeOf<bool>().fromText(text, &protect->m_CheckData[size_t(index)].value))
            throw ScriptError(fmt::format("\"{}\" is neither true nor false", text));
    }
    GameSettingParse::RefreshPages();
    Settings().SaveGameProtectSettingData();
    return true;
}

const ClMembers s_protect = {
    Member("GetProtectArr", GetProtectArr),
    Member("SetProtectIndex", SetProtectIndex),
};

// ---- Fights

const ClMembers s_battle = {
    Member("SetSkillLockTargetListSetting",
           [](int group, int value) {
               const bool isKnown = SkillLocks::SetSkillLockTargetSetting(group, value);
               if (isKnown)
                   GameSettingParse::RefreshPages();
               return isKnown;
           }),
    Member("SetRushUseMouseDir",
           [](bool on) {
               if (GameBattleSettingData* const battle = Settings().GetGameBattleSettingData()) {
                   battle->m_RushUseMouseDir = on;
                   Settings().SaveGameBattleSettingData();
               }
           }),
    Member("GetRushUseMouseDir",
           [] {
               const GameBattleSettingData* const battle = Settings().GetGameBattleSettingData();
               return battle && battle->m_RushUseMouseDir;
           }),
    Member("SetCounterAttackID",
           [](int role) {
               if (PlayerSelf* const self = PlayerSelf::Get())
                   self->Targets.SetCounterAttackID(uint64_t(role));
               if (GameBattleSettingData* const battle = Settings().GetGameBattleSettingData()) {
                   battle->m_CounterAttackID = role;
                   Settings().SaveGameBattleSettingData();
               }
           }),
    Member("GetCounterAttackID",
           [] {
               const GameBattleSettingData* const battle = Settings().GetGameBattleSettingData();
               return battle ? battle->m_CounterAttackID : 0;
           }),
    Member("SetCustomAutoBattleConfiguration",
           [](TextOrNil text, bool update) {
               const GameStatus& status = GameStatus::Instance();
               if (!status.m_ToggleAutoBattleLogic || status.m_PlayerSelfID == 0 || text.empty())
                   return;
               if (!CustomAutoBattleConfiguration::Own().fromJson(text, update))
                   throw ScriptError("that is no JSON");
               CustomAutoBattleConfiguration::Own().toFile();
           }),
    Member("GetCustomAutoBattleConfiguration",
           [] {
               const GameStatus& status = GameStatus::Instance();
               return status.m_ToggleAutoBattleLogic && status.m_PlayerSelfID != 0
                          ? CustomAutoBattleConfiguration::Own().toJson()
                          : std::string();
           }),
};

// ---- Hot keys of scripts, by their names

HotKeyManager& Keys()
{
    return HotKeyManager::Instance();
}

const SharedMembers s_hotKeys = {
    Done<[](TextOrNil key, TextOrNil name, TextOrNil function) { Keys().ResigisterScriptHotKey(key, name, function); }>(
        "HotKeyRegister"),
    Done<[](TextOrNil name) { Keys().DelScriptHotKey(name); }>("HotKeyDelete"),
    Done<[] { Keys().DelAllScriptHotKey(); }>("HotKeyDeleteAll"),
};

// ---- Sounds

bool GetSoundSetting()
{
    const GameAudioSetting& audio = *Settings().GetGameAudioSetting();
    return ReturnTable(audio.m_bAllMute, audio.m_bBGMMute, audio.m_bSEMute, audio.m_bMiniMute, audio.m_nBGMVol,
                       audio.m_nSEVol);
}

void Store(int32_t GameAudioSetting::* volume, int value)
{
    if (value < 0 || value > 100)
        return;
    Settings().GetGameAudioSetting()->*volume = value;
    GameAudioConfigDataPool::Instance().ApplyStored();
    Settings().SaveGameAudioSetting();
}

const ClMembers s_sounds = {
    Member("OnSoundMute",
           [](int) {
               bool& isMute = Settings().GetGameAudioSetting()->m_bAllMute;
               isMute = !isMute;
               GameAudioConfigDataPool::Instance().ApplyStored();
               Settings().SaveGameAudioSetting();
           }),
    Member("GetSoundSetting", GetSoundSetting),
    Member("SetBGSound", [](int value) { Store(&GameAudioSetting::m_nBGMVol, value); }),
    Member("SetSESound", [](int value) { Store(&GameAudioSetting::m_nSEVol, value); }),
};

} // namespace
