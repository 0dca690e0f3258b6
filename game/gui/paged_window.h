// A window of several pages, for rooms that can't see its class.
//
//     PagedWindow::Toggle("RoleGUI", RolePages::Skills);
#pragma once

#include <string_view>

class PagedWindow {
public:
    virtual void SelectPage(int page) = 0; // one that there isn't changes nothing
    virtual int GetActivePageIdx() const = 0;

    // Opens the window, unless it is open, and turns to the page.
    static void Show(std::string_view className, int page);
    // The same, but closes a window that shows the page already.
    static void Toggle(std::string_view className, int page);

protected:
    ~PagedWindow() = default;
};

struct RolePages {
    enum { Equipment, Properties, Status, Skills, Titles, Others, SkillSet, Count };
};
struct HeroPages {
    enum { Properties, Skills, Protection, Count };
};
