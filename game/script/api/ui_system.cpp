// UI: forms and commands for the server, and what does nothing on a phone.
#include "game/net/net_module.h"
#include "game/net/submit_form.h"
#include "game/protocol/protocol_tools.h"
#include "game/protocol/script_messages.h"
#include "game/script/api/gui_public_api.h"
#include "game/script/api/window_arguments.h"

namespace {

// Always false, which scripts know.
bool SendGMCommand(std::string command, std::string parameter)
{
    if (NetModule* net = Modules::Net())
        net->Send(protocol::GMCommandReq{.cmd = std::move(command), .param = std::move(parameter)});
    return false;
}

const UiMembers s_servers = {
    Member("Lua_SubmitForm", [](TextOrNil script, TextOrNil function,
                                TextOrNil fields) { return SubmitScriptForm(script, function, fields); }),
    Member("Lua_SendGMCommand", SendGMCommand),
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
