#include "game/platform/pay_register_net.h"

#include "common/text.h"
#include "game/base/debug.h"
#include "game/data/language_texts.h"
#include "game/platform/game_report.h"
#include "game/platform/platform_sdk.h"
#include "game/session/server_list.h"

namespace {

constexpr int kUnreadable = 10000;

std::vector<std::string> Gateways()
{
    std::vector<std::string> addresses;
    for (const char* site : {"m_CloudGateList", "m_PayForwardIps"}) {
        const std::string list = ServerList::Instance().GetSiteValue(site);
        for (const std::string_view address : common::Split(common::Trimmed(list), ';'))
            if (!address.empty())
                addresses.emplace_back(address);
        if (!addresses.empty())
            break;
    }
    return addresses;
}

template <class Number>
void ReadNumber(const Json& object, const char* name, Number& number)
{
    if (const auto read = common::WholeNumber<Number>(TextOf(object, name)))
        number = *read;
}

void ReadText(const Json& object, const char* name, std::string& text)
{
    if (object.contains(name))
        text = TextOf(object, name);
}

void ReadUnion(const Json& object, GatewayReply& reply)
{
    ReadText(object, "access_token", reply.wxAccessToken);
    ReadText(object, "openid", reply.openId);
    ReadText(object, "nickname", reply.wxNickName);
    ReadText(object, "unionid", reply.unionId);
}

} // namespace

bool PayRegisterNet::Send(int16_t protocolId, const std::string& text, Done done)
{
    Request request{protocolId, text, std::move(done)};
    if (m_exchange) {
        if (m_kind == Payment || text == m_request.text)
            return false;
        m_next = std::move(request);
    } else {
        Start(std::move(request));
    }
    return true;
}

void PayRegisterNet::Start(Request request)
{
    m_request = std::move(request);
    m_exchange = std::make_unique<GatewayExchange>(Gateways(), GatewayRequest{m_request.protocolId, m_request.text},
                                                   [this](const std::string* reply) { End(reply); });
}

void PayRegisterNet::End(const std::string* text)
{
    const Request ended = std::exchange(m_request, {});
    const std::string address = m_exchange->Address();
    GatewayReply reply;
    if (text)
        reply = Parse(*text);
    else
        reply.message = LanguageText(MultiLanguageManager::U8TEXT + (m_kind == Registration ? 321 : 320));
    if (reply.state == kUnreadable) {
        const size_t colon = address.find(':');
        CDebug::LogError("{} answered {} bytes that are no JSON object", address, text->size());
        GameReport::Instance().ReportWebSiteError(address.substr(0, colon), address.substr(colon + 1), *text,
                                                  ended.protocolId, "");
    }
    m_exchange.reset();
    if (std::optional<Request> next = std::exchange(m_next, {}))
        Start(std::move(*next));
    ended.done(reply); // it may delete this object
}

GatewayReply PayRegisterNet::Parse(const std::string& text)
{
    GatewayReply reply;
    const Json read = Json::parse(text, nullptr, false);
    if (!read.is_object() || read.empty()) {
        reply.state = kUnreadable;
        reply.message = LanguageText(MultiLanguageManager::U8TEXT + 34);
        return reply;
    }
    ReadNumber(read, "state", reply.state);
    if (const auto code = read.find("code"); code != read.end() && code->is_number_integer()) {
        const int number = code->get<int>();
        reply.state = number == 0 ? 1 : number == 10 ? 0 : number;
    }
    ReadText(read, "token", reply.phoneLoginToken);
    if (const auto message = read.find("msg"); message != read.end() && message->is_string())
        reply.message = message->get<std::string>();
    ReadText(read, "message", reply.message);
    if (reply.state == 1) {
        ReadText(read, "userid", reply.userId);
        ReadText(read, "orderid", reply.orderNo);
        ReadNumber(read, "channelid", reply.channelId);
    }
    if (const auto data = read.find("data"); data != read.end() && data->is_object())
        reply.object = *data;
    else
        ReadText(read, "data", reply.data);
    ReadNumber(read, "rate", reply.rate);
    ReadText(read, "authtoken", reply.phoneAuthToken);
    if (const auto entity = read.find("entitydata"); entity != read.end() && entity->is_object()) {
        ReadText(*entity, "token", reply.phoneLoginToken);
        ReadText(*entity, "logintoken", reply.phoneLoginToken);
        ReadUnion(*entity, reply);
        ReadText(*entity, "accountid", reply.userId);
        if (reply.userId == "0")
            reply.userId.clear();
        reply.isNewAccount = entity->contains("accountid") && !reply.userId.empty();
    }
    ReadText(read, "payscene", reply.paySence);
    ReadText(read, "referer", reply.referer);
    CDebug::Log("state = {0}, message = {1}", reply.state, reply.message);
    if (const Json business = Json::parse(TextOf(read, "busdata"), nullptr, false); business.is_object()) {
        ReadUnion(business, reply);
        ReadText(business, "logintoken", reply.phoneLoginToken);
        ReadText(business, "token", reply.token);
        ReadText(business, "userid", reply.userId);
    }
    return reply;
}
