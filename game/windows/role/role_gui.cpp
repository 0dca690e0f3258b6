#include "game/windows/role/role_gui.h"

#include "game/gui/controls/wnd_button.h"
#include "game/gui/gui_form_manager.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/player/hero_companion.h"
#include "game/windows/role/equiment_page.h"
#include "game/windows/role/role_skill_set.h"
#include "game/windows/role/skill_page.h"
#include "game/windows/role/title_page.h"
#include "game/windows/role/value_pages.h"
#include "game/windows/settings/setting_pages.h"

#include <utility>

namespace {

const bool s_knowsRoleGUI = GUIFormManager::Know<RoleGUI>() && GUIFormManager::Know<HeroGUI>();

} // namespace

PageFrame::PageFrame(const std::string& ID, std::span<const Page> pages) : GameWindow(ID), m_pages(pages)
{
    AddFlagsM(flg_wndBase_autoTop);
    Build();
    ModifyWndProperty(this, WndMovable | WndClosesByEsc);
    DoDialogOpen();
    OnChildClick("Close", [this] { CloseM(); });
    for (size_t page = 0; page < m_pages.size(); ++page)
        OnChildClick(m_pages[page].button, [this, page] { SelectPage(int(page)); });
}

void PageFrame::OnDestroy()
{
    DoDialogClose();
    GameWindow::OnDestroy();
}

void PageFrame::OnActivePage(int page)
{
    m_nActivePageIdx = page;
    for (size_t i = 0; i < m_pages.size(); ++i)
        if (auto* const button = Part<RDWndButton>(m_pages[i].button))
            button->SetIsActivePageBtn(int(i) == page);
}

void PageFrame::ShowPage(const char* window, bool on) const
{
    RDWndBase* const page = window ? FindChildM(window) : nullptr;
    if (page && page->GetVisibleM() != on)
        page->SetVisibleM(on);
}

void PageFrame::HideAllChildDlg() const
{
    for (const Page& page : m_pages) {
        ShowPage(page.window, false);
        ShowPage(page.beside, false);
    }
}

void PageFrame::SelectPage(int page)
{
    if (page < 0 || size_t(page) >= m_pages.size())
        return;
    OnActivePage(page);
    HideAllChildDlg();
    ShowPage(m_pages[size_t(page)].window, true);
    ShowPage(m_pages[size_t(page)].beside, true);
}

// ---- The player's

RoleGUI::RoleGUI(const std::string& ID)
    : PageFrame(ID, [] {
          static constexpr Page PAGENAME[RolePages::Count] = {
              {"RoleEquimentPage", "RoleEquiment", nullptr}, {"RolePropertyPage", "RolePropertyGUI", nullptr},
              {"RoleStatusPage", "RoleStatus", nullptr},     {"RoleSkillPage", "RoleSkill", nullptr},
              {"RoleTitlePage", "PlayerTitle", nullptr},     {"RoleOtherPage", "RoleOther", nullptr},
              {"RoleSkillSetPage", "RoleSkillSet", nullptr}};
          return std::span<const Page>(PAGENAME);
      }())
{
    new RoleEquiment("RoleEquiment", this);
    new RoleStatusPage("RoleStatus", this);
    new RolePropertyGUI("RolePropertyGUI", this);
    new PlayerTitle("PlayerTitle", this);
    new RoleOther("RoleOther", this);
    new RoleSkill("RoleSkill", this);
    new RoleSkillSet("RoleSkillSet", this);
    SelectPage(RolePages::Equipment);
}

// While he sees what he wears, the things that he taps go there.
void RoleGUI::SelectPage(int page)
{
    PageFrame::SelectPage(page);
    if (page != GetActivePageIdx())
        return;
    GUIFormManager& windows = GUIFormManager::Instance();
    windows.CloseItemWindow(ITEMWINDOW_ROLEEQUIPMENT);
    if (page == RolePages::Equipment)
        windows.OpenItemWindow(ITEMWINDOW_ROLEEQUIPMENT, "");
}

bool RoleGUI::OnActiveM(bool active)
{
    if (active)
        GUIFormManager::Instance().ActiveItemWindow(ITEMWINDOW_ROLEEQUIPMENT);
    return false;
}

void RoleGUI::OnDestroy()
{
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_CLOSEROLEGUI);
    PageFrame::OnDestroy();
}

// ---- The hero's

HeroGUI::HeroGUI(const std::string& ID)
    : PageFrame(ID, [] {
          static constexpr Page PAGENAME[HeroPages::Count] = {{"HeroPropertyPage", "HeroPropertyGUI", "HeroEquiment"},
                                                              {"HeroSkillPage", "HeroSkill", "HeroEquiment"},
                                                              {"HeroProtectPage", "HeroProtectSetting", nullptr}};
          return std::span<const Page>(PAGENAME);
      }())
{
    constexpr int kRight = 287;
    if (RDWndBase* const frame = FindChildM("GUI_0"))
        frame->SetCanRevMsg(false);
    (new HeroEquiment("HeroEquiment", this))->SetPosM(0, 78);
    (new HeroPropertyGUI("HeroPropertyGUI", this))->SetPosM(kRight, 82);
    (new HeroSkill("HeroSkill", this))->SetPosM(kRight, 82);
    (new HeroProtectSetting(this))->SetPosM(0, 74);
    // It only shows what he wears; his bag is a window of its own.
    OnChildClick("HeroPackagePage", [this] {
        OnActivePage(HeroPages::Protection);
        HideAllChildDlg();
        ShowChild("HeroEquiment", true);
    });
    SelectPage(HeroPages::Properties);
}

void HeroGUI::UpDatedataM()
{
    if (const PlayerSelf* const hero = m_isStale ? PlayerHeroCL::Get() : nullptr) {
        m_isStale = false;
        for (const auto& [name, text] :
             {std::pair("RoleLevel", std::to_string(hero->GetProperty(protocol::role_level))),
              std::pair("RoleName", hero->name())})
            SetChildText(name, text);
    }
    PageFrame::UpDatedataM();
}
