// UI: the log, further scripts, timed tasks, server forms, texts and big numbers.
#include "common/base64.h"
#include "common/digest.h"
#include "common/encoding.h"
#include "common/file.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/gui/color_utility.h"
#include "game/index/font_config.h"
#include "game/net/net_module.h"
#include "game/net/submit_form.h"
#include "game/player/tools.h"
#include "game/protocol/protocol_tools.h"
#include "game/protocol/script_messages.h"
#include "game/script/api/gui_public_api.h"
#include "game/script/api/window_arguments.h"
#include "game/script/runtime/lua_task.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/session/server_list.h"
#include "game/util/values/utility.h"

#include "engine/core/device.h"

#include <filesystem>

namespace {

// ---- Scripts and log

bool LoadScript(const char* member, const std::string& file, bool isForced)
{
    const bool isFound = LuaManager::Instance().LoadLuaScripts(file, isForced, false);
    CDebug::Log("[LUAFILE] : {}, lua文件加载{}:{}.", member, isFound ? "成功" : "错误", file);
    return isFound;
}

bool LoadLuaFile(const std::string& file)
{
    return LoadScript("Lua_LoadLuaFile", file, false);
}

bool LoadAllLuaFiles()
{
    const bool isAllFound = LoadLuaFile("LoadAllFile.lua");
    return LoadLuaFile("GameLogic.lua") && isAllFound;
}

bool ReloadAllLuaFiles()
{
    LuaManager::Instance().ClearLuaScripts();
    return LuaManager::Instance().Init();
}

// The file holds the last text only.
bool LogFile(std::string_view text)
{
    DebugView::Log(text);
    if (text.empty())
        return false;
    const std::string path = (std::filesystem::current_path() / "Lua_log.txt").string();
    if (common::ReplaceFile(path, text))
        return true;
    CDebug::Log("write file {0} fail", path);
    return false;
}

const UiMembers s_scripts = {
    Member("Lua_Log",
           [](std::string_view text) {
               DebugView::Log(text);
               return true;
           }),
    Member("Lua_LogFile", LogFile),
    Member("Lua_LoadLuaFile", LoadLuaFile),
    Member("Lua_LoadLuaFileForce",
           [](const std::string& file) { return LoadScript("Lua_LoadLuaFileForce", file, true); }),
    Member("Lua_LoadAllLuaFiles", LoadAllLuaFiles),
    Member("Lua_ReloadAllLuaFiles", ReloadAllLuaFiles),
    Member("Lua_GetCurWorkPath", [] { return Return(std::filesystem::current_path().string()); }),
    Member("Lua_GetAreaID", [] { return Return(ServerList::Instance().GetSiteValue("m_AreaID")); }),
    Member("Lua_GetGroupID", [] { return Return(ServerList::Instance().GetSiteValue("m_GroupID")); }),
    Member("Lua_GetAgentID", [] { return Return(ServerList::Instance().GetSiteValue("m_AgentID")); }),
    Member("Lua_GetAccount", [] { return Return(GameStatus::Instance().m_CurUserName); }),
};

// ---- Timed tasks

template <auto Method>
ScriptMember Task(const char* name) // of a task's id alone
{
    return Member(name, [](uint32_t id) { return Return((LuaTask::Instance().*Method)(id)); });
}

const UiMembers s_tasks = {
    Member("Lua_AddDelayTask",
           [](std::string script, uint32_t elapse, int count) {
               return Return(LuaTask::Instance().AddTask(std::move(script), elapse, uint32_t(count)));
           }),
    Member("Lua_DelDelayTask",
           [](uint32_t id) {
               LuaTask::Instance().DelTask(id);
               return true;
           }),
    Member("Lua_TaskSetElapse",
           [](uint32_t id, uint32_t elapse) {
               LuaTask::Instance().SetElapse(id, elapse);
               return true;
           }),
    Member("Lua_TaskSetCount",
           [](uint32_t id, uint32_t count) {
               LuaTask::Instance().SetCount(id, count);
               return true;
           }),
    Member("Lua_TaskSetScript",
           [](uint32_t id, std::string script) {
               LuaTask::Instance().SetScript(id, std::move(script));
               return true;
           }),
    Member("Lua_TaskSetParam",
           [](uint32_t id, const std::string& key, std::string value) {
               LuaTask::Instance().SetParam(id, key, std::move(value));
               return true;
           }),
    Member("Lua_TaskDelParam",
           [](uint32_t id, std::string_view key) {
               LuaTask::Instance().DelParam(id, key);
               return true;
           }),
    Member("Lua_TaskGetCurrentTaskID", [] { return Return(LuaTask::Instance().GetCurrentTaskID()); }),
    Task<&LuaTask::GetElapse>("Lua_TaskGetElapse"),
    Task<&LuaTask::GetCount>("Lua_TaskGetCount"),
    Task<&LuaTask::GetCurrentTimes>("Lua_TaskGetCurrentTimes"),
    Member("Lua_TaskGetParam",
           [](uint32_t id, std::string_view key) { return Return(LuaTask::Instance().GetParam(id, key)); }),
};

// ---- Servers and pages

// Always false, which scripts know.
bool SendGMCommand(std::string command, std::string parameter)
{
    if (NetModule* net = Modules::Net())
        net->Send(protocol::GMCommandReq{.cmd = std::move(command), .param = std::move(parameter)});
    return false;
}

bool OpenUrl(const std::string& url)
{
    Tools::OpenUrl(url);
    return true;
}

const UiMembers s_servers = {
    Member("Lua_SubmitForm", [](TextOrNil script, TextOrNil function,
                                TextOrNil fields) { return SubmitScriptForm(script, function, fields); }),
    Member("Lua_SendGMCommand", SendGMCommand),
    Member("Lua_OpenUrlUseIE", OpenUrl),
};

// ---- Texts

// Head and tail; the head is what fits.
bool CutString(std::string_view font, std::string_view text, uint32_t width)
{
    const FontInfo* info = FontCfgDataPool::Instance().Get(font);
    if (!info)
        return false;
    const size_t fits = info->GetFittingLength(text, int(std::min(width, 0x7fffffffu)));
    return ReturnTable(text.substr(0, fits), text.substr(fits));
}

std::string UrlEncode(std::string_view text)
{
    std::string encoded;
    for (const char c : text)
        if (c >= 33 && c <= 126)
            encoded += c;
        else
            encoded += fmt::format("%{:02x}", uint8_t(c));
    return encoded;
}

// The number that so many hexadecimal digits spell; none when they aren't all there.
std::optional<uint32_t> Hex(std::string_view text, size_t digits)
{
    return text.size() < digits ? std::nullopt : common::WholeNumber<uint32_t>(text.substr(0, digits), 16);
}

// "%xx" is a byte, "%uxxxx" half or all of a character. What is neither stays.
std::string UrlDecode(std::string_view text)
{
    std::string decoded;
    std::u16string wide; // a character beyond 16 bits comes in two escapes
    const auto flush = [&] {
        decoded += common::FromUtf16(wide);
        wide.clear();
    };
    while (!text.empty()) {
        if (const auto unit = text.starts_with("%u") ? Hex(text.substr(2), 4) : std::nullopt) {
            wide += char16_t(*unit);
            text.remove_prefix(6);
            continue;
        }
        flush();
        const auto byte = text.front() == '%' ? Hex(text.substr(1), 2) : std::nullopt;
        decoded += byte ? char(*byte) : text.front() == '+' ? ' ' : text.front();
        text.remove_prefix(byte ? 3 : 1);
    }
    flush();
    return decoded;
}

bool HexToInt(std::string_view text)
{
    if (text.starts_with("0x") || text.starts_with("0X"))
        text.remove_prefix(2);
    const std::optional<uint32_t> number = Hex(text, text.size());
    if (text.empty() || !number)
        throw ScriptError("no hexadecimal number of 32 bits");
    return Return(int32_t(*number));
}

bool Base64Decode(std::string_view text)
{
    const std::optional<std::string> bytes = common::DecodeBase64(text);
    if (!bytes)
        throw ScriptError("the text is no Base64");
    return Return(*bytes);
}

const UiMembers s_texts = {
    Member("Lua_GetFontStrWidth",
           [](std::string_view font, std::string_view text) {
               const FontInfo* info = FontCfgDataPool::Instance().Get(font);
               return info && Return(info->GetStrWidth(text));
           }),
    Member("Lua_GetFontStrHeight",
           [](std::string_view font) {
               const FontInfo* info = FontCfgDataPool::Instance().Get(font);
               return info && Return(info->GetHeight());
           }),
    Member("Lua_CutString", CutString),
    Member("Lua_MakeARGB",
           [](int a, int r, int g, int b) {
               return Return(uint32_t(a) << 24 | uint32_t(r) << 16 | uint32_t(g) << 8 | uint32_t(b));
           }),
    Member("Lua_GetColor", [](std::string_view text) { return Return(ColorUtility::GetColor(text).Color()); }),
    Member("Lua_HexToInt", HexToInt),
    Member("Lua_UrlEncode", [](std::string_view text) { return Return(UrlEncode(text)); }),
    Member("Lua_UrlDecode", [](std::string_view text) { return Return(UrlDecode(text)); }),
    Member("Lua_MD5String", [](std::string_view text) { return Return(common::Md5HexUpper(text)); }),
    Member("Lua_Str2GUID", [](std::string_view text) { return Return(std::to_string(Utility::Str2GUID(text))); }),
    Member("Lua_GUID2Str", [](std::string_view guid) { return Return(Utility::GUID2Str(guid)); }),
    Member("Lua_Base64Encode", [](std::string_view text) { return Return(common::EncodeBase64(text)); }),
    Member("Lua_Base64Decode", Base64Decode),
};

// ---- Numbers too big for Lua, as decimal text

struct Big {
    uint64_t value;
};

} // namespace

