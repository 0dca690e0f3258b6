// The addresses of the web services around the game. Each service has a list, the preferred first; two documents that
// are fetched at the start may replace them. Main thread only.
//
//     UrlsManager::Instance().GetUrlByUrlType(URL_TYPE::MONITOR) + "/api/…"
#pragma once

#include "game/base/singleton.h"
#include "game/net/http_client_manager.h"

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

enum class URL_TYPE : int {
    GET_CHANNEL_CODE,
    FCM_AUTHENTICATE,
    FCM_REPORT_POINT,
    FCM_AUTH_IDENTIY,
    FCM_VERIFYID_CARD,
    WX_GET_VALID_CODE,
    WX_GET_GAME_TOKEN,
    WX_REFRESH_TOKEN,
    SEND_PHONE_CODE,
    BIND_PHONE_NUM,
    CHECK_BIND_PHONE,
    FORBID_WORDS,
    FCM_CHECK_VERIFY,
    GAME_REPORT, // usage reports of two launchers
    FCM_IDCARDBIND,
    FCM_AUTHQUERY,
    FCM_BINDRETRYTIME,
    MONITOR,
    CBG_TIP_IMAGE, // the trading market: pictures, pages, services
    CBG_H5,
    CBG_API,
    REPORT_PAY,
    GAME_BOX_REPORT,
    URL_NUM
};

class UrlsManager : public Singleton<UrlsManager> {
public:
    // From the file of addresses in the package: where the documents are, and what holds without them. Without the file
    // no service has an address.
    void LoadDefaults(const std::string& path);

    // Further places of the document, from the server list, with ";" between them.
    void SetCustomAPIs(std::string_view places);
    // Asks the places of each of the two sets in turn until one has a document.
    void RequestAllUrls();
    // What a document says. False for a text that is none.
    bool Apply(std::string_view document);

    // Empty for a service without one, or when all of its addresses have failed.
    std::string GetUrlByUrlType(URL_TYPE type) const;
    // Asks the service, at its next address when one fails. `param` goes behind the address as it is. When all have
    // failed the answer is empty, and the next request begins with the first again.
    void Request(URL_TYPE type, std::string param, std::string tag, HttpClientCallBack done);

    const std::string& GetLoginLogUrl() const { return m_LoginLogUrl; }
    const std::string& GetUnifiedPayUrl() const { return m_UnifiedPayUrl; }

private:
    friend class Singleton<UrlsManager>;
    UrlsManager() = default;

    struct Service {
        std::vector<std::string> urls;
        size_t current = 0;
        std::string otherwise; // while there is no list

        std::string Url() const;
        bool IsExhausted() const { return current >= std::max<size_t>(urls.size(), 1); }
    };
    void RequestUrls(const std::vector<std::string>& places, size_t index);

    std::array<Service, size_t(URL_TYPE::URL_NUM)> m_Services;
    std::vector<std::string> m_CustomAPIs, m_PublicAPIs;
    std::string m_LoginLogUrl, m_UnifiedPayUrl;
};
