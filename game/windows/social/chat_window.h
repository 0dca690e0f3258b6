// Where players read and write the chat. Its layout is the scripts' "ChatWindow"; what it leaves out is passed over.
//
// A typed line begins with the mark of its channel: "!!" for the team, "/小棠 " for one player. In the new style, with
// heads and bubbles, the channel is chosen beside it, and so is the partner.
#pragma once

#include "game/cells/wnd_item_ctrl.h"
#include "game/gui/controls/game_window.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/controls/wnd_scroll_bar.h"
#include "game/gui/leaves_by_key.h"
#include "game/windows/social/chat_habits.h"
#include "game/windows/social/chat_lines.h"
#include "game/windows/social/chat_voices.h"

#include <deque>
#include <optional>
#include <string>
#include <string_view>

class ChatWindow : public GameWindow, private ChatView, public LeavesByKey {
public:
    ChatWindow(const std::string& ID, RDWndBase* parent);
    // The one of the main interface; none outside the world.
    static ChatWindow* Current() { return s_current.Get(); }

    // ---- Channels

    // The line that is typed goes there. `writesMark` puts its mark into the line, `focus` opens the keyboard.
    void SetCurSelChannel(int channel, bool writesMark, bool focus);
    void SetCurrentChannel(int channel); // and nothing but that
    int GetCurrentChannel() const { return m_CurrenChannel; }
    void ChangeToNextChannel(bool keepsFocus);
    // Whether its lines are seen.
    void SetShowChannelText(int channel, bool on);
    void SetShowAllChannelText(bool on);

    // ---- Typing

    // As if the text were typed and entered. True when it is done with.
    bool DoInputEditEnter(std::string_view text, int channel);
    bool StartPrivateChat(const std::string& name); // false when there is nobody to talk to
    void MakePagesGiveWay();                        // beside it or for good, so that what was asked for on them is seen
    // Only what was said between the player and that one.
    void ShowPrivatePage(const std::string& partner);
    // To an item that the store knows; at most one in a line, as "&name&" until it is sent.
    void AddItemLinkToChatWindow(uint64_t guid);
    void InputEditSetFocus(bool on);
    bool InputEditGetFocus() const;
    // Some keys begin a line, and an empty one is left by Enter. True when the key has done its work.
    bool TakeKey(int key);
    void ScrollContent(int key);
    std::string GetInputText() const;
    bool HasWords() const;
    void GoOnTyping(const std::string& text); // in a window that took another's place

    // ---- Looks and voices

    void SetNewStyle(bool on);
    bool GetNewStyle() const { return m_look.isNewStyle; }
    void SetBackWhiteColor(bool on) { m_look.isWhiteBack = on; }
    ChatVoices& Voices() { return m_voices; }
    // Of the new style, pressed last; 0 for none.
    int GetSelectedChatLine() const { return m_SelectedChatLine ? m_SelectedChatLine.Handle() : 0; }
    void ChatLockBtn_ChangeState();

    void UpDatedataM() override;
    void DrawPostM() override;
    void LeaveByKey() override { Unfold(false); }

protected:
    void OnDestroy() override;

private:
    bool AddContent(const ChatRecordPtr& record, bool isNew) override;
    void ShowOnly(const std::vector<ChatRecordPtr>& records) override;
    void WritePending();
    void ScrollToEnd();

    void PrepareContent();
    void PrepareInput();
    void PrepareSwitches();
    void PlaceSwitches();
    void ToggleChannel(int channel);
    void ToggleAllChannels();
    void MarkSwitches();
    void OpenChannelBar();
    void PrepareLock();

    std::string MarkOf(int channel) const;
    void Unfold(bool on = true);
    void OnInputChanged();
    bool SendChatReq(std::string_view text, int channel);
    std::string WithLinks(const std::string& text) const;
    void WriteAll();
    void Write(const ChatRecord& record);
    void OnContentPressed(RDPoint point);
    void OnNamePressedRight(RDPoint point);
    void FollowMouse();
    void ShowPointed(const std::shared_ptr<RichEditScripData>& link);
    void PressLink(RDWndRichEdit& text);

    static inline RefTo<ChatWindow> s_current;
    RefTo<RDWndRichEdit> m_content;
    RefTo<RDWndEdit> m_input;
    std::deque<ChatRecordPtr> m_pending; // arrived since the last pass, as far as they will stay
    ChatLook m_look;
    ChatVoices m_voices;
    ChatHabits m_habits;
    WndRef m_SelectedChatLine, m_pMenu;
    glm::vec2 m_mouse{};
    uint64_t m_pointedItem = 0;
    RefTo<RDWndItemCtrl> m_tipOwner;
    int m_pressedAt = 0; // where the content was scrolled to when the finger came down
    int m_CurrenChannel = E_CHAT_CURRENT;
    std::string m_LastReceiverString;
    std::string m_PrivateChatOpponent; // of the new style
    struct ItemLink {
        std::string name, code;
    };
    std::optional<ItemLink> m_itemLink;
    bool m_AllChannelClose = true; // the next press of that button hides them
    bool m_KeepChatWinChannelPrefix;
};
