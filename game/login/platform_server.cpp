#include "game/login/platform_server.h"

#include "common/cipher_keys.h"
#include "common/digest.h"
#include "common/encoding.h"
#include "common/json.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/base/now.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/message_box.h"
#include "game/login/auto_login_handle.h"
#include "game/net/http_client_manager.h"
#include "game/platform/payment.h"
#include "game/platform/platform_sdk.h"
#include "game/platform/sdk_delegate.h"
#include "game/platform/tracking_data.h"
#include "game/platform/urls_manager.h"
#include "game/session/game_status.h"
#include "game/session/server_list.h"
#include "game/session/start_setting.h"

#include "engine/core/clock.h"

namespace {

const bool s_fillsQuickGetChannelCode =
    SDKDelegate::QuickGetChannelCode.Fill([](const std::string& token, const std::string& appId) {
        PlatformServer::Instance().QuickGetChannelCode(token, appId);
    });

// The promoter's text: who, then the groups that the player comes from and goes to. "rjwm|zoz_gid:12|game_gid:34"
struct Promoter {
    int tag = 0;
    std::string from, to;

    explicit Promoter(std::string_view text) : from(ServerList::Site("m_GroupID")), to(from)
    {
        const std::vector<std::string_view> parts = common::Split(text, '|');
        if (text.empty())
            return;
        for (const auto& [name, number] : {std::pair("qvx", 20), {"rjwm", 10}, {"jvq", 100}})
            if (parts[0] == name)
                tag = number;
        for (size_t i = 1; i < parts.size(); ++i) {
            const std::vector<std::string_view> pair = common::Split(parts[i], ':');
            if (pair.size() >= 2 && pair[0] == "zoz_gid")
                from = pair[1];
            if (pair.size() >= 2 && pair[0] == "game_gid")
                to = pair[1];
        }
    }
};

// What a web service says, whatever stands before its object; null for anything else.
Json ObjectIn(const std::optional<std::string>& answer)
{
    std::string text = common::CleanUtf8(answer.value_or(""));
    if (const size_t begin = text.find('{'); begin != text.npos && begin <= 3)
        text.erase(0, begin);
    while (text.ends_with('\0'))
        text.pop_back();
    const Json read = Json::parse(text, nullptr, false);
    if (read.is_object() && !read.empty())
        return read;
    CDebug::LogError("a service answered {} bytes that are no JSON object", text.size());
    return nullptr;
}

int StateOf(const Json& answer)
{
    return common::WholeNumber<int>(TextOf(answer, "state")).value_or(0);
}

void LogInWithCode(const Json& answer, const std::string& token, const std::string& appId, int channel)
{
    if (answer.is_null())
        return MessageBox::Tell(LanguageText(63));
    if (StateOf(answer) != 1)
        return MessageBox::Tell(TextOf(answer, "msg"));
    if (answer.contains("data"))
        AutoLoginHandle::Instance().ConnectAs(
            TextOf(answer, "data") + "_" + SDKDelegate::Instance().m_OpenID,
            fmt::format("{}^{}^{}^8^{}", token, appId, ServerList::Site("m_AgentID"), channel), "quick2");
}

} // namespace

void PlatformServer::OnLogin()
{
    SendLoginStatisticInfo();
    if (!GameStatus::Instance().m_OemPlatform.empty())
        return;
    if (!Register::Tid().empty())
        m_Tid.RegOldPlayer([](const GatewayReply&) {});
    else
        m_Tid.GetTid([](const GatewayReply& reply) {
            if (reply.state == 1 && !reply.data.empty())
                Register::KeepTid(reply.data);
        });
}

void PlatformServer::OnEnterGame(bool succeeded)
{
    if (succeeded)
        m_Binding.BindParentsPackage([](const GatewayReply&) {});
    TrackingDataHelper::Count(PayRegState::ENTET_GS);
}

