#include "sample/server/payments.h"

#include "common/cipher_keys.h"
#include "common/digest.h"
#include "common/encoding.h"
#include "common/json.h"
#include "common/text.h"
#include "game/net/veltor_utility.h"
#include "game/protocol/session_messages.h"
#include "sample/server/feature.h"

#include <fmt/format.h>

#include <map>
#include <random>

namespace sample {
namespace {

using common::CipherKeys;

// Orders are signed with it. Each run has another one.
const std::string& AgentKey()
{
    static const std::string key = [] {
        std::random_device random;
        return fmt::format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random());
    }();
    return key;
}

void OnKeyWanted(Client& client, const protocol::AgentKeyReq&)
{
    if (CipherKeys::Has("agent_key.key"))
        client.Send(protocol::AgentKeyAck{.key = EncipheredAgentKey()});
}

const Enter s_keys{{.inWorld = {On(OnKeyWanted)}}};

std::map<std::string, std::string> FieldsOf(std::string_view form)
{
    std::map<std::string, std::string> fields;
    for (const std::string_view pair : common::Split(form, '&'))
        if (const size_t sign = pair.find('='); sign != pair.npos)
            fields[std::string(pair.substr(0, sign))] = common::FormDecode(pair.substr(sign + 1));
    return fields;
}

#pragma pack(push, 1)
struct Header {
    int32_t length;
    int16_t id;
    uint32_t check;
};
#pragma pack(pop)

void Send(FrameStream& stream, int16_t id, std::string_view body)
{
    constexpr size_t kLength = 6; // replies have no check value
    const Header header{int32_t(kLength + body.size()), id, 0};
    std::string frame(reinterpret_cast<const char*>(&header), kLength);
    frame += body;
    stream.Send({reinterpret_cast<const uint8_t*>(frame.data()), frame.size()});
}

} // namespace

std::string EncipheredAgentKey()
{
    return VeltorUtility::DoRJEncrypt(AgentKey(), CipherKeys::Get("agent_key.key")).value_or("");
}

// ---- Orders

std::string PayGateway::Answer(const std::string& text, const std::string& shop)
{
    constexpr int kMost = 5000;
    std::map<std::string, std::string> order = FieldsOf(text);
    const auto refuse = [](const char* why) { return Json{{"state", 0}, {"message", why}}.dump(); };
    if (order["act"] == "rechargereward") // from, to, and how many percent more
        return Json{{"state", 1}, {"rate", 100}, {"data", "30,100,5|100,500,10|500,5001,15"}}.dump();
    if (order["act"] != "apppay")
        return refuse("这里只收订单。");
    const std::string sign =
        common::Md5HexUpper(order["zoneid"] + order["userid"] + order["paytype"] + order["clienttype"] +
                            order["bundleid"] + order["rechargeamount"] + order["unixtime"] + AgentKey());
    if (sign != order["sign"])
        return refuse("订单的签名不对。");
    if (common::WholeNumber<int>(order["rechargeamount"]).value_or(kMost + 1) > kMost)
        return refuse("一次最多充值五千。");
    static int s_number = 0;
    const std::string number = std::to_string(++s_number);
    return Json{{"state", 1},
                {"orderid", number},
                {"channelid", 2},
                {"payscene", "APP"},
                {"data", shop + "/pay?order=" + number}}
        .dump();
}

PayGateway::PayGateway(uint16_t port, std::string shop, std::shared_ptr<KeptRecords> accounts)
    : m_server(port, "the gateway"), m_shop(std::move(shop)), m_accounts(std::move(accounts))
{
}

void PayGateway::Poll()
{
    const auto greet = [](FrameServer::Guest& customer) {
        const Header greeting{sizeof greeting, 0, 4711};
        customer.stream.Send({reinterpret_cast<const uint8_t*>(&greeting), sizeof greeting});
    };
    m_server.Poll(greet, [this](FrameServer::Guest& customer, protocol::Bytes frame) {
        const std::string_view bytes(reinterpret_cast<const char*>(frame.data()), frame.size());
        const std::optional<std::string> order =
            bytes.size() > sizeof(Header)
                ? VeltorUtility::DoRJDecrypt(bytes.substr(sizeof(Header)), CipherKeys::Get("pay_gateway.key"))
                : std::nullopt;
        if (!order)
            return false;
        try {
            const std::string ofAccount = m_accounts.Answer(*order);
            Send(customer.stream, 0, ofAccount.empty() ? Answer(*order, m_shop) : ofAccount);
            return true;
        } catch (const std::exception& error) { // the others are served on
            fmt::print("gateway: {}\n", error.what());
            return false;
        }
    });
}