template <>
struct ScriptArgument<Big> {
    static Big Read(lua_State* L, int index)
    {
        std::string_view text = common::Trimmed(lua::ArgumentText(L, index));
        if (text.starts_with('+'))
            text.remove_prefix(1);
        const std::optional<uint64_t> number = common::WholeNumber<uint64_t>(text);
        if (!number)
            throw ScriptError("no whole number from 0 to 18446744073709551615");
        return {*number};
    }
};

namespace {

const UiMembers s_numbers = {
    Member("Lua_Plus", [](Big a, Big b) { return Return(std::to_string(a.value + b.value)); }),
    Member("Lua_Minus", [](Big a, Big b) { return Return(std::to_string(a.value - b.value)); }),
    Member("Lua_Multiply", [](Big a, Big b) { return Return(std::to_string(a.value * b.value)); }),
    Member("Lua_Divided", [](Big a, Big b) { return b.value != 0 && Return(std::to_string(a.value / b.value)); }),
    Member("Lua_Less", [](Big a, Big b) { return a.value < b.value; }),
};

// ---- Without effect

using T = TextOrNil;

const UiMembers s_nothing = {
    Nothing<>("Lua_GetUserGUID"),
    Nothing<>("Lua_GetMACID"),
    Nothing<>("Lua_GetHDDID"),
    Nothing<>("Lua_GetCPUID"),
    Nothing<>("Lua_IsVPN"),
    Nothing<T, T>("Lua_GetRealIp"),
    Nothing<bool>("Lua_ClientReconnect"),
    Nothing<T, T, T>("Lua_ClientReconnect2"),
    Nothing<>("Lua_GetClientRunNum"),
    Nothing<>("Lua_ReloadAllDBFiles"),
    Nothing<>("Lua_GetExtraDataPath"),
    Nothing<T, T, T, T, T, uint32_t>("Lua_GetUrl"),
    Nothing<T, T, T, T, uint32_t>("Lua_GetUrl2"),
    Nothing<>("Lua_CreateEvent"),
    Nothing<T>("Lua_CloseEvent"),
    Nothing<T>("Lua_SetEvent"),
    Nothing<T, T, T, T>("Lua_FindDBE"),
    Nothing<T>("Lua_MD5File"),
    Nothing<int, bool>("Lua_InitChannelTextGrow"),
    Nothing<int, bool>("Lua_InitChannelExTextGrow"),
    Member("Lua_OpenUrlUseIEByType", [](int) { return true; }),
    Member("Lua_GetWindowName", [] { return true; }),
    Member("Lua_GetProcessName", [] { return true; }),
};

} // namespace

bool SubmitScriptForm(std::string_view script, std::string_view function, std::string_view fields)
{
    if (script.empty() || function.empty())
        return false;
    protocol::SubmitForm form;
    form.script_name = std::string(script);
    form.function_name = std::string(function);
    for (std::string_view rest = fields; !fields.empty();) {
        const size_t end = rest.find('#');
        form.info.push_back(protocol::ProtocolTools::GetParmInfo(rest.substr(0, end)));
        if (end == rest.npos)
            break;
        rest.remove_prefix(end + 1);
    }
    form.num = uint16_t(form.info.size());
    return SendSubmitForm(std::move(form));
}
