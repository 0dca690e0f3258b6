#include "common/json.h"
#include "game/app/game_main.h"

#include "common/text.h"
#include "game/base/debug.h"
#include "game/session/cloud_config.h"
#include "game/session/game_status.h"
#include "game/states/launcher_fsm.h"
#include "game/util/files/vxk.h"

#include "engine/core/log.h"

namespace {

using nlohmann::json;

// Plain or enciphered. The "=" at the end of the latter may have got lost on the way.
json ReadObject(std::string value)
{
    if (value.find('{') == value.npos)
        value.resize((value.size() + 3) / 4 * 4, '=');
    const std::string text = WebEnvelope::DecryptData(value).value_or("");
    json object = json::parse(text, nullptr, false); // its own error would quote the text, which holds secrets
    if (!object.is_object())
        throw std::runtime_error("this is no JSON object");
    return object;
}

// These answer whether the object has the key with a value of the right kind.
bool Take(const json& object, const char* key, std::string& target)
{
    const auto found = object.find(key);
    if (found == object.end() || !found->is_string())
        return false;
    target = found->get<std::string>();
    return true;
}

template <class Number>
void TakeNumber(const json& object, const char* key, Number& target)
{
    std::string text;
    if (!Take(object, key, text))
        return;
    const auto number = common::WholeNumber<Number>(text);
    if (!number)
        throw std::runtime_error(fmt::format("{} is no number", key));
    target = *number;
}

struct Word {
    const char* key;
    std::string GameStatus::* member;
};
constexpr Word kWords[] = {
    {"rjpoint", &GameStatus::m_RjPoint}, {"user", &GameStatus::m_UserNameStr},  {"tock", &GameStatus::m_UserTockenStr},
    {"role", &GameStatus::m_CharName},   {"plat", &GameStatus::m_PlatformName},
};

// The web launcher's user is who logs in.
void ApplyPlatform()
{
    GameStatus& status = GameStatus::Instance();
    if (status.m_PlatformName == "webrj")
        status.m_LoginUserName = status.m_UserNameStr;
}

void TakeWords(const json& object)
{
    for (const Word& word : kWords)
        Take(object, word.key, GameStatus::Instance().*word.member);
    ApplyPlatform();
    Take(object, "trace_id", GameStatus::Instance().m_TraceId);
}

} // namespace

std::map<std::string, std::string> GameMain::ParseCmdLine(const Arguments& arguments)
{
    std::map<std::string, std::string> values;
    for (const std::string& argument : arguments) {
        const size_t equals = argument.find('=');
        if (equals == std::string::npos)
            continue;
        const std::string key = argument.substr(0, equals);
        values[key] = argument.substr(equals + 1);
        CDebug::Log("command line: {0}", key); // values hold secrets
    }
    return values;
}

void GameMain::ProcessCmdLine(const Arguments& arguments, std::string_view siteArguments)
{
    const std::vector<std::string_view> site = common::Split(siteArguments, ' ');
    const auto values = ParseCmdLine(siteArguments.empty() ? arguments : Arguments(site.begin(), site.end()));
    GameStatus& status = GameStatus::Instance();
    if (const auto road = values.find("road"); road != values.end())
        LauncherFSM::road = road->second;
    status.autoLogin = false;
    if (const auto kwz = values.find("kwz"); kwz != values.end()) {
        ParseKwzCmdLine(kwz->second);
    } else if (const auto cloud = values.find("cloud"); cloud != values.end()) {
        ParseCloudCmdLine(cloud->second);
    } else {
        for (const Word& word : kWords)
            if (const auto found = values.find(word.key); found != values.end())
                status.*word.member = found->second;
        ApplyPlatform();
        if (const auto found = values.find("testserver"); found != values.end())
            engine::LogInfo("LuaConst.luaFunMode = {}", found->second);
    }
}

void GameMain::ParseKwzCmdLine(std::string_view value)
{
    Guarded("Json 解析失败:", [&] {
        TakeWords(ReadObject(std::string(value)));
        GameStatus& status = GameStatus::Instance();
        status.m_KwzGameUpdateWndName = "KWZGameUpdate_" + status.m_TraceId;
    });
}

void GameMain::ParseCloudCmdLine(std::string_view value)
{
    // What was read before a failure stays.
    Guarded("Json 解析失败:", [&] {
        const json object = ReadObject(std::string(value));
        CloudConfig& cloud = CloudConfig::Instance();
        std::string mode;
        if (Take(object, "cloud_mode", mode) && (mode == "window" || mode == "console"))
            CloudUnRenderImages = mode == "console";
        CloudClient = true;
        TakeNumber(object, "zone_id", cloud.zone_id);
        TakeNumber(object, "cloud_game_type", cloud.cloud_game_type);
        TakeNumber(object, "cloud_space_resource_id", cloud.cloud_space_resource_id);
        TakeNumber(object, "cloud_session_id", cloud.cloud_session_id);
        if (const auto port = object.find("cloud_port"); port != object.end() && port->is_number_integer()) {
            if (!std::in_range<uint16_t>(port->get<int64_t>()))
                throw std::runtime_error("cloud_port is no port");
            cloud.cloud_port = port->get<uint16_t>();
        }
        TakeNumber(object, "cloud_role_guid", cloud.cloud_role_guid);
        Take(object, "cloud_role_name", cloud.cloud_role_name);
        Take(object, "cloud_game_file", cloud.cloud_game_file);
        Take(object, "cloud_trace_id", cloud.cloud_trace_id);
        if (std::string file; Take(object, "cloud_game_config_file", file))
            cloud.set_cloud_game_config_file(std::move(file));
        Take(object, "cloud_game_config_dir", cloud.cloud_game_config_dir);
        Take(object, "cloud_game_player_data_report_domain", cloud.cloud_game_player_data_report_domain);
        if (const auto debug = object.find("cloud_online_debug"); debug != object.end() && debug->is_boolean())
            cloud.cloud_online_debug = *debug;
        Take(object, "user", cloud.user_account);
        TakeWords(object);
    });
}
