// What a person says, with the things to choose below it, sometimes a form of the server, and in the classic style the
// person's quests. A choice goes to the server, which says the next text or opens a window.
#pragma once

#include "game/gui/controls/wnd_dialog.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/first_glance.h"
#include "game/gui/wnd_ref.h"
#include "game/roles/wnd_avatar.h"
#include "game/stores/npc_talks.h"
#include "game/windows/trade/npc_script.h"

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class NpcTalk : public RDWndBase {
public:
    explicit NpcTalk(const std::string& ID);

    // In place of what was said before.
    void SetTalkInfo(const NpcTalks::Talk& talk);
    uint64_t GetNPCID() const { return m_NpcGUID; }
    const std::vector<NPCScriptItem>& GetNPCScript() const { return m_NpcScript; }

    bool LButtonDbClickM(uint32_t, RDPoint, int) override { return false; }
    bool PtInWindowM(int x, int y) override;

protected:
    void UpDatedataM() override;

private:
    RDWndRichEdit* MakeText(const std::string& name, RDWndBase* parent, RDPoint place, RDSize size, uint32_t flags);
    void ShowPerson();
    void ShowHead(const NpcDB& person);
    std::string ParseNpcTalkString(const std::string& text);
    void UpdateRichEditInfo();
    void OnTalkPressed();
    void Choose(const NPCScriptItem& item);
    void CloseSoon();
    void KeepFormInStep();

    // ---- The classic style draws its own frame

    void InitBkImages();
    void RectifyCtrlPos();
    enum Number { LineSpace, QuestRow };
    int Given(Number number, int usual) const;
    void LayOutBox(int listHeight);
    void LayOutPicture(int listHeight);
    void PlaceHead(int bottom);
    void PlaceText(RDPoint place, RDSize size);
    void UpdateTaskList();
    void OpenQuest(size_t index);

    const bool m_isClassic;
    std::optional<NpcTalks::Talk> m_Talk; // that it shows
    FirstGlance m_glance;                 // at it
    bool m_ClipContainer = false;         // the form scrolls with the text
    std::vector<NPCScriptItem> m_NpcScript;
    RefTo<RDWndRichEdit> m_pNPCRichEdit;
    WndRef m_pContainer;
    RDPoint m_containerHome;
    uint64_t m_NpcGUID = 0;
    bool m_IsChangeLine = true, m_IsDelayClose = false;
    uint32_t m_DelayStartTick = 0, m_LastClickTick = 0;

    std::vector<NpcTalks::Quest> m_TaskListData;
    RefTo<RDWndImage> m_pBackImage;
    RefTo<RDWndAvatar> m_pHeadImage; // of the one who talks; stands higher than the frame
    bool m_AutoCalcHeadImgPos = true;
    RefTo<RDWndDialog> m_TaskListWnd;
    RDSize m_box; // 0 without one
    std::array<int64_t, 10> m_BkAroundImg{};
    std::array<int64_t, 4> m_BkTaskStatusImg{}; // by the state of the quest
    int64_t m_BKNoTaskImg = 0, m_BkTaskImg = 0, m_BkNameBottomImg = 0;
};
