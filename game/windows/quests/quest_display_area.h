// What the quest window says about the chosen quest: who gives it and who takes it back, its goals and rewards, and the
// button that sends the player there.
#pragma once

#include "game/gui/wnd_base.h"
#include "game/windows/quests/quest_texts.h"

#include <string>
#include <vector>

class RDWndRichEdit;

class QuestDisplayAreaDlg : public RDWndBase {
public:
    explicit QuestDisplayAreaDlg(RDWndBase* parent);

    void SetQuestContent(const QuestHolder& quest);
    void HideQuestData();

private:
    RDWndRichEdit* ShowText(const char* name, const std::vector<std::string>& lines);
    void ShowNPC(const QuestInfo& info);
    void ShowRewards(const QuestInfo& info);
    int ShowCells(int first, int last, const std::vector<ItemGUILook>& items, int x, int step);
    void Place(RDWndBase& control, int x); // below what there is already, where texts flow
    void GoForTask();

    const bool m_flows; // else all stays where the layout has it
    bool m_ShowReward = true;
    int m_YOffset = 0;
    const QuestHolder* m_quest = nullptr; // templates stay
};
