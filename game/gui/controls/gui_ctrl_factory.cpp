#include "game/gui/controls/gui_ctrl_factory.h"

#include "game/base/debug.h"
#include "game/gui/ui_manager.h"
#include "game/gui/wnd_base.h"
#include "game/lua/lua_manager.h"
#include "game/lua/lua_task.h"
#include "game/net/veltor_utility.h"
#include "game/util/files/zrc4.h"
#include "game/util/values/number_text.h"
#include "game/util/values/utility.h"

#include <pugixml.hpp>

#include <map>

namespace {

constexpr int kMostDeep = 100;

// Of the element and all in it.
std::string InnerText(const pugi::xml_node& element)
{
    struct Collector : pugi::xml_tree_walker {
        std::string text;
        bool for_each(pugi::xml_node& node) override
        {
            text += node.type() == pugi::node_pcdata || node.type() == pugi::node_cdata ? node.value() : "";
            return true;
        }
    } collector;
    pugi::xml_node(element).traverse(collector);
    return std::move(collector.text);
}

std::string WithoutBlanks(std::string text)
{
    Utility::Erase(text, ' ');
    return text;
}

} // namespace

GUICtrlFactory::GUICtrlFactory()
{
    LuaManager::SetVar("FormParam", LuaTable::New());
}

void GUICtrlFactory::SetParam(std::string text)
{
    m_CtrlParam = std::move(text);
    if (m_CtrlParam.empty())
        return;
    std::vector<std::string> parts(1);
    for (size_t i = 0; i < m_CtrlParam.size(); ++i) {
        if (m_CtrlParam.compare(i, 2, "\\#") == 0)
            parts.back() += m_CtrlParam[++i];
        else if (m_CtrlParam[i] == '#')
            parts.emplace_back();
        else
            parts.back() += m_CtrlParam[i];
    }
    LuaTable table = LuaTable::New(int(parts.size()));
    for (size_t i = 0; i < parts.size(); ++i) {
        table.Set(int(i) + 1, parts[i]);
        const size_t equals = parts[i].find('=');
        const std::string key = equals == std::string::npos ? "" : WithoutBlanks(parts[i].substr(0, equals));
        if (!key.empty())
            table.Set(key, parts[i].substr(equals + 1));
    }
    LuaManager::SetVar("FormParam", table);
}

// ---- Reading

bool GUICtrlFactory::ParseFile(const std::string& name)
{
    m_FilePath = name;
    const LuaGUIManager::Data file = LuaManager::Instance().GetFile(name, false, true);
    return file && ParseString(*file);
}

bool GUICtrlFactory::ParseString(std::string_view text)
{
    m_Valid = false;
    try {
        const std::string xml = VeltorUtility::ConvertXmlString(ZRc4::ParseDataDecode(text));
        pugi::xml_document document;
        if (xml.empty() || !document.load_buffer(xml.data(), xml.size())) {
            DebugView::LogError(fmt::format("{} DoParse failed!", m_FilePath.empty() ? text : m_FilePath));
            return false;
        }
        const pugi::xml_node form = document.child("form");
        if (!form)
            return false;
        ParseChildren(form, form.attribute("default_parent").value(), 0);
    } catch (const std::exception& error) {
        CDebug::LogException(m_FilePath, error);
        return false;
    }
    Group();
    return m_Valid = true;
}

