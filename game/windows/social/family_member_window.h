// Who belongs to the family: a page of its window with the members, what can be done with them, and the panel beside it
// that tells of one.
#pragma once

#include "game/gui/controls/wnd_popup_menu.h"
#include "game/windows/social/family_dialog.h"

#include <optional>
#include <string>

class FamilyMemberWnd : public FamilyDialog {
public:
    FamilyMemberWnd(const std::string& ID, RDWndBase* parent);

    void Reflesh();                           // it comes into view
    void StartAgain(std::string search = {}); // other members are wanted

    const std::optional<protocol::MEMBER_INFO>& GetCurMember() const { return m_CurMember; }
    void DisplayPlayerInfo(const protocol::MEMBER_INFO& member);

    void OnFamilyChanged(FamilyPart part) override;
    void UpDatedataM() override;

protected:
    void OnDestroy() override;

private:
    void BindButtons();
    void AskForPage();
    void Search();
    void ShowMembers();
    void ShowTitles();
    void Choose(int row);
    void Forget();
    void UpdateButtons() const;
    void OpenTitles(bool forMember);

    FamilyPager m_pager;
    std::string m_search; // in their names
    uint32_t m_title = 0; // which they have; 0 for any
    std::optional<protocol::MEMBER_INFO> m_CurMember;
    WndRef m_pMenu;
};

// What can be done with the chosen member.
class FamilyMemberWndMenu : public RDWndPopupMenu {
public:
    FamilyMemberWndMenu(std::string ID, RDWndBase* parent);
};
