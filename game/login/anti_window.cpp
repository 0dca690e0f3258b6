#include "game/login/anti_window.h"

#include "common/encoding.h"
#include "common/json.h"
#include "game/data/language_texts.h"
#include "game/framework/managers.h"
#include "game/gui/gui_form_manager.h"
#include "game/login/id_card_verify.h"
#include "game/login/leave_game.h"
#include "game/login/login_gui.h"
#include "game/net/net_manager.h"
#include "game/platform/platform_sdk.h"
#include "game/platform/urls_manager.h"
#include "game/player/tools.h"
#include "game/session/game_status.h"

static const bool s_knowsNewAntiWnd = GUIFormManager::Know<NewAntiWnd>();

namespace {

constexpr int kAlreadyBound = 9002, kCodeIsOut = 9007, kUnreadable = 63;

// What the service answers to a request of its address; the state is 0 when nobody can read it.
struct PhoneReply {
    int state = 0;
    std::string message;
};

void Ask(URL_TYPE type, const char* tag, std::string param, const WndRef& window,
         std::function<void(NewAntiWnd&, const PhoneReply&)> done)
{
    UrlsManager::Instance().Request(
        type, std::move(param), tag,
        [=](int, const std::string&, const std::string&, const std::optional<std::string>& text) {
            const nlohmann::json read = nlohmann::json::parse(text.value_or(""), nullptr, false);
            PhoneReply reply{0, LanguageText(kUnreadable)};
            if (read.is_object()) {
                reply.state = std::atoi(TextOf(read, "state").c_str());
                if (const std::string message = TextOf(read, "msg"); !message.empty())
                    reply.message = message;
            }
            if (auto* const open = dynamic_cast<NewAntiWnd*>(window.Get()))
                done(*open, reply);
        });
}

std::string Account()
{
    return common::PercentEncode(GameStatus::Instance().m_LoginUserName);
}

} // namespace

NewAntiWnd::NewAntiWnd(const std::string& ID) : AccountWindow(ID, "NewAntiWnd", {})
{
    if (!IsBuilt())
        return;
    const RDWndBase* const panel = GetChildM("NewAntiWnd");
    m_AlreadyBindPhone = panel->GetUserData(0) != 0;
    m_IsInGame = panel->GetUserData(1) != 0;
    OnChildUp(At("Certification"), [this] { Confirm(); });
    OnChildUp(At("GetCheckNum"), [this] { SendCode(); });
    OnChildUp(At("Close"), [this] { Close(); });
    SetIsESCClose(true);
    SetTips("");
    if (m_IsInGame)
        return;
    GameStatus::Instance().m_TryReConnectGate = false;
    GameStatus::Instance().m_UnHandleLoginReqCount = 0;
    Managers::Net()->Disconnect();
}

void NewAntiWnd::SetTips(const std::string& text)
{
    ShowChild(At("msgShowImg"), !text.empty());
    ShowChild(At("msgShowEdit"), !text.empty());
    SetChildText(At("msgShowEdit"), text);
}

void NewAntiWnd::OnAnswer(const std::string& text)
{
    SetTips(text);
    EnableChild(At("Certification"), true);
}

void NewAntiWnd::Confirm()
{
    const std::string name = ChildText(At("TrueNameEdit")), card = ChildText(At("IDCardNumberEdit"));
    if (name == LanguageText(533) || !Tools::CheckTrueName(name) || !Tools::CheckIDCard(card))
        return;
    const auto check = [name, card] { IdCardVerify::Instance().AntiAddiction(name, card); };
    if (m_AlreadyBindPhone) {
        check();
    } else {
        const std::string phone = ChildText(At("PhoneNumberEdit")), code = ChildText(At("CheckNumberEdit"));
        if (!Tools::CheckPhone(phone) || !Tools::CheckPhoneVerifyCode(code))
            return;
        BindPhone(phone, code, check);
    }
    EnableChild(At("Certification"), false);
}

void NewAntiWnd::BindPhone(const std::string& phone, const std::string& code, std::function<void()> then)
{
    const std::string sign = SignOfCode(GameStatus::Instance().m_LoginUserName + phone + code + "1");
    Ask(URL_TYPE::BIND_PHONE_NUM, "bindPhoneNum",
        fmt::format("&username={}&phonenumber={}&verycode={}&type=1&sign={}", Account(), phone, code, sign), this,
        [then = std::move(then)](NewAntiWnd& window, const PhoneReply& reply) {
            if (reply.state == 1 || reply.state == kAlreadyBound || reply.state == kCodeIsOut)
                then();
            else
                window.OnAnswer(reply.message);
        });
}

void NewAntiWnd::SendCode()
{
    const std::string phone = ChildText(At("PhoneNumberEdit"));
    if (!Tools::CheckPhone(phone))
        return;
    const std::string sign = SignOfCode(GameStatus::Instance().m_LoginUserName + phone + "1");
    Ask(URL_TYPE::SEND_PHONE_CODE, "phonecode",
        fmt::format("&username={}&phonenumber={}&apptype=1&sign={}", Account(), phone, sign), this,
        [](NewAntiWnd& window, const PhoneReply& reply) {
            const bool isSent = reply.state == 1 || reply.state == kCodeIsOut;
            window.OnAnswer(isSent ? "" : reply.message);
            if (isSent)
                Prompt(40);
        });
}

void NewAntiWnd::Close()
{
    if (m_IsInGame)
        return CloseM();
    GUIFormManager::Instance().CloseClass<LoginGUI>();
    CloseM();
    LeaveGame::BackFromRoles();
}
