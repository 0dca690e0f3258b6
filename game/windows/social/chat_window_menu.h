// What can be done with a player whose name stands in the chat, and the list of those who are to be silent there.
#pragma once

#include "game/gui/controls/game_window.h"
#include "game/gui/controls/wnd_list_box.h"
#include "game/gui/controls/wnd_popup_menu.h"

#include <string>
#include <string_view>

class ChatWindowMenu : public PopupMenu {
public:
    ChatWindowMenu(std::string ID, RDWndBase* parent);
    void SetSelRoleName(std::string name) { m_SelRoleName = std::move(name); }

private:
    void OnMenuItemClick(int item);

    std::string m_SelRoleName;
};

// Asks the server what the scripts show of a player.
void ShowPlayerInfo(const std::string& name);

class ChatBlockListWnd : public GameWindow {
public:
    explicit ChatBlockListWnd(const std::string& ID);
    // Opens or closes it.
    static void OnChatBlockBtn();

    // False for the player himself and for one who is listed.
    bool AddToChatBlockList(const std::string& name);

protected:
    void OnDestroy() override;

private:
    void AskForName();
    void DeleteChosen();

    RefTo<RDWndListBox> m_pBlockList;
};
