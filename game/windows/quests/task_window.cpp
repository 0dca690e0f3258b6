#include "game/windows/quests/task_window.h"

#include "game/data/language_texts.h"
#include "game/data/quest_tables.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/controls/wnd_scroll_bar.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/hud.h"
#include "game/gui/ui_manager.h"
#include "game/gui/window_script.h"
#include "game/lua/game_base_bridge.h"
#include "game/lua/lua_gui_manager.h"
#include "game/lua/lua_manager.h"
#include "game/player/player_controls.h"
#include "game/roles/role_manager.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/trace_quest_setting.h"
#include "game/stores/auto_quest.h"
#include "game/stores/main_quest.h"
#include "game/util/controller_mgr.h"
#include "game/windows/quests/quest_links.h"
#include "game/windows/quests/quest_texts.h"
#include "game/windows/quests/task_operation_dlg.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

HUD_PART(TaskWindow);

const bool s_goesOn = UIManager::FrameSteps[UIManager::QuestRunner].Fill([] {
    if (auto* const quests = Hud::Find<TaskWindow>("TaskWindow"))
        quests->GoOnByItself();
});

constexpr int kCanTake = 18, kIsDone = 19; // texts

bool IsHidden(uint32_t quest)
{
    const GameTraceQuestSetting* const setting = GameSettingParse::Instance().GetGameTraceQuestSetting();
    return setting && std::ranges::find(setting->m_CancelTraceList, int32_t(quest)) != setting->m_CancelTraceList.end();
}

} // namespace

TaskWindow::TaskWindow(const std::string& ID, RDWndBase* parent) : RDWndBase(ID, parent)
{
    if (LuaGUIManager::Instance().RDIsFileExist("TaskWindow.lay", false) && LoadLayOut("TaskWindow.lay"))
        SetMoveWithLBM();
    else
        OpenWindowScript(*this, "TaskWindow");
    LuaManager& scripts = LuaManager::Instance();
    m_UseNewLine = GameBaseBridge::TaskWindowUseNewLine();
    m_TextPrefix = scripts.GetLuaGlobal("TaskWindow_TextPrefix", std::string("  "));
    m_asksForQuests = scripts.GetLuaGlobal("TaskWindow_AutoQueryTask", 0) != 0;
    MakeHeader();
    if (m_asksForQuests)
        AddTimer(2, std::max(scripts.GetLuaGlobal("TaskWindow_AutoQueryTaskElapse", 15), 5) * 1000,
                 [](int) { AskForMainQuest(); });
    UpdataMobileQuestTrace();
}

RDWndBase* TaskWindow::Slot(int row) const
{
    return GetChildM(fmt::format("ClipWnd\\singleTaskClipWnd{}", row));
}

// ---- What it shows

void TaskWindow::UpDatedataM()
{
    if (m_shownVersion != QuestData::Instance().Version())
        UpdataMobileQuestTrace();
    KeepBarInStep();
    RDWndBase::UpDatedataM();
}

void TaskWindow::UpdataMobileQuestTrace()
{
    const QuestData& quests = QuestData::Instance();
    m_shownVersion = quests.Version();
    int rows = 0;
    const auto add = [&](const QuestTraceData& trace) {
        if (QuestTemplate::Instance().Has_config(int(trace.QuestID)) && !IsHidden(trace.QuestID))
            rows += FillRow(rows + 1, trace);
    };
    m_TaskIndex = 0;
    if (const auto& offers = quests.GetCanAcceptQuestTraceData(); m_asksForQuests && !offers.empty())
        add(offers.back());
    std::ranges::for_each(quests.GetQuestTraceData(), add);
    for (int row = 1; RDWndBase* const slot = Slot(row); ++row)
        slot->SetVisibleM(row <= rows);
    if (RDWndBase* const none = FindChildM("NoQuest"); none && rows > 0)
        none->SetVisibleM(false);
}

// False when there is no place left.
bool TaskWindow::FillRow(int row, const QuestTraceData& trace)
{
    const RDWndBase* const slot = Slot(row);
    auto* const text = slot ? slot->Part<RDWndRichEdit>(fmt::format("singleEdit{}", row)) : nullptr;
    if (!text)
        return false;
    const QuestHolder& quest = QuestTemplate::Instance().Get_config(int(trace.QuestID));
    const MultiLanguageManager& texts = MultiLanguageManager::Instance();
    const bool isReady = QuestData::Instance().IsQuestReady(trace.QuestID);
    std::string source = isReady ? quest.accomplishing : quest.progressing;
    if (trace.IsCanAcceptedType)
        source = QuestTexts::LinkTo(NpcQuestBindingDBMgr::Instance().Giver(quest.id), quest.id);
    text->SetIsCanAutoChangeLine(m_UseNewLine);
    text->Clear();
    text->AppendString(fmt::format("#COLORCOLOR_SKYBLUE##TITLE#{}{}{}#TITLEEND##COLOREND#",
                                   trace.IsCanAcceptedType ? texts.GetText(kCanTake) : "", quest.name,
                                   isReady ? texts.GetText(kIsDone) : ""));
    text->ChangeLine(true);
    text->AppendString(m_TextPrefix + QuestTexts::Trace(source, trace));
    if (RDWndBase* const button = slot->FindChildM(fmt::format("singleBtn{}", row))) {
        button->SetWndParam(trace.QuestID);
        button->SetOnPress([this, row](EventDataD&) { PressRow(row); });
    }
    slot->ShowChild(fmt::format("singleFinishEffect{}", row), isReady);
    if (trace.QuestID == QuestData::Instance().m_TaskWindowQuestID)
        m_TaskIndex = row;
    return true;
}

