#include "sample/server/cloud_device.h"

#include "common/cipher_keys.h"
#include "common/digest.h"
#include "common/file.h"
#include "common/json.h"
#include "game/protocol/frame.h"
#include "game/protocol/tunnel.h"
#include "game/protocol/tunnel_messages.h"

#include "RobotCtl.pb.h"

#include <fmt/format.h>

#include <cstring>
#include <ctime>

namespace sample {
namespace {

using namespace protocol;

constexpr size_t kGreeting = 880;

template <class T>
T At(Bytes bytes, size_t place)
{
    T value;
    std::memcpy(&value, bytes.data() + place, sizeof value);
    return value;
}

void Send(FrameServer::Guest& client, const google::protobuf::Message& message)
{
    const AnyMessage wrapper = Tunnel::Wrap(message);
    Buffer frame;
    if (AppendFrame(wrapper.GetLayout(), wrapper.Get(), frame))
        client.stream.Send({frame.Data(), frame.Size()});
}

template <class T>
bool Read(u16 number, Bytes data, T& message)
{
    return number == Tunnel::NumberOf(*T::descriptor()) && message.ParseFromArray(data.data(), int(data.size()));
}

// A minute may begin on the way.
bool IsSigned(const WebQuery& query)
{
    const auto sign = query.headers.find("sign");
    for (const std::time_t ago : {0, 60}) {
        const std::time_t then = std::time(nullptr) - ago;
        std::tm local{};
        localtime_r(&then, &local);
        char minute[16];
        std::strftime(minute, sizeof minute, "%Y%m%d%H%M", &local);
        if (sign != query.headers.end() &&
            sign->second == common::Md5Hex(common::CipherKeys::Get("cloud_report.key") + minute))
            return true;
    }
    return false;
}

} // namespace

void CloudController::Poll()
{
    m_server.Poll([](FrameServer::Guest&) {},
                  [](FrameServer::Guest& client, Bytes frame) {
                      if (!client.isKnown)
                          return Welcome(client, frame);
                      Hear(client, frame);
                      return true;
                  });
}

// The client names the device and the run, which go back to it.
bool CloudController::Welcome(FrameServer::Guest& client, Bytes request)
{
    if (request.size() != kGreeting)
        return false;
    client.isKnown = true;
    const auto account = reinterpret_cast<const char*>(request.data()) + 32;
    fmt::print("cloud: {} plays on device {}\n", account, At<uint64_t>(request, 8));
    std::vector<uint8_t> answer(20);
    answer[0] = uint8_t(answer.size());
    std::memcpy(answer.data() + 4, request.data() + 8, 16);
    return client.stream.Send(answer);
}

void CloudController::Hear(FrameServer::Guest& client, Bytes frame)
{
    constexpr size_t kIds = 4;
    const Bytes body = frame.subspan(std::min(frame.size(), sizeof(FrameHeader)));
    if (body.size() < kIds)
        return;
    const u16 number = At<u16>(body, 0);
    const Bytes data = body.subspan(kIds);
    if (pb::RobotCtl::HeartBeatReq beat; Read(number, data, beat))
        Send(client, pb::RobotCtl::HeartBeatAck());
    if (pb::RobotCtl::ClientReport report; Read(number, data, report))
        fmt::print("cloud: state {} {} {}\n", report.client_state(), report.client_state_description(),
                   report.additional());
    if (pb::RobotCtl::ClientLog line; Read(number, data, line))
        fmt::print("cloud: {}\n", line.message());
}

void ServeCloudPlay(WebServer& web, const std::string& settings)
{
    const std::string json = "application/json";
    web.Handle("/qvxApp/space/gameServer/check",
               [json](const WebQuery&) { return WebAnswer{200, R"({"status":true,"code":0})", json}; });
    web.Handle("/qvxApp/space/start", [json, settings](const WebQuery& query) {
        const Json order = Json::parse(query.body, nullptr, false);
        const Json config = Json::parse(order.is_object() ? order.value("gameConfig", "") : "", nullptr, false);
        const std::string text = config.is_object() ? config["content"].value("data", "") : "";
        const bool isGood = !text.empty() && common::Md5HexUpper(text) == config["content"].value("md5", "") &&
                            common::ReplaceFile(settings, text);
        fmt::print("cloud: {} is handed over{}\n", order.is_object() ? order.value("name", "") : "somebody",
                   isGood ? "" : ", but not whole");
        return WebAnswer{200,
                         isGood ? R"({"status":true,"entity":{"startMessage":"阿苇替你守着了"}})"
                                : R"({"status":false,"entity":{},"msg":"交接的东西不全"})",
                         json};
    });
    web.Handle("/cloudreport", [json](const WebQuery& query) {
        const Json report = Json::parse(query.body, nullptr, false);
        if (!report.is_object() || !IsSigned(query))
            return WebAnswer{403, "{}", json};
        fmt::print("cloud: report {} hit {} killed {} killer {}\n", report.value("reportType", -1),
                   report["attackMonsterList"].size(), report.value("monsterListCount", 0),
                   report.value("killerName", ""));
        return WebAnswer{200, R"({"code":0})", json};
    });
}

} // namespace sample
