// Web requests that run beside the frames. Results arrive on the main thread.
//
//     const auto request = WebRequest::Get("http://...", 30);
//     co_await Done(request);
//     if (request->Succeeded()) Use(request->Body()); else LogWarning("{}", request->Error());
#pragma once

#include "engine/core/clock.h"

#include <atomic>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

struct WebPart { // of a multipart body
    std::string name;
    std::string value;
    std::string fileName; // makes it a file part; `value` is its content
    std::string contentType;
};

struct WebOptions {
    std::string address;              // http, https or file
    std::string method;               // empty: GET without body, POST with one
    std::vector<std::string> headers; // "Name: value"
    std::string body;
    std::vector<WebPart> parts;
    std::string saveTo; // a file instead of the body in memory. Appears only when complete; a failure leaves nothing
    double connectTimeout = 15; // seconds; 0 is none
    double stallTimeout = 60;   // seconds without a byte
    double timeout = 0;         // seconds for everything
    int64_t largestReply = 1ll << 31;
};

class WebRequest {
public:
    using Callback = std::function<void(WebRequest&)>;

    // The request runs to its end whether the answer is kept or not. `done` is called once, on the main thread, also
    // after a failure; after Abort it isn't.
    static std::shared_ptr<WebRequest> Start(WebOptions options, Callback done = {});
    static std::shared_ptr<WebRequest> Get(std::string_view address, double timeout, Callback done = {});
    static std::shared_ptr<WebRequest> Post(std::string_view address, std::string_view body, double timeout,
                                            Callback done = {});

    // None of the running requests calls back after this.
    static void AbortAll();

    bool IsDone() const { return m_done; }
    bool Succeeded() const { return m_done && m_error.empty(); }
    // What went wrong and with which address (without its query). A status of 400 and above is an error.
    const std::string& Error() const { return m_error; }
    int Status() const { return m_status; } // 0: no answer
    // It failed only because nobody could be reached, the connection broke or the disk was full.
    bool MayWorkLater() const { return m_mayWorkLater; }
    const std::string& Body() const { return m_body; }
    std::string TakeBody() { return std::move(m_body); }
    // Of the last answer; empty when absent. The name in any letter case.
    std::string Header(std::string_view name) const;

    // While it runs.
    int64_t ReceivedBytes() const { return m_received; }
    int64_t TotalBytes() const { return m_total; } // -1: unknown
    float Progress() const;                        // 0 while the length is unknown

    void Abort();

    const WebOptions& Options() const { return m_options; }

    explicit WebRequest(WebOptions options);
    ~WebRequest();

private:
    friend class WebWorker;

    WebOptions m_options;
    Callback m_callback;
    std::string m_error;
    std::string m_body;
    std::vector<std::pair<std::string, std::string>> m_replyHeaders;
    int m_status = 0;
    bool m_done = false;
    bool m_mayWorkLater = false;
    std::atomic<bool> m_aborted{false};
    std::atomic<int64_t> m_received{0};
    std::atomic<int64_t> m_total{-1};
    std::unique_ptr<RealTimeWork> m_busy;
};

// An address as logs and messages may show it: without user, query and fragment, where secrets travel.
std::string PublicAddress(std::string_view address);

} // namespace engine
