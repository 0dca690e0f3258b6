#include "game/windows/trade/cbg_role_sale.h"

#include "game/base/debug.h"
#include "game/framework/modules.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/net/net_module.h"
#include "game/protocol/role_sale.h"
#include "game/protocol/treasure_house.h"
#include "game/session/game_status.h"
#include "game/util/values/utility.h"

#include <fmt/format.h>

using namespace protocol;

namespace {

constexpr const char *kPrice = "AroundImage7\\Price", *kCode = "VerifyWnd\\VerifyWndBG\\VerifyCode",
                     *kIdNumber = "VerifyWnd\\VerifyWndBG\\ID_number";
constexpr u8 kSellsRole = 6; // SendVerifyCodeReq::verifyCodeType

enum ServerStep { LoginInfos = 1, PhoneCode, CodeCheck, PriceCheck, Sale };

void TellScripts(ServerStep step, int code, const std::string& message)
{
    CDebug::Log("宝库角色交易--请求类型：{0} 状态码：{1} 错误信息：{2}", int(step), code, message);
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_CANGBAOGE_ERRMSG, int(step), code, message);
}

void TellScripts(e_Client_Err code)
{
    CDebug::Log("【宝库】 状态码：{0} 信息：{1}", int(code), TextOf(code));
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_CANGBAOGE_CLIENTMSG, int(code), std::string(TextOf(code)));
}

template <class Message>
void Send(const Message& message)
{
    Modules::Net()->Send(message);
}

} // namespace

CbgRoleSale::CbgRoleSale(RDWndBase& window, std::function<bool()> isOpen)
    : m_window(window), m_isOpen(std::move(isOpen))
{
    m_window.OnChildUp("ConfirmSellRoleBtn", [this] { CheckPrice(); });
    m_window.OnChildUp("VerifyWnd\\VerifyWndBG\\SendCode", [this] { SendCode(); });
    m_window.OnChildUp("VerifyWnd\\VerifyWndBG\\SubmitBtn", [this] { Submit(); });
    m_window.SetChildText("VerifyWnd\\VerifyWndBG\\PhoneNumber", "");
    if (auto* const price = m_window.Part<RDWndEdit>(kPrice))
        price->SetBNumber(true); // else "30,000" and "30万" would be 30
    if (auto* const number = m_window.Part<RDWndEdit>(kIdNumber)) {
        number->SetBNumber(false);
        number->SetBNumberOrAlphabet(true);
    }
}

void CbgRoleSale::Enter()
{
    if (GameStatus::Instance().m_ServerVersion != 0)
        Send(RefreshCBGTicketReq());
    else
        Send(GetCurrentLoginInfosReq());
}

void CbgRoleSale::OnAnswer(const RefreshCBGTicketAck& ack)
{
    if (ack.result == 1)
        Send(GetCurrentLoginInfosReq());
}

void CbgRoleSale::OnAnswer(const GetCurrentLoginInfosAck& ack)
{
    if (!m_isOpen())
        return;
    if (ack.success) {
        m_IdCardNumber = ack.idCardNumber;
        m_PhoneNumber = ack.phoneNumber;
        m_window.SetChildText("VerifyWnd\\VerifyWndBG\\PhoneNumber", ack.encryptPhoneNumber);
        m_window.SetChildText("VerifyWnd\\VerifyWndBG\\title2",
                              fmt::format("请输入{}的身份证后6位，以验证身份", ack.encryptTrueName));
    }
    TellScripts(LoginInfos, ack.code, ack.message);
}

// ---- The price

void CbgRoleSale::CheckPrice()
{
    Send(GetCurrentLoginInfosReq());
    const RDWndBase* const field = m_window.GetChildM(kPrice);
    const std::optional<i32> price = InHundredths<i32>(field ? Utility::Atoi(field->GetTextM()) : 0);
    if (!price)
        return;
    m_asked.push_back(*price);
    Send(RoleOnPreCheckReq{*price, {}});
}

void CbgRoleSale::OnAnswer(const RoleOnPreCheckAck& ack)
{
    const i32 price = m_asked.empty() ? 0 : m_asked.front();
    if (!m_asked.empty())
        m_asked.pop_front();
    if (!m_isOpen())
        return;
    const bool isGood = ack.code == 0 && price > 0;
    m_price = isGood ? u32(price) : 0;
    ShowRoleVerifyWnd(isGood);
    TellScripts(PriceCheck, ack.code, ack.code == 0 ? "" : ack.message);
}

// ---- Who he is

void CbgRoleSale::ShowRoleVerifyWnd(bool on)
{
    m_window.SetChildText(kCode, "");
    m_window.SetChildText(kIdNumber, "");
    m_window.ShowChild("VerifyWnd", on);
}

void CbgRoleSale::SendCode() const
{
    SendVerifyCodeReq request;
    request.phone = m_PhoneNumber;
    request.verifyCodeType = kSellsRole;
    Send(request);
}

void CbgRoleSale::OnAnswer(const SendVerifyCodeAck& ack)
{
    if (m_isOpen())
        TellScripts(PhoneCode, ack.code, ack.message);
}

void CbgRoleSale::Submit()
{
    const RDWndBase *const code = m_window.GetChildM(kCode), *const number = m_window.GetChildM(kIdNumber);
    if (!code || !number)
        return;
    if (const e_Client_Err fault = CheckSeller(code->GetTextM(), number->GetTextM(), m_IdCardNumber))
        return TellScripts(fault);
    CheckVerifyCodeReq request;
    request.phone = m_PhoneNumber;
    request.verifyCodeType = kSellsRole;
    request.verifyCode = code->GetTextM();
    Send(request);
}

void CbgRoleSale::OnAnswer(const CheckVerifyCodeAck& ack)
{
    if (!m_isOpen())
        return;
    if (ack.success == 1 && ack.result == 1) {
        const WndRef window = &m_window;
        const auto end = [this, window](e_Client_Err code, u32 price) {
            if (!window.Get() || !m_window.IsLiveM())
                return;
            TellScripts(code);
            ShowRoleVerifyWnd(false);
            if (price > 0)
                Send(CangBaoGeSellRoleReq{{}, price});
        };
        // The price field may say something else by now.
        MessageBox::Ask(
            "确认上架当前角色？售价" + PriceText(m_price),
            [end, price = m_price] { end(e_Client_Err_MessageBox_SellRole, price); },
            [end] { end(e_Client_Err_MessageBox_CancelSellRole, 0); });
    }
    TellScripts(CodeCheck, ack.code, ack.message);
}

void CbgRoleSale::OnAnswer(const CangBaoGeSellRoleAck& ack)
{
    if (m_isOpen())
        TellScripts(Sale, ack.result, ack.message);
}
