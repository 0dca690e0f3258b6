#include "game/windows/social/chat_commands.h"

#include "game/base/debug.h"
#include "game/data/quest_tables.h"
#include "game/framework/fps.h"
#include "game/gui/wnd_base.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_module.h"
#include "game/overhead/scene_base.h"
#include "game/protocol/script_messages.h"
#include "game/scene/scene_loader.h"
#include "game/session/game_status.h"
#include "game/stores/prompts.h"

#include "common/encoding.h"
#include "common/text.h"
#include "engine/core/device.h"

#include <algorithm>

namespace {

void Say(const std::string& text)
{
    Prompts::Show(PromptKind::ChatLine, text);
}

struct Command {
    std::string_view word;
    void (*act)(); // none only leaves its name in the log
    bool hidesChat = false;
};
constexpr Command kCommands[] = {
    {"@dg", [] { ChatCommands::SwitchDebugMode(); }},
    {"@ptinwnd", nullptr},
    {"@md5", nullptr},
    {"@version", nullptr},
    {"@relogin", nullptr},
    {"@reload", [] { ChatCommands::ReloadScripts(); }, true},
    {"@exit", [] { ChatCommands::BackToLogin(); }, true},
    {"@re",
     [] {
         ChatCommands::ReloadScripts();
         ChatCommands::BackToLogin();
     },
     true},
    {"@syslog", [] { Say(DebugView::AddSysLog() ? "开启syslog..." : "关闭syslog..."); }},
    {"@fps", [] { FPS::Instance().isopen = !FPS::Instance().isopen; }},
    {"@cs", [] { SceneLoader::s_keepsScenery = !SceneLoader::s_keepsScenery; }},
    {"@sceneLayer", [] { Overhead::ShowRender = !Overhead::ShowRender; }},
    {"@showver", [] { Say("客户端版本：" + engine::Device::Fact("version")); }},
    {"@debugcloud",
     [] {
         bool& isOn = GameStatus::Instance().m_EnableDebugCloud;
         isOn = !isOn;
         Say(isOn ? "允许调试云挂机" : "关闭调试云挂机");
     }},
};

bool DoOwn(std::string_view text, RDWndBase& chat)
{
    const Command* command = std::ranges::find(kCommands, text, &Command::word);
    if (command == std::end(kCommands))
        return text.starts_with("@checkimagedata ") || text.starts_with("@showweapon ");
    if (command->act)
        command->act();
    else
        CDebug::Log("Todo {}", text);
    if (command->hidesChat)
        chat.SetVisibleM(false);
    return true;
}

bool DoScripts(std::string_view text)
{
    return text.size() > 2 && text.starts_with("@@") &&
           LuaManager::Instance().GetLuaGlobal("UseClientCommand", false) &&
           LuaManager::CallFunctionAndReturn<bool>("ClientCommandHandler", std::string(common::Trimmed(text)));
}

} // namespace

bool DoChatCommand(std::string_view text, RDWndBase& chat)
{
    const size_t blank = text.find(' ');
    const bool isShortTalk = blank != text.npos && common::Utf16Length(text) < 4;
    if (!text.starts_with('@') || text.size() < 2)
        return false;
    if (DoOwn(text, chat) || DoScripts(text))
        return true;
    if (isShortTalk)
        return false;
    protocol::GMCommandReq command;
    command.cmd = text.substr(1, blank == text.npos ? blank : blank - 1);
    command.param = blank == text.npos ? "" : text.substr(blank + 1);
    if (NetModule* net = Modules::Net())
        net->Send(command);
    return true;
}