void GUICtrlFactory::ParseChildren(const pugi::xml_node& element, const std::string& path, int depth)
{
    if (depth > kMostDeep)
        throw std::runtime_error("the form's elements are too deep in each other");
    for (const pugi::xml_node& child : element) {
        const std::string_view name = child.name();
        if (child.type() != pugi::node_element)
            continue;
        if (name == "script_entry") {
            m_PreScripts.push_back("local func = function()\r\n" + InnerText(child) + "\nend; FormEntryValue = func()");
            continue;
        }
        if (name == "script") {
            m_Scripts.push_back(InnerText(child));
            continue;
        }
        const CTRL_DEFINE::Kind* kind = CTRL_DEFINE::Find(name);
        const std::string_view ID = Trimmed(child.attribute("id").value());
        if (!kind || ID.empty()) {
            m_UnknowText += InnerText(child);
            continue;
        }
        const pugi::xml_attribute parent = child.attribute("parent");
        Ctrl& ctrl = m_Ctrls.emplace_back();
        ctrl.kind = kind;
        ctrl.parent = WithoutBlanks(parent ? parent.value() : path);
        ctrl.ID = ID;
        for (const pugi::xml_attribute& attribute : child.attributes())
            if (const std::string_view key = attribute.name(); key != "id" && key != "parent")
                ctrl.values.emplace_back(key, attribute.value());
        ParseChildren(child, ctrl.Path(), depth + 1);
    }
}

// Whose parent is in the form too belongs to that one, whatever their order. The others have a window that exists.
void GUICtrlFactory::Group()
{
    std::map<std::string, Ctrl*> byPath;
    for (Ctrl& ctrl : m_Ctrls)
        byPath.emplace(ctrl.Path(), &ctrl);
    for (Ctrl& ctrl : m_Ctrls) {
        const auto found = byPath.find(ctrl.parent);
        Ctrl* parent = found == byPath.end() ? nullptr : found->second;
        const Ctrl* top = parent;
        while (top && top != &ctrl)
            top = top->above;
        if (!parent || top) // none, or they stand in a ring
            continue;
        ctrl.above = parent;
        parent->below.push_back(&ctrl);
    }
}

// ---- Building

void GUICtrlFactory::RunScript()
{
    if (!m_Valid)
        return;
    LuaManager& scripts = LuaManager::Instance();
    for (const std::string& condition : m_PreScripts) {
        LuaManager::SetVar("FormEntryValue", nullptr); // that of another form doesn't count
        scripts.RunLuaString(condition, m_FilePath);
        m_Legal = LuaManager::GetVar("FormEntryValue", true);
        if (!m_Legal)
            return;
    }
    for (const std::string& script : m_Scripts)
        scripts.RunLuaString(script, m_FilePath);
}

void GUICtrlFactory::CreateAllCtrls()
{
    if (!m_Valid || !m_Legal)
        return;
    for (Ctrl& ctrl : m_Ctrls)
        if (!ctrl.above)
            Create(ctrl, 0);
}

void GUICtrlFactory::Create(Ctrl& ctrl, int depth)
{
    RDWndBase* parent = ctrl.above ? ctrl.above->window.Get() : UIManager::The().GetWindow(nullptr, ctrl.parent);
    if (!parent || depth > kMostDeep)
        return;
    RDWndBase* window = parent->FindChildM(ctrl.ID);
    if (!window || !window->IsLiveM())
        window = MakeFormControl(*ctrl.kind, ctrl.ID, parent, ctrl.values);
    if (!window)
        return;
    ctrl.window = window;
    UpdateFormControl(*window, *ctrl.kind, ctrl.values);
    for (Ctrl* child : ctrl.below)
        Create(*child, depth + 1);
    Announce(ctrl, window->GetGUIID());
}

void GUICtrlFactory::Announce(const Ctrl& ctrl, int window) const
{
    if (const std::string_view moveIn = FindFormValue(ctrl.values, "OnItemMoveIn");
        !moveIn.empty() && ctrl.kind->type == CtrlItemCtrl)
        LuaManager::CallFunction("Sys_PushBackItemWindow", window, moveIn);
    if (const std::string_view init = FindFormValue(ctrl.values, "OnInit"); !init.empty())
        LuaTask::Instance().AddTask([function = std::string(init), window,
                                     param = m_CtrlParam] { LuaManager::CallFunction(function, window, param, 0, 0); },
                                    1, 1);
}
