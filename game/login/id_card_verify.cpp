#include "game/login/id_card_verify.h"

#include "common/cipher_keys.h"
#include "common/digest.h"
#include "common/json.h"
#include "game/base/debug.h"
#include "game/base/now.h"
#include "game/data/language_texts.h"
#include "game/framework/managers.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/login/anti_window.h"
#include "game/login/auto_login_handle.h"
#include "game/login/leave_game.h"
#include "game/login/login_gui.h"
#include "game/lua/lua_manager.h"
#include "game/net/http_client_manager.h"
#include "game/net/net_module.h"
#include "game/platform/urls_manager.h"
#include "game/protocol/session_messages.h"
#include "game/session/game_status.h"
#include "game/session/server_list.h"

#include "engine/core/clock.h"

#include <utility>

namespace {

constexpr const char* kBoundary = "----WebKitFormBoundaryP09UpLUw3OfBUrHo";
constexpr uint32_t kRecheck = 5000, kStateAge = 5000; // milliseconds
constexpr int kUnknown = 100000, kTooSoon = 103, kUnderWay = 1, kNotYet = 2;

std::string Text(const Json& data, const char* name)
{
    const auto value = data.find(name);
    return value != data.end() && value->is_string() ? value->get<std::string>() : "";
}

std::optional<int> Status(const std::optional<Json>& data)
{
    if (!data || !data->is_object())
        return {};
    const auto status = data->find("status");
    return status != data->end() && status->is_number_integer() ? std::optional(status->get<int>()) : std::nullopt;
}

NewAntiWnd* Window()
{
    return GUIFormManager::Instance().GetClass<NewAntiWnd>();
}

const bool s_updates = UIManager::FrameSteps[UIManager::IdentityCheck].Fill([] { IdCardVerify::Instance().Update(); });

} // namespace

// ---- After the login

void IdCardVerify::CheckIdentity()
{
    if (LoginGUI* const login = GUIFormManager::Instance().GetClass<LoginGUI>())
        login->SetLoginWndVisible(false);
    switch (m_RealnameStatus) {
    case 3:
    case 201:
    case 203:
        return AntiMessageBox(553, &IdCardVerify::GoToIdentity);
    case 101:
    case 102:
        return AntiMessageBox(546, &IdCardVerify::ReturnToLogin);
    case 103:
        return AntiMessageBox(552, &IdCardVerify::ReturnToLogin);
    default:
        return CompleteAnti();
    }
}

// The notice has a look of its own; without one it is a plain box.
void IdCardVerify::AntiMessageBox(int text, void (IdCardVerify::*then)())
{
    constexpr int kAboveAll = 1001;
    auto* const window = new GameWindow("AntiMessageBox");
    UIManager::The().GetDeskTopM()->SetLocalZOrder(*window, kAboveAll);
    const bool isBuilt = OpenWindowScript(*window, "AntiMessageBox");
    RDWndBase* const button = window->GetChildM("MessageBox_OK");
    auto* const words = window->Part<RDWndRichEdit>("MessageText");
    if (!isBuilt || !button || !words) {
        window->CloseM();
        return MessageBox::Tell(LanguageText(text), [this, then] { (this->*then)(); });
    }
    words->Clear();
    words->AppendString(LanguageText(text));
    UIManager::The().PushPopUpDialogM(*window);
    button->SetOnLButtonClick([this, then, notice = WndRef(window)](EventDataD&) {
        const auto act = then; // closing ends this handler
        IdCardVerify& self = *this;
        if (RDWndBase* const open = notice.Get())
            open->CloseM();
        (self.*act)();
    });
}

void IdCardVerify::GoToIdentity()
{
    LuaManager::Instance().SetLuaGlobal("AntiParamIsInGame", 0);
    GUIFormManager::Instance().CloseClass<LoginGUI>();
    GUIFormManager::Instance().ShowClass<NewAntiWnd>();
}

void IdCardVerify::VerifyInGame()
{
    LuaManager::Instance().SetLuaGlobal("AntiParamIsInGame", 1);
    GUIFormManager::Instance().CloseClass<NewAntiWnd>();
    GUIFormManager::Instance().ShowClass<NewAntiWnd>();
}

void IdCardVerify::CompleteAnti()
{
    const bool wasOpen = Window() != nullptr;
    GUIFormManager::Instance().CloseClass<NewAntiWnd>();
    if (LoginGUI* const login = GUIFormManager::Instance().GetClass<LoginGUI>())
        login->LoginSucess();
    else if (!wasOpen && Client::Instance().FSM.CurrentStateID() != GlobalAction::QueueRank)
        return; // a login that nobody waits for here
    if (std::exchange(AutoLoginHandle::Instance().m_oldClientIsCloud, false)) {
        Modules::Net()->Send(protocol::ReloginRefreshReq());
        return;
    }
    GameStatus::Instance().m_ShowSelectRole = true;
    Client::Instance().FSM.Transition(GameState::SelectRole);
}

