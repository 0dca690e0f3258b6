#include "engine/web/page_view.h"

#include "common/json.h"
#include "engine/core/device.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/web/request.h"

#include <cerrno>
#include <csignal>
#include <cstring>
#include <filesystem>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

extern char** environ;

namespace engine {
namespace {

// Nobody sees it: headless runs.
class WrittenPage final : public PageView {
public:
    explicit WrittenPage(Events events) : m_events(std::move(events))
    {
        m_frames = World::The().OnFrameStep(FrameStep::Input, [this] { Tell(); });
    }
    void Load(const std::string& address, const Headers&) override
    {
        LogInfo("page: {}", PublicAddress(address));
        m_loading = address;
    }
    void Run(const std::string& script) override { LogInfo("page runs {} bytes", script.size()); }
    void RunEverywhere(const std::string&) override {}
    void Place(glm::vec2, glm::vec2) override {}
    void Show(bool on) override { LogInfo("page {}", on ? "shown" : "hidden"); }
    void AllowCamera(bool) override {}

private:
    void Tell()
    {
        if (!std::exchange(m_isReady, true) && m_events.ready)
            m_events.ready();
        const std::string address = std::exchange(m_loading, {});
        if (address.empty())
            return;
        if (m_events.addressChanged)
            m_events.addressChanged(address);
        if (m_events.progress)
            m_events.progress(1);
    }

    Events m_events;
    World::Hook m_frames;
    std::string m_loading;
    bool m_isReady = false;
};

// Speaks with the program that shows the page: a JSON object in each line, both ways.
class WindowPage final : public PageView {
public:
    WindowPage(Events events, int socket, pid_t process)
        : m_events(std::move(events)), m_socket(socket), m_process(process)
    {
        m_frames = World::The().OnFrameStep(FrameStep::Input, [this] { Listen(); });
    }
    ~WindowPage() override
    {
        ::close(m_socket); // which ends it
        ::waitpid(m_process, nullptr, WNOHANG);
    }
    void Load(const std::string& address, const Headers& headers) override
    {
        Tell({{"do", "load"}, {"address", address}, {"headers", headers}});
    }
    void Run(const std::string& script) override { Tell({{"do", "run"}, {"script", script}}); }
    void RunEverywhere(const std::string& script) override { Tell({{"do", "everywhere"}, {"script", script}}); }
    void Place(glm::vec2 from, glm::vec2 to) override
    {
        const glm::ivec2 lower = Screen::toDesktop(from), upper = Screen::toDesktop(to);
        Tell({{"do", "place"},
              {"x", lower.x},
              {"y", upper.y},
              {"width", upper.x - lower.x},
              {"height", lower.y - upper.y}});
    }
    void Show(bool on) override { Tell({{"do", "show"}, {"on", on}}); }
    void AllowCamera(bool on) override { Tell({{"do", "camera"}, {"on", on}}); }
    bool IsOpen() const override { return m_isOpen; }

private:
    void Tell(const nlohmann::json& order)
    {
        const std::string line = order.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace) + "\n";
        for (size_t sent = 0; sent < line.size();) {
            const ssize_t count = ::send(m_socket, line.data() + sent, line.size() - sent, MSG_NOSIGNAL);
            if (count < 0 && errno != EINTR)
                return LogError("the web page's window is gone");
            sent += size_t(std::max<ssize_t>(count, 0));
        }
    }
    void Listen()
    {
        char bytes[4096];
        ssize_t count;
        while ((count = ::recv(m_socket, bytes, sizeof bytes, MSG_DONTWAIT)) > 0)
            m_heard.append(bytes, size_t(count));
        const bool isOpen = count < 0 && (errno == EAGAIN || errno == EINTR);
        for (size_t end; (end = m_heard.find('\n')) != m_heard.npos;) {
            const nlohmann::json event = nlohmann::json::parse(m_heard.substr(0, end), nullptr, false);
            m_heard.erase(0, end + 1);
            if (event.is_object())
                Hear(event);
        }
        m_isOpen = isOpen; // not before: whoever hears an event and finds the page closed deletes it
    }
    void Hear(const nlohmann::json& event)
    {
        const std::string what = event.value("event", "");
        const auto tell = [](const auto& call, const auto&... values) {
            if (call)
                call(values...);
        };
        if (what == "ready")
            tell(m_events.ready);
        else if (what == "address")
            tell(m_events.addressChanged, event.value("address", ""));
        else if (what == "progress")
            tell(m_events.progress, event.value("value", 0.f));
        else if (what == "failed")
            tell(m_events.failed);
        else if (what == "message")
            tell(m_events.message, event.value("type", ""), event.value("value", ""), event.value("from", ""));
    }

    Events m_events;
    World::Hook m_frames;
    int m_socket;
    pid_t m_process;
    bool m_isOpen = true;
    std::string m_heard;
};

} // namespace

std::unique_ptr<PageView> PageView::Open(Events events)
{
    if (make)
        return make(std::move(events));
    std::error_code failed;
    const std::string program =
        (std::filesystem::read_symlink("/proc/self/exe", failed).parent_path() / "page_window").string();
    int sockets[2];
    if (!Screen::toDesktop || !std::filesystem::exists(program, failed) ||
        ::socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, sockets) != 0)
        return std::make_unique<WrittenPage>(std::move(events));

    constexpr int kTheirs = 3; // the number under which the program finds its end
    posix_spawn_file_actions_t actions;
    ::posix_spawn_file_actions_init(&actions);
    ::posix_spawn_file_actions_adddup2(&actions, sockets[1], kTheirs);
    char name[] = "page_window";
    char* words[] = {name, nullptr};
    pid_t process = 0;
    const int error = ::posix_spawn(&process, program.c_str(), &actions, nullptr, words, environ);
    ::posix_spawn_file_actions_destroy(&actions);
    ::close(sockets[1]);
    if (error != 0) {
        ::close(sockets[0]);
        LogError("{} can't be started: {}", program, std::strerror(error));
        return std::make_unique<WrittenPage>(std::move(events));
    }
    return std::make_unique<WindowPage>(std::move(events), sockets[0], process);
}

} // namespace engine
