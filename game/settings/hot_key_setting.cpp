#include "game/settings/hot_key_setting.h"

#include "common/file.h"
#include "game/util/files/path_utility.h"

#include <filesystem>

namespace {

std::string PathOf(const char* name, PathType folder)
{
    std::string path;
    PathUtility::GetRealPath(name, path, folder, false);
    return path;
}

std::string TemplatePath()
{
    const std::string path = PathOf("HotKeySetting.xml", PathType::GameSetting);
    std::error_code failed;
    return std::filesystem::exists(path, failed)
               ? path
               : PathUtility::GetPackagePath("HotKeySetting.xml", PathType::GameSetting);
}

std::string OwnPath()
{
    return PathOf("HotKeySetting.xml", PathType::Config);
}

} // namespace

POOL_INSTANCE(HotKeyConfigDataPool)

bool HotKeyConfigDataPool::LoadConfig()
{
    const std::string backup = PathOf("HotKeySettingBak.xml", PathType::Config);
    const std::string shipped = TemplatePath();
    if (const std::optional<std::string> text = common::ReadFile(shipped)) {
        const bool isNew = common::ReadFile(backup) != text;
        std::error_code failed;
        if (isNew || !std::filesystem::exists(OwnPath(), failed))
            common::ReplaceFile(OwnPath(), *text);
        if (isNew)
            common::ReplaceFile(backup, *text);
    }
    if (ReadOwnFile(OwnPath()))
        return true;
    if (!ReadOwnFile(backup) && !TryReadXml(shipped, FromXmlType::FromXml, true)) {
        CDebug::LogError("Error: 从Config,Setting中读取HotKeySetting.xml均失败");
        return false;
    }
    ToXml(OwnPath());
    return true;
}

void HotKeyConfigDataPool::SaveHotKeySettingInfo(const std::vector<HotKeySettingInfo>& list)
{
    Clear();
    for (const HotKeySettingInfo& row : list)
        Add(row.Name, row);
    if (!ToXml(OwnPath()))
        CDebug::LogError("{} can't be written: the hot keys hold until the game ends", OwnPath());
}

std::vector<HotKeySettingInfo> HotKeyConfigDataPool::Copies() const
{
    std::vector<HotKeySettingInfo> copies;
    for (const auto& [name, row] : Data())
        copies.push_back(*row);
    return copies;
}
