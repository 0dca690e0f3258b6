#include "game/base/http_utility.h"

#include "engine/web/request.h"

#include <algorithm>

namespace {

HttpUtility::Reply Start(engine::WebOptions options, std::string_view url, const HttpUtility::Headers& headers,
                         int timeout)
{
    options.address = url;
    options.timeout = options.stallTimeout = std::max(0, timeout);
    options.connectTimeout = options.timeout;
    for (const auto& [name, value] : headers)
        options.headers.push_back(name + ": " + value);
    auto reply = std::make_shared<AsyncResult<std::string>>(true);
    engine::WebRequest::Start(std::move(options), [reply](engine::WebRequest& request) {
        if (request.Succeeded())
            reply->SetResult(request.TakeBody());
        else
            reply->SetException(request.Error());
    });
    return reply;
}

} // namespace

HttpUtility::Reply HttpUtility::AsyncGet(std::string_view url, const Headers& headers, int timeout)
{
    return Start({}, url, headers, timeout);
}

HttpUtility::Reply HttpUtility::AsyncPost(std::string_view url, std::string_view json, const Headers& headers,
                                          int timeout)
{
    engine::WebOptions options;
    options.method = "POST";
    options.body = json;
    return Start(std::move(options), url, headers, timeout);
}

HttpUtility::Reply HttpUtility::AsyncPostForm(std::string_view url, std::string_view bytes, std::string_view fieldName,
                                              const Headers& headers, int timeout)
{
    engine::WebOptions options;
    options.method = "POST";
    options.parts.push_back({std::string(fieldName), std::string(bytes), {}, {}});
    return Start(std::move(options), url, headers, timeout);
}

HttpUtility::Reply HttpUtility::AsyncPostFile(std::string_view url, std::string_view bytes, std::string_view fileName,
                                              std::string_view contentType, const Headers& headers, int timeout)
{
    engine::WebOptions options;
    options.method = "POST";
    options.parts.push_back({"file", std::string(bytes), std::string(fileName), std::string(contentType)});
    return Start(std::move(options), url, headers, timeout);
}
