#include "game/windows/social/friend_window.h"

#include "game/base/timer_manager.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/input_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/player/player_self.h"
#include "game/player/tools.h"
#include "game/stores/chat_data.h"
#include "game/stores/chat_sending.h"
#include "game/stores/friend_chat_records.h"
#include "game/stores/team_data.h"
#include "game/windows/social/friend_info_wnd.h"

#include <fmt/format.h>

#include <algorithm>
#include <initializer_list>

namespace {

const bool s_knowsFriendWindow =
    GUIFormManager::Know<FriendWindow>() &&
    InputBox::FillRequest(eInputBoxType_AddFriendReq, [](InputBox&, const std::string& name) {
        FriendDataMgr::ReqForAddFriend(name);
        return true;
    });

constexpr struct {
    const char *button, *list;
} kTabs[] = {{"FriendBtn", "FriendLB"}, {"RecentContactBtn", "RecentContactLB"}, {"BlackListBtn", "BlackListLB"}};

constexpr const char* kSearch = "SearchEdit";

} // namespace

FriendWindow::FriendWindow(const std::string& ID) : GameWindow(ID)
{
    DoDialogOpen();
    Build();
    AddFlagsM(flg_wndBase_autoTop);
    ModifyWndProperty(this, WndPlaced | WndClosesByEsc | WndMovable, {72, 76});
    OnChildUp("AddFriendBtn", [] { InputBox::AskForName(eInputBoxType_AddFriendReq, "请输入您想添加进的好友名字"); });
    OnChildUp("CloseBtn", [this] { CloseM(); });
    if (auto* const portrait = Child<RDWndImage>("AvatarImg"))
        portrait->SetFitSize(true);
    for (const char* const shown : {"NameEdit", "ProfessionEdit", "GradeEdit"})
        EnableChild(shown, false);
    OnChild(kSearch, str_change, [this] { Search(); });
    OnChildUp("SearchBtn", [this] { Search(); });
    for (int i = 0; i < TabCount; ++i) {
        const auto tab = eFriendWndTab(i);
        OnChildUp(kTabs[i].button, [this, tab] { SelectTab(tab); });
        RDWndListBox* const list = List(tab);
        if (!list)
            continue;
        list->SetBackColor(RDColor(0));
        list->SetScrollBarImage(1900100104, 1900100100, 1900100108, 1900100120);
        list->SetOnLButtonDbClick([this](EventDataD&) { FriendChatStartHandler(); });
        list->SetOnRButtonUp([this](EventDataD&) { FriendLB_OnRButtonUp(); });
        list->TakeTouches();
    }
    MakeMenu();
    SelectTab(eFriendWndTab_Friend);
    FriendChatRecordMgr::Instance().LoadFromFile();
    UpdateUI();
    ShowSelf();
}

void FriendWindow::CloseM()
{
    CloseMenu();
    GameWindow::CloseM();
}

void FriendWindow::OnDestroy()
{
    CloseMenu();
    DoDialogClose();
    GameWindow::OnDestroy();
}

// ---- Lists

RDWndListBox* FriendWindow::List(eFriendWndTab tab) const
{
    return Child<RDWndListBox>(kTabs[tab].list);
}

// At first the first one is chosen.
void FriendWindow::Fill(eFriendWndTab tab, const std::function<void(RDWndListBox&)>& fill)
{
    RDWndListBox* const list = List(tab);
    if (!list)
        return;
    const bool wasEmpty = list->GetStrNum() == 0;
    list->FillAnew([&] { fill(*list); });
    if (wasEmpty && list->GetStrNum() > 0)
        list->SetCurSel(0);
}

