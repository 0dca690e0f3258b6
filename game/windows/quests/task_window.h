// The quests that the player follows, beside the world: a row each with its counters and its next way, and a press on
// it sends him there.
#pragma once

#include "game/gui/wnd_base.h"
#include "game/stores/quest_data.h"

#include <array>
#include <map>
#include <string>

class RDWndButton;
class RDWndRichEdit;

class TaskWindow : public RDWndBase {
public:
    TaskWindow(const std::string& ID, RDWndBase* parent);

    // The row that is followed, from 1 on; 0 for none.
    int GetTaskIndex() const { return m_TaskIndex; }
    void QuestIDToIdx(uint32_t quest); // makes it the row of that quest, if it has one
    void PressRow(int row);
    void GoOnByItself(); // when the player has had time to do it

protected:
    void UpDatedataM() override;

private:
    RDWndBase* Slot(int row) const;
    void UpdataMobileQuestTrace();
    bool FillRow(int row, const QuestTraceData& trace);
    void ShowTaskWindow();

    // ---- The header: a list that scripts write, with three tabs

    void MakeHeader();
    RDWndRichEdit* TaskText() const;
    void OnTab(int tab);
    void OnTaskTextPressed();
    void KeepBarInStep();

    bool m_ShowTaskWindow = false; // it is open
    RDSize m_TaskWndOrgSize;
    int m_ShowPageIndex = 0;
    std::array<std::map<int, bool>, 3> m_TaskOpenStatus; // which entries of each tab are open; the scripts' own
    std::array<int, 3> m_LastRichEditTopPos{};
    bool m_UseNewLine = false, m_asksForQuests = false;
    std::string m_TextPrefix;
    int m_TaskIndex = 0;
    uint32_t m_shownVersion = 0;
};
