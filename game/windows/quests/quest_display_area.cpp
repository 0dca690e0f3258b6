#include "game/windows/quests/quest_display_area.h"

#include "game/cells/wnd_item_ctrl.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/hud.h"
#include "game/gui/window_script.h"
#include "game/index/font_config.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/session/game_status.h"
#include "game/windows/quests/quest_links.h"
#include "game/windows/quests/task_window.h"

#include <algorithm>
#include <tuple>

namespace {

constexpr int kGap = 4, kLineDistance = 5, kCells = 18, kFixedCells = 6;
constexpr int kWidth = 640, kCellStep = 80;

// "25000" is "2万".
std::string InTenThousands(const std::string& amount)
{
    return amount.size() > 4 ? amount.substr(0, amount.size() - 4) + "万" : amount;
}

} // namespace

QuestDisplayAreaDlg::QuestDisplayAreaDlg(RDWndBase* parent)
    : RDWndBase("TaskDisplayArea", parent), m_flows(GameStatus::Instance().m_ClassicalNPCTalk)
{
    OpenWindowLook(*this, "TaskDisplayArea");
    const std::pair<const char*, int> labels[] = {{"Goal", 49}, {"Awards", 48}, {"Optional", 47}};
    for (const auto& [name, text] : labels)
        if (RDWndBase* const label = FindChildM(name)) {
            label->SetEnableM(false);
            label->SetTextColorM(RDColor(255, 111, 53, 255).Color());
            label->SetTextM(LanguageText(text));
        }
    for (const char* const name : {"FromNPC", "ToNPC", "GoalEdit"})
        if (auto* const text = Part<RDWndRichEdit>(name))
            text->SetOnLButtonUp([this, text](EventDataD&) { RDWndRichEdit::OnRichEditDown(*text, this); });
    OnChildUp("goForTask", [this] { GoForTask(); });
    if (RDWndBase* const frame = FindChildM("GUI_2"))
        frame->SetCanRevMsg(false);
    m_ShowReward = GetUserData(0) != 1;
    HideQuestData();
}

void QuestDisplayAreaDlg::HideQuestData()
{
    m_quest = nullptr;
    for (const char* const part : {"Edit", "GoalEdit", "Goal", "Accept", "Finish", "FromNPC", "ToNPC", "Awards",
                                   "CoinsBG", "ExpBG", "goForTask", "title", "titleEdit", "Optional"})
        ShowChild(part, false);
    for (int cell = 1; cell <= kCells; ++cell)
        ShowChild("Item" + std::to_string(cell), false);
}

void QuestDisplayAreaDlg::SetQuestContent(const QuestHolder& quest)
{
    const WndRef self = this;
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_NPCQUEST, int(quest.id));
    if (!self)
        return;
    HideQuestData();
    m_quest = &quest;
    const QuestInfo info(quest, eDEFAULT);
    m_YOffset = 0;
    if (RDWndRichEdit* const text = ShowText("Edit", {info.description}))
        m_YOffset = text->GetHeight() + 8;
    ShowNPC(info);
    if (RDWndBase* const heading = FindChildM("Goal")) {
        Place(*heading, 0);
        m_YOffset += heading->GetSizeM().cy;
    }
    if (RDWndRichEdit* const goals = ShowText("GoalEdit", info.goals)) {
        Place(*goals, 0);
        m_YOffset += goals->GetHeight() + kGap;
    }
    if (m_ShowReward)
        ShowRewards(info);
    for (const char* const part : {"goForTask", "title"})
        ShowChild(part, true);
    ShowText("titleEdit", {info.name});
}

void QuestDisplayAreaDlg::Place(RDWndBase& control, int x)
{
    if (m_flows)
        control.SetPosM(x, m_YOffset);
    control.SetVisibleM(true);
}

RDWndRichEdit* QuestDisplayAreaDlg::ShowText(const char* name, const std::vector<std::string>& lines)
{
    constexpr int kLeastLines = 2;
    auto* const text = Part<RDWndRichEdit>(name);
    if (!text)
        return nullptr;
    text->SetVisibleM(true);
    text->SetEditEnable(false);
    text->Clear();
    for (const std::string& line : lines)
        text->AppendString(line);
    const std::string_view part = name;
    if (part == "Edit" || (part == "GoalEdit" && m_flows))
        text->ReSetSize(text->GetWidth(),
                        std::max(text->GetAllItemHeight(), kLeastLines * text->GetLineHeight()) + kLineDistance);
    return text;
}

