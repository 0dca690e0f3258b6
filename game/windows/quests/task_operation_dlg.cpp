#include "game/windows/quests/task_operation_dlg.h"

#include "game/cells/wnd_item_ctrl.h"
#include "game/data/creature_tables.h"
#include "game/data/language_texts.h"
#include "game/data/quest_tables.h"
#include "game/framework/modules.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/controls/wnd_scroll_bar.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/gui/window_script.h"
#include "game/lua/game_base_bridge.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/lua_gui_manager.h"
#include "game/lua/lua_manager.h"
#include "game/lua/script_api.h"
#include "game/net/net_module.h"
#include "game/stores/auto_quest.h"
#include "game/stores/npc_talks.h"
#include "game/stores/prompts.h"

#include <algorithm>

namespace {

constexpr int kGap = 4, kLineDistance = 5, kBorder = 10, kCell = 36;
constexpr int kFixedCells = 6, kCells = 18;

const bool s_knowsTaskOperationDlg = GUIFormManager::Know<TaskOperationDlg>();

const ClMembers s_scripts = {
    Member("AcceptQuestByID",
           [](int /*quest*/) {
               if (auto* const dialog = GUIFormManager::Instance().GetClass<TaskOperationDlg>())
                   dialog->OnAcceptButton();
               return true;
           }),
};

// What the person has to do with the quest decides the step.
const bool s_fillsShowQuest = NpcTalks::ShowQuest.Fill([](const NpcTalks::Quest& quest, uint64_t) {
    constexpr QUEST_OPERATION_TYPE kSteps[] = {eDEFAULT, eDELIVERABLE_TASK, eACCEPT_TASK, eUNDELIVERABLE_TASK};
    if (quest.state < 1 || quest.state > 3 || !QuestTemplate::Instance().Has_config(quest.id))
        return;
    GUIFormManager::Instance().ShowClass<TaskOperationDlg>();
    if (auto* const dialog = GUIFormManager::Instance().GetClass<TaskOperationDlg>())
        dialog->SetTaskInfo(QuestTemplate::Instance().Get_config(quest.id), kSteps[quest.state]);
});

} // namespace

// ---- What is said and given

TaskOpDisplayDlg::TaskOpDisplayDlg(RDWndBase* parent) : RDWndBase("TaskOpDisplayArea", parent, flg_wndBase_useBkBuffer)
{
    OpenWindowLook(*this, "TaskOpDisplayArea");
    if (RDWndBase* const frame = FindChildM("GUI_2"))
        frame->SetCanRevMsg(false);
    for (int cell = kFixedCells + 1; cell <= kCells; ++cell)
        if (RDWndBase* const control = FindChildM("Item" + std::to_string(cell)))
            control->SetOnLButtonDown([this, cell](EventDataD&) { Choose(cell - kFixedCells - 1); });
}

void TaskOpDisplayDlg::SetQuestInfo(const QuestInfo& info, QUEST_OPERATION_TYPE step)
{
    m_ItemIndex = kNoChoice;
    m_YOffset = 0;
    ShowText("Description", {info.description});
    const bool hasGoals = step != eDELIVERABLE_TASK, hasRewards = step != eUNDELIVERABLE_TASK;
    ShowHeading("Goal", 49, hasGoals);
    ShowText("GoalDescrip", hasGoals ? info.goals : std::vector<std::string>());

    const std::string none;
    const std::string &coins = hasRewards ? info.coins : none, &exp = hasRewards ? info.exp : none;
    const std::vector<ItemGUILook> nothing;
    const std::vector<ItemGUILook>& rewards = hasRewards ? info.rewards : nothing;
    const std::vector<ItemGUILook>& choices = hasRewards ? info.choices : nothing;
    ShowHeading("Rewards", 48, !rewards.empty() || !coins.empty() || !exp.empty());
    const int coinsHeight = ShowAmount("Coins", "CoinEdit", coins, 0);
    const int expHeight = ShowAmount("Exp", "ExpEdit", exp, coinsHeight ? 136 : 0);
    m_YOffset += std::max(coinsHeight, expHeight);
    ShowCells(1, kFixedCells, rewards);
    ShowHeading("Optional", 47, !choices.empty());
    ShowCells(kFixedCells + 1, kCells, choices);
}

RDWndBase* TaskOpDisplayDlg::Show(const std::string& name, bool isShown)
{
    RDWndBase* const control = FindChildM(name);
    if (control)
        control->SetVisibleM(isShown);
    return isShown ? control : nullptr;
}

void TaskOpDisplayDlg::ShowText(const char* name, const std::vector<std::string>& lines)
{
    constexpr int kLeastLines = 2;
    auto* const text = dynamic_cast<RDWndRichEdit*>(Show(name, !lines.empty()));
    if (!text)
        return;
    text->SetEditEnable(false);
    text->SetOffsetHeight(kLineDistance);
    text->SetTextLeftBorder(kBorder);
    text->SetOnLButtonUp([this, text](EventDataD&) { RDWndRichEdit::OnRichEditDown(*text, this); });
    text->Clear();
    text->ChangeLine(false); // the first line begins at the border too
    for (const std::string& line : lines)
        text->AppendString(line);
    const int height = std::max(text->GetAllItemHeight(), kLeastLines * text->GetLineHeight()) + kLineDistance;
    text->ReSetSize(text->GetWidth(), height);
    text->SetPosM(0, m_YOffset);
    m_YOffset += height + kGap;
}

