// CL and UI: the log, messages to the player, further scripts, and facts of the session that scripts ask for.
#include "common/file.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/data/quest_tables.h"
#include "game/script/api/shared_members.h"
#include "game/session/game_status.h"
#include "game/session/server_list.h"
#include "game/stores/prompts.h"

#include <filesystem>

namespace {

// ---- Scripts

// The log names the member as its API does.
bool Load(std::string_view member, const std::string& file, bool isForced)
{
    const bool isFound = LuaManager::Instance().LoadLuaScripts(file, isForced, false);
    CDebug::Log("{}, lua文件加载{}:{}.", member, isFound ? "成功" : "错误", file);
    return isFound;
}

template <bool IsForced>
SharedMember Loader(const char* name)
{
    constexpr const char* kName = IsForced ? "LoadLuaFileForce" : "LoadLuaFile";
    return {Member(name, [](TextOrNil file) { return Load(kName, std::string(file), IsForced); }),
            Member(name, [](TextOrNil file) {
                return Load(std::string("[LUAFILE] : Lua_") + kName, std::string(file), IsForced);
            })};
}

bool LoadAllLuaFiles()
{
    const bool isFirstFound = Load("LoadLuaFile", "LoadAllFile.lua", false);
    return Load("LoadLuaFile", "GameLogic.lua", false) && isFirstFound;
}

bool ReloadAllLuaFiles()
{
    return LuaManager::Instance().Init();
}

const SharedMembers s_files = {
    Loader<false>("LoadLuaFile"),
    Loader<true>("LoadLuaFileForce"),
    Same(Member("LoadAllLuaFiles", LoadAllLuaFiles)),
    Same(Member("ReloadAllLuaFiles", ReloadAllLuaFiles)),
    Same(Member("ReloadAllDBFiles", [] { return false; })),
    Shared<[] { return std::filesystem::current_path().string(); }>("GetCurWorkPath"),
};

// ---- The log, and what the player reads

void Log(TextOrNil text)
{
    DebugView::Log(text);
}

// The file holds the last text only.
bool LogFile(TextOrNil text)
{
    Log(text);
    if (text.empty())
        return false;
    const std::string path = (std::filesystem::current_path() / "Lua_log.txt").string();
    if (common::ReplaceFile(path, text))
        return true;
    CDebug::Log("write file {0} fail", path);
    return false;
}

bool ShowTypeMsg(int kind, TextOrNil text)
{
    const bool isKnown = kind >= int(PromptKind::ChatLine) && kind <= int(PromptKind::ChannelLine);
    if (isKnown)
        Prompts::Show(PromptKind(kind), std::string(text));
    return isKnown;
}

const SharedMembers s_messages = {
    Done<Log>("Log"),
    {Member("ShowTypeMsg", [](int kind, TextOrNil text) { ShowTypeMsg(kind, text); }),
     Member("ShowTypeMsg", ShowTypeMsg)},
};

const UiMembers s_log = {
    Member("Lua_LogFile", LogFile),
    Member("Lua_ChatMsg", [](TextOrNil text) { return ShowTypeMsg(int(PromptKind::ChatLine), text); }),
};

// ---- The session

const UiMembers s_session = {
    Member("Lua_GetAreaID", [] { return Return(ServerList::Site("m_AreaID")); }),
    Member("Lua_GetGroupID", [] { return Return(ServerList::Site("m_GroupID")); }),
    Member("Lua_GetAgentID", [] { return Return(ServerList::Site("m_AgentID")); }),
    Member("Lua_GetAccount", [] { return Return(GameStatus::Instance().m_CurUserName); }),
};

const ClMembers s_facts = {
    Member("CheckProtocol", [] { return common::WholeNumber<int>(ServerList::Site("m_CheckProtocol")).value_or(0); }),
    Member("GetCurTick", [] { return TimerManager::Instance().g_curTime; }),
    Member("SetGameEventFlag", [](int, int) {}),
    Member("GetGameEventFlag", [](int) { return 0; }),
    Member("TrackingData", [](TextOrNil, TextOrNil, TextOrNil) {}),
};

} // namespace
