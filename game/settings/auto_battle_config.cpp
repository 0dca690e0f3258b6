#include "game/settings/auto_battle_config.h"

#include "common/file.h"
#include "common/json.h"
#include "game/base/debug.h"
#include "game/session/cloud_config.h"
#include "game/session/game_status.h"
#include "game/util/files/damaged_file.h"
#include "game/util/files/path_utility.h"

#include <algorithm>
#include <limits>

namespace {

using Config = CustomAutoBattleConfiguration;

struct Section {
    const char* name;
    Config::Skills Config::* skills;
    // A number that the section has besides.
    const char* key = nullptr;
    int32_t Config::* number = nullptr;
    int32_t least = std::numeric_limits<int32_t>::min(), most = std::numeric_limits<int32_t>::max();
};
constexpr Section kSections[] = {
    {"MOVE", &Config::move_skills, "TIMES", &Config::stuck_times},
    {"RESTORE", &Config::restore_skills, "THRESHOLD", &Config::restore_hp_warn, 0, 100},
    {"BUFF", &Config::buff_skills},
    {"SUMMON", &Config::summon_skills},
    {"DEBUFF", &Config::drug_skills},
    {"AOE", &Config::aoe_skills, "NUM", &Config::aoe_monster_num, 0, 20},
    {"NORMAL", &Config::normal_skills},
};

int32_t AsInt(const nlohmann::json& value)
{
    return value.is_number()    ? int32_t(std::clamp(value.get<double>(), -2147483648.0, 2147483647.0))
           : value.is_boolean() ? int32_t(value.get<bool>())
                                : 0;
}

void ReadNumber(const nlohmann::json& section, const char* key, int32_t& number, int32_t least, int32_t most)
{
    if (const auto found = section.find(key); found != section.end() && found->is_number_integer())
        number = std::clamp(AsInt(*found), least, most);
}

std::string PathOfRole()
{
    const uint64_t role = GameStatus::Instance().m_PlayerSelfID;
    return PathUtility::GetExtraPath(role ? fmt::format("Config/{}/CustomAutoBattleConfig.json", role)
                                          : "Config/CustomAutoBattleConfig.json");
}

} // namespace

CustomAutoBattleConfiguration& CustomAutoBattleConfiguration::Own()
{
    static CustomAutoBattleConfiguration own;
    return own;
}

void CustomAutoBattleConfiguration::LoadOwn()
{
    Own() = {};
    Own().fromFile();
    if (const CloudGameConfig* const phone = CloudConfig::Instance().GetCloudConfigPtr())
        Own().fromJson(phone->GlobalVar.AutoBattleConfiguration, false);
}

bool CustomAutoBattleConfiguration::fromJson(std::string_view text, bool update)
{
    const nlohmann::json read = nlohmann::json::parse(text, nullptr, false);
    if (text.empty() || read.is_discarded()) {
        if (!text.empty())
            CDebug::LogError("How the role fights by itself stays as it was: the new choice is no JSON");
        return false;
    }
    if (!update)
        *this = {};
    for (const Section& section : kSections) {
        const auto found = read.is_object() ? read.find(section.name) : read.end();
        if (found == read.end() || !found->is_object())
            continue;
        if (section.key)
            ReadNumber(*found, section.key, this->*section.number, section.least, section.most);
        if (section.skills == &Config::restore_skills) {
            int32_t seconds = restore_interval / 1000;
            ReadNumber(*found, "INTERVAL", seconds, 0, 60);
            restore_interval = seconds * 1000;
        }
        if (const auto skills = found->find("SKILLS"); skills != found->end() && skills->is_array())
            for (size_t i = 0; i < std::min<size_t>(skills->size(), 3); ++i)
                (this->*section.skills)[i] = AsInt((*skills)[i]);
    }
    return true;
}

std::string CustomAutoBattleConfiguration::toJson() const
{
    nlohmann::ordered_json text;
    for (const Section& section : kSections) {
        nlohmann::ordered_json& own = text[section.name];
        if (section.key)
            own[section.key] = this->*section.number;
        if (section.skills == &Config::restore_skills)
            own["INTERVAL"] = restore_interval / 1000;
        own["SKILLS"] = this->*section.skills;
    }
    return text.dump();
}

void CustomAutoBattleConfiguration::fromFile()
{
    const std::string path = PathOfRole();
    if (const std::optional<std::string> text = common::ReadFile(path); text && !fromJson(*text, false))
        SetAsideDamagedFile(path);
}

void CustomAutoBattleConfiguration::toFile() const
{
    if (!common::ReplaceFile(PathOfRole(), toJson()))
        CDebug::LogError("{} can't be written: how the role fights by itself holds until the game ends", PathOfRole());
}
