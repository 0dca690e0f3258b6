#include "game/login/register.h"

#include "common/base64.h"
#include "common/cipher_keys.h"
#include "common/digest.h"
#include "common/encoding.h"
#include "common/json.h"
#include "common/letter_case.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/platform/platform_sdk.h"
#include "game/session/game_status.h"
#include "game/session/server_list.h"

#include "engine/core/preferences.h"

#include <algorithm>

namespace {

enum Protocol : int16_t { kForm = 5, kForward = 11 };

bool HasServers()
{
    return !ServerList::Instance().GetServerNameList().empty();
}

bool IsSet(std::string_view number)
{
    return !number.empty() && number != "0";
}

int NumberOf(std::string_view text)
{
    return common::WholeNumber<int>(text).value_or(0);
}

OrderedJson Device()
{
    return {{"maccode", PlatformSDK::Instance().GetUUID()}, {"gametype", 1}, {"clienttype", 1}};
}

std::string SubPackage()
{
    return HasServers() ? ServerList::Site("m_SubPackageId") : "0";
}

// A value that would begin another field, or another line, is none.
bool CanStandInForm(std::string_view value)
{
    return std::ranges::none_of(value,
                                [](unsigned char letter) { return letter == '&' || letter < ' ' || letter == 127; });
}

} // namespace

std::string WithoutSecrets(OrderedJson request)
{
    for (const char* const secret :
         {"code", "access_token", "token", "authtoken", "password", "verycode", "verifycode", "phone", "username"})
        if (const auto value = request.find(secret); value != request.end())
            *value = "***";
    return request.dump();
}

std::string SignOfCode(std::string_view values)
{
    return common::Md5HexUpper(std::string(values) + common::CipherKeys::Get("phone_code.key"));
}

// ---- The two forms of a request

bool Register::SendForm(std::string_view action, Fields fields, Done done)
{
    std::string text = "act=" + std::string(action);
    for (const auto& [name, value] : fields) {
        if (!CanStandInForm(value)) {
            CDebug::LogError("{0}: the value of {1} can't be sent", action, name);
            return false;
        }
        text += "&" + std::string(name) + "=" + value;
    }
    return m_net.Send(kForm, text, std::move(done));
}

bool Register::Forward(std::string_view path, const OrderedJson& request, Done done)
{
    CDebug::Log("{0} {1}", path, WithoutSecrets(request));
    const OrderedJson envelope{{"id", 1},
                               {"postdata", common::EncodeBase64(request.dump())},
                               {"headers", {{"Content-Type", common::EncodeBase64("application/json")}}},
                               {"url", common::EncodeBase64(path)}};
    return m_net.Send(kForward, envelope.dump(), std::move(done));
}

// ---- Accounts that exist

bool Register::SendPhoneCode(PhoneCode purpose, const std::string& account, const std::string& phone, Done done)
{
    const std::string type = std::to_string(purpose);
    return SendForm("sendphonecode",
                    {{"urltype", "1"},
                     {"username", account},
                     {"phonenumber", phone},
                     {"apptype", type},
                     {"sign", SignOfCode(account + phone + type)}},
                    std::move(done));
}

bool Register::BindPhone(const std::string& account, const std::string& password, const std::string& phone,
                         const std::string& code, Done done)
{
    return SendForm("bindphonenumber",
                    {{"username", account},
                     {"password", common::Md5HexUpper(common::SmallLetters(account) + password)},
                     {"phonenumber", phone},
                     {"verycode", code}},
                    std::move(done));
}

bool Register::ResetPassword(const std::string& account, const std::string& password, const std::string& code,
                             Done done)
{
    return SendForm("findpassword", {{"username", account}, {"password", password}, {"verycode", code}},
                    std::move(done));
}

bool Register::CheckUserExist(const std::string& account, Done done)
{
    return SendForm("checkexist", {{"username", account}}, std::move(done));
}

bool Register::CheckBindPhone(const std::string& account, Done done)
{
    return SendForm("checkbindphone", {{"username", account}}, std::move(done));
}

// ---- Phones and messengers

bool Register::SendVerifyCode(const std::string& phone, VerifyCode purpose, Done done)
{
    OrderedJson request = Device();
    request["phone"] = phone;
    request["biztype"] = int(purpose);
    request["subpackageid"] = SubPackage();
    if (HasServers()) {
        request["operatorid"] = ServerList::Site("m_AgentID");
        request["gamegroupid"] = ServerList::Site("m_GroupID");
        request["gameserverid"] = ServerList::Site("m_AreaID");
    }
    request["sign"] = SignOfCode(phone + std::to_string(purpose));
    return Forward("/v2/GameApi/SendVerifyCode", request, std::move(done));
}

bool Register::SendPhoneLogin(const std::string& phone, const std::string& code, Done done)
{
    OrderedJson request = Device();
    request["phone"] = phone;
    request["bundleid"] = GameStatus::Instance().m_Package;
    request["verifycode"] = code;
    request["subpackageid"] = SubPackage();
    return Forward("/v2/GameApi/VerifyCodeLogin", request, std::move(done));
}

bool Register::RefreshPhoneLoginToken(const std::string& phone, const std::string& token, Done done)
{
    OrderedJson request = Device();
    request["bundleid"] = GameStatus::Instance().m_Package;
    request["token"] = token;
    request["username"] = phone;
    request["subpackageid"] = SubPackage();
    return Forward("/v2/GameApi/RefreshLoginToken", request, std::move(done));
}

