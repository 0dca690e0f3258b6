// Short web requests by tag: while one with a tag runs, no second one with it is accepted. Main thread only.
#pragma once

#include "game/base/http_utility.h"
#include "game/base/singleton.h"

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <string_view>

// `code` is 200 when the answer came, else 1 and there is no data.
using HttpClientCallBack = std::function<void(int code, const std::string& tag, const std::string& url,
                                              const std::optional<std::string>& data)>;

class HttpClientManager : public Singleton<HttpClientManager> {
public:
    void Get(const std::string& url, const std::string& tag, HttpClientCallBack callback);
    void Post(const std::string& url, std::string_view postData, const std::string& tag,
              const HttpUtility::Headers& headers, HttpClientCallBack callback);
    // A picture, as the form's field "file".
    void UploadFile(const std::string& url, std::string_view png, const std::string& tag,
                    const HttpUtility::Headers& headers, HttpClientCallBack callback);

    bool CheckRequestTag(const std::string& tag) const { return !tag.empty() && !m_running.contains(tag); }

private:
    bool Claim(const std::string& tag);
    void Answer(const HttpUtility::Reply& reply, const std::string& url, const std::string& tag,
                HttpClientCallBack callback);

    std::set<std::string> m_running;
};
