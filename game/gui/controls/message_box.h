// A question or a notice in front of everything. The script "MessageBox.lua" builds its look.
//
//     MessageBox::Tell("背包已满。");
//     MessageBox::Ask("确定要出售吗？", [] { Sell(); });
//
// Whoever needs more of it makes one himself and gives it its text.
// Boxes of different names wait beside each other; a second one of the same name closes the first, unanswered. What the
// answers to a type of message do beyond closing the box stands in a table that the rooms fill which know how.
#pragma once

#include "game/base/door.h"
#include "game/gui/first_glance.h"
#include "game/gui/wnd_base.h"

#include <any>
#include <array>
#include <functional>
#include <string>

enum MESSAGE_TYPE : int {
    MESSAGE_DEFAULT,
    MESSAGE_DROPBINDITEM,
    KICKOFF_FROMSERVER,
    ADVWAREHOUSE_ITEM,
    BUY_GAMEMALL_ITEM,
    MERGE_BIND_ITEM,
    OPENURL_ADD_YUANBAO,
    MESSAGE_NETTEST_DEFAULT,
    MESSAGE_NETTEST,
    MESSAGE_AUTOATTAC,
    MESSAGE_JUMPSERVER,
    MESSAGE_UPDATE_AGENT_RESOURCE,
    MESSAGE_RELOGIN,
    MESSAGE_NETTEST2,
    MESSAGE_TYPE_COUNT
};
enum MESSAGE_STYLE : int { MESSAGE_STYLE_OK, MESSAGE_STYLE_OKCANCEL, MESSAGE_STYLE_NULL };

class MessageBox : public RDWndBase {
public:
    // On the desktop, in its middle; nothing behind it reacts.
    MessageBox(std::string ID, MESSAGE_TYPE type, MESSAGE_STYLE style);
    // In a window, at its upper left corner.
    MessageBox(std::string ID, RDWndBase* parent, MESSAGE_TYPE type, MESSAGE_STYLE style);

    // What follows OK or Cancel may be missing. Closing a question says no.
    using Call = std::function<void()>;
    static void Tell(const std::string& text, Call then = {});
    static void Tell(const std::string& text, MESSAGE_TYPE type); // OK does what the type says
    static void Ask(const std::string& text, Call ok, Call cancel = {});
    static void Show(const std::string& text, MESSAGE_STYLE style);

    // With the codes of rich texts. The box grows around it.
    void SetMessageText(const std::string& text);
    // Plain boxes alone tell OK; all tell Cancel.
    void SetOnCloseOK(EventHandler handler) { SetEventM(messageBox_closeOk, std::move(handler)); }
    void SetOnCloseCancel(EventHandler handler) { SetEventM(messageBox_closeCancel, std::move(handler)); }
    // Closes with that window, unanswered.
    void SetOwner(const RDWndBase& owner) { m_owner = &owner; }

    void SetMessageBoxType(MESSAGE_TYPE type);
    void SetMessageBoxType(MESSAGE_TYPE type, std::any parameter);
    MESSAGE_TYPE GetMessageBoxType() const { return m_MessageType; }
    void SetMessageBoxStyle(MESSAGE_STYLE style);
    // A Call is what OK does, whatever the type.
    void SetMessageParam(std::any parameter) { m_MessageParam = std::move(parameter); }
    const std::any& GetMessageParam() const { return m_MessageParam; }
    void SetMessageStrParam(std::string text) { m_StrParam = std::move(text); }
    const std::string& GetMessageStrParam() const { return m_StrParam; }
    void SetShowCheckShowControl(bool on);
    void SetDefaultButton(int event); // the one that Enter presses

    // Whether the player still wants to see boxes of that type. Ask before making one that can be left out.
    static bool GetNeedShow(MESSAGE_TYPE type);
    static void SetNeedShow(MESSAGE_TYPE type, bool show);

    void OK_OnLButtonUp();
    void Cancle_OnLButtonUp();

    // What an answer does. The box still has its parameters then.
    struct Answer {
        MESSAGE_TYPE type;
        Door<void(MessageBox&)> act;
    };
    static inline std::array<Answer, 6> OnOk{{
        {KICKOFF_FROMSERVER, Door<void(MessageBox&)>{"leaving the world after a notice"}},
        {OPENURL_ADD_YUANBAO, Door<void(MessageBox&)>{"the payment window"}},
        {MESSAGE_NETTEST, Door<void(MessageBox&)>{"connecting again after a question"}},
        {MESSAGE_AUTOATTAC, Door<void(MessageBox&)>{"the automatic fight"}},
        {MESSAGE_UPDATE_AGENT_RESOURCE, Door<void(MessageBox&)>{"the update of resources during the game"}},
        {MESSAGE_RELOGIN, Door<void(MessageBox&)>{"logging in again after a notice"}},
    }};
    static inline Door<void()> OnAnyCancel{"what was meant before a question was refused"};
    static inline std::array<Answer, 3> OnCancel{{
        {MESSAGE_DROPBINDITEM, Door<void(MessageBox&)>{"views of items after a drop that was taken back"}},
        {MESSAGE_NETTEST, Door<void(MessageBox&)>{"going back to the servers after a question"}},
        {MESSAGE_UPDATE_AGENT_RESOURCE, Door<void(MessageBox&)>{"stopping the update of resources"}},
    }};
    static bool FillOk(MESSAGE_TYPE type, Door<void(MessageBox&)>::Call act);
    static bool FillCancel(MESSAGE_TYPE type, Door<void(MessageBox&)>::Call act);

    bool OnKeyDownM(uint32_t key) override;
    void UpDatedataM() override;

protected:
    void OnDestroy() override;

private:
    static MessageBox& Open(const std::string& text, MESSAGE_STYLE style);
    void AnswerWith(Call ok, Call cancel);
    void Build(bool isOnDesktop);
    void AdjustSizeAndPos();
    void NoteWish();

    MESSAGE_TYPE m_MessageType;
    MESSAGE_STYLE m_MessageStyle;
    std::any m_MessageParam;
    std::string m_StrParam;
    std::optional<WndRef> m_owner;
    FirstGlance m_glance;
    RDSize m_Org;
    int m_OrgBtnOkPosY = 0, m_OrgBtnCancelPosY = 0;
};

// What windows do with the answers to their own questions, wherever those were asked. Each room fills its own.
struct MessageBoxDataMgr {
    // What the own stall is to buy stands in the box's text: "item|count|kind|price".
    static void OnUpLoadStallBuyItemOKCancel(EventDataD& answer);
    struct StallBuy {
        uint32_t itemID, count, type, price;
    };
    static inline Door<void(const StallBuy&)> AddStallBuyData{"what the own stall buys"};
};

// Keys in windows that have a chosen button: Tab chooses the next one, Enter presses it.
void OnFocusKeyDown(RDWndBase& window, int key);
