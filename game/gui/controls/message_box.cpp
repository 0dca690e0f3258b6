#include "game/gui/controls/message_box.h"

#include "game/base/debug.h"
#include "game/data/language_texts.h"
#include "game/gui/app_delegate.h"
#include "game/gui/controls/game_window.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_check.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/gui_calls.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/util/values/number_text.h"
#include "game/util/values/utility.h"

#include "engine/core/input.h"

#include <algorithm>
#include <map>

namespace {

constexpr const char *kOk = "MessageBox_OK", *kCancel = "MessageBox_Cancle", *kClose = "MessageBox_Close",
                     *kText = "MessageText", *kWish = "GUICheck", *kPanel = "GUI_2";
constexpr int kAboveAll = 1001;

std::map<MESSAGE_TYPE, bool>& Wishes()
{
    static std::map<MESSAGE_TYPE, bool> wishes;
    return wishes;
}

// Nothing for a type that only closes its box.
template <size_t Count>
void Act(const std::array<MessageBox::Answer, Count>& answers, MessageBox& box)
{
    const auto answer = std::ranges::find(answers, box.GetMessageBoxType(), &MessageBox::Answer::type);
    if (answer != answers.end())
        answer->act(box);
}

template <size_t Count>
bool Fill(std::array<MessageBox::Answer, Count>& answers, MESSAGE_TYPE type, Door<void(MessageBox&)>::Call act)
{
    const auto answer = std::ranges::find(answers, type, &MessageBox::Answer::type);
    return answer != answers.end() && answer->act.Fill(std::move(act));
}

} // namespace

static const bool s_saysNo = GuiCalls::SayNo.Fill([](RDWndBase& window) {
    auto* const box = dynamic_cast<MessageBox*>(&window);
    if (!box)
        return false;
    const RDWndBase* const cancel = box->FindChildM(kCancel);
    cancel && cancel->GetVisibleM() ? box->Cancle_OnLButtonUp() : box->OK_OnLButtonUp();
    return true;
});

bool MessageBox::FillOk(MESSAGE_TYPE type, Door<void(MessageBox&)>::Call act)
{
    return Fill(OnOk, type, std::move(act));
}

bool MessageBox::FillCancel(MESSAGE_TYPE type, Door<void(MessageBox&)>::Call act)
{
    return Fill(OnCancel, type, std::move(act));
}

bool MessageBox::GetNeedShow(MESSAGE_TYPE type)
{
    const auto wish = Wishes().find(type);
    return wish == Wishes().end() || wish->second;
}

void MessageBox::SetNeedShow(MESSAGE_TYPE type, bool show)
{
    if (type != MESSAGE_DEFAULT)
        Wishes()[type] = show;
}

void MessageBox::Tell(const std::string& text, Call then)
{
    Open(text, MESSAGE_STYLE_OK).AnswerWith(std::move(then), {});
}

void MessageBox::Tell(const std::string& text, MESSAGE_TYPE type)
{
    Open(text, MESSAGE_STYLE_OK).SetMessageBoxType(type, {});
}

void MessageBox::Ask(const std::string& text, Call ok, Call cancel)
{
    Open(text, MESSAGE_STYLE_OKCANCEL).AnswerWith(std::move(ok), std::move(cancel));
}

void MessageBox::Show(const std::string& text, MESSAGE_STYLE style)
{
    Open(text, style);
}

MessageBox& MessageBox::Open(const std::string& text, MESSAGE_STYLE style)
{
    CDebug::Log("message box: {0}", text);
    auto* const before = dynamic_cast<MessageBox*>(UIManager::The().GetDeskTopM()->FindChildM("MessageBox"));
    const bool replaces = before && before->IsLiveM();
    // The way out of a world without a server stays below whatever else is said.
    if (replaces && (before->m_MessageType == KICKOFF_FROMSERVER || before->m_MessageType == MESSAGE_RELOGIN))
        before->SetIDM(fmt::format("MessageBox_{}", before->GetGUIID()));
    auto* const box = new MessageBox("MessageBox", MESSAGE_DEFAULT, style);
    if (replaces)
        box->m_glance.Begin(); // who is reaching for a button means the other one's
    box->SetMessageText(text);
    return *box;
}

void MessageBox::AnswerWith(Call ok, Call cancel)
{
    if (ok)
        SetOnCloseOK([ok = std::move(ok)](EventDataD&) { ok(); });
    if (cancel)
        SetOnCloseCancel([cancel = std::move(cancel)](EventDataD&) { cancel(); });
}

// ---- Building

MessageBox::MessageBox(std::string ID, MESSAGE_TYPE type, MESSAGE_STYLE style)
    : RDWndBase(std::move(ID), UIManager::The().GetDeskTopM()), m_MessageType(type), m_MessageStyle(style)
{
    Build(true);
}

