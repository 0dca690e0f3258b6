// The player's family: its frame with four pages, and those about what happened and about friends and foes.
#pragma once

#include "game/stores/chat_data.h"
#include "game/windows/social/family_dialog.h"

#include <string>

class FamilyMemberWnd;

class FamilyWnd : public FamilyDialog {
public:
    enum Page { MainPage, RelationPage, MemberPage, ChatPage, PageCount };

    explicit FamilyWnd(const std::string& ID);
    static FamilyWnd* Current(); // none unless it is open

    void SelectPage(int page);
    int GetActivePageIdx() const { return m_ActivePageIdx; }
    FamilyMemberWnd* GetMemberWnd() const;
    bool ShowsOnlineOnly() const;

    void OnFamilyChanged(FamilyPart part) override;

protected:
    void OnDestroy() override;

private:
    void BuildPages();
    void HideAllChildDlg();
    void UpdateUI_BasicInfo();
    void UpdateUI_FamilyInfo();
    void UpdateUI_Relations();
    void RemoveChosen(const char* list);

    int m_ActivePageIdx = MainPage;
};

// What the family says: in green, and what is said to it in yellow.
class FamilyChatWnd : public FamilyDialog, private ChatView {
public:
    FamilyChatWnd(const std::string& ID, RDWndBase* parent);

private:
    bool AddContent(const ChatRecordPtr& record, bool isNew) override;
};
