#include "game/gui/gui_form_manager.h"

#include "common/type_name.h"
#include "game/base/debug.h"
#include "game/gui/gui_calls.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"

#include <algorithm>
#include <memory>
#include <utility>

namespace {

constexpr std::pair<std::string_view, int> Watched[] = {
    {"GameMainInterface", 3}, {"Package", 27},    {"BigMapWindow", 37}, {"SystemSet", 32}, {"FriendWindow", 36},
    {"FamilyWnd", 33},        {"VipWnd", 34},     {"MailListWnd", 30},  {"QuestDlg", 31},  {"RoleGUI", 29},
    {"Campaign", 38},         {"WareHouse", 39},  {"AdvWareHouse", 40}, {"GameMall", 41},  {"GameSettingDlg", 42},
    {"HeroGUI", 94},          {"HeroPackage", 95}};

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
        if (!window || !window->IsLiveM() || std::type_index(typeid(*window)) != type)
            window = make(name);
        m_pClassMap[type] = window;
        if (event != 0)
            GuiCalls::Do(GuiCalls::OnGameLuaEvent, event);
    });
}
