// The player's contacts: friends, whom he talked to lately, and his black list. A second tap on a name begins a talk,
// one that lasts opens a menu.
#pragma once

#include "game/gui/controls/game_window.h"
#include "game/gui/controls/wnd_list_box.h"
#include "game/gui/controls/wnd_popup_menu.h"
#include "game/stores/friend_data.h"

#include <functional>
#include <string>
#include <string_view>

class FriendWindow : public GameWindow, private FriendView {
public:
    explicit FriendWindow(const std::string& ID);
    void CloseM() override;

protected:
    void OnDestroy() override;

private:
    enum eFriendWndTab { eFriendWndTab_Friend, eFriendWndTab_RecentContact, eFriendWndTab_BlackList, TabCount };
    enum eFriendWndMenu {
        eFriendWndMenu_Msg,
        eFriendWndMenu_FriendAdd,
        eFriendWndMenu_PrivateChat,
        eFriendWndMenu_ViewInfo,
        eFriendWndMenu_DelFromBlackList,
        eFriendWndMenu_FriendDel,
        eFriendWndMenu_TeamInvite,
        eFriendWndMenu_MoveToBlackList,
        MenuItemCount
    };

    void UpdateUI() override;
    void FriendDelHandler(const std::string& name) override;
    void UpdateRecentContact() override;
    void UpdatePlayerInfo(const FriendDetailData& detail) override;
    void ShowSelf() const;

    void SelectTab(eFriendWndTab tab);
    void Search();
    RDWndListBox* List(eFriendWndTab tab) const;
    void Fill(eFriendWndTab tab, const std::function<void(RDWndListBox&)>& fill);
    std::string LBGetCurSelStr() const;

    void MakeMenu();
    void CloseMenu();
    void FriendLB_OnRButtonUp();
    void OnMenuItemClick(int item);
    void FriendChatStartHandler();
    void ShowPlayerInfoHandler();

    eFriendWndTab m_CurTab = eFriendWndTab_Friend;
    RefTo<RDWndPopupMenu> m_pMenu;
};
