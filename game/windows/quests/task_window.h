// The quests that the player follows, beside the world: a row each with its counters and its next way, and a press on
// it sends him there.
#pragma once

#include "game/gui/wnd_base.h"
#include "game/stores/quest_data.h"

#include <string>

class TaskWindow : public RDWndBase {
public:
    TaskWindow(const std::string& ID, RDWndBase* parent);

    // The row that is followed, from 1 on; 0 for none.
    int GetTaskIndex() const { return m_TaskIndex; }
    void QuestIDToIdx(uint32_t quest); // makes it the row of that quest, if it has one
    void PressRow(int row);

protected:
    void UpDatedataM() override;

private:
    RDWndBase* Slot(int row) const;
    void UpdataMobileQuestTrace();
    bool FillRow(int row, const QuestTraceData& trace);
    void ShowTaskWindow();
    void AskForQuests();

    bool m_ShowTaskWindow = false; // its header is open
    bool m_UseNewLine = false, m_asksForQuests = false;
    std::string m_TextPrefix;
    int m_TaskIndex = 0;
    uint32_t m_shownVersion = 0;
};
