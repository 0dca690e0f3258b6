#include "game/settings/battle_setting.h"

#include "game/base/debug.h"
#include "game/settings/setting_pool.h"
#include "game/util/files/path_utility.h"

constinit GameBattleConfigDataPool GameBattleConfigDataPool::s_Instance;

const RecordType& GameBattleSettingData::Layout()
{
    using Self = GameBattleSettingData;
    static const RecordType type =
        RecordType::Of<Self>("GameBattleSettingData",
                             {{"GameBattleSettingData/m_BattleSettingData", &Self::m_BattleSettingData},
                              {"GameBattleSettingData/m_SelectIndex", &Self::m_SelectIndex},
                              {"GameBattleSettingData/m_DelayTime", &Self::m_DelayTime},
                              {"GameBattleSettingData/m_AutoLockSKillList", &Self::m_AutoLockSKillList},
                              {"GameBattleSettingData/m_RushUseMouseDir", &Self::m_RushUseMouseDir},
                              {"GameBattleSettingData/m_RedGreen", &Self::m_RedGreen},
                              {"GameBattleSettingData/m_CounterAttackID", &Self::m_CounterAttackID}})
            .InDataRows();
    return type;
}

void GameBattleSettingData::SetRedGreenState(int state)
{
    if (state == 0 || state == 1) {
        m_BattleSettingData[AUTO_REDGREEN] = state == 1;
        m_RedGreen = 0;
    } else if (state == 2 || state == 3) {
        m_RedGreen = state;
    }
}

int GameBattleSettingData::GetRedGreenState() const
{
    return m_RedGreen == 2 || m_RedGreen == 3 ? m_RedGreen : int(m_BattleSettingData[AUTO_REDGREEN]);
}

namespace {

// What a role starts with may come in several files. The first that can be used counts.
bool ReadFirstCopy(GameBattleSettingData& record)
{
    struct Source {
        const char* name;
        PathType folder;
        FromXmlType form;
    };
    constexpr Source kSources[] = {
        {"GameBattleSettingData.xml", PathType::DB, FromXmlType::FromXml},
        {"GameBattleSettingData.dbe", PathType::DB, FromXmlType::FromXmlAESDecrypt},
        {"GameBattleSettingData.xml", PathType::GameSetting, FromXmlType::FromXml},
    };
    for (const auto& [name, folder, form] : kSources) {
        std::string path;
        PathUtility::GetRealPath(name, path, folder);
        SettingPool<GameBattleSettingData> file(name, "战斗设置", folder);
        if (!path.empty() && file.TryReadXml(path, form, false) && file.Count() > 0) {
            record = *file.Get(0);
            return true;
        }
    }
    return false;
}

} // namespace

GameBattleSettingData* GameBattleConfigDataPool::Load()
{
    if (!ChooseRole())
        return nullptr;
    GameBattleSettingData record;
    const bool isRoles = ReadFile(record);
    if (!isRoles && !ReadFirstCopy(record))
        CDebug::LogError("Error: 从Db,Setting中读取GameBattleSettingData.xml均失败");
    GameBattleSettingData* kept = KeepWithCloud(std::move(record));
    if (!isRoles)
        Save();
    return kept;
}
