#include "engine/web/request.h"

#include "common/file.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"

#include <curl/curl.h>

#include <strings.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <mutex>
#include <optional>
#include <thread>

namespace engine {

std::string PublicAddress(std::string_view address)
{
    address = address.substr(0, address.find_first_of("?#"));
    const size_t host = address.find("://");
    if (host == std::string_view::npos)
        return std::string(address);
    const size_t path = std::min(address.find('/', host + 3), address.size());
    const size_t user = address.substr(0, path).rfind('@');
    if (user == std::string_view::npos || user < host)
        return std::string(address);
    return std::string(address.substr(0, host + 3)) + std::string(address.substr(user + 1));
}

namespace {

bool IsAboutConnection(CURLcode result)
{
    switch (result) {
    case CURLE_COULDNT_RESOLVE_HOST:
    case CURLE_COULDNT_CONNECT:
    case CURLE_OPERATION_TIMEDOUT:
    case CURLE_GOT_NOTHING:
    case CURLE_SEND_ERROR:
    case CURLE_RECV_ERROR:
    case CURLE_PARTIAL_FILE:
        return true;
    default:
        return false;
    }
}

} // namespace

// One thread carries all transfers. It touches a request's reply only until it has posted it to the main thread.
class WebWorker {
public:
    static WebWorker& The()
    {
        static WebWorker worker;
        return worker;
    }

    void Add(std::shared_ptr<WebRequest> request)
    {
        {
            const std::lock_guard guard(m_lock);
            m_new.push_back(request);
            std::erase_if(m_all, [](const auto& one) { return one.expired(); });
            m_all.push_back(std::move(request));
        }
        curl_multi_wakeup(m_multi);
    }

    void AbortAll()
    {
        std::vector<std::weak_ptr<WebRequest>> all;
        {
            const std::lock_guard guard(m_lock);
            all = m_all;
        }
        for (const auto& one : all)
            if (const auto request = one.lock())
                request->Abort();
    }

    void Wake() { curl_multi_wakeup(m_multi); }

private:
    using Connections = std::shared_ptr<CURLSH>;

    // After so many milliseconds without a request the kept connections may have died without a word.
    static constexpr int64_t kLongestRest = 30'000;

    struct Transfer {
        std::shared_ptr<WebRequest> request;
        Connections connections;
        CURL* handle = nullptr;
        curl_slist* headers = nullptr;
        curl_mime* parts = nullptr;
        std::optional<common::NewFile> file;
        std::string why; // of a failure that curl doesn't know
        bool lacksRoom = false;

        void LackRoom()
        {
            why = fmt::format("{} can't be written (is the disk full?)", request->m_options.saveTo);
            lacksRoom = true;
        }
    };

    WebWorker()
    {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        m_multi = curl_multi_init();
        m_thread = std::thread([this] { Run(); });
    }

    ~WebWorker()
    {
        m_stop = true;
        curl_multi_wakeup(m_multi);
        m_thread.join();
        m_connections.reset();
        curl_multi_cleanup(m_multi);
        curl_global_cleanup();
    }

    void Run()
    {
        constexpr int kAsleep = 60'000; // milliseconds; whoever wants something wakes it
        while (!m_stop) {
            TakeNew();
            int running = 0;
            curl_multi_perform(m_multi, &running);
            int left = 0;
            while (const CURLMsg* message = curl_multi_info_read(m_multi, &left))
                if (message->msg == CURLMSG_DONE)
                    Finish(message->easy_handle, message->data.result);
            curl_multi_poll(m_multi, nullptr, 0, m_transfers.empty() ? kAsleep : 500, nullptr);
        }
        while (!m_transfers.empty())
            Finish(m_transfers.back()->handle, CURLE_ABORTED_BY_CALLBACK);
    }

    void TakeNew()
    {
        std::vector<std::shared_ptr<WebRequest>> added;
        {
            const std::lock_guard guard(m_lock);
            added.swap(m_new);
        }
        for (std::shared_ptr<WebRequest>& request : added)
            Begin(std::move(request));
    }

    // Later requests get new connections. What is under way ends on the old ones.
    void LeaveConnections()
    {
        m_connections = Connections(curl_share_init(), curl_share_cleanup);
        curl_share_setopt(m_connections.get(), CURLSHOPT_SHARE, CURL_LOCK_DATA_CONNECT);
    }

    // What would be fetched in vain again and again costs its user money.
    bool LacksRoomStill(const std::string& file) const
    {
        constexpr int64_t kSpare = 1 << 20; // others write, too
        const auto known = m_tooLarge.find(file);
        if (known == m_tooLarge.end())
            return false;
        std::error_code error;
        const auto room = std::filesystem::space(std::filesystem::path(file).parent_path(), error);
        return !error && int64_t(room.available) < known->second + kSpare;
    }