MessageBox::MessageBox(std::string ID, RDWndBase* parent, MESSAGE_TYPE type, MESSAGE_STYLE style)
    : RDWndBase(std::move(ID), parent), m_MessageType(type), m_MessageStyle(style)
{
    Build(false);
}

void MessageBox::Build(bool isOnDesktop)
{
    UIManager& windows = UIManager::The();
    m_glance.BeginAtFinger();
    OpenWindowScript(*this, "MessageBox");
    m_Org = GetSizeM();
    CalSize();
    if (m_Org == RDSize{})
        m_Org = GetSizeM();
    const auto press = [&](const char* button, void (MessageBox::*answer)()) {
        OnChildUp(button, [this, answer] {
            if (m_glance.IsOver())
                (this->*answer)();
        });
    };
    press(kCancel, &MessageBox::Cancle_OnLButtonUp);
    press(kOk, &MessageBox::OK_OnLButtonUp);
    press(kClose, m_MessageStyle == MESSAGE_STYLE_OK ? &MessageBox::OK_OnLButtonUp : &MessageBox::Cancle_OnLButtonUp);

    RDWndBase *ok = FindChildM(kOk), *cancel = FindChildM(kCancel);
    // The texts may not be there yet: the button keeps what its script says.
    if (const std::string& word = LanguageText(m_MessageType == OPENURL_ADD_YUANBAO ? 127 : 121); ok && !word.empty())
        ok->SetTextM(word);
    SetDefaultButton(messageBox_closeOk);
    SetMessageBoxStyle(m_MessageStyle);
    if (m_MessageStyle == MESSAGE_STYLE_OK && ok && cancel) {
        const RDWndBase* panel = FindChildM(kPanel);
        const int width = panel ? panel->GetSizeM().cx : m_Org.cx;
        ok->SetPosM(isOnDesktop ? (width - ok->GetSizeM().cx) / 2 : cancel->GetPosM().x, cancel->GetPosM().y);
    }
    if (RDWndBase* close = FindChildM(kClose); close && m_MessageStyle == MESSAGE_STYLE_NULL)
        close->SetEnableM(false);
    if (auto* wish = Part<RDWndCheck>(kWish)) {
        wish->SetText(LanguageText(126));
        wish->SetTextColorM(0xffffffff);
        wish->SetCheckM(false);
        wish->SetVisibleM(m_MessageType != MESSAGE_DEFAULT && m_MessageType != OPENURL_ADD_YUANBAO &&
                          GetNeedShow(m_MessageType));
    }
    EnableChild(kText, false);
    m_OrgBtnOkPosY = ok ? ok->GetPosM().y : 0;
    m_OrgBtnCancelPosY = cancel ? cancel->GetPosM().y : 0;

    SetKeyFocusM(true);
    if (isOnDesktop)
        windows.PushPopUpDialogM(*this);
    else
        SetPosM(0, 0);
    if (RDWndBase* parent = GetParentM())
        parent->SetLocalZOrder(*this, kAboveAll);
}

void MessageBox::SetMessageText(const std::string& text)
{
    SetTextM(text);
    RDWndBase* shown = FindChildM(kText);
    if (auto* rich = dynamic_cast<RDWndRichEdit*>(shown)) {
        rich->Clear();
        rich->AppendString(text);
    } else if (shown) {
        shown->SetTextM(text);
    }
    AdjustSizeAndPos();
}

// The buttons keep their distance from the text.
void MessageBox::AdjustSizeAndPos()
{
    constexpr int kDistance = 10;
    const auto* text = Part<RDWndRichEdit>(kText);
    RDWndBase *ok = FindChildM(kOk), *cancel = FindChildM(kCancel);
    if (!ok || (text && text->FlagsMask(flg_wndBase_useBkBuffer)))
        return;
    const int end = text ? text->GetPosM().y + text->ContentBottom() : 0;
    const int growth = std::max(end + kDistance - m_OrgBtnOkPosY, 0);
    SetSizeM(m_Org.cx, m_Org.cy + growth);
    const RDSize screen{int(AppDelegate::GetVisibleSize().x), int(AppDelegate::GetVisibleSize().y)};
    SetPosM((screen.cx - m_UISize.cx) / 2, (screen.cy - m_UISize.cy) / 2);
    for (const char* back : {"BackGround0", "BackGround1", "BackGround"})
        if (RDWndBase* picture = FindChildM(back))
            picture->SetSizeM(m_UISize.cx, m_UISize.cy);
    ok->SetPosM(ok->GetPosM().x, m_OrgBtnOkPosY + growth);
    if (cancel)
        cancel->SetPosM(cancel->GetPosM().x, m_OrgBtnCancelPosY + growth);
}

// ---- What it is about

void MessageBox::SetMessageBoxType(MESSAGE_TYPE type)
{
    m_MessageType = type;
    if (type != MESSAGE_DEFAULT && GetNeedShow(type))
        SetShowCheckShowControl(true);
}

