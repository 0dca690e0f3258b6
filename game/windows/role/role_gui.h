// The windows of the player's role and of his hero: a frame with a button for each page.
#pragma once

#include "game/gui/controls/game_window.h"
#include "game/gui/paged_window.h"
#include "game/stores/game_data_obsever.h"

#include <span>
#include <string>

class PageFrame : public GameWindow, public PagedWindow {
public:
    void SelectPage(int page) override;
    int GetActivePageIdx() const override { return m_nActivePageIdx; }

protected:
    struct Page {
        const char *button, *window, *beside; // a second window, or none
    };
    PageFrame(const std::string& ID, std::span<const Page> pages);

    void OnActivePage(int page);
    void HideAllChildDlg() const;
    void OnDestroy() override;

private:
    void ShowPage(const char* window, bool on) const;

    const std::span<const Page> m_pages;
    int m_nActivePageIdx = 0;
};

// Its pages are numbered as in RolePages.
class RoleGUI : public PageFrame {
public:
    explicit RoleGUI(const std::string& ID);
    void SelectPage(int page) override;
    bool OnActiveM(bool active) override;

protected:
    void OnDestroy() override;
};

// And these as in HeroPages. What he wears stands beside the first two.
class HeroGUI : public PageFrame, private RolePropertyObsever {
public:
    explicit HeroGUI(const std::string& ID);
    void UpDatedataM() override;

private:
    void UpdataRoleProperty() override {}
    void UpdataHeroProperty() override { m_isStale = true; }

    bool m_isStale = true;
};