void PlatformServer::SendLoginStatisticInfo() const
{
    const std::string& address = UrlsManager::Instance().GetLoginLogUrl();
    if (address.empty() || ServerList::Instance().GetServerNameList().empty())
        return;
    const Promoter promoter(PlatformSDK::Instance().GetRjPoint());
    const std::string account = std::to_string(GameStatus::Instance().m_CurLoginUserID),
                      area = ServerList::Site("m_AreaID"), tag = std::to_string(promoter.tag),
                      time = std::to_string(UnixTime());
    const std::string sign = common::Md5Hex(account + area + tag + time + common::CipherKeys::Get("login_log.key"));
    HttpClientManager::Instance().Get(
        fmt::format("{}?accountid={}&gameserverid={}&tag={}&logintime={}&fromgroupid={}&togroupid={}&sign={}", address,
                    account, area, tag, time, common::PercentEncode(promoter.from), common::PercentEncode(promoter.to),
                    sign),
        "GetLoginStatistic", [](int, const std::string&, const std::string&, const std::optional<std::string>& answer) {
            CDebug::Log("SendLoginStatisticInfo receive data = {0}", answer.value_or(""));
        });
}

void PlatformServer::QuickGetChannelCode(const std::string& token, const std::string& appId) const
{
    const int channel = PlatformSDK::CallNumber("quickGetChannelType");
    UrlsManager::Instance().Request(
        URL_TYPE::GET_CHANNEL_CODE, fmt::format("&appproviderid=6&channelcode={}", channel), "quickGetChannelCode",
        [=](int, const std::string&, const std::string&, const std::optional<std::string>& answer) {
            LogInWithCode(ObjectIn(answer), token, appId, channel);
        });
}

void PlatformServer::QueryAppStorePaySence(int amount) const
{
    GameStatus& status = GameStatus::Instance();
    if (Payment::m_AgentKey.empty() || status.m_UserID == 0)
        return CDebug::Log("no pay scene without {0}", status.m_UserID == 0 ? "a user" : "the key of orders");
    const std::string area = ServerList::Site("m_AreaID"), user = std::to_string(status.m_UserID),
                      time = std::to_string(UnixTime());
    const std::string sign = common::Md5HexUpper(
        fmt::format("{}{}ios{}{}0.2{}{}", area, user, status.m_Package, amount, time, Payment::m_AgentKey));
    const std::string body = fmt::format(
        "zoneid={}&userid={}&clienttype=ios&bundleid={}&rechargeamount={}&clientip={}&unixtime={}&paysdk=0.2&sign={}",
        area, user, status.m_Package, amount, PlatformSDK::Instance().GetUUID(), time, sign);
    HttpClientManager::Instance().Post(
        UrlsManager::Instance().GetUnifiedPayUrl() + "/payapi.do?act=getpayscene", body, "queryAppStorePaySenceUseHttp",
        {{"Content-Type", "application/x-www-form-urlencoded"}},
        [](int, const std::string&, const std::string&, const std::optional<std::string>& answer) {
            if (const Json read = Json::parse(answer.value_or(""), nullptr, false);
                read.is_object() && read.contains("data") && read["data"].is_string())
                GameStatus::Instance().m_AppStorePaySence = read["data"] == "1";
        },
        AskedBy(Owner::Account));
}

void PlatformServer::CheckBindPhone() const
{
    const std::string& account = GameStartConfigDataPool::Instance().GetGameStartSetting().m_LoginName;
    UrlsManager::Instance().Request(URL_TYPE::CHECK_BIND_PHONE, "&username=" + common::PercentEncode(account),
                                    "checkBindPhone",
                                    [stay = Stay(Owner::Account)](int, const std::string&, const std::string&,
                                                                  const std::optional<std::string>& answer) {
                                        if (!stay)
                                            return;
                                        const Json read = ObjectIn(answer);
                                        if (read.is_null())
                                            return MessageBox::Tell("数据无法解析");
                                        GameStatus::Instance().m_IsBindPhone = StateOf(read) == 1;
                                    });
}
