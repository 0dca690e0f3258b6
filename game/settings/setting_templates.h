// The tables from which players get their first settings. They are read with the game's other tables and never written.
#pragma once

#include "game/settings/audio_setting.h"
#include "game/settings/basic_setting.h"
#include "game/settings/graphics_setting.h"
#include "game/settings/init_setting.h"
#include "game/settings/item_classes.h"
#include "game/settings/item_setting.h"
#include "game/settings/protect_setting.h"
#include "game/settings/setting_pool.h"

// A table of first values, as against the groups derived from SettingsGroup, which hold what was
// chosen. With the names here, a SettingDataPool is the template and the ConfigDataPool of the
// same record is the player's.
template <class Record>
class SettingTemplate : public SettingPool<Record> {
public:
    SettingTemplate(const char* path, const char* desName, const char* rows = "root/class",
                    PathType type = PathType::GameSetting)
        : SettingPool<Record>(path, desName, type, rows)
    {
    }
    // Its first row; a record as it comes without one.
    const Record& First()
    {
        // An empty table gets a default row, so Get(0) has something to point to and later calls
        // find that same row.
        if (this->Count() == 0)
            this->Add(Record());
        return *this->Get(0);
    }
};

struct GameBasicSettingDataPool : SettingTemplate<GameBasicSetting> {
    GameBasicSettingDataPool() : SettingTemplate("../Resource3D/Setting/GameBasicSetting.xml", "基本设置模板") {}
    static GameBasicSettingDataPool& Instance() { return PoolInstance<GameBasicSettingDataPool>(); }
};

// A template may name only some values: in settings_test.cpp it has just m_nBGMVol, and m_nSEVol
// still comes out as 80.
struct GameAudioSettingDataPool : SettingTemplate<GameAudioSetting> {
    GameAudioSettingDataPool() : SettingTemplate("../Resource3D/Setting/gameaudiosetting.xml", "音效设置模板") {}
    static GameAudioSettingDataPool& Instance() { return PoolInstance<GameAudioSettingDataPool>(); }
};

struct GameGraphicsQualitySettingDataPool : SettingTemplate<GameGraphicsQualitySettingData> {
    GameGraphicsQualitySettingDataPool()
        : SettingTemplate("../Resource3D/Setting/GameGraphicsQualitySettingData.xml", "画质设置模板")
    {
    }
    static GameGraphicsQualitySettingDataPool& Instance() { return PoolInstance<GameGraphicsQualitySettingDataPool>(); }
};

// Each group element is a row of its own here, while the pools with the default rows take a whole
// class element as one. First therefore gives the values of the first group alone.
struct GameInitSettingDataPool : SettingTemplate<GameInitSetting> {
    GameInitSettingDataPool()
        : SettingTemplate("../Resource3D/Setting/GameInitSetting.xml", "初始化设置", "root/class/group")
    {
    }
    static GameInitSettingDataPool& Instance() { return PoolInstance<GameInitSettingDataPool>(); }
};

// Read from the DB folder and not from the resources, which is why the path type is given along
// with the usual rows.
struct GameProtectSettingDataPool : SettingTemplate<GameProtectSettingData> {
    GameProtectSettingDataPool()
        : SettingTemplate("../../DB/GameProtectSetting.xml", "保护设置模板", "root/class", PathType::DB)
    {
    }
    static GameProtectSettingDataPool& Instance() { return PoolInstance<GameProtectSettingDataPool>(); }
};

// The same record as for the player's potions. It is a type of its own so that PoolInstance is
// asked for a separate table, and the two templates can differ.
struct HeroProtectSettingDataPool : SettingTemplate<GameProtectSettingData> {
    HeroProtectSettingDataPool()
        : SettingTemplate("../../DB/HeroProtectSetting.xml", "其他保护设置模板", "root/class", PathType::DB)
    {
    }
    static HeroProtectSettingDataPool& Instance() { return PoolInstance<HeroProtectSettingDataPool>(); }
};

struct GameItemSettingDataPool : SettingTemplate<GameItemSettingData> {
    GameItemSettingDataPool() : SettingTemplate("../Resource3D/Setting/GameItemSettingData.xml", "物品设置模板") {}
    static GameItemSettingDataPool& Instance() { return PoolInstance<GameItemSettingDataPool>(); }
};

// The root itself is the row, so First holds the complete file: the classify and item elements
// stand directly under the root and belong to one record.
struct GameItemSettingData2Pool : SettingTemplate<ItemClassesFile> {
    GameItemSettingData2Pool()
        : SettingTemplate("../Resource3D/Setting/GameItemSettingData2.xml", "物品设置模板2", "root")
    {
    }
    static GameItemSettingData2Pool& Instance() { return PoolInstance<GameItemSettingData2Pool>(); }
};
