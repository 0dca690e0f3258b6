#include "game/login/phone_login.h"

#include "game/gui/controls/wnd_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/login/auto_login_handle.h"
#include "game/login/server_select.h"
#include "game/platform/sdk_delegate.h"
#include "game/platform/tracking_data.h"
#include "game/player/tools.h"
#include "game/session/account_setting.h"
#include "game/session/game_status.h"

static const bool s_knowsPhoneLoginWnd = GUIFormManager::Know<PhoneLoginWnd>();

namespace {

constexpr const char* kSavedToken = "*****";
constexpr int kUnknownNumber = 301, kUnknownNumber2 = 9005;

} // namespace

PhoneLoginWnd::PhoneLoginWnd(const std::string& ID) : AccountWindow(ID, "PhoneLogin", {})
{
    if (!IsBuilt() || !GetChildM(At("LoginWnd")))
        return;
    OnChildUp(At("LoginWnd\\Login"), [this] { Login(); });
    OnChildUp(At("LoginWnd\\SendCode"), [this] { SendCode(); });
    OnChildUp(At("LoginWnd\\BackBtn"), [this] { LeaveByKey(); });
    SetIsESCClose(true);
    HideHint("LoginWnd\\Phone", "LoginWnd\\PhoneHint");

    auto* const code = Part<RDWndEdit>(At("LoginWnd\\VerifyCode"));
    OnChildUp(At("LoginWnd\\VerifyCode"), [this, code] {
        ShowChild(At("LoginWnd\\VerifyCodeHint"), false);
        if (code->GetCurString() == kSavedToken) {
            code->SetTextM("");
            code->SetBNumber(true);
        }
    });
    const AccountSetting& account = AccountSettingDataPool::Instance().GetAccountSetting();
    if (code && !account.m_PhoneLoginToken.empty()) {
        SetChildText(At("LoginWnd\\Phone"), account.m_PhoneNum);
        code->SetBNumber(false);
        code->SetTextM(kSavedToken);
        ShowChild(At("LoginWnd\\PhoneHint"), false);
        ShowChild(At("LoginWnd\\VerifyCodeHint"), false);
    }
    ShowAgeLimit();
}

void PhoneLoginWnd::LeaveByKey()
{
    GoTo<ServerSelect>();
}

void PhoneLoginWnd::SendCode()
{
    m_PhoneNum = ChildText(At("LoginWnd\\Phone"));
    const bool isRight = CheckPhone(m_PhoneNum);
    MarkCodeButton("LoginWnd\\SendCode", isRight);
    if (!isRight)
        return;
    s_newNumber.clear();
    AskForCode(m_PhoneNum, Register::ForLogin);
    TrackingDataHelper::Count(PayRegState::GET_PHONE_CODE);
}

void PhoneLoginWnd::AskForCode(const std::string& phone, Register::VerifyCode purpose)
{
    m_Register.SendVerifyCode(phone, purpose, [=, this](const GatewayReply& reply) {
        const bool isUnknown = reply.state == kUnknownNumber || reply.state == kUnknownNumber2;
        if (reply.state == 1)
            return Prompt(40);
        if (!isUnknown || purpose == Register::ForRegistration) {
            MarkCodeButton("LoginWnd\\SendCode", false);
            return ShowReply(reply);
        }
        s_newNumber = phone;
        AskForCode(phone, Register::ForRegistration);
    });
}

void PhoneLoginWnd::Login()
{
    m_PhoneNum = ChildText(At("LoginWnd\\Phone"));
    const std::string code = ChildText(At("LoginWnd\\VerifyCode"));
    if (!CheckPhone(m_PhoneNum))
        return;
    const auto done = [this](const GatewayReply& reply) { OnReply(reply); };
    bool isSent = false;
    if (code == kSavedToken)
        isSent = m_Register.RefreshPhoneLoginToken(
            m_PhoneNum, AccountSettingDataPool::Instance().GetAccountSetting().m_PhoneLoginToken, done);
    else if (!CheckCode(code))
        return;
    else if (m_PhoneNum == s_newNumber)
        isSent = m_Register.RegesterAccount(m_PhoneNum, "", code, done);
    else
        isSent = m_Register.SendPhoneLogin(m_PhoneNum, code, done);
    if (isSent)
        ShowForm(false);
}

void PhoneLoginWnd::OnReply(const GatewayReply& reply)
{
    if (reply.state != 1) {
        ShowForm(true);
        return ShowReply(reply);
    }
    if (reply.isNewAccount)
        SDKDelegate::Instance().ReportRegisterData(reply.userId, m_PhoneNum);
    AutoLoginHandle::Instance().ConnectByPhone(m_PhoneNum, reply.phoneLoginToken);
}

void PhoneLoginWnd::ShowForm(bool on)
{
    ShowChild(At("LoginWnd"), on);
    if (!on && !GetChildM("AutoLoginWnd")) {
        OpenWindowScript(*this, "AutoLoginGUI2");
        ShowChild("AutoLoginWnd\\GotoLogin", false);
    }
    ShowChild("AutoLoginWnd", !on);
    SetChildText("AutoLoginWnd\\LoginName", m_PhoneNum);
}
