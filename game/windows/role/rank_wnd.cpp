#include "game/windows/role/rank_wnd.h"

#include "game/data/language_texts.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_list_box.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/net/net_module.h"
#include "game/player/tools.h"
#include "game/protocol/role_messages.h"
#include "game/session/game_status.h"
#include "game/stores/achieve_data.h"
#include "game/stores/chat_data.h"
#include "game/stores/rank_data.h"

#include "engine/core/device.h"

#include <algorithm>
#include <iterator>
#include <span>

namespace {

struct RankButton {
    const char* name;
    int type; // of its list
};
constexpr int kArchers = 7; // behind the lists of beauty: the scripts' own where the look has no button for it
constexpr RankButton kLevels[] = {{"BTN_LEVEL_TOTAL", 0},
                                  {"BTN_LEVEL_WAR", 1},
                                  {"BTN_LEVEL_MAG", 2},
                                  {"BTN_LEVEL_TAO", 3},
                                  {"BTN_LEVEL_ARCHER", kArchers}};
constexpr RankButton kBeauties[] = {{"BTN_BEAUTY_TOTAL", 4}, {"BTN_BEAUTY_MALE", 5}, {"BTN_BEAUTY_FEMALE", 6}};
struct RankButtonGroup {
    const char *parent, *section;
    std::span<const RankButton> childs;
};
constexpr RankButtonGroup kGroups[] = {{"BTN_LEVEL", "GUI_LEVEL", kLevels}, {"BTN_BEAUTY", "GUI_BEAUTY", kBeauties}};
constexpr int kNoType = RankDataMgr::kLastType + 1;
constexpr int kName = 1, kFamily = 5; // columns

// The window opens with the first list that comes.
class RankOpener : RankView {
    void OnList(int type, bool isAwaited) override
    {
        GUIFormManager& windows = GUIFormManager::Instance();
        const bool wasOpen = windows.GetClass<RankWnd>();
        if (!wasOpen)
            windows.ShowClass<RankWnd>();
        RankWnd* const window = windows.GetClass<RankWnd>();
        if (!window || (wasOpen && !isAwaited))
            return;
        if (!wasOpen)
            window->SetSortType(type);
        window->UpdateUI();
    }
} s_opener;

// Scripts draw the achievements; this one only answers to the links and buttons that open it.
class AchieveWnd : public RDWndBase {
public:
    explicit AchieveWnd(const std::string& ID) : RDWndBase(ID, UIManager::The().GetDeskTopM()) { DoDialogOpen(); }

protected:
    void OnDestroy() override
    {
        DoDialogClose();
        RDWndBase::OnDestroy();
    }
};

const bool s_knowsRankWnd = GUIFormManager::Know<RankWnd>() && GUIFormManager::Know<AchieveWnd>();

} // namespace

RankWnd::RankWnd(const std::string& ID) : GameWindow(ID), m_SortType(kNoType)
{
    constexpr int kColumns[] = {0, 40, 140, 185, 241, 280, 400};
    AddFlagsM(flg_wndBase_autoTop);
    Build();
    ModifyWndProperty(this, WndClosesByEsc | WndMovable);
    for (size_t group = 0; group < std::size(kGroups); ++group) {
        if (RDWndBase* const button = FindChildM(kGroups[group].parent))
            button->SetOnLButtonDown([this, group](EventDataD&) { ButtonExpand(group); });
        for (const RankButton& child : kGroups[group].childs)
            if (RDWndBase* const button = FindChildM(child.name)) {
                button->SetVisibleM(false);
                button->SetOnLButtonDown([this, group, type = child.type](EventDataD&) { Choose(group, type); });
            }
    }
    OnChildClick("BTN_CLOSE", [] { GUIFormManager::Instance().CloseRankWnd(); });
    if (auto* const list = Part<RDWndListBox>("RANK_LIST")) {
        if (list->GetColumnNum() != int(std::size(kColumns))) { // the layout hasn't placed them
            list->SetColumnNum(int(std::size(kColumns)));
            for (size_t i = 0; i < std::size(kColumns); ++i)
                list->SetColumnPos(int(i), kColumns[i]);
            list->SetOffsetY(16);
        }
        list->SetOnRButtonClick([this](EventDataD& data) {
            RDWndPopupMenu* const menu = m_pMenu.Get();
            if (menu && static_cast<RDWndListBox*>(data.sender)->GetCurSel().y >= 0)
                menu->ShowPopupMenu(true);
        });
        list->TakeTouches(LongTap);
    }
    if (RDWndBase* const own = FindChildM("EDIT_MYRANK")) {
        own->SetEnableM(false);
        own->AddFlagsM(flg_dlgEdit_textInCenter);
    }
    ReadColumn();
    ButtonExpand(0);

    m_pMenu = new PopupMenu("RankWndMenu" + std::to_string(GetGUIID()), UIManager::The().GetDeskTopM());
    int item = 0;
    for (const char* const text : {"复制姓名", "复制家族名称", "查看资料"})
        m_pMenu.Get()->AddItem(item++, text, 0, -1, PopupMenu::kItemPicture);
    m_pMenu.Get()->SetVisibleM(false);
    m_pMenu.Get()->SetOnPopupMenuClick([self = RefTo<RankWnd>(this)](EventDataD& data) {
        if (const RankWnd* const window = self.Get()) // the menu lies beside it, and may outlive it
            window->OnMenuItemClick(int(data.lParam));
    });
}