// Who is online comes first.
void FriendWindow::UpdateUI()
{
    const RDColor FRIEND_ONLINE_CLR(49, 159, 216, 255), BLACKLIST_ONLINE_CLR(255, 5, 5, 255),
        OFFLINE_CLR(120, 120, 120, 255);
    for (const eFriendWndTab tab : {eFriendWndTab_Friend, eFriendWndTab_BlackList})
        Fill(tab, [&](RDWndListBox& list) {
            const bool isBlack = tab == eFriendWndTab_BlackList;
            const RDColor online = isBlack ? BLACKLIST_ONLINE_CLR : FRIEND_ONLINE_CLR;
            for (const uint8_t isOnline : {1, 0})
                for (const auto& [name, data] : FriendDataMgr::Instance().GetFriendDataMap())
                    if (data.IsBlackListed() == isBlack && data.is_online == isOnline)
                        list.ListAddString(data.name, isOnline ? online : OFFLINE_CLR);
        });
    UpdateRecentContact();
}

void FriendWindow::UpdateRecentContact()
{
    Fill(eFriendWndTab_RecentContact, [](RDWndListBox& list) {
        const std::vector<std::string>& names = FriendDataMgr::Instance().GetRecentContacts();
        for (size_t i = names.size(); i-- > 0;)
            list.ListAddString(names[i]);
    });
}

void FriendWindow::FriendDelHandler(const std::string& name)
{
    for (const eFriendWndTab tab : {eFriendWndTab_Friend, eFriendWndTab_BlackList})
        if (RDWndListBox* const list = List(tab))
            for (int row = 0; row < list->GetStrNum(); ++row)
                if (list->GetString(row) == name) {
                    list->DelString(row);
                    break;
                }
}

void FriendWindow::SelectTab(eFriendWndTab tab)
{
    m_CurTab = tab;
    for (int i = 0; i < TabCount; ++i) {
        ShowChild(kTabs[i].list, i == tab);
        if (auto* const button = Child<RDWndButton>(kTabs[i].button))
            button->SetIsActivePageBtn(i == tab);
    }
}

// Of the current page only the names with these letters stay.
void FriendWindow::Search()
{
    const RDWndBase* const edit = FindChildM(kSearch);
    const std::string text = edit ? edit->GetTextM() : std::string();
    UpdateUI();
    RDWndListBox* const list = text.empty() ? nullptr : List(m_CurTab);
    for (int row = list ? list->GetStrNum() : 0; row-- > 0;)
        if (list->GetString(row).find(text) == std::string::npos)
            list->DelString(row);
}

std::string FriendWindow::LBGetCurSelStr() const
{
    const RDWndListBox* const list = List(m_CurTab);
    const int row = list ? list->GetCurSel().y : -1;
    return row >= 0 ? list->GetString(row) : std::string();
}

// ---- The player, and whom he looks at

void FriendWindow::ShowSelf() const
{
    const PlayerSelf* const self = PlayerSelf::Get();
    if (!self)
        return;
    if (auto* const portrait = Child<RDWndImage>("AvatarImg"))
        portrait->SetImageID(Tools::GetTeamHeaderImageID(int32_t(self->m_RoleProperty.Header), self->Gender()));
    SetChildText("NameEdit", self->name());
    SetChildText("ProfessionEdit", Tools::GetPlayerProfession(self->Job()));
    SetChildText("GradeEdit", Tools::GetPlayerGender(self->Gender()));
}

void FriendWindow::UpdatePlayerInfo(const FriendDetailData& detail)
{
    if (auto* const info = Part<FriendInfoWnd>("FriendInfoWnd"); info && info->IsLiveM())
        info->UpdateUI(detail);
}

void FriendWindow::ShowPlayerInfoHandler()
{
    const RDWndBase* const open = FindChildM("FriendInfoWnd");
    if (const std::string name = LBGetCurSelStr(); !name.empty() && !(open && open->IsLiveM()))
        new FriendInfoWnd(name, this);
}

// ---- What can be done

void FriendWindow::MakeMenu()
{
    constexpr int64_t kItemImage = 1901300008;
    constexpr const char* kItems[MenuItemCount] = {"信 件",    "添加好友", "设为私聊", "查看资料",
                                                   "移除名单", "删除好友", "邀请入队", "加为仇人"};
    auto* const menu =
        new PopupMenu(fmt::format("FriendWndMenu{}{}", GetGUIID(), TimerManager::Instance().m_FrameCount),
                      UIManager::The().GetDeskTopM());
    for (int item = 0; item < MenuItemCount; ++item)
        menu->AddItem(item, kItems[item], 0, -1, kItemImage);
    menu->SetOnPopupMenuClick([self = RefTo<FriendWindow>(this)](EventDataD& data) {
        if (FriendWindow* const window = self.Get(); window && window->IsLiveM())
            window->OnMenuItemClick(int(data.lParam));
    });
    m_pMenu = menu;
}