void TaskOpDisplayDlg::ShowHeading(const char* name, int text, bool isShown)
{
    RDWndBase* const heading = Show(name, isShown);
    if (!heading)
        return;
    heading->SetEnableM(false);
    heading->SetTextM(MultiLanguageManager::Instance().GetText(text));
    heading->SetTextColorM(RDColor(255, 111, 53, 255).Color());
    heading->SetPosM(0, m_YOffset);
    m_YOffset += heading->GetSizeM().cy + kGap;
}

// Both amounts stand in one row. Answers its height.
int TaskOpDisplayDlg::ShowAmount(const char* picture, const char* number, const std::string& amount, int x)
{
    RDWndBase *const icon = Show(picture, !amount.empty()), *const text = Show(number, !amount.empty() && icon);
    if (!icon)
        return 0;
    icon->SetPosM(x, m_YOffset);
    if (text) {
        text->SetEnableM(false);
        text->SetTextM(amount);
        if (text->GetWndProperty("keeps_colour").empty()) // which is made for light paper
            text->SetTextColorM(RDColor(153, 107, 79, 255).Color());
        text->SetPosM(x + 28, m_YOffset + 5);
    }
    return icon->GetSizeM().cy + kGap;
}

void TaskOpDisplayDlg::ShowCells(int first, int last, const std::vector<ItemGUILook>& items)
{
    constexpr int64_t kBack = 1903700023, kHighlight = 1903700024;
    int height = 0;
    for (int i = 0; i <= last - first; ++i) {
        const bool isShown = size_t(i) < items.size();
        auto* const cell = dynamic_cast<RDWndItemCtrl*>(Show("Item" + std::to_string(first + i), isShown));
        if (!cell)
            continue;
        ItemGUIData slot;
        slot.Copy(items[size_t(i)]);
        cell->SetItemDataAutoManager(true);
        cell->SetItemInfoData(slot);
        cell->SetLook(&RDWndItemCtrl::Look::BackImage, kBack);
        cell->SetLook(&RDWndItemCtrl::Look::HighlightImage, kHighlight);
        cell->SetSelect(false);
        cell->SetPosM(kGap + i * (std::max(kCell, cell->GetSizeM().cx) + kGap), m_YOffset);
        height = std::max(kCell, cell->GetSizeM().cy) + kGap;
    }
    m_YOffset += height;
}

void TaskOpDisplayDlg::Choose(int index)
{
    AutoQuest::Instance().Rest(); // he compares, and hands in himself
    m_ItemIndex = uint16_t(index);
    for (int cell = kFixedCells + 1; cell <= kCells; ++cell)
        if (auto* const control = Part<RDWndItemCtrl>("Item" + std::to_string(cell)))
            control->SetSelect(cell - kFixedCells - 1 == index);
}

// ---- The dialog

TaskOperationDlg::TaskOperationDlg(const std::string& ID)
    : RDWndBase(ID, UIManager::The().GetDeskTopM()), m_ForceAcceptMainTask(GameBaseBridge::GetForceAcceptMainTask())
{
    GuiCalls::Play2D("Sound/UI/mianbantanchu");
    if (LuaGUIManager::Instance().RDIsFileExist("TaskOperationDlg.lay", false) && LoadLayOut("TaskOperationDlg")) {
        SetMoveWithLBM();
        SetIsESCClose(true);
        AddFlagsM(flg_wndBase_autoTop);
        if (RDWndBase* const name = Inside("QuestName")) {
            name->SetEnableM(false);
            name->AddFlagsM(flg_dlgEdit_textInCenter);
            name->SetTextColorM(RDColor(255, 185, 49, 255).Color());
        }
    } else {
        OpenWindowScript(*this, "TaskOperationDlg");
    }
    CalSize();
    if (LuaManager::Instance().GetLuaGlobal("TaskOperationDlg_AreaEnable", true)) {
        RDPoint place{21, 89};
        RDSize size{267, 340};
        if (RDWndBase* const given = FindChildM("TaskOpDisplayArea")) {
            place = given->GetPosM();
            size = given->GetSizeM();
            given->CloseM();
        }
        auto* const area = new TaskOpDisplayDlg(this);
        area->SetPosM(place.x, place.y);
        area->SetSizeM(size.cx, size.cy);
        area->SetWndViewPortSize(size.cx, size.cy);
        m_area = area;
    }
    if (RDWndBase* const frame = Inside("GUI_2"))
        frame->SetCanRevMsg(false);
    const auto onPress = [this](const char* name, void (TaskOperationDlg::*act)()) {
        if (RDWndBase* const button = Inside(name))
            button->SetOnPress([this, act](EventDataD&) { (this->*act)(); });
    };
    onPress("Close", &TaskOperationDlg::CloseM);
    onPress("Cancel", &TaskOperationDlg::CloseM);
    onPress("Confirm", &TaskOperationDlg::OnAcceptButton);
    onPress("Finish", &TaskOperationDlg::OnFinishButton);
}

