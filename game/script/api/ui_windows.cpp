// UI: opens window scripts, finds and makes windows, and works on the current one.
#include "common/file.h"
#include "game/base/debug.h"
#include "game/gui/app_delegate.h"
#include "game/gui/controls/gui_ctrl_factory.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/lua_load_layout.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/script/api/window_arguments.h"

#include <pugixml.hpp>

namespace {

// Runs the script that builds the window below that parent.
bool OpenWindow(Root0 parent, TextOrNil name)
{
    LuaManager& scripts = LuaManager::Instance();
    if (!scripts.HasLua(name, true))
        return false;
    scripts.SetAttachParent(parent->GetGUIID());
    scripts.LoadLuaScripts(name, true, true);
    scripts.SetAttachParent(0);
    return true;
}

void Build(GUICtrlFactory& form)
{
    form.RunScript();
    form.CreateAllCtrls();
}

// "shop#7" is the form "shop" with the parameter "7": a form's file, or else a window script.
bool GenForm(TextOrNil path)
{
    const size_t mark = std::min(path.find('#'), path.size());
    const std::string name(path.substr(0, mark));
    if (path.empty())
        return false;
    std::string layout, script;
    if (name.find('.') == name.npos) {
        layout = name + ".laye";
        script = name + ".lua";
    } else if (name.find(".laye") != name.npos) {
        layout = name;
    } else if (name.find(".lua") != name.npos) {
        script = name;
    }
    GUICtrlFactory form;
    form.SetParam(std::string(path.substr(std::min(mark + 1, path.size()))));
    std::string opened;
    if (!layout.empty() && LuaManager::Instance().HasLaye(layout, true)) {
        if (!form.ParseFile(layout))
            return false;
        Build(form);
        opened = layout;
    } else {
        if (script.empty() || !OpenWindow({{UIManager::The().GetDeskTopM()}}, {script.data(), script.size()}))
            return false;
        opened = script;
    }
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_WNDLOADLAYOUT, opened, uint64_t(0));
    return true;
}

bool GenFormByString(TextOrNil text)
{
    GUICtrlFactory form;
    if (!form.ParseString(text))
        return false;
    Build(form);
    return true;
}

// One control from the element that a layout would have for it.
bool CreateCtrl(Cur<> parent, int type, TextOrNil layout)
{
    if (layout.empty())
        return false;
    pugi::xml_document document;
    if (const pugi::xml_parse_result read = document.load_buffer(layout.data(), layout.size()); !read) {
        CDebug::LogError("读取文件错误，原因为：{}", read.description());
        return false;
    }
    std::optional<UIWndProperty> record = UIManager::CreateUIProperty(type);
    if (!record || !document.document_element())
        return false;
    record->Load(document.document_element());
    RDWndBase* control = record->UIType == type ? UIManager::CreateGUIWnd(*record, parent.window) : nullptr;
    if (control)
        control->UpdataByProperty(*record);
    return MakeCurrent(control);
}

bool LoadLayoutFile(Cur<> window, const std::string& file)
{
    const std::optional<std::string> layout = common::ReadFile(file);
    return layout && window->LoadLayOutString(*layout);
}

const UiMembers s_opening = {
    Member("Lua_OpenWindow", OpenWindow),
    Member("Lua_GetWindow", [](TextOrNil path) { return MakeCurrent(UIManager::The().GetWindow(nullptr, path)); }),
    Member("Lua_FindWindow",
           [](Root0 start, TextOrNil path) { return MakeCurrent(UIManager::The().GetWindow(start.window, path)); }),
    Member("Lua_CreateWnd",
           [](TextOrNil ID, Root0 parent) {
               if (ID.empty())
                   return false;
               const auto* window = new RDWndBase(std::string(ID), parent.window);
               return window->IsLiveM() && MakeCurrent(window);
           }),
    Member("Lua_GenForm", GenForm),
    Member("Lua_GenFormByString", GenFormByString),
    Member("Lua_FindChildM",
           [](Cur<> window, TextOrNil ID) { return !ID.empty() && MakeCurrent(window->FindChildM(ID)); }),
    Member("Lua_WndCreateCtrl", CreateCtrl),
    Member("Lua_WndLoadLayOut", [](Cur<> window, TextOrNil name) { return !name.empty() && window->LoadLayOut(name); }),
    Member("Lua_WndLoadLayOutFile", LoadLayoutFile),
    Member("Lua_WndLoadLayOutString",
           [](Cur<> window, TextOrNil layout) {
               if (layout.empty())
                   return false;
               window->LoadLayOutString(std::string(layout));
               return true;
           }),
};

template <int Up, int Click>
bool Press(Cur<> window)
{
    PressByScript(*window, Up, Click);
    return true;
}

