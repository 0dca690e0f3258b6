#include "game/script/api/window_arguments.h"

#include "common/type_name.h"
#include "game/base/debug.h"

#include <deque>

RDWndBase* CurrentWindow()
{
    const int handle = LuaManager::Instance().GetTemporary();
    if (handle == 0)
        return nullptr;
    RDWndBase* window = UIManager::The().GetWndHandle(handle);
    if (!window)
        DebugView::Log("UI控件不存在。函数:LuaManager::GetTemporary()");
    return window;
}

GuiMembers::GuiMembers(std::initializer_list<GuiMember> members)
{
    for (const GuiMember& member : members) {
        LuaBinder::Add(ScriptApi::GUI, member.gui);
        if (member.ui) {
            static std::deque<std::string> names; // members keep only their address
            ScriptMember current = *member.ui;
            current.name = names.emplace_back(std::string("Lua_") + current.name).c_str();
            LuaBinder::Add(ScriptApi::UI, current);
        }
    }
}

void LogWrongCurrent(const RDWndBase& window)
{
    CDebug::Log("UI控件类型转换失败，句柄和类型不匹配, got: {0}。函数:LuaManager::GetTemporary()",
                common::TypeName(typeid(window)));
}

bool MakeCurrent(const RDWndBase* window)
{
    if (!window)
        return false;
    LuaManager::Instance().SetTemporary(window->GetGUIID());
    return Return(window->GetGUIID());
}
