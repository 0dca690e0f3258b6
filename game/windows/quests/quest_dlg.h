// The player's quests under way: a list with their goals, and everything about the chosen one beside it.
#pragma once

#include "game/gui/first_glance.h"
#include "game/gui/wnd_base.h"
#include "game/gui/wnd_ref.h"
#include "game/windows/quests/quest_display_area.h"

#include <string>

class QuestDlg : public RDWndBase {
public:
    explicit QuestDlg(const std::string& ID);

    void OnActiveButton(int index);

protected:
    void UpDatedataM() override;
    void OnDestroy() override;

private:
    RDWndBase* Button(int index);
    void UpdataQuestData();
    void ShowEntry(int index, const QuestHolder& quest);
    void DropQuest();
    void SwitchTrace();
    void UpdateTraceButton();

    RefTo<QuestDisplayAreaDlg> m_pDisplayDlg;
    uint32_t m_SelectQuestID = 0; // 0 for none
    size_t m_CurSelect = 0;       // its place in the list
    uint32_t m_shownVersion = 0;
    FirstGlance m_glance;  // at the quest that follows a dropped one
    int m_QuestBtnNum = 0; // that the layout has; 0: the window makes them
};