bool Register::GetPhoneLoginToken(const std::string& account, const std::string& authToken, Done done)
{
    return SendForm("getmobilelogintoken",
                    {{"bundleid", GameStatus::Instance().m_Package},
                     {"buspara", OrderedJson{{"username", account}, {"authtoken", authToken}}.dump()}},
                    std::move(done));
}

bool Register::SendWX(const char* kind, const std::string& value, Done done)
{
    const std::string app = ServerList::Site("m_WXAPPID");
    return !app.empty() && SendForm("getauthlogin",
                                    {{"classid", "3"},
                                     {"appid", app},
                                     {"buspara", OrderedJson{{kind, value}}.dump()},
                                     {"subpackageid", ServerList::Site("m_SubPackageId")}},
                                    std::move(done));
}

bool Register::ConvertTokenToMD5(const std::string& token, const std::string& appId, int classId,
                                 const std::string& platform, Done done)
{
    return HasServers() &&
           SendForm("tokentomd5",
                    {{"appid", appId},
                     {"classid", std::to_string(classId)},
                     {"buspara", OrderedJson{{"platform", platform}, {"token", common::PercentEncode(token)}}.dump()}},
                    std::move(done));
}

// ---- New accounts

bool Register::RegesterAccount(const std::string& account, const std::string& password, const std::string& code,
                               Done done)
{
    enum { kByPhone = 1, kByName = 3 };
    if (!HasServers())
        return false;
    const bool hasPromoter = HasPromoter();
    OrderedJson request = Device();
    request["subpackageid"] = ServerList::Site("m_SubPackageId");
    request["accounttype"] = code.empty() ? kByName : kByPhone;
    request["accountname"] = account;
    request["password"] = password;
    request["operatorid"] = NumberOf(ServerList::Site("m_AgentID"));
    request["gamegroupid"] = NumberOf(ServerList::Site("m_GroupID"));
    request["gameserverid"] = NumberOf(ServerList::Site("m_AreaID"));
    request["tid"] = NumberOf(hasPromoter ? ServerList::Site("m_PromoterID") : Tid());
    request["subpackage"] = hasPromoter ? 1 : 0;
    if (!code.empty())
        request["verifycode"] = code;
    request["bundleid"] = GameStatus::Instance().m_Package;
    return Forward("/v2/GameApi/Register", request, std::move(done));
}

bool Register::RegPhone(const std::string& phone, const std::string& code, Done done)
{
    const bool hasPromoter = HasPromoter();
    return HasServers() && SendForm("index",
                                    {{"regtype", "1"},
                                     {"web", "2"},
                                     {"gid", ServerList::Site("m_GroupID")},
                                     {"accounttype", "1"},
                                     {"username", phone},
                                     {"verycode", code},
                                     {"tid", hasPromoter ? ServerList::Site("m_PromoterID") : Tid()},
                                     {"subpackge", hasPromoter ? "1" : "0"},
                                     {"clienttype", "1"},
                                     {"subpackageid", ServerList::Site("m_SubPackageId")}},
                                    std::move(done));
}

// ---- Through whom

std::string Register::Tid()
{
    return engine::Preferences::GetText("tid");
}

void Register::KeepTid(const std::string& tid)
{
    engine::Preferences::Set("tid", tid);
    engine::Preferences::Save();
}

bool Register::HasPromoter()
{
    return IsSet(ServerList::Site("m_PromoterID"));
}

bool Register::GetTid(Done done)
{
    return Tid().empty() && HasServers() && !HasPromoter() &&
           SendForm("gettid",
                    {{"accountid", std::to_string(GameStatus::Instance().m_CurLoginUserID)},
                     {"gid", ServerList::Site("m_GroupID")},
                     {"sid", ServerList::Site("m_AreaID")},
                     {"agentid", ServerList::Site("m_AgentID")}},
                    std::move(done));
}

bool Register::RegOldPlayer(Done done)
{
    return !Tid().empty() && HasServers() && !HasPromoter() &&
           SendForm("regpro",
                    {{"accountid", std::to_string(GameStatus::Instance().m_CurLoginUserID)},
                     {"gid", ServerList::Site("m_GroupID")},
                     {"sid", ServerList::Site("m_AreaID")},
                     {"tid", Tid()}},
                    std::move(done));
}

bool Register::BindParentsPackage(Done done)
{
    if (!HasServers())
        return false;
    if (!HasPromoter() && !IsSet(ServerList::Site("m_SubPackageId"))) {
        CDebug::Log("parents package, cannot bind");
        return false;
    }
    return SendForm("bindsubpackge",
                    {{"gid", ServerList::Site("m_GroupID")},
                     {"tid", ServerList::Site("m_PromoterID")},
                     {"subpackge", "1"},
                     {"accountid", std::to_string(GameStatus::Instance().m_CurLoginUserID)},
                     {"sid", ServerList::Site("m_AreaID")},
                     {"clienttype", "1"},
                     {"maccode", PlatformSDK::Instance().GetUUID()},
                     {"subpackageid", ServerList::Site("m_SubPackageId")}},
                    std::move(done));
}