// ---- Reports

namespace {

std::string Text(const Json& body, const char* name)
{
    const auto value = body.find(name);
    if (value == body.end())
        return {};
    return value->is_string() ? value->get<std::string>() : value->dump();
}

std::string Joined(const Json& body, std::initializer_list<const char*> names)
{
    std::string text;
    for (const char* const name : names)
        text += Text(body, name);
    return text;
}

bool IsSigned(const WebQuery& query)
{
    const std::string& report = CipherKeys::Get("report.key");
    const std::string& box = CipherKeys::Get("box_report.key");
    if (query.path.ends_with("/index.do")) {
        std::map<std::string, std::string> fields = FieldsOf(query.query);
        return fields["sign"] == common::Md5HexUpper(fields["unixtime"] + box);
    }
    if (query.path.ends_with("/writeGameGateway"))
        return query.headers.contains("sign") && query.headers.at("sign").size() == 32;
    if (query.path.ends_with("/login") && query.method == "GET") { // of each login; those of the way to it are posted
        std::map<std::string, std::string> fields = FieldsOf(query.query);
        return fields["sign"] == common::Md5Hex(fields["accountid"] + fields["gameserverid"] + fields["tag"] +
                                                fields["logintime"] + CipherKeys::Get("login_log.key"));
    }
    const Json body = Json::parse(query.body, nullptr, false);
    if (!body.is_object())
        return false;
    std::string expected;
    if (query.path.ends_with("/login")) {
        expected = "agent=m_AgentID"; // the setting's name stands for its value
        for (const char* const name :
             {"area_id", "device", "hwid", "info", "group", "os", "sub_type", "type", "game_type"})
            expected += fmt::format("&{}={}", name, Text(body, name));
    } else if (query.path.ends_with("/timeReport"))
        expected = report + Joined(body, {"unixtime", "type", "subType", "traceId", "deviceId"});
    else if (query.path.ends_with("/mervoltReport"))
        expected = box + Joined(body, {"unixtime", "type", "subType", "traceId", "deviceId"});
    else if (query.path.ends_with("/addUserInGameMsg"))
        expected = Joined(body, {"mainAgentId", "gid", "tid"}) + report + Text(body, "unixtime");
    else
        expected = report + Text(body, "unixtime");
    return Text(body, "sign") == common::Md5Hex(expected);
}

} // namespace

void ServeReports(WebServer& web)
{
    web.Handle("/reports", [](const WebQuery& query) {
        return IsSigned(query) ? WebAnswer{200, R"({"code":0,"message":"accepted"})"}
                               : WebAnswer{403, R"({"code":1,"message":"the signature is wrong"})"};
    });
    web.Handle("/services.xml", [address = web.Address()](const WebQuery&) {
        std::string rows;
        for (const char* const service : {"gamereport", "gameboxreport", "reportpay", "monitor"})
            rows += fmt::format("<item key=\"{}\" value=\"{}/reports\"/>", service, address);
        for (const auto& [service, place] : {std::pair("fcmidcardbind", "idbind"),
                                             {"fcmauthquery", "idquery"},
                                             {"sendphonecode", "phonecode"},
                                             {"bindphonenumber", "bindphone"}})
            rows += fmt::format("<item key=\"{}\" value=\"{}/accounts/{}\"/>", service, address, place);
        for (const auto& [service, place] :
             {std::pair("cbgtipimage", "/pictures"), {"cbgh5", "/pages"}, {"cbgapi", ""}})
            rows += fmt::format("<item key=\"{}\" value=\"{}/market{}\"/>", service, address, place);
        return WebAnswer{200, "<info>" + rows + "</info>", "text/xml; charset=utf-8"};
    });
}

} // namespace sample