// Opened without a list it asks for the first one.
void RankWnd::UpDatedataM()
{
    if (m_SortType == kNoType)
        Choose(0, 0);
    GameWindow::UpDatedataM();
}

void RankWnd::CloseM()
{
    if (RDWndBase* const menu = m_pMenu.Get())
        menu->CloseM();
    GameWindow::CloseM();
}

// Where the layout puts the first group and its first list, the others follow.
void RankWnd::ReadColumn()
{
    const RDWndBase *const head = FindChildM(kGroups[0].parent), *const list = FindChildM(kLevels[0].name);
    if (head && head->GetPosM() != RDPoint{})
        m_column.corner = head->GetPosM();
    if (list && list->GetPosM() != RDPoint{}) {
        m_column.listX = list->GetPosM().x;
        m_column.step = list->GetPosM().y - m_column.corner.y;
    }
}

// A group closes the other one, and itself when it is open.
void RankWnd::ButtonExpand(size_t chosen)
{
    static constexpr int kHeight = 19;
    int y = m_column.corner.y;
    const auto place = [&](RDWndBase& button, int x) {
        button.SetPosM(x, y);
        y += m_column.step > 0 ? m_column.step : std::max(kHeight, button.GetSizeM().cy);
    };
    for (size_t i = 0; i < std::size(kGroups); ++i) {
        const RankButtonGroup& group = kGroups[i];
        RDWndBase* const head = FindChildM(group.parent);
        if (!head)
            continue;
        place(*head, m_column.corner.x);
        const RDWndBase* const first = FindChildM(group.childs[0].name);
        const bool opens = i == chosen && first && !first->GetVisibleM();
        for (const RankButton& child : group.childs)
            if (RDWndBase* const button = FindChildM(child.name)) {
                button->SetVisibleM(opens);
                if (opens)
                    place(*button, m_column.listX);
            }
    }
}

void RankWnd::Choose(size_t group, int type)
{
    for (const RankButton& child : kGroups[group].childs)
        if (auto* const button = Part<RDWndButton>(child.name))
            button->SetIsActivePageBtn(child.type == type);
    if (std::exchange(m_SortType, type) != type)
        UpdateUI();
}

void RankWnd::UpdateUI()
{
    constexpr int kUnlisted = 115, kOwnPlace = 116;
    auto* const list = Part<RDWndListBox>("RANK_LIST");
    RDWndBase* const own = FindChildM("EDIT_MYRANK");
    if (list)
        list->Clear();
    if (own)
        own->SetTextM("");
    for (const char* const section : {"GUI_RICH", "GUI_WAR", "GUI_LEVEL", "GUI_TEACH", "GUI_PK", "GUI_BEAUTY"})
        ShowChild(section, false);
    if (m_SortType >= kNoType)
        m_SortType = 0;
    const RankDataMgr::List* const ranks = RankDataMgr::Instance().GetRank(m_SortType);
    const auto group = std::ranges::find_if(kGroups, [this](const RankButtonGroup& one) {
        return std::ranges::any_of(one.childs, [this](const RankButton& child) {
            return child.type == m_SortType && (child.type != kArchers || FindChildM(child.name));
        });
    });
    if (group == std::end(kGroups))
        return; // the scripts have those
    ShowChild(group->section, true);
    if (!ranks)
        return; // it is on its way
    int place = 0, ownPlace = 0;
    for (const protocol::TOPLIST_INFO& one : *ranks) {
        ++place;
        if (one.player_name == GameStatus::Instance().m_PlayerSelfName)
            ownPlace = place;
        if (list)
            for (std::string cell :
                 {std::to_string(place), one.player_name, std::to_string(one.level),
                  Tools::GetPlayerProfession(one.job), Tools::GetPlayerGender(one.gender), one.ext1, std::string()})
                list->ListAddString(std::move(cell));
    }
    const MultiLanguageManager& texts = MultiLanguageManager::Instance();
    if (own)
        own->SetTextM(ownPlace ? texts.GetText(kOwnPlace) + std::to_string(ownPlace) : texts.GetText(kUnlisted));
}

void RankWnd::OnMenuItemClick(int item) const
{
    enum { CopyName, CopyFamilyName, ShowPlayerInfo };
    constexpr int kFamilyIsCopied = 113, kNameIsCopied = 114;
    const auto* const list = Part<RDWndListBox>("RANK_LIST");
    const int row = list ? list->GetCurSel().y : -1;
    if (row < 0)
        return;
    if (item == ShowPlayerInfo)
        return void(Modules::Net()->Send(protocol::PlayerQuery{.player_name = list->GetString(row, kName)}));
    const std::string& text = list->GetString(row, item == CopyName ? kName : kFamily);
    if (text.empty())
        return;
    engine::Device::SetClipboard(text);
    ChatDataMgr::Instance().AddSystemInfo(
        MultiLanguageManager::Instance().GetText(item == CopyName ? kNameIsCopied : kFamilyIsCopied));
}
