// What the family's managers write: its titles, and its notice.
#pragma once

#include "game/windows/social/family_dialog.h"

#include <optional>
#include <string>

// For a member it gives him one of the titles, for none it changes the titles themselves.
class FamilyTitleWnd : public FamilyDialog {
public:
    explicit FamilyTitleWnd(const std::string& ID);
    void SetInfo(std::optional<protocol::MEMBER_INFO> member);
    void OnFamilyChanged(FamilyPart part) override;

private:
    int GetCurSelTitleID() const; // -1 for none
    void ShowTitles();
    void Award();
    void Rename();
    void Delete();

    std::optional<protocol::MEMBER_INFO> m_PlayerInfo;
};

class FamilyNoticeEditWnd : public FamilyDialog {
public:
    explicit FamilyNoticeEditWnd(const std::string& ID);
};
