#include "game/gui/gui_form_manager.h"

#include "common/type_name.h"
#include "game/base/debug.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/script/runtime/game_gui_data_bridge.h"

#include <algorithm>
#include <memory>
#include <utility>

namespace {

// The scripts hear of these.
constexpr std::pair<std::string_view, int> Watched[] = {
    {"GameMainInterface", LUA_EVENT_INITRESCOMPLETE},
    {"Package", LUA_EVENT_OPENPAKAGEGUI},
    {"BigMapWindow", LUA_EVENT_OPENBIGMAPGUI},
    {"SystemSet", LUA_EVENT_OPENSYSSETGUI},
    {"FriendWindow", LUA_EVENT_OPENFRIENDGUI},
    {"FamilyWnd", LUA_EVENT_OPENFAMILYGUI},
    {"VipWnd", LUA_EVENT_OPENVIPGUI},
    {"MailListWnd", LUA_EVENT_OPENMAILGUI},
    {"QuestDlg", LUA_EVENT_OPENQUESTGUI},
    {"RoleGUI", LUA_EVENT_OPENROLEGUI},
    {"Campaign", LUA_EVENT_OPENBIGCAMPAIGNGUI},
    {"WareHouse", LUA_EVENT_OPENWAREHOUSEGUI},
    {"AdvWareHouse", LUA_EVENT_OPENADVWAREHOUSEGUI},
    {"GameMall", LUA_EVENT_OPENGAMEMALLGUI},
    {"GameSettingDlg", LUA_EVENT_OPENGAMESETTINGGUI},
    {"HeroGUI", LUA_EVENT_OPENHEROGUI},
    {"HeroPackage", LUA_EVENT_OPENHEROPACKAGE},
};

} // namespace

int GUIFormManager::EventOf(std::string_view className)
{
    const auto found = std::ranges::find(Watched, className, &std::pair<std::string_view, int>::first);
    return found == std::end(Watched) ? 0 : found->second;
}

void GUIFormManager::ActiveItemWindow(int kind)
{
    const auto last = std::find_if(m_ItemWindowTypeList.rbegin(), m_ItemWindowTypeList.rend(),
                                   [&](const auto& window) { return window.first == kind; });
    if (last != m_ItemWindowTypeList.rend())
        std::rotate(m_ItemWindowTypeList.begin(), last.base() - 1, last.base());
}

void GUIFormManager::CloseItemWindow(int kind)
{
    std::erase_if(m_ItemWindowTypeList, [&](const auto& window) { return window.first == kind; });
}

// One that closed by itself counts as none.
RDWndBase* GUIFormManager::Find(std::type_index type) const
{
    const auto found = m_pClassMap.find(type);
    RDWndBase* window = found == m_pClassMap.end() ? nullptr : found->second.Get();
    return window && window->IsLiveM() ? window : nullptr;
}

void GUIFormManager::Show(std::type_index type, const std::function<RDWndBase*(const std::string& ID)>& make)
{
    if (RDWndBase* open = Find(type)) {
        open->Relive(); // it may be closing
        return;
    }
    const std::string name = common::ShortTypeName(type);
    Guarded(name + " can't be opened: ", [&] {
        const int event = EventOf(name);
        RDWndBase* window = nullptr;
        if (const RDCanvas* desktop = UIManager::The().GetDeskTopM(); event != 0 && desktop)
            window = desktop->FindChildM(name);
        if (window && window->IsLiveM() && std::type_index(typeid(*window)) == type)
            window->Relive(); // it may be closing
        else
            window = make(name);
        m_pClassMap[type] = window;
        if (event != 0)
            GameGUIDataBridge::Instance().OnGameLuaEvent(event);
    });
}