    void Begin(std::shared_ptr<WebRequest> request)
    {
        const int64_t now = Clock::UtcMilliseconds(); // curl's own clock stands still while the phone sleeps
        if (now - std::exchange(m_asked, now) > kLongestRest)
            LeaveConnections();
        auto transfer = std::make_unique<Transfer>();
        const WebOptions& options = request->m_options;
        CURL* handle = curl_easy_init();
        transfer->handle = handle;
        transfer->request = request;
        transfer->connections = m_connections;

        curl_easy_setopt(handle, CURLOPT_SHARE, m_connections.get());
        curl_easy_setopt(handle, CURLOPT_URL, options.address.c_str());
        curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https,file");
        curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 10L);
        curl_easy_setopt(handle, CURLOPT_ACCEPT_ENCODING, "");
        curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L); // else giving up waits for the system's search for the name
        curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT_MS,
                         options.connectTimeout > 0 ? long(options.connectTimeout * 1000)
                                                    : 86'400'000L); // by itself it gives up after five minutes
        curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, long(options.timeout * 1000));
        if (options.stallTimeout > 0) {
            curl_easy_setopt(handle, CURLOPT_LOW_SPEED_LIMIT, 1L);
            curl_easy_setopt(handle, CURLOPT_LOW_SPEED_TIME, std::max(1L, long(options.stallTimeout)));
        }
        for (const std::string& header : options.headers)
            transfer->headers = curl_slist_append(transfer->headers, header.c_str());
        const bool posts = !options.parts.empty() || !options.body.empty() || options.method == "POST";
        curl_easy_setopt(handle, CURLOPT_FRESH_CONNECT, long(posts)); // a kept one that breaks has it sent again
        if (!options.parts.empty()) {
            transfer->parts = curl_mime_init(handle);
            for (const WebPart& part : options.parts) {
                curl_mimepart* one = curl_mime_addpart(transfer->parts);
                curl_mime_name(one, part.name.c_str());
                curl_mime_data(one, part.value.data(), part.value.size());
                if (!part.fileName.empty())
                    curl_mime_filename(one, part.fileName.c_str());
                if (!part.contentType.empty())
                    curl_mime_type(one, part.contentType.c_str());
            }
            curl_easy_setopt(handle, CURLOPT_MIMEPOST, transfer->parts);
        } else if (posts) {
            curl_easy_setopt(handle, CURLOPT_POST, 1L);
            curl_easy_setopt(handle, CURLOPT_POSTFIELDS, options.body.data());
            curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(options.body.size()));
            transfer->headers = curl_slist_append(transfer->headers, "Expect:");
        }
        if (options.method == "HEAD")
            curl_easy_setopt(handle, CURLOPT_NOBODY, 1L);
        else if (!options.method.empty() && options.method != "GET" && options.method != "POST")
            curl_easy_setopt(handle, CURLOPT_CUSTOMREQUEST, options.method.c_str());
        curl_easy_setopt(handle, CURLOPT_HTTPHEADER, transfer->headers);

        if (!options.saveTo.empty() &&
            (LacksRoomStill(options.saveTo) || !transfer->file.emplace(options.saveTo).Write({})))
            transfer->LackRoom();

        curl_easy_setopt(handle, CURLOPT_WRITEDATA, transfer.get());
        curl_easy_setopt(
            handle, CURLOPT_WRITEFUNCTION, +[](char* bytes, size_t, size_t count, void* to) {
                return static_cast<Transfer*>(to)->request->m_aborted
                           ? 0
                           : Write(*static_cast<Transfer*>(to), bytes, count);
            });
        curl_easy_setopt(handle, CURLOPT_HEADERDATA, transfer.get());
        curl_easy_setopt(
            handle, CURLOPT_HEADERFUNCTION, +[](char* bytes, size_t, size_t count, void* to) {
                ReadHeader(*static_cast<Transfer*>(to)->request, {bytes, count});
                return count;
            });
        curl_easy_setopt(handle, CURLOPT_NOPROGRESS, 0L);
        curl_easy_setopt(handle, CURLOPT_XFERINFODATA, transfer.get());
        curl_easy_setopt(
            handle, CURLOPT_XFERINFOFUNCTION, +[](void* to, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t) {
                WebRequest& request = *static_cast<Transfer*>(to)->request;
                request.m_total = total > 0 ? int64_t(total) : -1;
                request.m_received = now;
                return int(request.m_aborted);
            });

        m_transfers.push_back(std::move(transfer));
        if (m_transfers.back()->why.empty())
            curl_multi_add_handle(m_multi, handle);
        else
            Finish(handle, CURLE_WRITE_ERROR);
    }

    static size_t Write(Transfer& transfer, const char* bytes, size_t count)
    {
        WebRequest& request = *transfer.request;
        long status = 0;
        curl_easy_getinfo(transfer.handle, CURLINFO_RESPONSE_CODE, &status);
        if (transfer.file && status < 400) {
            if (!transfer.file->Write({bytes, count})) {
                transfer.LackRoom();
                return 0;
            }
            return count;
        }
        if (int64_t(request.m_body.size() + count) > request.m_options.largestReply) {
            transfer.why = "the reply is too large";
            return 0;
        }
        request.m_body.append(bytes, count);
        return count;
    }

    static void ReadHeader(WebRequest& request, std::string_view line)
    {
        if (line.starts_with("HTTP/"))
            request.m_replyHeaders.clear();
        const size_t colon = line.find(':');
        if (colon == std::string_view::npos)
            return;
        std::string_view value = line.substr(colon + 1);
        while (!value.empty() && (value.front() == ' ' || value.front() == '\t'))
            value.remove_prefix(1);
        while (!value.empty() && (value.back() == '\r' || value.back() == '\n' || value.back() == ' '))
            value.remove_suffix(1);
        request.m_replyHeaders.emplace_back(line.substr(0, colon), value);
    }

    void Finish(CURL* handle, CURLcode result)
    {
        const auto found = std::find_if(m_transfers.begin(), m_transfers.end(),
                                        [&](const auto& one) { return one->handle == handle; });
        const std::unique_ptr<Transfer> transfer = std::move(*found);
        m_transfers.erase(found);
        curl_multi_remove_handle(m_multi, handle);

        if (result != CURLE_OK) // the other kept connections may be as dead
            LeaveConnections();
        const std::shared_ptr<WebRequest>& request = transfer->request;
        long status = 0;
        curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
        std::string error;
        const std::string address = PublicAddress(request->m_options.address);
        if (!transfer->why.empty())
            error = fmt::format("{}: {}", address, transfer->why);
        else if (result == CURLE_OPERATION_TIMEDOUT)
            error = fmt::format("{}: no answer in time", address);
        else if (result != CURLE_OK)
            error = fmt::format("{}: {}", address, curl_easy_strerror(result));
        else if (status >= 400)
            error = fmt::format("{}: the server answered {}", address, status);

        if (transfer->file && error.empty() && !transfer->file->Commit(false))
            error = fmt::format("{}: {} can't be written", address, request->m_options.saveTo);
        transfer->file.reset(); // what isn't complete goes
        if (transfer->lacksRoom) {
            curl_off_t whole = -1, part = 0;
            curl_easy_getinfo(handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &whole);
            curl_easy_getinfo(handle, CURLINFO_SIZE_DOWNLOAD_T, &part);
            int64_t& size = m_tooLarge[request->m_options.saveTo];
            size = std::max({size, int64_t(whole), int64_t(part)});
        }
        curl_easy_cleanup(handle);
        curl_slist_free_all(transfer->headers);
        curl_mime_free(transfer->parts);

        const bool mayWorkLater = transfer->lacksRoom || (transfer->why.empty() && IsAboutConnection(result));
        MainThread::Post([request, status, mayWorkLater, error = std::move(error)] {
            request->m_busy.reset();
            request->m_status = int(status);
            request->m_mayWorkLater = mayWorkLater;
            request->m_error = request->m_aborted ? "given up" : error;
            request->m_done = true;
            const WebRequest::Callback callback = std::exchange(request->m_callback, nullptr);
            if (callback && !request->m_aborted)
                callback(*request);
        });
    }

    CURLM* m_multi = nullptr;
    std::thread m_thread;
    std::atomic<bool> m_stop{false};
    std::mutex m_lock;
    std::vector<std::shared_ptr<WebRequest>> m_new;
    std::vector<std::weak_ptr<WebRequest>> m_all;
    std::vector<std::unique_ptr<Transfer>> m_transfers; // the worker's own, as the rest
    std::map<std::string, int64_t> m_tooLarge;          // files that the disk had no room for, with their bytes
    Connections m_connections;                          // kept for further requests
    int64_t m_asked = 0;                                // the last time
};

