#include "game/net/http_client_manager.h"

#include "common/json_depth.h"
#include "game/base/debug.h"

namespace {

constexpr int kTimeout = 30; // seconds

bool Waits(const IsAwaited& isAwaited)
{
    return !isAwaited || isAwaited();
}

} // namespace

void HttpClientManager::Get(const std::string& url, const std::string& tag, HttpClientCallBack callback)
{
    if (const Claimed claimed = Claim(tag))
        Answer(HttpUtility::AsyncGet(url, {}, kTimeout), claimed, url, tag, std::move(callback));
}

void HttpClientManager::Post(const std::string& url, std::string_view postData, const std::string& tag,
                             const HttpUtility::Headers& headers, HttpClientCallBack callback, IsAwaited isAwaited)
{
    if (const Claimed claimed = Claim(tag, std::move(isAwaited)))
        Answer(HttpUtility::AsyncPost(url, postData, headers, kTimeout), claimed, url, tag, std::move(callback));
}

void HttpClientManager::UploadFile(const std::string& url, std::string_view png, const std::string& tag,
                                   const HttpUtility::Headers& headers, HttpClientCallBack callback)
{
    if (const Claimed claimed = Claim(tag))
        Answer(HttpUtility::AsyncPostFile(url, png, tag + ".png", "image/png", headers, kTimeout), claimed, url, tag,
               std::move(callback));
}

bool HttpClientManager::CheckRequestTag(const std::string& tag) const
{
    const auto running = m_running.find(tag);
    return !tag.empty() && (running == m_running.end() || !Waits(*running->second));
}

HttpClientManager::Claimed HttpClientManager::Claim(const std::string& tag, IsAwaited isAwaited)
{
    if (CheckRequestTag(tag))
        return m_running[tag] = std::make_shared<const IsAwaited>(std::move(isAwaited));
    CDebug::Log("get tag error = {0}", tag);
    return nullptr;
}

void HttpClientManager::Answer(const HttpUtility::Reply& reply, const Claimed& claimed, const std::string& url,
                               const std::string& tag, HttpClientCallBack callback)
{
    reply->OnCallback([this, claimed, url, tag, callback = std::move(callback)](AsyncResult<std::string>& result) {
        if (const auto running = m_running.find(tag); running != m_running.end() && running->second == claimed)
            m_running.erase(running); // the callback may use it again
        std::optional<std::string> data;
        if (result.Failed()) // names the address, without its query
            CDebug::Log("response failed. {0}", ErrorText(result.Exception()));
        else if (common::NestsTooDeep(result.Result()))
            CDebug::LogError("the reply to {0} nests without end", tag);
        else
            data = result.Result();
        if (callback && Waits(*claimed))
            callback(data ? 200 : 1, tag, url, data);
    });
}
