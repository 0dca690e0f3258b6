#include "game/gui/window_script.h"

#include "game/gui/wnd_base.h"
#include "game/lua/lua_gui_manager.h"
#include "game/lua/lua_manager.h"

#include <string>

bool OpenWindowScript(const RDWndBase& window, std::string_view name)
{
    LuaManager& scripts = LuaManager::Instance();
    if (!scripts.HasLua(name, true))
        return false;
    scripts.SetAttachParent(window.GetGUIID());
    scripts.LoadLuaScripts(name, true, true);
    scripts.SetAttachParent(0);
    return true;
}

bool OpenWindowLook(RDWndBase& window, std::string_view name)
{
    const bool hasLayout = LuaGUIManager::Instance().RDIsFileExist(std::string(name) + ".lay", false);
    return (hasLayout && window.LoadLayOut(name)) || OpenWindowScript(window, name);
}
