#include "game/script/api/window_arguments.h"

#include "common/type_name.h"
#include "game/base/debug.h"
#include "game/script/api/shared_members.h"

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

// UI's members have names of their own.
static void AddToUi(ScriptMember member)
{
    static std::deque<std::string> names; // members keep only their address
    member.name = names.emplace_back(std::string("Lua_") + member.name).c_str();
    LuaBinder::Add(ScriptApi::UI, member);
}

GuiMembers::GuiMembers(std::initializer_list<GuiMember> members)
{
    for (const GuiMember& member : members) {
        LuaBinder::Add(ScriptApi::GUI, member.gui);
        if (member.ui)
            AddToUi(*member.ui);
    }
}

SharedMembers::SharedMembers(std::initializer_list<SharedMember> members)
{
    for (const SharedMember& member : members) {
        LuaBinder::Add(ScriptApi::CL, member.cl);
        AddToUi(member.ui);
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

void PressByScript(RDWndBase& window, int up, int click)
{
    const auto script = UIManager::The().HearPlayer(false);
    if (window.IsEventExist(up))
        window.RaiseEventM(up, {&window, 0, {10, 10}});
    else if (window.IsEventExist(click))
        window.RaiseEventM(click);
}