// ---- The header

namespace {

constexpr int64_t kOpenMark = 1932600012, kClosedMark = 1932600008; // on the button that opens it

// Takes presses on its links only; whatever lies below gets the others.
class TaskRichEdit : public RDWndRichEdit {
public:
    using RDWndRichEdit::RDWndRichEdit;
    bool PtInWindowM(int x, int y) override { return RDWndRichEdit::PtInWindowM(x, y) && HasPieceAt({x, y}); }
};

} // namespace

void TaskWindow::MakeHeader()
{
    static const struct {
        const char* text;
        RDColor colour;
    } kTabs[] = {{"主线", {112, 208, 82, 255}}, {"支线", {107, 209, 209, 255}}, {"日常", {213, 148, 66, 255}}};

    if (RDWndBase* const header = FindChildM("GUI_2")) {
        header->SetCanRevMsg(false);
        m_TaskWndOrgSize = {135, 24};
        SetSizeM(m_TaskWndOrgSize.cx, m_TaskWndOrgSize.cy);
    }
    if (RDWndBase* const given = FindChildM("MainBtn")) {
        const RDPoint place = given->GetPosM();
        auto* const fold =
            new RDWndButton("MainBtn1", this, given->GetImageID(), place.x, place.y, RD_INT_INF, RD_INT_INF);
        given->CloseM();
        fold->SetOnPress([this, fold](EventDataD&) {
            fold->AddWndProperty("option", "true");
            m_ShowTaskWindow = !m_ShowTaskWindow;
            ShowTaskWindow();
        });
    }
    if (RDWndBase* const given = FindChildM("TaskText")) {
        constexpr int kLongest = 1000;
        const RDPoint place = given->GetPosM();
        const RDSize size = given->GetSizeM();
        auto* const text = new TaskRichEdit("TaskText", this, place.x, place.y, size.cx, size.cy,
                                            flg_wndBase_useBkBuffer); // the given one closes
        text->SetMaxLineNum(kLongest);
        text->SetEditEnable(false);
        text->SetOnLButtonUp([this](EventDataD&) { OnTaskTextPressed(); });
    }
    if (auto* const bar = Part<RDWndScrollBarV>("TaskScroll"))
        bar->SetOnScroll([this, bar](EventDataD&) {
            if (RDWndRichEdit* const text = TaskText())
                text->SetTopPos(bar->GetCurPos() * (text->GetAllItemHeight() - text->GetHeight()) / 100);
        });
    for (int tab = 0; tab < int(std::size(kTabs)); ++tab)
        if (RDWndBase* const label = FindChildM("Edit" + std::to_string(tab))) {
            label->SetTextM(kTabs[tab].text);
            label->SetTextColorM(kTabs[tab].colour.Color());
            label->AddFlagsM(flg_dlgEdit_textInCenter);
            if (auto* const edit = dynamic_cast<RDWndEdit*>(label))
                edit->SetCanEdit(false);
            label->SetWndParam(uint32_t(tab));
            label->SetOnLButtonDown([this, tab](EventDataD&) { OnTab(tab); });
            label->SetOnMouseWheel([this](EventDataD& data) {
                if (RDWndRichEdit* const text = TaskText())
                    text->MouseWheelM(uint32_t(data.lParam), data.pos, 0);
            });
        }
}

RDWndRichEdit* TaskWindow::TaskText() const
{
    return Part<RDWndRichEdit>("TaskText");
}

void TaskWindow::ShowTaskWindow()
{
    for (const char* const part : {"GUI_2", "TaskScroll", "TaskText", "EditBack", "Edit0", "Edit1", "Edit2"})
        ShowChild(part, m_ShowTaskWindow);
    if (m_ShowTaskWindow && FindChildM("GUI_2"))
        SetSizeM(m_TaskWndOrgSize.cx, m_TaskWndOrgSize.cy);
    else if (!m_ShowTaskWindow && FindChildM("MainBtn1"))
        SetSizeM(0, 0);
}

