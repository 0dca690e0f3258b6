#include "game/windows/quests/quest_dlg.h"

#include "game/data/language_texts.h"
#include "game/framework/modules.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/gui/window_script.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/lua_gui_manager.h"
#include "game/lua/script_api.h"
#include "game/net/net_module.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/trace_quest_setting.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

const bool s_knowsQuestDlg = GUIFormManager::Know<QuestDlg>();

const UiMembers s_scripts = {
    Member("Lua_QuestDlgActiveFirstPage",
           [] {
               QuestDlg* const open = GUIFormManager::Instance().GetClass<QuestDlg>();
               const bool hasPage = open && open->FindChildM("QuestBtn0");
               if (hasPage)
                   open->OnActiveButton(0);
               return hasPage;
           }),
};

// Quests that the player doesn't want to see beside the world; none outside it.
std::vector<int32_t>* Hidden()
{
    GameTraceQuestSetting* const setting = GameSettingParse::Instance().GetGameTraceQuestSetting();
    return setting ? &setting->m_CancelTraceList : nullptr;
}

bool IsHidden(uint32_t quest)
{
    const std::vector<int32_t>* const hidden = Hidden();
    return hidden && std::ranges::find(*hidden, int32_t(quest)) != hidden->end();
}

} // namespace

QuestDlg::QuestDlg(const std::string& ID) : RDWndBase(ID, UIManager::The().GetDeskTopM())
{
    GuiCalls::Play2D("Sound/UI/mianbantanchu");
    if (LuaGUIManager::Instance().RDIsFileExist("QuestDlg.lay", false) && LoadLayOut("QuestDlg")) {
        SetMoveWithLBM();
        SetIsESCClose(true);
        AddFlagsM(flg_wndBase_autoTop);
    } else {
        OpenWindowScript(*this, "QuestDlg");
    }
    CalSize();
    OnChildUp("Close", [this] { CloseM(); });
    OnChildUp("DropQuest", [this] { DropQuest(); });
    OnChildUp("TraceQuest", [this] { SwitchTrace(); });
    if (RDWndBase* const frame = FindChildM("GUI_2"))
        frame->SetCanRevMsg(false);
    if (RDWndBase* const name = FindChildM("QuestName")) {
        name->SetEnableM(false);
        name->AddFlagsM(flg_dlgEdit_textInCenter);
        name->SetTextColorM(RDColor(255, 185, 49, 255).Color());
    }
    m_QuestBtnNum = int(GetUserData(0));
    m_pDisplayDlg = new QuestDisplayAreaDlg(this);
    const auto& quests = QuestData::Instance().GetQuestData();
    m_SelectQuestID = quests.empty() ? 0 : quests.front()->id;
    UpdataQuestData();
}

void QuestDlg::OnDestroy()
{
    GuiCalls::Play2D("Sound/UI/guanbi");
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_CLOSEQUESTGUI);
    RDWndBase::OnDestroy();
}

void QuestDlg::UpDatedataM()
{
    if (m_shownVersion != QuestData::Instance().Version())
        UpdataQuestData();
    RDWndBase::UpDatedataM();
}

// ---- The list

RDWndBase* QuestDlg::Button(int index)
{
    constexpr int64_t kPicture = 1854500002;
    constexpr int kStep = 96;
    RDWndBase* const list = FindChildM("QuestList");
    const std::string name = "QuestBtn" + std::to_string(index);
    RDWndBase* const there = list ? list->FindChildM(name) : nullptr;
    if (there || !list || m_QuestBtnNum != 0)
        return there;
    auto* const button = new RDWndButton(name, list, kPicture, 6, 5 + kStep * index, RD_INT_INF, RD_INT_INF);
    for (const auto& [part, y] : {std::pair("Name", 20), {"Goal", 50}})
        (new RDWndRichEdit(part, button, 20, y, 270, 20))->SetEnableM(false);
    return button;
}

