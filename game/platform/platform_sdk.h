// The phone's side of the game: the application around it with its channel, payments, messengers and statistics. Calls
// go by name and return at once; what the phone has to say comes in a later frame, to whoever listens for it.
//
//     if (PlatformSDK::Instance().HasPayPlatform(PAY_PLATFORM::WECHAT)) ...
//
// Main thread only.
#pragma once

#include "game/base/singleton.h"

#include <nlohmann/json_fwd.hpp>

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

enum class PAY_PLATFORM : int {
    NONE = -1,
    APPSTORE,
    WECHAT,
    ALIPAY,
    WECHAT_MINI_WFT_PROGRAM,
    WECHAT_NOW_PAY_WAP,
    WECHAT_MINI_PROGRAM,
    ALIPAY_NOW_PAY,
    WECHAT_TENGTREN_PAY,
    ALIPAY_TENGTREN_PAY
};
enum class WX_AUTH_CODE : int { SUCCESS, NO_APPID, FAILURE, CANCEL };
enum class ANDROID_PERMISSION : int { RECORD_AUDIO, WRITE_EXTERNAL_STORAGE };

struct DeviceData {
    std::string _Platform, _Brand, _CPUAPI, _Model, _Manufacturer, _OS, _OS_API_LEVEL;
};

// What a channel's login tells.
struct ChannelLogin {
    bool succeeded = false;
    std::string userId, appId, userName;
    std::string userToken; // secret: never logged
    std::string platformName, error;

    static ChannelLogin Read(const std::string& text, std::string_view method);
};

class PlatformSDK : public Singleton<PlatformSDK> {
public:
    // ---- Calls. A method that the phone doesn't have answers an empty text, 0 or false, and the log says so.

    static std::string CallText(std::string_view method, const nlohmann::json& arguments);
    static std::string CallText(std::string_view method);
    static int CallNumber(std::string_view method);
    static bool CallFlag(std::string_view method, const nlohmann::json& arguments);
    static bool CallFlag(std::string_view method);
    static void Call(std::string_view method, const nlohmann::json& arguments);
    static void Call(std::string_view method);

    // ---- The device

    const std::string& GetUUID() const { return m_UUID; } // the hardware id of logins and reports
    const std::string& GetDeviceInfo() const { return m_DeviceInfo; }
    const std::string& GetMacAddress() const { return m_MacAddress; }
    const DeviceData& GetDeviceData();
    std::string GetAppVersion() const { return std::to_string(CallNumber("getAppVersion")); }
    // Through whom the user came: a tag, then "key:value" parts with "|" between them.
    std::string GetRjPoint() const { return CallText("getRjPoint"); }

    // ---- Payments

    bool HasPayPlatform(PAY_PLATFORM platform) const;
    void Pay(PAY_PLATFORM platform, const std::string& orderInfo);
    int m_PayValue = 0; // of the purchase under way

    // ---- The channel's login, for builds of a partner. Nothing happens in others.

    // Whether the phone hands over who is logged in; the session has the account then.
    bool IsThirdPlatformLogin() { return !m_DonotUseThirdAccount && ReadAccountInfo(); }
    bool ReadAccountInfo();
    bool m_DonotUseThirdAccount = false; // after it turned out to be no good
    void ThirdLogin(std::function<void(const ChannelLogin&)> done);
    void ThirdLogout() const;
    void ThirdExit() const;

    // ---- What the phone calls. Each method has one listener.

    void On(const std::string& method, std::function<void(const std::string& text)> listener)
    {
        m_Listeners[method] = std::move(listener);
    }
    using WechatSignInCallback = std::function<void(WX_AUTH_CODE code, const std::string& authCode)>;
    void WechatAuth(WechatSignInCallback done);

    // An answer of the phone that should be an object; an empty one, with a log line, for anything else. What it holds
    // isn't logged: it may be secret.
    static nlohmann::json ReadObject(std::string text, std::string_view method);

private:
    friend class Singleton<PlatformSDK>;
    PlatformSDK();
    void Listen();

    std::string m_UUID, m_DeviceInfo, m_MacAddress;
    DeviceData m_DeviceData;
    PAY_PLATFORM m_CurPayPlatform = PAY_PLATFORM::NONE;
    std::function<void(const ChannelLogin&)> m_SDKLoginCallback;
    WechatSignInCallback m_WechatSignInCallback;
    std::map<std::string, std::function<void(const std::string&)>, std::less<>> m_Listeners;
    std::shared_ptr<void> m_FromPhone;
};

// A member of an object of the phone or a service as text, whatever it is; empty when absent.
std::string TextOf(const nlohmann::json& object, const char* name);