WebRequest::WebRequest(WebOptions options) : m_options(std::move(options)), m_busy(std::make_unique<RealTimeWork>()) {}
WebRequest::~WebRequest() = default;

std::shared_ptr<WebRequest> WebRequest::Start(WebOptions options, Callback done)
{
    auto request = std::make_shared<WebRequest>(std::move(options));
    request->m_callback = std::move(done);
    WebWorker::The().Add(request);
    return request;
}

std::shared_ptr<WebRequest> WebRequest::Get(std::string_view address, double timeout, Callback done)
{
    WebOptions options;
    options.address = address;
    options.timeout = timeout;
    return Start(std::move(options), std::move(done));
}

std::shared_ptr<WebRequest> WebRequest::Post(std::string_view address, std::string_view body, double timeout,
                                             Callback done)
{
    WebOptions options;
    options.address = address;
    options.method = "POST";
    options.body = body;
    options.timeout = timeout;
    return Start(std::move(options), std::move(done));
}

void WebRequest::AbortAll()
{
    WebWorker::The().AbortAll();
}

void WebRequest::Abort()
{
    if (m_done || m_aborted.exchange(true))
        return;
    WebWorker::The().Wake();
}

std::string WebRequest::Header(std::string_view name) const
{
    for (const auto& [key, value] : m_replyHeaders)
        if (key.size() == name.size() && strncasecmp(key.data(), name.data(), key.size()) == 0)
            return value;
    return {};
}

float WebRequest::Progress() const
{
    if (Succeeded())
        return 1;
    const int64_t total = m_total;
    return total > 0 ? float(double(m_received) / double(total)) : 0;
}

} // namespace engine
