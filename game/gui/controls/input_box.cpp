#include "game/gui/controls/input_box.h"

#include "game/data/language_texts.h"
#include "game/framework/managers.h"
#include "game/gui/controls/game_window.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/lua/lua_gui_manager.h"
#include "game/net/net_module.h"
#include "game/net/submit_form.h"
#include "game/protocol/dialog_messages.h"
#include "game/protocol/item_messages.h"
#include "game/protocol/protocol_tools.h"
#include "game/protocol/trade_messages.h"
#include "game/util/values/number_text.h"

#include <algorithm>

namespace {

const RDColor kTextColour(210, 202, 102, 255);
constexpr int kOrder = 4;

// Forms of the server's scripts that take the text, some with further parameters.
struct ServerForm {
    eInputBoxType type;
    const char *script, *more;
};
constexpr ServerForm kServerForms[] = {
    {eInputBoxType_FamilyWarReq, "行会战申请表单", nullptr},
    {eInputBoxType_CastleWarReq, "攻城战申请表单", "1"},
    {eInputBoxType_ApprenticeMaster, "拜师表单", nullptr},
    {eInputBoxType_ReqMarry, "求婚表单", nullptr},
};

void Send(const ServerForm& row, const std::string& text)
{
    protocol::SubmitForm form;
    form.script_name = row.script;
    form.function_name = "main";
    form.info.push_back(protocol::ProtocolTools::GetParmInfo(text));
    if (row.more)
        form.info.push_back(protocol::ProtocolTools::GetParmInfo(row.more));
    SendSubmitForm(std::move(form));
}

template <class Message>
void SendGold(int64_t gold)
{
    Message message;
    message.gold = gold;
    Modules::Net()->Send(message);
}

} // namespace

bool InputBox::FillRequest(eInputBoxType type, Door<bool(InputBox&, const std::string&)>::Call send)
{
    const auto request = std::ranges::find(Requests, type, &Request::type);
    return request != Requests.end() && request->send.Fill(std::move(send));
}

InputBox::InputBox(std::string ID, RDWndBase* parent, eInputBoxType type, eInputBoxStyle style)
    : RDWndBase(std::move(ID), parent), m_Type(type)
{
    if (!LuaGUIManager::Instance().GetLayOut("InputBox").empty())
        LoadLayOut("InputBox");
    else
        OpenWindowScript(*this, "InputBox");
    CalSize();
    const auto press = [&](const char* button, void (InputBox::*answer)()) {
        OnChildUp(button, [this, answer] { (this->*answer)(); });
    };
    press("ConfirmBtn", &InputBox::ConfirmBtn_OnLButtonUp);
    press("CloseBtn", &InputBox::CancelBtn_OnLButtonUp);
    press("CancelBtn", &InputBox::CancelBtn_OnLButtonUp);
    if (auto* title = Part<RDWndEdit>("TitleEdit")) {
        title->SetFlagsM(flg_dlgEdit_textInCenter);
        title->SetEnableM(false);
        title->SetTextColor(kTextColour);
        m_pTitleEdit = title;
    }
    if (auto* text = Part<RDWndEdit>("TextEdit")) {
        text->SetTextColor(kTextColour);
        text->SetBNumber(type == eInputBoxType_DropGold || type == eInputBoxType_SAVEMONEY ||
                         type == eInputBoxType_OUTMONEY);
        text->SetOnEnter([this](EventDataD&) { ConfirmBtn_OnLButtonUp(); });
        m_pTextEdit = text;
    }

    RDPoint place;
    if (parent) {
        place = {parent->GetSizeM().cx / 2 - m_UISize.cx / 2, parent->GetSizeM().cy / 2 - m_UISize.cy / 2};
        parent->SetLocalZOrder(*this, kOrder);
    }
    unsigned flags = WndPlaced | WndClosesByEsc | WndMovable;
    if (style & eInputBoxStyle_PopDlg)
        flags |= WndPopup;
    ModifyWndProperty(this, flags, place);
    if (RDWndEdit* text = m_pTextEdit.Get())
        text->SetActiveM(true);
}

InputBox& InputBox::Open(eInputBoxType type, int longest, std::string title)
{
    auto* const box = new InputBox("InputBox", UIManager::The().GetDeskTopM(), type);
    box->SetTextMaxCharNum(longest);
    box->SetInputBoxTitle(std::move(title));
    return *box;
}

void InputBox::AskForName(eInputBoxType type, std::string title, std::string name)
{
    constexpr int kLongestName = 14;
    Open(type, kLongestName, std::move(title)).SetInputBoxText(std::move(name));
}

void InputBox::SetInputBoxTitle(std::string title)
{
    if (RDWndEdit* edit = m_pTitleEdit.Get())
        edit->SetTextM(std::move(title));
}

void InputBox::SetInputBoxText(std::string text)
{
    if (RDWndEdit* edit = m_pTextEdit.Get())
        edit->SetTextM(std::move(text));
}

void InputBox::SetTextMaxCharNum(int width)
{
    if (RDWndEdit* edit = m_pTextEdit.Get())
        edit->SetMaxCharNum(width);
}

void InputBox::CancelBtn_OnLButtonUp()
{
    if (m_Type != eInputBoxType_FamilyInputName) // the server waits for that name
        CloseM();
}

void InputBox::ConfirmBtn_OnLButtonUp()
{
    const RDWndEdit* edit = m_pTextEdit.Get();
    const std::string text = edit ? edit->GetTextM() : "";
    if (text.empty())
        return MessageBox::Tell(MultiLanguageManager::Instance().GetText(156));
    const WndRef self = this;
    if (Submit(text) && self)
        CloseM();
}

bool InputBox::Submit(const std::string& text)
{
    if (const auto request = std::ranges::find(Requests, m_Type, &Request::type); request != Requests.end())
        return request->send(*this, text);
    if (const auto form = std::ranges::find(kServerForms, m_Type, &ServerForm::type); form != std::end(kServerForms)) {
        Send(*form, text);
        return true;
    }
    const int64_t gold = NumberOr(text, int64_t(0));
    switch (m_Type) {
    case eInputBoxType_ExchangeMoney:
        if (gold > PlayerMoney())
            MessageBox::Tell(MultiLanguageManager::Instance().GetText(157));
        else if (gold > 0)
            SendGold<protocol::TradeP2PGold>(gold);
        return true;
    case eInputBoxType_DropGold:
        SendGold<protocol::GoldDrop>(gold);
        return true;
    case eInputBoxType_SAVEMONEY:
        if (gold > 0 && gold <= PlayerMoney())
            SendGold<protocol::GoldDeposit>(gold);
        else if (gold > 0)
            MessageBox::Show(MultiLanguageManager::Instance().GetText(157), MESSAGE_STYLE_OKCANCEL);
        return true;
    case eInputBoxType_OUTMONEY:
        if (gold > 0)
            SendGold<protocol::GoldTake>(gold);
        return true;
    case eInputBoxType_SERVERINPUTBOX: {
        protocol::InputDlgAck answer;
        answer.dlg_id = uint32_t(m_ServerInputBoxID);
        answer.str = text;
        answer.str_len = uint32_t(text.size());
        Modules::Net()->Send(answer);
        return true;
    }
    default:
        return true;
    }
}

void InputBox::OnDestroy()
{
    UIManager::The().PopPopUpDialogM(*this);
    RDWndBase::OnDestroy();
}