const UiMembers s_current = {
    Member("Lua_WndInvalidate", [](Cur<>) { return true; }), // what changes is drawn by itself
    Ui<&RDWndBase::CloseM>("Lua_WndCloseM"),
    Ui<&RDWndBase::RegistScriptEvent>("Lua_WndRegistScript"),
    Ui<&RDWndBase::UnRegistScriptEvent>("Lua_WndUnRegistScript"),
    Ui<&RDWndBase::ClearScriptEvent>("Lua_WndPurgeScript"),
    Ui<&RDWndBase::GetVisibleM>("Lua_WndGetVisibleM"),

    Member("Lua_WndIsLive", [](Cur<> window) { return window->IsLiveM(); }),
    Member("Lua_WndGetParentM",
           [](Cur<> window) {
               if (const RDWndBase* parent = window->GetParentM())
                   LuaManager::Instance().SetTemporary(parent->GetGUIID());
               return window->GetParentM() != nullptr;
           }),
    Member("Lua_WndPtInWindowM", [](Cur<> window, int x, int y) { return window->PtInWindowM(x, y); }),
    Member("Lua_WndGetPosM", [](Cur<> window) { return ReturnTable(window->GetPosM().x, window->GetPosM().y); }),
    Member("Lua_WndGetSizeM", [](Cur<> window) { return ReturnTable(window->GetSizeM().cx, window->GetSizeM().cy); }),
    Member("Lua_WndGetScreenPos",
           [](Cur<> window) { return ReturnTable(window->GetPosInScreenM().x, window->GetPosInScreenM().y); }),
    Member("Lua_WndGetIDM", [](Cur<> window) { return !window->GetIDM().empty() && Return(window->GetIDM()); }),
    Member("Lua_WndAddTimer", [](Cur<> window, int id, int elapse,
                                 std::string function) { return window->AddTimer(id, elapse, std::move(function)); }),
    Member("Lua_WndAddTimerBrief", [](Cur<>, int, TextOrNil) { return Return(0); }),
    Member("Lua_WndDelTimer", [](Cur<> window, int id) { return window->DelTimer(id); }),
    Member("Lua_WndMoveToParentBottom", [](Cur<>) { return true; }),
    Member("Lua_WndMoveToParentTop", [](Cur<>) { return true; }),
    Member("Lua_WndClick", Press<mouse_lbUp, mouse_lbClick>),
    Member("Lua_WndRClick", Press<mouse_rbUp, mouse_rbClick>),
    Member("Lua_WndDbClick", Press<mouse_lbDbClick, mouse_lbDbClick>),
    Member("Lua_WndRDbClick", Press<mouse_rbDbClick, mouse_rbDbClick>),
    Member("Lua_WndSetFocusM", [] { return false; }),
};

const UiMembers s_layouts = {
    Member("Lua_LayoutClearAll",
           [] {
               LuaLoadLayout::Instance().ClearAll();
               return true;
           }),
    Member("Lua_LayoutClear",
           [](std::string_view name) {
               LuaLoadLayout::Instance().Clear(name);
               return true;
           }),
};

template <auto Method>
ScriptMember ItemWindow(const char* name)
{
    return Member(name, [](int kind) {
        (GUIFormManager::Instance().*Method)(kind);
        return true;
    });
}

bool OpenByName(std::string_view name, int x, int y)
{
    constexpr int kNowhere = -1;
    GUIFormManager& windows = GUIFormManager::Instance();
    windows.ShowWndByName(name);
    RDWndBase* window = x == kNowhere || y == kNowhere ? nullptr : windows.GetWndByName(name);
    if (window)
        window->SetPosM(x, y);
    return window;
}

const UiMembers s_gameWindows = {
    Member("Lua_OpenGameFormDlg", [](TextOrNil name, int x, int y) { return OpenByName(name, x, y); }),
    Member("Lua_CloseGameFormDlg",
           [](std::string_view name) {
               GUIFormManager::Instance().CloseWndByName(name);
               return true;
           }),
    Member("Lua_MessageBox",
           [](std::string ID, MESSAGE_TYPE type, MESSAGE_STYLE style, const std::string& text) {
               auto* box = new MessageBox(std::move(ID), type, style);
               box->SetMessageText(text);
               return Return(box->GetGUIID());
           }),
};
const ClMembers s_forms = {
    Member("OpenGameFormDlg", [](TextOrNil name, int x, int y) { OpenByName(name, x, y); }),
    Member("SetGUIFormColorData",
           [](int number, int r, int g, int b, int a) {
               GUIFormManager::Instance().GetColorMap()[number] = RDColor(r, g, b, a);
           }),
};

const UiMembers s_itemWindows = {
    Member("Lua_WndOpenItemWindow",
           [](int kind, std::string function) {
               GUIFormManager::Instance().OpenItemWindow(kind, std::move(function));
               return true;
           }),
    ItemWindow<&GUIFormManager::ActiveItemWindow>("Lua_WndActiveItemWindow"),
    ItemWindow<&GUIFormManager::CloseItemWindow>("Lua_WndCloseItemWindow"),
    Member("Lua_WndGetCurItemWindow", [] { return Return(GUIFormManager::Instance().GetCurItemWindow()); }),
};

const UiMembers s_screen = {
    Member("Lua_GetScreenSize",
           [] { return ReturnTable(int(AppDelegate::GetVisibleSize().x), int(AppDelegate::GetVisibleSize().y)); }),
    Member("Lua_GetScreenWidth", [] { return Return(int(AppDelegate::GetVisibleSize().x)); }),
    Member("Lua_GetScreenHeight", [] { return Return(int(AppDelegate::GetVisibleSize().y)); }),
};

} // namespace
