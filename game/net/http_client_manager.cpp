#include "game/net/http_client_manager.h"

#include "game/base/debug.h"

void HttpClientManager::Get(const std::string& url, const std::string& tag, HttpClientCallBack callback)
{
    engine::WebOptions options;
    options.address = url;
    Start(std::move(options), tag, std::move(callback));
}

void HttpClientManager::Post(const std::string& url, std::string_view postData, const std::string& tag,
                             const Headers& headers, HttpClientCallBack callback)
{
    engine::WebOptions options;
    options.address = url;
    options.method = "POST";
    options.headers = headers;
    options.body = postData;
    Start(std::move(options), tag, std::move(callback));
}

void HttpClientManager::UploadFile(const std::string& url, std::string_view png, const std::string& tag,
                                   const Headers& headers, HttpClientCallBack callback)
{
    engine::WebOptions options;
    options.address = url;
    options.headers = headers;
    options.parts = {{"file", std::string(png), tag + ".png", "image/png"}};
    Start(std::move(options), tag, std::move(callback));
}

void HttpClientManager::Start(engine::WebOptions options, const std::string& tag, HttpClientCallBack callback)
{
    if (!CheckRequestTag(tag)) {
        CDebug::Log("get tag error = {0}", tag);
        return;
    }
    m_running.insert(tag);
    options.timeout = 30;
    const std::string url = options.address;
    engine::WebRequest::Start(std::move(options),
                              [this, tag, url, callback = std::move(callback)](engine::WebRequest& request) {
                                  m_running.erase(tag); // the callback may use it again
                                  std::optional<std::string> data;
                                  if (request.Succeeded())
                                      data = request.TakeBody();
                                  else // names the address, without its query
                                      CDebug::Log("response failed. {0}", request.Error());
                                  if (callback)
                                      callback(data ? 200 : 1, tag, url, data);
                              });
}