void TaskWindow::OnTab(int tab)
{
    RDWndRichEdit* const text = TaskText();
    if (tab == m_ShowPageIndex) { // all its entries open or close
        std::map<int, bool>& open = m_TaskOpenStatus[size_t(tab)];
        const bool opens = std::ranges::none_of(open, &std::pair<const int, bool>::second);
        for (auto& [entry, isOpen] : open)
            isOpen = opens;
        if (text)
            text->SetTopPos(0);
    } else {
        if (text)
            m_LastRichEditTopPos[size_t(m_ShowPageIndex)] = text->GetTopPos();
        m_ShowPageIndex = tab;
        if (text)
            text->SetTopPos(std::min(m_LastRichEditTopPos[size_t(tab)], text->GetMaxTopPos()));
    }
    RDWndBase *const light = FindChildM("EditBack"), *const label = FindChildM("Edit" + std::to_string(tab));
    if (light && label)
        light->SetPosM(label->GetPosM().x, label->GetPosM().y);
}

// A press on a quest's name opens the window of all quests; any other link does its own.
void TaskWindow::OnTaskTextPressed()
{
    RDWndRichEdit* const text = TaskText();
    const RichEditRenderItem* const piece = text ? text->GetSelectClickItem() : nullptr;
    if (!piece)
        return;
    constexpr std::string_view kDone = "(完成)";
    std::string name = piece->GetStr();
    if (const size_t mark = name.find(kDone); mark != name.npos)
        name.erase(mark, kDone.size());
    const QuestData& quests = QuestData::Instance();
    const auto has = [&](const std::vector<QuestTraceData>& list) {
        return std::ranges::find(list, name, &QuestTraceData::QuestName) != list.end();
    };
    if (has(quests.GetQuestTraceData()) || has(quests.GetCanAcceptQuestTraceData()))
        GUIFormManager::Instance().ShowByName("QuestDlg");
    FollowLink(*text, *this);
}

void TaskWindow::KeepBarInStep()
{
    auto* const bar = Part<RDWndScrollBarV>("TaskScroll");
    const RDWndRichEdit* const text = bar ? TaskText() : nullptr;
    if (auto* const fold = Part<RDWndButton>("MainBtn1"))
        fold->SetDrawPostTexture((m_ShowTaskWindow ? kOpenMark : kClosedMark) + fold->GetButtonStatus());
    if (!text || !m_ShowTaskWindow)
        return;
    const int hidden = text->GetAllItemHeight() - text->GetHeight();
    bar->SetEnableM(hidden > 0);
    bar->SetVisibleM(hidden > 0);
    if (hidden > 0)
        bar->SetCurPosNoEvent(text->GetTopPos() * 100 / hidden);
}

// ---- What is done with it

void TaskWindow::QuestIDToIdx(uint32_t quest)
{
    for (int row = 1; const RDWndBase* const slot = Slot(row); ++row)
        if (const RDWndBase* const button = slot->FindChildM(fmt::format("singleBtn{}", row));
            button && slot->GetVisibleM() && button->GetWndParam() == quest) {
            m_TaskIndex = row;
            return;
        }
}

void TaskWindow::PressRow(int row)
{
    const RDWndBase* const slot = Slot(row);
    m_TaskIndex = row;
    auto* const text = slot ? slot->Part<RDWndRichEdit>(fmt::format("singleEdit{}", row)) : nullptr;
    const RDWndBase* const button = slot ? slot->FindChildM(fmt::format("singleBtn{}", row)) : nullptr;
    if (!text || !button)
        return;
    const QuestHolder& quest = QuestTemplate::Instance().Get_config(int(button->GetWndParam()));
    AutoQuest::Instance().Rest(); // else what this opens is closed a moment later
    QuestData::Instance().m_TaskWindowQuestID = quest.id;
    QuestData::Instance().m_TaskWindowNextQuestID = quest.nextid;
    FollowFirstLink(*text, *this, quest.id);
}

void TaskWindow::GoOnByItself()
{
    constexpr int kNear = 8; // tiles
    AutoQuest& quests = AutoQuest::Instance();
    const Role* const self = Managers::Role()->GetPlayerSelf();
    if (!self || !self->IsAlive())
        return; // the fallen can't go
    if (quests.IsDue(AutoQuest::Quest)) {
        if (auto* const dialog = GUIFormManager::Instance().GetClass<TaskOperationDlg>())
            dialog->Proceed(); // it may show the next quest at once
        quests.Rest();
    } else if (m_TaskIndex != 0 && quests.IsDue(AutoQuest::ClickLeftTask)) {
        if (PlayerControls::IsAutoAttac() &&
            (ControllerMgr::Instance().Active() || Managers::Role()->GetNearestSenceItem(kNear)))
            return; // first he goes where he is steered, and takes what lies there
        quests.Rest();
        if (PlayerControls::IsAutoAttac() || PlayerControls::GetAutoMove() == PlayerControls::None)
            PressRow(m_TaskIndex); // else he stays on his way
    }
}
