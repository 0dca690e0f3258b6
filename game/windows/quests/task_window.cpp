#include "game/windows/quests/task_window.h"

#include "game/base/not_built.h"
#include "game/data/language_texts.h"
#include "game/data/quest_tables.h"
#include "game/framework/modules.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/hud.h"
#include "game/gui/window_script.h"
#include "game/net/net_module.h"
#include "game/script/runtime/game_base_bridge.h"
#include "game/script/runtime/lua_gui_manager.h"
#include "game/script/runtime/lua_manager.h"
#include "game/settings/game_setting_parse.h"
#include "game/windows/quests/quest_links.h"
#include "game/windows/quests/quest_texts.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

HUD_PART(TaskWindow);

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
    if (RDWndBase* const header = FindChildM("GUI_2"))
        header->SetCanRevMsg(false);
    if (RDWndBase* const fold = FindChildM("MainBtn"))
        fold->SetOnLButtonUp([this](EventDataD&) {
            m_ShowTaskWindow = !m_ShowTaskWindow;
            ShowTaskWindow();
        });
    if (FindChildM("TaskText"))
        NotBuilt("the list of quests that scripts write");
    if (m_asksForQuests)
        AddTimer(2, std::max(scripts.GetLuaGlobal("TaskWindow_AutoQueryTaskElapse", 15), 5) * 1000,
                 [this](int) { AskForQuests(); });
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
    auto* const text =
        slot ? dynamic_cast<RDWndRichEdit*>(slot->FindChildM(fmt::format("singleEdit{}", row))) : nullptr;
    if (!text)
        return false;
    const QuestHolder& quest = QuestTemplate::Instance().Get_config(int(trace.QuestID));
    const MultiLanguageManager& texts = MultiLanguageManager::Instance();
    const bool isReady = QuestData::Instance().IsQuestReady(trace.QuestID);
    std::string source = isReady ? quest.accomplishing : quest.progressing;
    if (trace.IsCanAcceptedType)
        source = QuestTexts::LinkTo(NpcQuestBindingDBMgr::Instance().Giver(quest.id));
    text->SetIsCanAutoChangeLine(m_UseNewLine);
    text->Clear();
    text->AppendString(fmt::format("#COLORCOLOR_SKYBLUE##TITLE#{}{}{}#TITLEEND##COLOREND#",
                                   trace.IsCanAcceptedType ? texts.GetText(kCanTake) : "", quest.name,
                                   isReady ? texts.GetText(kIsDone) : ""));
    text->ChangeLine(true);
    text->AppendString(m_TextPrefix + QuestTexts::Trace(source, trace));
    if (RDWndBase* const button = slot->FindChildM(fmt::format("singleBtn{}", row))) {
        button->SetWndParam(trace.QuestID);
        button->SetOnLButtonUp([this, row](EventDataD&) { PressRow(row); });
    }
    if (RDWndBase* const done = slot->FindChildM(fmt::format("singleFinishEffect{}", row)))
        done->SetVisibleM(isReady);
    if (trace.QuestID == QuestData::Instance().m_TaskWindowQuestID)
        m_TaskIndex = row;
    return true;
}

void TaskWindow::ShowTaskWindow()
{
    for (const char* const part : {"GUI_2", "TaskScroll", "TaskText", "EditBack", "Edit0", "Edit1", "Edit2"})
        if (RDWndBase* const child = FindChildM(part))
            child->SetVisibleM(m_ShowTaskWindow);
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
    auto* const text =
        slot ? dynamic_cast<RDWndRichEdit*>(slot->FindChildM(fmt::format("singleEdit{}", row))) : nullptr;
    const RDWndBase* const button = slot ? slot->FindChildM(fmt::format("singleBtn{}", row)) : nullptr;
    if (!text || !button)
        return;
    const QuestHolder& quest = QuestTemplate::Instance().Get_config(int(button->GetWndParam()));
    QuestData::Instance().m_TaskWindowQuestID = quest.id;
    QuestData::Instance().m_TaskWindowNextQuestID = quest.nextid;
    FollowFirstLink(*text, *this, quest.id);
}

// Somebody may have the next part of the main story, unless one is under way.
void TaskWindow::AskForQuests()
{
    const QuestData& quests = QuestData::Instance();
    const auto isMain = [](const QuestTraceData& trace) {
        return QuestTemplate::Instance().Get_config(int(trace.QuestID)).type == quest_type_main;
    };
    if (quests.GetCanAcceptQuestTraceData().empty() && std::ranges::none_of(quests.GetQuestTraceData(), isMain))
        Modules::Net()->Send(protocol::QuestQueryCanAccept());
}
