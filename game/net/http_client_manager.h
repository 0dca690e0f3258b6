// Short web requests by tag: while somebody waits for the answer to one with a tag, no second one with it is accepted.
// Main thread only.
#pragma once

#include "game/base/http_utility.h"
#include "game/base/owner.h"
#include "game/base/singleton.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

// `code` is 200 when the answer came, else 1 and there is no data.
using HttpClientCallBack = std::function<void(int code, const std::string& tag, const std::string& url,
                                              const std::optional<std::string>& data)>;

// Whether somebody still waits for an answer; it goes nowhere when nobody does. Without it somebody always does.
using IsAwaited = std::function<bool()>;

inline IsAwaited AskedBy(Owner owner)
{
    return [stay = Stay(owner)] { return bool(stay); };
}

class HttpClientManager : public Singleton<HttpClientManager> {
public:
    void Get(const std::string& url, const std::string& tag, HttpClientCallBack callback);
    void Post(const std::string& url, std::string_view postData, const std::string& tag,
              const HttpUtility::Headers& headers, HttpClientCallBack callback, IsAwaited isAwaited = {});
    // A picture, as the form's field "file".
    void UploadFile(const std::string& url, std::string_view png, const std::string& tag,
                    const HttpUtility::Headers& headers, HttpClientCallBack callback);

    bool CheckRequestTag(const std::string& tag) const;

private:
    using Claimed = std::shared_ptr<const IsAwaited>;

    Claimed Claim(const std::string& tag, IsAwaited isAwaited = {}); // none when the tag is taken
    void Answer(const HttpUtility::Reply& reply, const Claimed& claimed, const std::string& url, const std::string& tag,
                HttpClientCallBack callback);

    std::map<std::string, Claimed> m_running;
};
