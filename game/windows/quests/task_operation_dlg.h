// One quest of the person who talks: taking it, or handing it in with the choice of a reward. When another quest
// follows, the dialog goes on with it.
#pragma once

#include "game/gui/wnd_base.h"
#include "game/gui/wnd_ref.h"
#include "game/windows/quests/quest_texts.h"

#include <string>

// What is said and given, from the top down. Its cells take a press for the reward that the player wants.
class TaskOpDisplayDlg : public RDWndBase {
public:
    static constexpr uint16_t kNoChoice = 0xffff;

    explicit TaskOpDisplayDlg(RDWndBase* parent);
    void SetQuestInfo(const QuestInfo& info, QUEST_OPERATION_TYPE step);
    uint16_t GetSelectItemID() const { return m_ItemIndex; }
    int GetDisplayTotalHeight() const { return m_YOffset; }

private:
    RDWndBase* Show(const std::string& name, bool isShown);
    void ShowText(const char* name, const std::vector<std::string>& lines);
    void ShowHeading(const char* name, int text, bool isShown);
    int ShowAmount(const char* picture, const char* number, const std::string& amount, int x);
    void ShowCells(int first, int last, const std::vector<ItemGUILook>& items);
    void Choose(int index);

    uint16_t m_ItemIndex = kNoChoice;
    int m_YOffset = 0;
};

class TaskOperationDlg : public RDWndBase {
public:
    explicit TaskOperationDlg(const std::string& ID);

    void SetTaskInfo(const QuestHolder& quest, QUEST_OPERATION_TYPE step);
    void OnAcceptButton();
    void OnFinishButton();
    void Proceed(); // the button that is there is pressed

    bool MouseWheelM(uint32_t flags, RDPoint point, int touchID) override;
    void CloseM() override;

protected:
    void OnDestroy() override;

private:
    // In "TouchBack" where there is one, else in the dialog.
    RDWndBase* Inside(const std::string& name) const;

    RefTo<TaskOpDisplayDlg> m_area;
    const QuestHolder* m_quest = nullptr; // templates stay
    QUEST_OPERATION_TYPE m_step = eDEFAULT;
    bool m_QuestAccept = false;
    const bool m_ForceAcceptMainTask;
};
