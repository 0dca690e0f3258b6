#include "game/session/cloud_config.h"

#include "common/file.h"
#include "common/json.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/util/values/json_extension.h"

#include "engine/core/clock.h"

#include <stdexcept>

using nlohmann::json;

namespace {

template <class T>
    requires requires(const json& value, T& into) { JsonExtension::Read(value, into); }
void Read(const json& value, T& into)
{
    JsonExtension::Read(value, into);
}

void Read(const json& value, uint16_t& into)
{
    if (value.is_number_integer())
        into = uint16_t(value.get<int64_t>());
}

void Read(const json& value, std::optional<std::string>& into)
{
    into = JsonExtension::AsString(value);
}

// Numbers with commas between them, in one text.
std::vector<int32_t> Numbers(const json& value)
{
    std::vector<int32_t> numbers;
    const std::string written = JsonExtension::AsString(value);
    std::string_view text = common::Trimmed(written);
    if (text.ends_with(','))
        text.remove_suffix(1);
    if (text.empty())
        return numbers;
    for (const std::string_view part : common::Split(text, ',')) {
        const std::optional<int32_t> number = common::WholeNumber<int32_t>(common::Trimmed(part));
        if (!number)
            throw std::invalid_argument(fmt::format("\"{}\" is no number", part));
        numbers.push_back(*number);
    }
    return numbers;
}

void Read(const json& value, std::optional<std::vector<int32_t>>& into)
{
    into = Numbers(value);
}

void Read(const json& value, std::optional<std::array<int32_t, 2>>& into)
{
    if (const std::vector<int32_t> numbers = Numbers(value); numbers.size() >= 2)
        into = {numbers[0], numbers[1]};
}

struct Key {
    const char* name;
    void (*read)(const json& value, GlobalVarConfig& into);
};
#define KEY(member) {#member, [](const json& value, GlobalVarConfig& into) { Read(value, into.member); }}
constexpr Key kKeys[] = {
    KEY(IsAutoAttac),
    KEY(CurrentMapKeyName),
    KEY(AllowAutoPickUpItem),
    KEY(PickUpAllItem),
    KEY(EnableCustomFilterMethods),
    KEY(DisallowRemoteAutoPick),
    KEY(NoPickUpWhenMonstersAround),
    KEY(CustomMonsterDistance),
    KEY(AutoBattleConfiguration),
    KEY(UnAttackMonsterSet),
    KEY(MobilePracticeSkillID),
    KEY(AutoUseSkillLinkID),
    KEY(ForbidSkills),
    KEY(ForbidUseNormalAttack),
    KEY(AOEAroundCount),
    KEY(CounterAttackSkillLinkID),
    KEY(CounterAttackType),
    KEY(CurHeroState),
    KEY(AutoAttackSearchPlayer),
};
#undef KEY

const json* Object(const json& parent, const char* name)
{
    const auto found = parent.find(name);
    return found != parent.end() && found->is_object() ? &*found : nullptr;
}

CloudGameConfig::Report ReadReport(const json& reports, const char* name, const std::string& uuid)
{
    const json* const given = Object(reports, name);
    if (!given)
        return {};
    const auto text = [](const auto& object, const char* key) {
        const auto found = object.find(key);
        return found != object.end() && found->is_string() ? found->template get<std::string>() : std::string();
    };
    auto data = nlohmann::ordered_json::parse(text(*given, "data"), nullptr, false);
    if (!data.is_object())
        return {};
    auto represent = nlohmann::ordered_json::parse(text(data, "represent"), nullptr, false);
    if (!represent.is_object())
        represent = nlohmann::ordered_json::object();
    represent["isCloud"] = 1;
    represent["uuid"] = uuid;
    data["represent"] = std::move(represent); // as text when it goes out
    return {text(*given, "url"), std::make_shared<nlohmann::ordered_json>(std::move(data))};
}

template <class Value>
void ReadCustom(const json& custom, const char* name, bool (json::*isRight)() const noexcept,
                std::map<std::string, Value>& into)
{
    if (const json* const values = Object(custom, name))
        for (const auto& [key, value] : values->items())
            if ((value.*isRight)())
                into[key] = value.template get<Value>();
}

} // namespace

void CloudConfig::set_cloud_game_config_file(std::string path)
{
    m_configFile = std::move(path);
    load_game_config();
}

void CloudConfig::load_game_config()
{
    if (m_configFile.empty())
        return m_gameConfig.reset();
    const std::optional<std::string> text = common::ReadFile(m_configFile);
    if (!text)
        return CDebug::LogError("{} can't be read", m_configFile);
    const json file = json::parse(*text, nullptr, false);
    const json* const global = file.is_object() ? Object(file, "GlobalVar") : nullptr;
    const json* const settings = file.is_object() ? Object(file, "GameSetting") : nullptr;
    if (!global || !settings)
        return CDebug::LogError("cloud_game_config_file json 解析失败");

    const auto config = std::make_shared<CloudGameConfig>();
    config->GameSetting = std::make_shared<json>(*settings);
    for (const Key& key : kKeys)
        if (const auto value = global->find(key.name); value != global->end() && !value->is_null())
            Guarded(fmt::format("{}, {}: ", m_configFile, key.name), [&] { key.read(*value, config->GlobalVar); });
    if (const json* const reports = Object(file, "ReportData")) {
        const std::string uuid = std::to_string(engine::Clock::UtcMilliseconds() / 1000);
        config->gametime = ReadReport(*reports, "gametime", uuid);
        config->start = ReadReport(*reports, "start", uuid);
        config->day = JsonExtension::AsInt(reports->value("day", json()));
        config->launcher_type = JsonExtension::AsInt(reports->value("launcher_type", json()));
    }
    if (const json* const custom = Object(file, "CustomData")) {
        ReadCustom(*custom, "int", &json::is_number_integer, config->customNumbers);
        ReadCustom(*custom, "string", &json::is_string, config->customTexts);
    }
    m_gameConfig = config;
}
