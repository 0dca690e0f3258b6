#include "game/platform/urls_manager.h"

#include "common/encoding.h"
#include "common/json_depth.h"
#include "common/text.h"
#include "common/value_file.h"
#include "game/base/debug.h"
#include "game/data/prohibited_words.h"
#include "game/session/game_status.h"
#include "game/util/files/vxk.h"

#include "engine/web/request.h"

#include <pugixml.hpp>

#include <algorithm>
#include <map>

namespace {

const bool s_knows = ProhibitWordCfgMgr::ForbidWordsAddress.Fill(
    [] { return UrlsManager::Instance().GetUrlByUrlType(URL_TYPE::FORBID_WORDS); });

constexpr double kTimeout = 30;

// Names of the services in documents.
constexpr std::string_view kKeys[size_t(URL_TYPE::URL_NUM)] = {
    "getchannelcode", "fcmauthenticate", "fcmreportpoint", "authidentity",    "authverifyIdcard", "getvalidcode",
    "getgametoken",   "refreshtoken",    "sendphonecode",  "bindphonenumber", "checkbindphone",   "forbidwords",
    "idverifystate",  "gamereport",      "fcmidcardbind",  "fcmauthquery",    "fcmbindretrytime", "monitor",
    "cbgtipimage",    "cbgh5",           "cbgapi",         "reportpay",       "gameboxreport"};

std::vector<std::string> SplitList(std::string_view text)
{
    std::vector<std::string> parts;
    for (const std::string_view part : common::Split(text, ';'))
        parts.emplace_back(part);
    return parts;
}

} // namespace

std::string UrlsManager::Service::Url() const
{
    if (urls.empty())
        return current == 0 ? otherwise : std::string();
    return current < urls.size() ? urls[current] : std::string();
}

void UrlsManager::LoadDefaults(const std::string& path)
{
    std::map<std::string, std::string, std::less<>> values;
    if (const std::string error = common::ReadValueFile(path, values); !error.empty()) {
        CDebug::LogError("No web service can be reached: {}", error);
        return;
    }
    for (size_t i = 0; i < m_Services.size(); ++i)
        m_Services[i].otherwise = values[std::string(kKeys[i])];
    m_PublicAPIs = SplitList(values["lists"]);
    m_LoginLogUrl = values["loginlog"];
    m_UnifiedPayUrl = values["unifiedpay"];
    GameStatus::Instance().m_DefPayUrls = values["defaultpayurls"];
}

// ---- The documents

void UrlsManager::SetCustomAPIs(std::string_view places)
{
    for (std::string& place : SplitList(places))
        m_CustomAPIs.push_back(std::move(place));
}

void UrlsManager::RequestAllUrls()
{
    RequestUrls(m_PublicAPIs, 0);
    RequestUrls(m_CustomAPIs, 0);
}

void UrlsManager::RequestUrls(const std::vector<std::string>& places, size_t index)
{
    while (index < places.size() && places[index].empty())
        ++index;
    if (index >= places.size())
        return;
    engine::WebRequest::Get(places[index] + "?ismobile=1", kTimeout, [this, places, index](engine::WebRequest& reply) {
        if (!reply.Succeeded())
            CDebug::LogError("The web services' addresses didn't come: {}", reply.Error());
        else if (Apply(reply.TakeBody()))
            return;
        else
            CDebug::LogError("{} has no list of web services", engine::PublicAddress(places[index]));
        RequestUrls(places, index + 1);
    });
}

bool UrlsManager::Apply(std::string_view document)
{
    const std::optional<std::string> text = WebEnvelope::DecryptData(common::DecodeUnknown(document));
    pugi::xml_document read;
    if (!text || !read.load_buffer(text->data(), text->size(), pugi::parse_default, pugi::encoding_utf8))
        return false;
    const pugi::xml_node info = read.child("info");
    for (const pugi::xml_node item : info.children("item")) {
        const std::string_view key = item.attribute("key").value();
        std::string_view value = common::Trimmed(item.attribute("value").value());
        if (value.empty())
            continue;
        if (key == "loginlog")
            m_LoginLogUrl = value;
        else if (key == "defaultpayurls")
            GameStatus::Instance().m_DefPayUrls = value;
        const auto known = std::ranges::find(kKeys, key);
        if (known == std::end(kKeys))
            continue;
        if (value.ends_with(';'))
            value.remove_suffix(1);
        Service& service = m_Services[size_t(known - kKeys)];
        service.urls = SplitList(value);
        service.current = 0;
    }
    return bool(info);
}

// ---- The services

std::string UrlsManager::GetUrlByUrlType(URL_TYPE type) const
{
    return size_t(type) < m_Services.size() ? m_Services[size_t(type)].Url() : std::string();
}

void UrlsManager::Request(URL_TYPE type, std::string param, std::string tag, HttpClientCallBack done)
{
    if (!done || size_t(type) >= m_Services.size())
        return;
    Service& service = m_Services[size_t(type)];
    const std::string url = service.Url();
    if (url.empty() && !service.IsExhausted() && !service.urls.empty()) { // a gap in the list
        ++service.current;
        return Request(type, std::move(param), std::move(tag), std::move(done));
    }
    if (url.empty()) {
        service.current = 0;
        return done(200, tag, "", std::string());
    }
    engine::WebRequest::Get(url + param, kTimeout,
                            [this, type, url, param, tag, done = std::move(done)](engine::WebRequest& reply) {
                                if (reply.Succeeded() && common::NestsTooDeep(reply.Body())) // nobody can read it
                                    return done(200, tag, url, std::string());
                                if (reply.Succeeded())
                                    return done(200, tag, url, reply.TakeBody());
                                CDebug::LogError("{}", reply.Error());
                                Service& asked = m_Services[size_t(type)];
                                if (asked.Url() == url) // else another request has gone on already
                                    ++asked.current;
                                Request(type, param, tag, done);
                            });
}