void QuestDlg::UpdataQuestData()
{
    const QuestData& data = QuestData::Instance();
    m_shownVersion = data.Version();
    const auto& quests = data.GetQuestData();
    const auto chosen = std::ranges::find(quests, m_SelectQuestID, &QuestHolder::id);
    if (chosen != quests.end())
        m_CurSelect = size_t(chosen - quests.begin());
    else { // the next one has its place
        if (m_SelectQuestID != 0)
            m_glance.Begin();
        m_SelectQuestID = m_CurSelect < quests.size() ? quests[m_CurSelect]->id : 0;
    }
    const bool isThere = m_SelectQuestID != 0;
    if (QuestDisplayAreaDlg* const area = m_pDisplayDlg.Get(); area && !isThere)
        area->HideQuestData();
    ShowChild("DropQuest", isThere);
    for (size_t i = 0; i < quests.size(); ++i)
        ShowEntry(int(i), *quests[i]);
    if (const RDWndBase* const list = FindChildM("QuestList"))
        for (size_t i = quests.size(); RDWndBase* const left = list->FindChildM("QuestBtn" + std::to_string(i)); ++i)
            left->SetVisibleM(false);
    UpdateTraceButton();
}

void QuestDlg::ShowEntry(int index, const QuestHolder& quest)
{
    const bool isChosen = quest.id == m_SelectQuestID;
    if (QuestDisplayAreaDlg* const area = m_pDisplayDlg.Get(); area && isChosen)
        area->SetQuestContent(quest);
    RDWndBase* const button = Button(index);
    if (!button)
        return;
    button->SetVisibleM(true);
    button->SetOnPress([this, index](EventDataD&) { OnActiveButton(index); });
    if (RDWndBase* const light = button->FindChildM("HightLight"))
        light->SetVisibleM(isChosen);
    else if (auto* const own = dynamic_cast<RDWndButton*>(button))
        own->SetIsActivePageBtn(isChosen);

    const QuestTraceData* const trace = QuestData::Instance().FindTrace(quest.id);
    const bool isReady = QuestData::Instance().IsQuestReady(quest.id);
    const bool isCounted =
        trace && (!trace->GroupHuntings.empty() || !trace->Huntings.empty() || !trace->GroupItems.empty() ||
                  !trace->CollectItems.empty() || !trace->HuntLevels.empty());
    const std::string& source = isReady && !isCounted ? quest.accomplishing : quest.progressing;
    const std::pair<const char*, std::string> texts[] = {
        {"Name", fmt::format("#COLORCOLOR_YELLOW#{}#COLOREND#{}", quest.name,
                             isReady ? "#COLORCOLOR_GREENG#" + LanguageText(19) + "#COLOREND#" : "")},
        {"Goal", fmt::format("#COLORCOLOR_SKYBLUE#{}: #COLOREND#{}", LanguageText(20),
                             trace ? QuestTexts::Trace(source, *trace, QuestTexts::kInList) : source)}};
    for (const auto& [part, text] : texts)
        if (auto* const shown = button->Part<RDWndRichEdit>(part)) {
            shown->Clear();
            shown->AppendString(text);
        }
}

void QuestDlg::OnActiveButton(int index)
{
    m_CurSelect = size_t(index);
    m_SelectQuestID = 0;
    UpdataQuestData();
}

// ---- The chosen one

void QuestDlg::DropQuest()
{
    if (m_SelectQuestID == 0 || !m_glance.IsOver())
        return;
    m_glance.Begin();
    if (std::vector<int32_t>* const hidden = Hidden(); hidden && std::erase(*hidden, int32_t(m_SelectQuestID)) > 0)
        GameSettingParse::Instance().SaveGameTraceQuestSetting();
    Modules::Net()->Send(protocol::QuestDrop{uint16_t(m_SelectQuestID)});
    const auto& quests = QuestData::Instance().GetQuestData();
    const auto other = std::ranges::find_if(quests, [&](const auto* quest) { return quest->id != m_SelectQuestID; });
    if (other != quests.end())
        OnActiveButton(int(other - quests.begin()));
}

void QuestDlg::SwitchTrace()
{
    std::vector<int32_t>* const hidden = Hidden();
    if (!hidden || m_SelectQuestID == 0)
        return;
    if (std::erase(*hidden, int32_t(m_SelectQuestID)) == 0)
        hidden->push_back(int32_t(m_SelectQuestID));
    GameSettingParse::Instance().SaveGameTraceQuestSetting();
    QuestData::Instance().Changed();
}

void QuestDlg::UpdateTraceButton()
{
    RDWndBase* const button = FindChildM("TraceQuest");
    if (!button)
        return;
    button->SetVisibleM(true);
    button->SetEnableM(m_SelectQuestID != 0);
    button->SetTextM(LanguageText(IsHidden(m_SelectQuestID) ? 118 : 117));
}
