#include "game/settings/basic_setting.h"

#include "game/lua/game_base_bridge.h"
#include "game/resources/resource_manager.h"
#include "game/settings/setting_templates.h"

constinit GameBasicConfigDataPool GameBasicConfigDataPool::s_Instance;

const RecordType& GameBasicSetting::Layout()
{
    static const RecordType type =
        RecordType::Of<GameBasicSetting>("GameBasicSetting",
                                         {{"GameBasicSettingData/", &GameBasicSetting::m_BasicSettingData},
                                          {"Campaign/m_AutoPopCampaign", &GameBasicSetting::m_AutoPopCampaign}})
            .InDataRows();
    return type;
}

GameBasicSetting* GameBasicConfigDataPool::Load()
{
    GameBasicSetting record;
    if (!ReadFile(record))
        record = GameBasicSettingDataPool::Instance().First();
    return KeepWithCloud(std::move(record));
}

void GameBasicConfigDataPool::Turn(int index, bool isOn, bool save)
{
    GameBasicSetting& basic = *Get();
    if (index < 0 || size_t(index) >= basic.m_BasicSettingData.size())
        return;
    basic.m_BasicSettingData[size_t(index)] = isOn;
    switch (index) {
    case NOSHIFTKEY:
        UsesNoShiftKey(isOn);
        break;
    case FIXEDROCKER:
        FixesRocker(isOn);
        if (!isOn && !GameBaseBridge::UseGamePad()) {
            basic.m_BasicSettingData[SHOWTWOROCKER] = false; // the second needs a first one that stays
            ShowsTwoRockers(false);
        }
        break;
    case HIDEHAT:
        HidesHats(isOn);
        break;
    case SHOWTWOROCKER:
        // Game pads have their own place.
        if (isOn && !GameBaseBridge::UseGamePad())
            basic.m_BasicSettingData[FIXEDROCKER] = true;
        ShowsTwoRockers(isOn);
        basic.m_SettedTwoRocker = true;
        break;
    case SHOWMONSTERHPTEXT:
        ShowsMonsterHealth(isOn);
        break;
    case USENEWSKILLBARTYPE:
        RebuildsSkillBar();
        break;
    case ALLOWDOWNLOAD:
        ResourceManager::Instance().ALLOW_DOWN = true;
        break;
    case HIDESHIELD:
        HidesShields(isOn);
        break;
    }
    if (save)
        Save();
}
