#include "sample/server/voice_service.h"

#include "sample/server/world_time.h"

#include "common/base64.h"
#include "common/digest.h"
#include "common/text.h"
#include "game/net/veltor_utility.h"

#include <fmt/format.h>

#include <map>
#include <memory>
#include <mutex>
#include <optional>

namespace sample {
namespace {

// Whoever knows this text can make tokens, as the tests do; there is nothing behind it.
constexpr const char* kSeal = "lanterns drift at night";
constexpr size_t kLongest = 4 << 20;

std::string SealOf(std::string_view text)
{
    return common::EncodeBase64Url(common::Md5(std::string(text) + kSeal));
}

std::string ValueOf(const WebQuery& query, std::string_view name)
{
    for (const std::string_view pair : common::Split(query.query, '&'))
        if (const size_t sign = pair.find('='); pair.substr(0, sign) == name)
            return std::string(pair.substr(sign + 1));
    return {};
}

std::string Unescaped(std::string_view text)
{
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i)
        if (text[i] == '%' && i + 2 < text.size()) {
            plain += char(common::WholeNumber<int>(text.substr(i + 1, 2), 16).value_or('?'));
            i += 2;
        } else {
            plain += text[i];
        }
    return plain;
}

// The first part of a multipart body.
std::string_view FirstPart(std::string_view body)
{
    const size_t line = body.find("\r\n"), from = body.find("\r\n\r\n");
    if (line == body.npos || from == body.npos)
        return {};
    const size_t end = body.find("\r\n" + std::string(body.substr(0, line)), from);
    return end == body.npos ? std::string_view() : body.substr(from + 4, end - from - 4);
}

bool IsToken(std::string_view header, std::string_view role)
{
    const size_t seal = header.rfind('.');
    if (!header.starts_with("Bearer ") || seal == header.npos ||
        SealOf(header.substr(7, seal - 7)) != header.substr(seal + 1))
        return false;
    const auto pieces = common::Split(header.substr(7), '.');
    return common::DecodeBase64Url(pieces[1]).value_or("").find(fmt::format("\"{}\"", role)) != std::string::npos;
}

// Nobody here understands speech, but how long it was can be told.
std::string Heard(std::string_view ogg)
{
    const std::optional<std::string> wav = VeltorUtility::OggToWav(ogg);
    return wav ? fmt::format("（一段 {:.1f} 秒的话）", double(wav->size()) / 32000) : "";
}

struct Voices {
    std::mutex lock;
    std::map<std::string, std::string> kept;
};

WebAnswer Take(Voices& voices, const WebQuery& query)
{
    const std::string_view ogg = FirstPart(query.body);
    const bool wantsText = ValueOf(query, "nls") == "1";
    const auto authorization = query.headers.find("authorization");
    if (ogg.empty() || ogg.size() > kLongest || !ogg.starts_with("OggS"))
        return {.status = 400, .body = R"({"code":400,"text":"no recording"})"};
    if (common::Md5Hex(Unescaped(ValueOf(query, "name")) + std::string(ogg)) != ValueOf(query, "md5"))
        return {.status = 403, .body = R"({"code":403,"text":"the digest is another one"})"};
    if (wantsText && (authorization == query.headers.end() || !IsToken(authorization->second, ValueOf(query, "guid"))))
        return {.status = 403, .body = R"({"code":403,"text":"no such token"})"};
    const std::string key = common::Md5Hex(ogg);
    const std::lock_guard guard(voices.lock);
    voices.kept[key] = ogg;
    return {.body = fmt::format(R"({{"code":200,"key":"{}","text":"{}"}})", key, wantsText ? Heard(ogg) : ""),
            .contentType = "application/json; charset=utf-8"};
}

} // namespace

void ServeVoice(WebServer& server, const std::string& path)
{
    const auto voices = std::make_shared<Voices>();
    server.Handle(path + "upload", [voices](const WebQuery& query) { return Take(*voices, query); });
    server.Handle(path + "download/", [voices](const WebQuery& query) {
        const std::lock_guard guard(voices->lock);
        const auto found = voices->kept.find(query.path.substr(query.path.rfind('/') + 1));
        return found == voices->kept.end() ? WebAnswer{.status = 404, .body = "nobody said that"}
                                           : WebAnswer{.body = found->second, .contentType = "audio/ogg"};
    });
}

std::string SpeechToken(uint64_t role)
{
    const std::string head = common::EncodeBase64Url(R"({"alg":"sample"})"),
                      said =
                          common::EncodeBase64Url(fmt::format(R"({{"guid":"{}","exp":{}}})", role, UnixTime() + 3600));
    const std::string text = head + "." + said;
    return text + "." + SealOf(text);
}

} // namespace sample
