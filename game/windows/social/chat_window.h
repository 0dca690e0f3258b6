// Where players read and write the chat. Its layout is the scripts' "ChatWindow"; what it leaves out is passed over.
//
// A typed line begins with the mark of its channel: "!!" for the team, "/小棠 " for one player.
#pragma once

#include "game/gui/controls/game_window.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/controls/wnd_scroll_bar.h"
#include "game/windows/social/chat_lines.h"

#include <deque>
#include <optional>
#include <string>
#include <string_view>

class ChatWindow : public GameWindow, private ChatView {
public:
    ChatWindow(const std::string& ID, RDWndBase* parent);
    // The one of the main interface; none outside the world.
    static ChatWindow* Current() { return s_current.Get(); }

    // ---- Channels

    // The line that is typed goes there. `writesMark` puts its mark into the line, `focus` opens the keyboard.
    void SetCurSelChannel(int channel, bool writesMark, bool focus);
    int GetCurrentChannel() const { return m_CurrenChannel; }
    void ChangeToNextChannel(bool keepsFocus);
    // Whether its lines are seen.
    void SetShowChannelText(int channel, bool on);
    void SetShowAllChannelText(bool on);

    // ---- Typing

    // As if the text were typed and entered. True when it is done with.
    bool DoInputEditEnter(std::string_view text, int channel);
    void StartPrivateChat(const std::string& name);
    // At most one in a line, as "&name&" until it is sent.
    void AddItemLink(const std::string& name, uint64_t owner, uint64_t itemGUID, int itemID);
    void InputEditSetFocus(bool on);
    std::string GetInputText() const;

    void UpDatedataM() override;

private:
    bool AddContent(const ChatRecordPtr& record, bool isNew) override;
    void ShowOnly(const std::vector<ChatRecordPtr>& records) override;
    void WritePending();
    void ScrollToEnd();

    void PrepareContent();
    void PrepareInput();
    void PrepareSwitches();
    void ToggleChannel(int channel);
    void ToggleAllChannels();
    void MarkSwitches();
    void OpenChannelBar();

    std::string MarkOf(int channel) const;
    void OnInputChanged();
    bool SendCommand(std::string_view text);
    bool SendChatReq(std::string_view text, int channel);
    std::string WithLinks(const std::string& text) const;
    void OnContentPressed();

    static inline RefTo<ChatWindow> s_current;
    RefTo<RDWndRichEdit> m_content;
    RefTo<RDWndEdit> m_input;
    std::deque<ChatRecordPtr> m_pending; // arrived since the last pass, as far as they will stay
    ChatLook m_look;
    int m_CurrenChannel = E_CHAT_CURRENT;
    std::string m_LastReceiverString;
    struct ItemLink {
        std::string name, code;
    };
    std::optional<ItemLink> m_itemLink;
    bool m_AllChannelClose = true; // the next press of that button hides them
    bool m_KeepChatWinChannelPrefix;
};
