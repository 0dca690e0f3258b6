#include "sample/server/portal_backend.h"

#include "sample/server/portal_features.h"
#include "sample/server/portal_lists.h"
#include "sample/server/portal_pages.h"
#include "sample/server/portal_pictures.h"
#include "sample/server/portal_publisher.h"
#include "sample/server/portal_video.h"

#include "common/base64.h"
#include "common/digest.h"
#include "common/encoding.h"
#include "common/file.h"

#include <ctime>

namespace sample {
namespace {

using nlohmann::json;

json ReadJson(const std::string& path)
{
    json value = json::parse(common::ReadFile(path).value_or(""), nullptr, false);
    if (!value.is_object())
        throw std::runtime_error(path + " is missing or no JSON object");
    return value;
}

// The names and values of the address and of the body.
json Arguments(const WebQuery& query)
{
    json arguments = json::parse(query.body, nullptr, false);
    if (!arguments.is_object())
        arguments = json::object();
    arguments.update(QueryArguments(query.query));
    return arguments;
}

std::string Text(const json& value)
{
    return value.is_string() ? value.get<std::string>() : value.dump();
}

// The report signature changes with the minute, so the one before still counts.
bool IsMinuteSignature(const std::string& sign, const std::string& prefix)
{
    for (const time_t ago : {0, 60}) {
        const time_t at = std::time(nullptr) - ago;
        char minute[16];
        std::strftime(minute, sizeof minute, "%Y%m%d%H%M", std::localtime(&at));
        if (sign == common::Md5Hex(prefix + minute))
            return true;
    }
    return false;
}

std::string Header(const WebQuery& query, const char* name)
{
    const auto found = query.headers.find(name);
    return found == query.headers.end() ? "" : found->second;
}

// The look that a page is asked for in: the app says it with each request, and in the trading shop's address.
bool IsDark(const WebQuery& query)
{
    return Header(query, "themeid") == "1" || TextOf(QueryArguments(query.query), "themeId") == "1";
}

void ReplaceAll(std::string& text, std::string_view what, std::string_view with)
{
    for (size_t at = 0; (at = text.find(what, at)) != text.npos; at += with.size())
        text.replace(at, what.size(), with);
}

const PortalRow* FindFeature(const std::string& path)
{
    for (const std::span<const PortalRow> rows : {HallRows(), GameRows(), DeviceRows(), CommentRows(), PointsRows(),
                                                  MissionRows(), MessageRows(), InviteRows(), OrderRows()})
        for (const PortalRow& row : rows)
            if (path == row.path)
                return &row;
    return nullptr;
}

} // namespace

PortalBackend::PortalBackend(const std::string& folder, const std::string& address)
    : m_address(address), m_settings(ReadJson(folder + "/deployment.json"))
{
    std::string text = common::ReadFile(folder + "/answers.json").value_or("");
    ReplaceAll(text, "{server}", address);
    ReplaceAll(text, "{skin}", common::Md5Hex(SkinPack()));
    const json file = json::parse(text);
    m_answers = file.at("answers");
    m_shared = file.at("shared");
    for (json& answer : m_answers)
        if (json& entity = answer["entity"]; entity.is_string() && entity.get_ref<std::string&>().starts_with('@'))
            entity = m_shared.at(entity.get<std::string>().substr(1));
}

const json& PortalBackend::RuleOf(const std::string& request) const
{
    static const json none;
    const auto rule = m_answers.find(request);
    return rule == m_answers.end() ? none : *rule;
}

std::string PortalBackend::Value(const std::string& word, const json& arguments) const
{
    if (word.starts_with('='))
        return word.substr(1);
    if (const auto found = arguments.find(word); found != arguments.end())
        return Text(*found);
    return Text(m_settings.value(word, json("?" + word)));
}

std::string PortalBackend::Fault(const WebQuery& query, const json& rule, const json& arguments) const
{
    const std::string everybody = m_settings.value("requestKey", "") + Header(query, "globalunixtime") +
                                  Header(query, "agentid") + Header(query, "groupid") + Header(query, "tid") +
                                  Header(query, "subtid");
    if (Header(query, "globalsign") != common::Md5Hex(everybody))
        return "the global signature is wrong";
    for (const char* name : {"packageindex", "appversion", "clienttype", "bundleid", "themeid", "gametype", "apptype"})
        if (Header(query, name).empty())
            return fmt::format("the header {} is missing", name);
    if (rule.value("file", false) && (!Header(query, "content-type").starts_with("multipart/form-data; boundary=") ||
                                      query.body.find("name=\"file\"; filename=\"header.png\"") == std::string::npos))
        return "no picture";

    const std::string sign = rule.value("sign", "");
    if (sign.empty())
        return {};
    if (sign == "minute")
        return IsMinuteSignature(Header(query, "sign"), m_settings.value("reportPrefix", ""))
                   ? ""
                   : "the report signature is wrong";
    std::string text;
    std::istringstream words(sign);
    for (std::string word; words >> word;)
        text += Value(word, arguments);
    return Value("sign", arguments) == common::Md5Hex(text) ? "" : "the signature is wrong";
}

void PortalBackend::KeepWorld(const std::string& file)
{
    const std::lock_guard guard(m_lock);
    m_world = std::make_unique<WorldStore>(file);
    m_accounts = std::make_unique<PortalAccounts>(*m_world);
}

std::string PortalBackend::CodeFor(const std::string& phone) const
{
    const std::lock_guard guard(m_lock);
    return m_accounts ? m_accounts->CodeFor(phone) : "";
}

bool PortalBackend::IsOpen(const std::string& session) const
{
    return m_accounts ? m_accounts->IsOpen(session) : session == fmt::format("sample-session-{}", m_session);
}

json PortalBackend::Entity(const std::string& path, const json& rule, const json& arguments, const std::string& session,
                           json& reply)
{
    const json& written = rule["entity"];
    const bool isList = written.is_array() || IsLongList(written);
    const int day = rule.value("day", 0);
    json entity = isList ? json() : written;
    if (const PortalRow* feature = m_world ? FindFeature(path) : nullptr) {
        const json rows = isList ? RowsOf(written, 0, CountRows(written), day) : written;
        const std::string user = m_accounts->UserName(session);
        m_world->Together([&] { entity = feature->answer({arguments, user, rows, m_shared, *m_world}); });
    }
    if (!isList)
        return entity;

    const json& list = entity.is_array() ? entity : written;
    const size_t page = size_t(std::max(1, std::atoi(Value("pageStart", arguments).c_str())));
    const size_t size = size_t(std::atoi(Value("pageSize", arguments).c_str()));
    reply["count"] = CountRows(list);
    return RowsOf(list, size ? (page - 1) * size : 0, size ? page * size : CountRows(list), day);
}

// The answer then names the picture's new address.
void PortalBackend::KeepUpload(const std::string& form, json& entity)
{
    const size_t start = form.find("\r\n\r\n");
    const size_t end = form.find("\r\n--", start + 4);
    if (start == form.npos || end == form.npos)
        return;
    const std::string picture = form.substr(start + 4, end - start - 4);
    const std::string name = common::Md5Hex(picture);
    m_world->Put("upload", "", name, common::EncodeBase64(picture));
    (entity.is_object() ? entity["ossUrl"] : entity) = m_address + "/uploads/" + name;
}

std::string PortalBackend::Upload(const std::string& name) const
{
    const std::lock_guard guard(m_lock);
    const json kept = m_world ? m_world->Get("upload", "", name) : json();
    return kept.is_string() ? common::DecodeBase64(kept.get_ref<const std::string&>()).value_or("") : "";
}

WebAnswer PortalBackend::Answer(const WebQuery& query)
{
    std::string path = query.path;
    for (const char* base : {"/api/", "/cloud/"})
        if (path.starts_with(base))
            path.erase(0, std::strlen(base) - 1);
    auto rule = m_answers.find(query.method + " " + path);
    if (rule == m_answers.end()) // the last part may be an argument
        rule = m_answers.find(query.method + " " + path.substr(0, path.rfind('/') + 1));

    const std::lock_guard guard(m_lock);
    const json arguments = Arguments(query);
    const std::string fault =
        rule == m_answers.end() ? "sample/portal/answers.json has no line for it" : Fault(query, *rule, arguments);
    const std::string cookie = Header(query, "rj-cookie");
    json reply{{"entity", nullptr}, {"code", 0}, {"status", true}, {"msg", ""}};
    WebAnswer answer{.contentType = "application/json; charset=utf-8"};
    if (!fault.empty()) {
        m_faults.push_back(fmt::format("{} {}: {}", query.method, query.path, fault));
        reply.update({{"code", 400}, {"status", false}, {"msg", fault}});
    } else if (!cookie.empty() && !IsOpen(cookie)) {
        reply.update({{"code", 106}, {"status", false}, {"msg", "账号登录已失效"}});
    } else if (const auto account = m_accounts ? m_accounts->Answer(path, arguments, cookie) : std::nullopt) {
        reply.update({{"entity", account->entity},
                      {"code", account->code},
                      {"status", account->code == 0},
                      {"msg", account->message}});
        if (!account->session.empty())
            answer.headers.push_back("rj-cookie: " + account->session);
    } else {
        try {
            json entity = Entity(path, *rule, arguments, cookie, reply);
            if (m_world && rule->value("file", false))
                KeepUpload(query.body, entity);
            if (rule->value("plain", false))
                reply = std::move(entity);
            else
                reply["entity"] = std::move(entity);
        } catch (const PortalRefusal& refusal) {
            reply.update({{"code", refusal.code}, {"status", false}, {"msg", refusal.reason}});
        }
        if (rule->value("cookie", false))
            answer.headers.push_back(fmt::format("rj-cookie: sample-session-{}", m_session));
    }
    answer.body = reply.dump();
    if (!Header(query, "gbk").empty())
        answer.body = common::Encode(answer.body, common::Encoding::Gb2312);
    return answer;
}

void PortalBackend::EndSessions()
{
    const std::lock_guard guard(m_lock);
    ++m_session;
    if (m_accounts)
        m_accounts->EndSessions();
}

WebAnswer PortalBackend::Pay(const WebQuery& query)
{
    const std::lock_guard guard(m_lock);
    const std::string order = TextOf(QueryArguments(query.query), "order");
    if (query.path.ends_with("/done"))
        try {
            return PaidPage(m_world ? PayOrder(*m_world, order) : "", IsDark(query));
        } catch (const PortalRefusal&) { // the device that it was for is gone
            return PaidPage("", IsDark(query));
        }
    const bool isNew = m_payPages.insert(query.query).second;
    fmt::print("the pay page {} is {}\n", query.query, isNew ? "fetched" : "refused, since it was fetched before");
    if (!isNew)
        return {.status = 410, .body = "gone"};
    const json ordered = m_world ? OrderToPay(*m_world, order) : json::object();
    return PayPage(order, TextOf(ordered, "packageName"), std::atof(TextOf(ordered, "paymentAmount").c_str()),
                   IsDark(query));
}

WebAnswer PortalBackend::Page(const WebQuery& query)
{
    const std::lock_guard guard(m_lock);
    const json arguments = QueryArguments(query.query);
    if (!m_world || !query.path.ends_with("/draw") || !IsUsersLottery(arguments, m_settings))
        return PortalPage(query, m_settings, IsDark(query));
    std::string user;
    const std::string number = TextOf(arguments, "platformUsrId");
    for (const auto& [name, account] : m_world->All("account", ""))
        if (TextOf(account, "platformUsrId") == number)
            user = name;
    // A browser sends a request again by itself when the line broke before the answer.
    auto& last = m_lastDraws[user];
    const std::string turn = TextOf(arguments, "turn");
    json none;
    if (turn.empty() || last.first != turn) {
        m_world->Together([&] { last.second = DrawPrize({none, user, none, m_shared, *m_world}); });
        last.first = turn; // not before it is kept: else the next tap is told of an older prize
    }
    return {.body = json{{"prize", last.second}}.dump(), .contentType = "application/json; charset=utf-8"};
}

WebAnswer PortalBackend::ClientPage(const WebQuery& query) const
{
    const std::lock_guard guard(m_lock);
    if (!m_accounts)
        return {.status = 404, .body = "no accounts are kept"};
    if (query.path.ends_with(".svg"))
        return {.body = QrPicture(m_accounts->ClientCode()), .contentType = "image/svg+xml"};
    const std::string user = m_accounts->ClientUser();
    return {.body = fmt::format("<meta charset=utf-8><meta http-equiv=refresh content=2><title>PC</title>"
                                "<h1>{}</h1><img width=290 src=/client/code.svg>",
                                user.empty() ? "请用手机扫码登录" : "已登录：" + user),
            .contentType = "text/html; charset=utf-8"};
}

std::vector<std::string> PortalBackend::Faults() const
{
    const std::lock_guard guard(m_lock);
    return m_faults;
}

void ServePortal(WebServer& server, std::shared_ptr<PortalBackend> backend)
{
    for (const char* path : {"/api/", "/cloud/", "/gameserverapi.do", "/browsecount.do"})
        server.Handle(path, [backend](const WebQuery& query) { return backend->Answer(query); });
    for (const char* path : {"/pictures/", "/api/ftl/protocol/logo.png"})
        server.Handle(path, [](const WebQuery& query) {
            return WebAnswer{.body = PaintPicture(query.path), .contentType = "image/svg+xml"};
        });
    server.Handle("/uploads/", [backend](const WebQuery& query) {
        return WebAnswer{.body = backend->Upload(query.path.substr(query.path.rfind('/') + 1)),
                         .contentType = "image/png"};
    });
    server.Handle("/video/", [](const WebQuery&) {
        return WebAnswer{.body = FilmOfLanterns(), .contentType = "video/x-msvideo"};
    });
    server.Handle("/skin/",
                  [](const WebQuery&) { return WebAnswer{.body = SkinPack(), .contentType = "application/zip"}; });
    server.Handle("/pay/", [backend](const WebQuery& query) { return backend->Pay(query); });
    for (const char* path : {"/pages/", "/qvxIntegral/", "/api/ftl/protocol/"})
        server.Handle(path, [backend](const WebQuery& query) { return backend->Page(query); });
    server.Handle("/apk/", [](const WebQuery&) {
        constexpr auto kPackage =
            "A newer tavenport, as the sample world's publisher packs it. There is nothing in it to run.";
        return WebAnswer{.body = SignedPackage(kPackage), .contentType = "application/octet-stream"};
    });
    server.Handle("/client", [backend](const WebQuery& query) { return backend->ClientPage(query); });
}

} // namespace sample
