#include "game/platform/platform_sdk.h"

#include "common/json.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/message_box.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/player/game_manager.h"
#include "game/session/game_status.h"
#include "game/session/server_list.h"

#include "engine/core/device.h"

#include <strings.h>

namespace {

// Statuses of payments by their providers.
constexpr int kPaymentFailed = 4000;

} // namespace

std::string TextOf(const Json& object, const char* name)
{
    const auto found = object.is_object() ? object.find(name) : object.end();
    if (found == object.end() || found->is_null())
        return {};
    return found->is_string() ? found->get<std::string>() : found->dump();
}

ChannelLogin ChannelLogin::Read(const std::string& text, std::string_view method)
{
    const Json read = PlatformSDK::ReadObject(text, method);
    ChannelLogin login;
    login.succeeded = TextOf(read, "success") == "1";
    login.userId = TextOf(read, "userID");
    login.appId = TextOf(read, "appID");
    login.userName = TextOf(read, "userName");
    login.userToken = TextOf(read, "userToken");
    login.platformName = TextOf(read, "platformName");
    login.error = TextOf(read, "error");
    return login;
}

// ---- Calls

std::string PlatformSDK::CallText(std::string_view method, const Json& arguments)
{
    return engine::Host::Call(method, arguments.dump());
}

std::string PlatformSDK::CallText(std::string_view method)
{
    return engine::Host::Call(method);
}

int PlatformSDK::CallNumber(std::string_view method)
{
    const std::string answer = CallText(method);
    const std::optional<int> number = common::WholeNumber<int>(answer);
    if (!number)
        CDebug::LogError("callSdk error:{} gives no number", method);
    return number.value_or(0);
}

bool PlatformSDK::CallFlag(std::string_view method, const Json& arguments)
{
    const std::string answer = CallText(method, arguments);
    if (answer.empty())
        CDebug::LogError("callSdk error:the phone doesn't know {}", method);
    return answer == "true";
}

bool PlatformSDK::CallFlag(std::string_view method)
{
    return CallFlag(method, Json::array());
}

void PlatformSDK::Call(std::string_view method, const Json& arguments)
{
    CallText(method, arguments);
}

void PlatformSDK::Call(std::string_view method)
{
    CallText(method);
}

Json PlatformSDK::ReadObject(std::string text, std::string_view method)
{
    if (text.ends_with('\0'))
        text.pop_back();
    Json read = Json::parse(text, nullptr, false);
    if (read.is_object() && !read.empty())
        return read;
    CDebug::LogError("{}: the phone's text is no JSON object with members ({} bytes)", method, text.size());
    return Json::object();
}

// ---- The device

PlatformSDK::PlatformSDK()
    : m_UUID(CallText("getUUID")), m_DeviceInfo(CallText("getDeviceType")), m_MacAddress(CallText("getMacAddress"))
{
    Listen();
}

const DeviceData& PlatformSDK::GetDeviceData()
{
    if (!m_DeviceData._OS.empty())
        return m_DeviceData;
    m_DeviceData._Platform = "android";
    const Json read = ReadObject(CallText("getDeviceData"), "getDeviceData");
    const std::pair<const char*, std::string DeviceData::*> members[] = {
        {"brand", &DeviceData::_Brand}, {"cpu_api", &DeviceData::_CPUAPI},
        {"model", &DeviceData::_Model}, {"manufacturer", &DeviceData::_Manufacturer},
        {"os", &DeviceData::_OS},       {"sdk", &DeviceData::_OS_API_LEVEL}};
    for (const auto& [name, member] : members)
        if (read.contains(name))
            m_DeviceData.*member = TextOf(read, name);
    return m_DeviceData;
}

// ---- Payments

bool PlatformSDK::HasPayPlatform(PAY_PLATFORM platform) const
{
    return CallFlag("hasPayPlatform", {int(platform)});
}

void PlatformSDK::Pay(PAY_PLATFORM platform, const std::string& orderInfo)
{
    m_CurPayPlatform = platform;
    Call("pay", {int(platform), orderInfo});
}

// ---- The channel

bool PlatformSDK::ReadAccountInfo()
{
    const std::string text = CallText("getAccountInfo");
    if (text.empty())
        return false; // most phones have no account that comes with them
    const Json read = ReadObject(text, "getAccountInfo");
    const std::string user = TextOf(read, "user_name"), token = TextOf(read, "token"),
                      platform = TextOf(read, "platform"), nick = TextOf(read, "nick_name");
    if (user.empty() || token.empty() || platform.empty())
        return false;
    GameStatus& status = GameStatus::Instance();
    status.m_UserNameStr = status.m_LoginUserName = user;
    status.m_UserTockenStr = token;
    status.m_PlatformName = platform;
    status.m_NickName = nick.empty() ? user : nick;
    return true;
}

void PlatformSDK::ThirdLogin(std::function<void(const ChannelLogin&)> done)
{
    m_SDKLoginCallback = nullptr;
    if (GameStatus::Instance().m_OemPlatform.empty())
        return;
    Call("login");
    m_SDKLoginCallback = std::move(done);
}

void PlatformSDK::ThirdLogout() const
{
    if (!GameStatus::Instance().m_OemPlatform.empty())
        Call("logout");
}

void PlatformSDK::ThirdExit() const
{
    if (!GameStatus::Instance().m_OemPlatform.empty())
        Call("exit");
}

void PlatformSDK::WechatAuth(WechatSignInCallback done)
{
    m_WechatSignInCallback = nullptr;
    Call("wxSignIn");
    m_WechatSignInCallback = std::move(done);
}

// ---- What the phone calls

void PlatformSDK::Listen()
{
    m_FromPhone = engine::Host::OnCall([this](std::string_view method, std::string_view text) {
        const auto found = m_Listeners.find(method);
        if (found == m_Listeners.end())
            return CDebug::LogWarning("The phone calls {}, which nobody listens to", method);
        const auto listener = found->second; // it may listen to something else
        listener(std::string(text));
    });

    On("OnLogin", [this](const std::string& text) {
        if (const auto done = m_SDKLoginCallback)
            done(ChannelLogin::Read(text, "OnLogin"));
    });
    On("onPayResult", [this](const std::string& text) {
        const Json read = ReadObject(text, "onPayResult");
        const std::optional<int> result = common::WholeNumber<int>(TextOf(read, "result"));
        if (!result)
            return;
        CDebug::Log("on pay result status = {0}", *result);
        if (*result == kPaymentFailed && m_CurPayPlatform == PAY_PLATFORM::ALIPAY)
            MessageBox::Tell(MultiLanguageManager::Instance().GetText(MultiLanguageManager::U8TEXT + 37));
    });
    On("onPaySuccess", [this](const std::string&) {
        if (ServerList::Instance().GetSiteValue("m_IsOpenInstall", "0") == "1")
            Call("openinstallReportEffectPoint", {"qmcz001", m_PayValue});
    });
    On("onWechatAuthResponse", [this](const std::string& text) {
        const std::vector<std::string_view> parts = common::Split(text, '|');
        const std::optional<int> code = common::WholeNumber<int>(parts[0]);
        if (!code || parts.size() < 2)
            return;
        // One answer for each question: other programs of the phone can send some too, with a stranger's account.
        if (const auto done = std::exchange(m_WechatSignInCallback, nullptr))
            done(WX_AUTH_CODE(*code), std::string(parts[1]));
    });
    On("onWechatShare", [](const std::string& text) {
        if (text.size() == 4 && strncasecmp(text.c_str(), "true", 4) == 0)
            GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_WECHAT_SHARE);
    });
}
