/*
 * Turns a role's further switches into JSON and back, and finds the text that a role begins with.
 * Load tries the role's own file, then the one among the resources, then the one of the DB folder,
 * and stops at the first that LoadFromString accepts. Parsing lays a text over the record, so
 * switches that the text lacks keep their defaults. What came from another place than the role's
 * own file is saved at once as its own.
 */
#include "game/settings/setting_data_ext.h"

#include "common/file.h"
#include "common/json.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/settings/setting_pool.h"
#include "game/util/files/damaged_file.h"
#include "game/util/files/path_utility.h"

constinit GameConfigDataExtPool GameConfigDataExtPool::s_Instance;

namespace {

// Over {false, false, false} the text [true, 5, true, true] gives true, false, true, true: the 5
// leaves the value in its place, and the fourth entry lengthens the list.
void ReadList(const nlohmann::json& value, std::vector<bool>& list)
{
    const auto found = value.is_object() ? value.find("setting_bool_list") : value.end();
    if (found == value.end() || !found->is_array())
        return;
    for (size_t i = 0; i < found->size(); ++i) {
        if (!(*found)[i].is_boolean())
            continue;
        const bool isOn = (*found)[i].get<bool>();
        if (i < list.size())
            list[i] = isOn;
        else
            list.push_back(isOn);
    }
}

} // namespace

bool GameSettingDataExt::LoadFromString(std::string_view text)
{
    if (text.empty())
        return false;
    try {
        // The whole text is parsed before anything is taken, so a broken one leaves the record
        // untouched and Load can try the next file with it. An empty text and null also count as
        // failures, but without a line in the log.
        const nlohmann::json read = nlohmann::json::parse(text);
        if (read.is_null())
            return false;
        if (read.contains("battle_setting"))
            ParseBattleSetting(read["battle_setting"]);
        if (read.contains("basic_setting"))
            ParseBasicSetting(read["basic_setting"]);
        return true;
    } catch (const nlohmann::json::exception& failure) {
        CDebug::LogError("The further settings are no JSON: {}", failure.what());
        return false;
    }
}

void GameSettingDataExt::ParseBattleSetting(const nlohmann::json& value)
{
    ReadList(value, m_BattleSettingData.SettingList);
    const auto skills = value.is_object() ? value.find("skill_lock_Target_list") : value.end();
    if (skills == value.end() || !skills->is_object())
        return;
    // JSON keys are text: "46": true is taken for skill 46, while "x": true and "47": 1 are
    // skipped.
    for (const auto& [name, isLocked] : skills->items())
        if (const std::optional<int32_t> skill = common::WholeNumber<int32_t>(name); skill && isLocked.is_boolean())
            m_BattleSettingData.SkillLockTargetList[*skill] = isLocked.get<bool>();
}

void GameSettingDataExt::ParseBasicSetting(const nlohmann::json& value)
{
    ReadList(value, m_BasicSettingData.SettingList);
}

std::string GameSettingDataExt::SaveToString() const
{
    nlohmann::ordered_json text;
    if (!m_BattleSettingData.SettingList.empty()) {
        nlohmann::ordered_json skills = nlohmann::ordered_json::object();
        for (const auto& [skill, isLocked] : m_BattleSettingData.SkillLockTargetList)
            skills[std::to_string(skill)] = isLocked;
        text["battle_setting"] = {{"setting_bool_list", m_BattleSettingData.SettingList},
                                  {"skill_lock_Target_list", skills}};
    }
    if (!m_BasicSettingData.SettingList.empty())
        text["basic_setting"] = {{"setting_bool_list", m_BasicSettingData.SettingList}};
    // With nothing to tell the answer is an empty text, for which Write leaves the file alone.
    return text.empty() ? std::string() : text.dump(4);
}

// JSON in place of the XML of the other groups. m_Loaded is set whenever Write asks, since Save
// does nothing without a record and Reset writes before it forgets.
template <>
std::string SettingsGroup<GameSettingDataExt>::Text() const
{
    return m_Loaded->SaveToString();
}

GameSettingDataExt* GameConfigDataExtPool::Load()
{
    // Comes before Path, which is built from the role chosen here.
    if (!ChooseRole())
        return nullptr;
    const std::string own = Path();
    std::string ofArea;
    PathUtility::GetRealPath(m_Name, ofArea, PathType::DB, true);
    GameSettingDataExt record;
    bool isRead = false;
    for (const std::string& path : {own, PathUtility::GetResource3DPath("Setting/GameSettingDataExt.json"), ofArea}) {
        const std::optional<std::string> text = common::ReadFile(path);
        isRead = text && record.LoadFromString(*text);
        if (isRead) {
            GameSettingDataExt* kept = KeepWithCloud(std::move(record));
            // Only after the record is kept, because Save ignores a group without one.
            if (path != own)
                Save();
            return kept;
        }
        // Otherwise the Save above, with what the next place offers, would overwrite the damaged
        // file. The game's own files are left where they are.
        if (path == own)
            SetAsideDamagedFile(path);
    }
    return KeepWithCloud(std::move(record));
}