void FriendWindow::CloseMenu()
{
    if (RDWndBase* const menu = m_pMenu.Get())
        menu->CloseM();
    m_pMenu = {};
}

void FriendWindow::FriendLB_OnRButtonUp()
{
    using Items = std::initializer_list<int>;
    RDWndPopupMenu* const menu = m_pMenu.Get();
    const RDWndListBox* const list = List(m_CurTab);
    const FriendData* const data = FriendDataMgr::Instance().GetFriendData(LBGetCurSelStr());
    if (!menu || !list || list->GetStrNum() == 0 || (!data && m_CurTab != eFriendWndTab_RecentContact))
        return;
    const auto show = [&](Items items) {
        for (int item = 0; item < MenuItemCount; ++item)
            menu->SetItemVisiable(item, std::ranges::find(items, item) != items.end());
    };
    if (m_CurTab == eFriendWndTab_RecentContact)
        show({eFriendWndMenu_Msg, eFriendWndMenu_FriendAdd, eFriendWndMenu_PrivateChat, eFriendWndMenu_ViewInfo,
              eFriendWndMenu_TeamInvite});
    else if (m_CurTab == eFriendWndTab_Friend && data->is_online)
        show({eFriendWndMenu_Msg, eFriendWndMenu_PrivateChat, eFriendWndMenu_ViewInfo, eFriendWndMenu_FriendDel,
              eFriendWndMenu_TeamInvite, eFriendWndMenu_MoveToBlackList});
    else if (m_CurTab == eFriendWndTab_Friend)
        show({eFriendWndMenu_MoveToBlackList, eFriendWndMenu_FriendDel});
    else if (data->is_online)
        show({eFriendWndMenu_PrivateChat, eFriendWndMenu_ViewInfo, eFriendWndMenu_DelFromBlackList});
    else
        show({eFriendWndMenu_DelFromBlackList});
    menu->Tidy();
    menu->ShowPopupMenu(true);
}

void FriendWindow::OnMenuItemClick(int item)
{
    const std::string name = LBGetCurSelStr();
    if (item == eFriendWndMenu_PrivateChat)
        return ChatSending::StartPrivateChat(name);
    if (name.empty())
        return;
    switch (item) {
    case eFriendWndMenu_Msg:
        return FriendChatStartHandler();
    case eFriendWndMenu_FriendAdd:
        return FriendDataMgr::ReqForAddFriend(name);
    case eFriendWndMenu_ViewInfo:
        return ShowPlayerInfoHandler();
    case eFriendWndMenu_DelFromBlackList:
    case eFriendWndMenu_FriendDel:
        return FriendDataMgr::ReqForDelFriend(name);
    case eFriendWndMenu_TeamInvite:
        return TeamDataMgr::Instance().TeamCatchReq(name);
    case eFriendWndMenu_MoveToBlackList:
        return FriendDataMgr::ReqForAddBlackList(name);
    default:
        return;
    }
}

void FriendWindow::FriendChatStartHandler()
{
    constexpr int kAway = 474;
    FriendDataMgr& friends = FriendDataMgr::Instance();
    const std::string name = LBGetCurSelStr();
    if (name.empty())
        return;
    if (m_CurTab != eFriendWndTab_RecentContact) {
        if (!friends.IsInFriendList(name))
            return;
        if (friends.GetFriendData(name)->is_online == 0)
            return ChatDataMgr::Instance().AddSystemInfo(name + " " + MultiLanguageManager::Instance().GetText(kAway));
    }
    friends.MiniWndDelete(name);
    friends.ShowFriendChatWnd(name);
}