void IdCardVerify::ReturnToLogin()
{
    GUIFormManager::Instance().CloseClass<NewAntiWnd>();
    LeaveGame::BackFromRoles();
}

// ---- The service

// A form of several parts, as browsers send them. Its values are signed together with the time.
void IdCardVerify::Ask(URL_TYPE type, const char* tag, Fields fields, Answer done) const
{
    const std::string& key = common::CipherKeys::Get("id_card.key");
    const std::string time = std::to_string(engine::Clock::UtcMilliseconds() / 1000);
    std::string body, values = m_AccountId + key;
    for (const auto& [name, value] : fields) {
        body += fmt::format("--{}\r\nContent-Disposition:form-data;name=\"{}\"\r\n\r\n{}\r\n", kBoundary, name, value);
        if (name != "zoneid")
            values += value;
    }
    body += fmt::format("--{}--", kBoundary);
    HttpClientManager::Instance().Post(
        UrlsManager::Instance().GetUrlByUrlType(type), body, tag,
        {{"Content-Type", std::string("multipart/form-data;boundary=") + kBoundary},
         {"accountid", m_AccountId},
         {"gameid", "1001"},
         {"timespan", time},
         {"sign", common::Md5Hex(values + time)}},
        [done = std::move(done)](int, const std::string&, const std::string&, const std::optional<std::string>& text) {
            const Json read = Json::parse(text.value_or(""), nullptr, false);
            if (!read.is_object() || read.empty())
                return done({});
            const auto data = read.find("data");
            done(data != read.end() && data->is_object() ? *data : Json());
        },
        AskedBy(Owner::Account));
}

void IdCardVerify::AntiAddiction(const std::string& trueName, const std::string& idCard)
{
    const auto& servers = ServerList::Instance().GetServerInfoList();
    const auto show = [this](const std::optional<Json>& data) {
        if (!data)
            return GoOn(); // no service, no check
        const std::optional<int> status = Status(data);
        if (status == kUnderWay)
            m_askAgainAt = Now() + kRecheck;
        if (NewAntiWnd* const window = Window())
            window->OnAnswer(!status              ? LanguageText(63)
                             : status == kTooSoon ? LanguageText(554)
                                                  : Text(*data, "statusmsg"));
    };
    if (servers.empty())
        Ask(URL_TYPE::FCM_IDCARDBIND, "IdCardBind", {{"truename", trueName}, {"idcard", idCard}, {"index", m_Index}},
            show);
    else
        Ask(URL_TYPE::FCM_IDCARDBIND, "IdCardBind",
            {{"truename", trueName}, {"idcard", idCard}, {"index", m_Index}, {"zoneid", servers.front()._RealAreaID}},
            show);
}

// The check takes a moment.
void IdCardVerify::Update()
{
    if (!m_askAgainAt || int32_t(Now() - *m_askAgainAt) < 0)
        return;
    m_askAgainAt.reset();
    CheckVerifyState();
}

void IdCardVerify::CheckVerifyState()
{
    Ask(URL_TYPE::FCM_AUTHQUERY, "AuthQueryAgain", {{"index", m_Index}}, [this](const std::optional<Json>& data) {
        const std::optional<int> status = Status(data);
        if (!status)
            return;
        if (NewAntiWnd* const window = Window())
            window->SetTips(Text(*data, "statusmsg"));
        if (status == kNotYet)
            return;
        GoOn();
    });
}

// Before the game the window has ended the connection.
void IdCardVerify::GoOn()
{
    if (GameStatus::Instance().m_IsEnterGame)
        GUIFormManager::Instance().CloseClass<NewAntiWnd>();
    else
        ReturnToLogin();
}

void IdCardVerify::CheckVerifyStateAPI(const std::string& luaCallbackFuncName, IdStateCB done)
{
    const auto tell = [this, luaCallbackFuncName, done = std::move(done)] {
        if (!luaCallbackFuncName.empty())
            LuaManager::CallFunction(luaCallbackFuncName, m_CheckVerifyLastState);
        if (done)
            done(m_CheckVerifyLastState);
    };
    if (m_CheckVerifyStateTick && Now() - *m_CheckVerifyStateTick <= kStateAge)
        return tell();
    m_CheckVerifyStateTick = Now();
    Ask(URL_TYPE::FCM_AUTHQUERY, "AuthQuery", {{"index", m_Index}}, [this, tell](const std::optional<Json>& data) {
        m_CheckVerifyLastState = Status(data).value_or(kUnknown);
        tell();
    });
}

void IdCardVerify::CheckPayment(int code, const std::string& text)
{
    constexpr int kNameIsMissing = 9201;
    code == kNameIsMissing ? VerifyInGame() : MessageBox::Tell(text);
}
