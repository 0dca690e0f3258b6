#include "game/net/http_client_manager.h"

#include "game/base/debug.h"

namespace {

constexpr int kTimeout = 30; // seconds

}

void HttpClientManager::Get(const std::string& url, const std::string& tag, HttpClientCallBack callback)
{
    if (Claim(tag))
        Answer(HttpUtility::AsyncGet(url, {}, kTimeout), url, tag, std::move(callback));
}

void HttpClientManager::Post(const std::string& url, std::string_view postData, const std::string& tag,
                             const HttpUtility::Headers& headers, HttpClientCallBack callback)
{
    if (Claim(tag))
        Answer(HttpUtility::AsyncPost(url, postData, headers, kTimeout), url, tag, std::move(callback));
}

void HttpClientManager::UploadFile(const std::string& url, std::string_view png, const std::string& tag,
                                   const HttpUtility::Headers& headers, HttpClientCallBack callback)
{
    if (Claim(tag))
        Answer(HttpUtility::AsyncPostFile(url, png, tag + ".png", "image/png", headers, kTimeout), url, tag,
               std::move(callback));
}

bool HttpClientManager::Claim(const std::string& tag)
{
    if (CheckRequestTag(tag))
        return m_running.insert(tag).second;
    CDebug::Log("get tag error = {0}", tag);
    return false;
}

void HttpClientManager::Answer(const HttpUtility::Reply& reply, const std::string& url, const std::string& tag,
                               HttpClientCallBack callback)
{
    reply->OnCallback([this, url, tag, callback = std::move(callback)](AsyncResult<std::string>& result) {
        m_running.erase(tag); // the callback may use it again
        std::optional<std::string> data;
        if (!result.Failed())
            data = result.Result();
        else // names the address, without its query
            CDebug::Log("response failed. {0}", ErrorText(result.Exception()));
        if (callback)
            callback(data ? 200 : 1, tag, url, data);
    });
}