void MessageBox::SetMessageBoxType(MESSAGE_TYPE type, std::any parameter)
{
    m_MessageType = type;
    m_MessageParam = std::move(parameter);
}

void MessageBox::SetMessageBoxStyle(MESSAGE_STYLE style)
{
    m_MessageStyle = style;
    ShowChild(kCancel, style == MESSAGE_STYLE_OKCANCEL);
    ShowChild(kOk, style != MESSAGE_STYLE_NULL);
    SetIsESCClose(style != MESSAGE_STYLE_NULL);
}

void MessageBox::SetShowCheckShowControl(bool on)
{
    ShowChild(kWish, on);
}

void MessageBox::SetDefaultButton(int event)
{
    const bool isOk = event == messageBox_closeOk;
    if (auto* ok = Part<RDWndButton>(kOk))
        ok->SetIsActiveBtn(isOk);
    if (auto* cancel = Part<RDWndButton>(kCancel))
        cancel->SetIsActiveBtn(!isOk);
}

// ---- Answers. Handlers may close or delete the box.

void MessageBox::NoteWish()
{
    if (const auto* wish = Part<RDWndCheck>(kWish))
        SetNeedShow(m_MessageType, !wish->GetCheckM());
}

void MessageBox::OK_OnLButtonUp()
{
    if (!IsLiveM())
        return;
    NoteWish();
    const WndRef self = this;
    if (m_MessageType == MESSAGE_DEFAULT)
        RaiseEventM(messageBox_closeOk, {this, 1, {}});
    else if (const auto* const deed = std::any_cast<Call>(&m_MessageParam))
        std::invoke(Call(*deed)); // the box may be gone meanwhile
    else
        Act(OnOk, *this);
    if (!self || m_MessageType == MESSAGE_UPDATE_AGENT_RESOURCE) // that one shows how far it is
        return;
    m_MessageParam.reset();
    CloseM();
}

void MessageBox::Cancle_OnLButtonUp()
{
    if (!IsLiveM())
        return;
    NoteWish();
    const WndRef self = this;
    OnAnyCancel();
    RaiseEventM(messageBox_closeCancel, {this, 0, {}});
    if (!self)
        return;
    Act(OnCancel, *this);
    if (self)
        CloseM();
}

// ---- Life

void MessageBox::UpDatedataM()
{
    if (m_owner && (!*m_owner || !m_owner->Get()->IsLiveM()))
        return CloseM();
    RDWndBase::UpDatedataM();
}

void MessageBox::OnDestroy()
{
    UIManager& windows = UIManager::The();
    const bool hadKeys = GetKeyFocusM();
    windows.PopPopUpDialogM(*this);
    if (auto* below = dynamic_cast<MessageBox*>(windows.GetCurPopUpDialogM()); below && hadKeys)
        below->SetKeyFocusM(true);
    m_MessageParam.reset();
    RDWndBase::OnDestroy();
}

bool MessageBox::OnKeyDownM(uint32_t key)
{
    OnFocusKeyDown(*this, int(key));
    return false;
}

void MessageBoxDataMgr::OnUpLoadStallBuyItemOKCancel(EventDataD& answer)
{
    constexpr int kOk = 1;
    const auto* box = dynamic_cast<MessageBox*>(answer.sender);
    Utility::Texts parts;
    if (box && answer.lParam == kOk)
        Utility::SplitStringBy(box->GetMessageStrParam(), parts, '|');
    StallBuy wish{};
    if (parts.size() == 4 && ParseNumber(parts[0], wish.itemID) && ParseNumber(parts[1], wish.count) &&
        ParseNumber(parts[2], wish.type) && ParseNumber(parts[3], wish.price)) {
        AddStallBuyData(wish);
        GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_STALLUPLOAD, 1);
    }
}

void OnFocusKeyDown(RDWndBase& window, int key)
{
    std::vector<RDWndButton*> buttons;
    window.ForEachChild([&](RDWndBase& child) {
        auto* button = dynamic_cast<RDWndButton*>(&child);
        if (button && button->GetVisibleM() && button->GetEnableM() && button->GetIDM() != kClose)
            buttons.push_back(button);
    });
    const auto active = std::ranges::find_if(buttons, &RDWndButton::GetIsActiveBtn);
    if (buttons.empty())
        return;
    if (key == engine::Key::Tab) {
        RDWndButton* next = active == buttons.end() || active + 1 == buttons.end() ? buttons.front() : *(active + 1);
        for (RDWndButton* button : buttons)
            button->SetIsActiveBtn(button == next);
    } else if ((key == engine::Key::Return || key == engine::Key::KeypadEnter) && active != buttons.end()) {
        (*active)->RaiseEventM(mouse_lbUp);
    }
}