void QuestDisplayAreaDlg::ShowNPC(const QuestInfo& info)
{
    const std::pair<const char*, int> labels[] = {{"Accept", 0}, {"Finish", 232}},
                                      links[] = {{"FromNPC", 83}, {"ToNPC", 315}};
    const std::pair<std::string, std::string> says[] = {{LanguageText(51), info.fromNPC},
                                                        {LanguageText(50), info.toNPC}};
    int height = 0;
    for (size_t i = 0; i < std::size(says); ++i)
        for (const auto& [control, text] : {std::pair(labels[i], says[i].first), {links[i], says[i].second}})
            if (RDWndRichEdit* const shown = ShowText(control.first, {text})) {
                Place(*shown, control.second);
                height = shown->GetSizeM().cy;
            }
    m_YOffset += height + kGap;
}

void QuestDisplayAreaDlg::ShowRewards(const QuestInfo& info)
{
    ShowChild("Awards", !info.rewards.empty() || !info.coins.empty() || !info.exp.empty());
    const int amounts = !info.coins.empty() + !info.exp.empty();
    int x = (kWidth - kCellStep * amounts) / 2;
    for (const auto& [panel, edit, amount] :
         {std::tuple("CoinsBG", "CoinEdit", &info.coins), {"ExpBG", "ExpEdit", &info.exp}}) {
        RDWndBase* const shown = amount->empty() ? nullptr : FindChildM(panel);
        if (!shown)
            continue;
        shown->SetVisibleM(true);
        shown->SetPosM(x, shown->GetPosM().y);
        x += kCellStep;
        if (RDWndBase* const text = shown->FindChildM(edit)) {
            constexpr int kRightEdge = 68;
            text->SetTextM(InTenThousands(*amount));
            const FontInfo* const font = FontCfgDataPool::Instance().Get("system");
            text->SetPosM(kRightEdge - (font ? font->GetStrWidth(text->GetTextM()) : 0), text->GetPosM().y);
            text->SetVisibleM(true);
        }
    }
    ShowCells(1, kFixedCells, info.rewards, (kWidth - kCellStep * int(info.rewards.size())) / 2, kCellStep);
    RDWndBase* const heading = FindChildM("Optional");
    if (!heading || info.choices.empty())
        return;
    Place(*heading, 0);
    m_YOffset += heading->GetSizeM().cy + kGap;
    m_YOffset += ShowCells(kFixedCells + 1, kCells, info.choices, kGap, 40);
}

// Answers their height.
int QuestDisplayAreaDlg::ShowCells(int first, int last, const std::vector<ItemGUILook>& items, int x, int step)
{
    int height = 0;
    for (int i = 0; i <= last - first && size_t(i) < items.size(); ++i) {
        auto* const cell = Part<RDWndItemCtrl>("Item" + std::to_string(first + i));
        if (!cell)
            continue;
        ItemGUIData slot;
        slot.Copy(items[size_t(i)]);
        cell->SetItemDataAutoManager(true);
        cell->SetItemInfoData(slot);
        const bool isFixed = first == 1;
        cell->SetPosM(x + i * std::max(step, isFixed ? 0 : cell->GetSizeM().cx + kGap),
                      isFixed || !m_flows ? cell->GetPosM().y : m_YOffset);
        cell->SetVisibleM(true);
        height = cell->GetSizeM().cy;
    }
    return height;
}

// To who gives it, to who takes it back, or to its goal.
void QuestDisplayAreaDlg::GoForTask()
{
    if (!m_quest)
        return;
    QuestData& quests = QuestData::Instance();
    const uint32_t quest = m_quest->id;
    const char* const part = quests.IsQuestAcceptable(quest) ? "FromNPC"
                             : quests.IsQuestReady(quest)    ? "ToNPC"
                                                             : "GoalEdit";
    auto* const text = Part<RDWndRichEdit>(part);
    if (!text)
        return;
    quests.m_TaskWindowQuestID = quest;
    quests.m_TaskWindowNextQuestID = m_quest->nextid;
    if (auto* const trace = Hud::Find<TaskWindow>("TaskWindow"))
        trace->QuestIDToIdx(quest);
    FollowFirstLink(*text, *this, quest);
}
