#include "game/windows/social/chat_window_menu.h"

#include "game/data/language_texts.h"
#include "game/gui/controls/input_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_module.h"
#include "game/protocol/role_messages.h"
#include "game/stores/chat_block_list.h"
#include "game/stores/chat_data.h"
#include "game/stores/family_data.h"
#include "game/stores/team_data.h"
#include "game/windows/social/chat_window.h"

#include "common/text.h"
#include "engine/core/device.h"

namespace {

enum MenuItem { PrivateChat, PlayerInfo, InviteJoinTeam, InviteJoinFamily, CopyName };

const bool s_blocks = InputBox::FillRequest(eInputBoxType_BlockListAdd, [](InputBox&, const std::string& text) {
    if (auto* list = GUIFormManager::Instance().GetClass<ChatBlockListWnd>())
        list->AddToChatBlockList(std::string(common::Trimmed(text)));
    return true;
});

} // namespace

ChatWindowMenu::ChatWindowMenu(std::string ID, RDWndBase* parent) : PopupMenu(std::move(ID), parent)
{
    constexpr int kTexts[] = {326, 309, 308, 307, 306};
    for (int item = PrivateChat; item <= CopyName; ++item)
        AddItem(item, LanguageText(kTexts[item]), 0, -1, kItemPicture);
    SetOnPopupMenuClick([this](EventDataD& data) { OnMenuItemClick(int(data.lParam)); });
}

void ChatWindowMenu::OnMenuItemClick(int item)
{
    constexpr int kCopied = 69;
    ChatWindow* chat = ChatWindow::Current();
    if (!chat)
        return;
    switch (item) {
    case PrivateChat:
        chat->StartPrivateChat(m_SelRoleName);
        return;
    case PlayerInfo:
        if (NetModule* net = Modules::Net();
            net && !m_SelRoleName.empty() && m_SelRoleName != ChatDataMgr::GetPlayerSelfName())
            net->Send(protocol::PlayerQuery{.player_name = m_SelRoleName});
        return;
    case InviteJoinTeam:
        return TeamDataMgr::Instance().TeamCatchReq(m_SelRoleName);
    case InviteJoinFamily:
        return FamilyDataMgr::Instance().FamilyInviteReqSend(m_SelRoleName);
    case CopyName:
        engine::Device::SetClipboard(m_SelRoleName);
        return ChatDataMgr::Instance().AddSystemInfo(LanguageText(kCopied));
    default:
        return;
    }
}

void ShowPlayerInfo(const std::string& name)
{
    if (name.empty() || name == ChatDataMgr::GetPlayerSelfName())
        return;
    LuaManager& scripts = LuaManager::Instance();
    scripts.RegisterScript(LuaScriptCallbackTag::SHOW_OTHERPLAYER_INFO, "ShowCharacterInfo", "ShowPlayerInfo");
    scripts.Call(LuaScriptCallbackTag::SHOW_OTHERPLAYER_INFO, name);
}

// ---- Who is to be silent

ChatBlockListWnd::ChatBlockListWnd(const std::string& ID) : GameWindow(ID)
{
    DoDialogOpen();
    Build();
    if (const ChatWindow* chat = ChatWindow::Current()) {
        const RDPoint place = chat->GetPosInScreenM();
        SetPosM(place.x, place.y - GetSizeM().cy);
    }
    ModifyWndProperty(this, WndClosesByEsc | WndMovable);
    OnChildClick("CloseBtn", [this] { CloseM(); });
    OnChildClick("AddBtn", [this] { AskForName(); });
    OnChildClick("DeleteBtn", [this] { DeleteChosen(); });
    m_pBlockList = Child<RDWndListBox>("BlockList");
    if (RDWndListBox* list = m_pBlockList.Get())
        for (const std::string& name : ChatBlockListMgr::Instance().ChatBlockList())
            list->ListAddString(name);
}

void ChatBlockListWnd::OnDestroy()
{
    DoDialogClose();
    GameWindow::OnDestroy();
}

void ChatBlockListWnd::OnChatBlockBtn()
{
    GUIFormManager& windows = GUIFormManager::Instance();
    if (windows.GetClass<ChatBlockListWnd>())
        windows.CloseClass<ChatBlockListWnd>();
    else
        windows.ShowClass<ChatBlockListWnd>();
}

void ChatBlockListWnd::AskForName()
{
    InputBox::AskForName(eInputBoxType_BlockListAdd, "请输入您想加入屏蔽列表的玩家名字");
}

bool ChatBlockListWnd::AddToChatBlockList(const std::string& name)
{
    if (name == ChatDataMgr::GetPlayerSelfName() || !ChatBlockListMgr::Instance().AddBlockPlayer(name))
        return false;
    if (RDWndListBox* list = m_pBlockList.Get())
        list->ListAddString(name);
    return true;
}

void ChatBlockListWnd::DeleteChosen()
{
    RDWndListBox* list = m_pBlockList.Get();
    const int row = list ? list->GetCurSel().y : -1;
    if (row >= 0 && ChatBlockListMgr::Instance().DelBlockPlayer(size_t(row)))
        list->DelString(row);
}