RDWndBase* TaskOperationDlg::Inside(const std::string& name) const
{
    RDWndBase* const inner = GetChildM("TouchBack\\" + name);
    return inner ? inner : FindChildM(name);
}

void TaskOperationDlg::SetTaskInfo(const QuestHolder& quest, QUEST_OPERATION_TYPE step)
{
    m_quest = &quest;
    m_step = step;
    m_QuestAccept = false;
    AutoQuest::Instance().ChangeStatus(AutoQuest::Quest);
    const QuestInfo info(quest, step);
    if (RDWndBase* const name = Inside("QuestName"))
        name->SetTextM(info.name);
    const std::pair<const char*, QUEST_OPERATION_TYPE> buttons[] = {
        {"Confirm", eACCEPT_TASK}, {"Finish", eDELIVERABLE_TASK}, {"FinishDisable", eUNDELIVERABLE_TASK}};
    for (const auto& [name, shownAt] : buttons)
        if (RDWndBase* const button = Inside(name))
            button->SetVisibleM(step == shownAt);
    if (RDWndBase* const waits = Inside("FinishDisable"))
        waits->SetEnableM(false);
    const WndRef self = this;
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_NPCQUEST, int(quest.id));
    TaskOpDisplayDlg* const area = self ? m_area.Get() : nullptr;
    if (!area)
        return;
    area->SetQuestInfo(info, step);
    auto* const bar = dynamic_cast<RDWndScrollBarV*>(Inside("ScrollBar"));
    if (!bar)
        return;
    const int hidden = area->GetDisplayTotalHeight() - area->GetSizeM().cy;
    area->SetWndOffset(0, 0);
    bar->SetVisibleM(hidden > 0);
    bar->SetRangeM(0, std::max(hidden, 0));
    bar->SetStep(10);
    bar->SetOnScroll([this, bar](EventDataD&) {
        if (TaskOpDisplayDlg* const shown = m_area.Get())
            shown->SetWndOffset(0, -bar->GetCurPos());
    });
}

void TaskOperationDlg::OnAcceptButton()
{
    if (!m_quest)
        return;
    Modules::Net()->Send(protocol::QuestAccept{m_quest->id});
    m_QuestAccept = true;
    QuestData::Instance().m_TaskWindowQuestID = m_quest->id;
    QuestData::Instance().m_TaskWindowNextQuestID = m_quest->nextid;
    CloseM();
}

void TaskOperationDlg::OnFinishButton()
{
    if (!m_quest)
        return;
    const TaskOpDisplayDlg* const area = m_area.Get();
    protocol::QuestAccomplish request;
    request.quest_id = m_quest->id;
    request.select_index = area ? area->GetSelectItemID() : 0;
    if (!m_quest->rewards.optionals.empty() && request.select_index == TaskOpDisplayDlg::kNoChoice)
        return Prompts::AddSysMsg("先点一样想要的奖励，再交任务。");
    Modules::Net()->Send(request);
    QuestData& quests = QuestData::Instance();
    quests.ClearNextAutoMoveData();
    // The next one is offered here as soon as the server says that it can be had.
    if (const QuestHolder& next = QuestTemplate::Instance().Get_config(m_quest->nextid); next.id != 0 && next.visible)
        quests.m_NextAutoMoveData = {next.id,
                                     QuestTexts::LinkTo(NpcQuestBindingDBMgr::Instance().Giver(next.id), next.id),
                                     NEXT_AUTO_ACCEPT_QUEST};
    CloseM();
}

void TaskOperationDlg::Proceed()
{
    if (m_step == eDELIVERABLE_TASK)
        OnFinishButton();
    else if (m_step != eDEFAULT)
        OnAcceptButton();
}

bool TaskOperationDlg::MouseWheelM(uint32_t flags, RDPoint, int)
{
    constexpr int kStep = 10;
    if (auto* const bar = dynamic_cast<RDWndScrollBarV*>(Inside("ScrollBar")); bar && bar->GetVisibleM())
        bar->SetCurPos(bar->GetCurPos() + (int32_t(flags) >= 0 ? -kStep : kStep));
    return false;
}

// The main story can't be turned down, if the scripts say so.
void TaskOperationDlg::CloseM()
{
    if (m_quest && m_step == eACCEPT_TASK && !m_QuestAccept && m_quest->type == quest_type_main &&
        m_ForceAcceptMainTask) {
        m_QuestAccept = true;
        Modules::Net()->Send(protocol::QuestAccept{m_quest->id});
    }
    RDWndBase::CloseM();
}

void TaskOperationDlg::OnDestroy()
{
    GuiCalls::Play2D("Sound/UI/guanbi");
    RDWndBase::OnDestroy();
}
