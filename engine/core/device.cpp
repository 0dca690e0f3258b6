#include "engine/core/device.h"

#include "common/json.h"
#include "engine/core/log.h"

#include <spawn.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <map>
#include <thread>
#include <vector>

extern char** environ;

namespace engine {
namespace {

struct ScreenState {
    glm::ivec2 size{1280, 720};
    glm::ivec2 displaySize{1280, 720};
    float dotsPerInch = 96;
};
ScreenState s_screen;

std::string FirstValue(const char* file, std::string_view key)
{
    std::ifstream in(file);
    for (std::string line; std::getline(in, line);)
        if (line.starts_with(key))
            if (const size_t colon = line.find(':'); colon != std::string::npos)
                return line.substr(std::min(line.find_first_not_of(" \t", colon + 1), line.size()));
    return {};
}

std::map<std::string, std::string, std::less<>>& Facts()
{
    static std::map<std::string, std::string, std::less<>> facts = [] {
        std::map<std::string, std::string, std::less<>> known;
        utsname names{};
        uname(&names);
        known["platform"] = "Android";
        known["model"] = names.machine;
        known["system"] = fmt::format("{} {}", names.sysname, names.release);
        known["processor"] = FirstValue("/proc/cpuinfo", "model name");
        known["processor_count"] = std::to_string(std::thread::hardware_concurrency());
        known["memory_mb"] = std::to_string(std::atoll(FirstValue("/proc/meminfo", "MemTotal").c_str()) / 1024);
        known["application_id"] = "halvric";
        known["version"] = "1.0.0";
        return known;
    }();
    return facts;
}

std::vector<std::string> s_commandLine;
std::string s_clipboard;
std::string s_package = "package";
std::string s_data = "data";
std::string s_temporary;

struct HostState {
    nlohmann::json answers = nlohmann::json::object();
    using Listener = std::function<void(std::string_view, std::string_view)>;
    std::vector<std::weak_ptr<Listener>> listeners;
};
HostState& TheHost()
{
    static HostState state;
    return state;
}

std::string WithoutSlash(std::string_view folder)
{
    while (folder.size() > 1 && folder.ends_with('/'))
        folder.remove_suffix(1);
    return std::string(folder);
}

} // namespace

glm::ivec2 Screen::Size()
{
    return s_screen.size;
}

glm::ivec2 Screen::DisplaySize()
{
    return s_screen.displaySize;
}

float Screen::DotsPerInch()
{
    return s_screen.dotsPerInch;
}

void Screen::SetSize(glm::ivec2 size)
{
    if (size.x > 0 && size.y > 0)
        s_screen.size = size;
}

void Screen::Report(glm::ivec2 size, glm::ivec2 displaySize, float dotsPerInch)
{
    s_screen = {size, displaySize, dotsPerInch};
}

const std::string& Device::Platform()
{
    return Facts()["platform"];
}

std::string Device::Fact(std::string_view name)
{
    const auto found = Facts().find(name);
    return found == Facts().end() ? std::string() : found->second;
}

void Device::SetFact(std::string_view name, std::string_view value)
{
    Facts()[std::string(name)] = value;
}

const std::vector<std::string>& Device::CommandLine()
{
    return s_commandLine;
}

void Device::SetCommandLine(std::vector<std::string> arguments)
{
    s_commandLine = std::move(arguments);
}

void Device::OpenWebAddress(std::string_view address)
{
    const bool isWeb = address.starts_with("http://") || address.starts_with("https://");
    const bool isPlain =
        std::none_of(address.begin(), address.end(), [](unsigned char c) { return c <= ' ' || c == 127; });
    if (!isWeb || !isPlain) {
        LogWarning("not opened, since it is no web address: {}", address);
        return;
    }
    LogInfo("opens in the browser: {}", address.substr(0, address.find('?')));
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY"))
        return;
    std::string program = "xdg-open", argument(address);
    char* arguments[] = {program.data(), argument.data(), nullptr};
    pid_t child = 0;
    if (posix_spawnp(&child, "xdg-open", nullptr, nullptr, arguments, environ) == 0)
        std::thread([child] { waitpid(child, nullptr, 0); }).detach();
}

std::string Device::Clipboard()
{
    return readClipboard ? readClipboard() : s_clipboard;
}

void Device::SetClipboard(std::string_view text)
{
    s_clipboard = text;
    if (writeClipboard)
        writeClipboard(s_clipboard);
}

const std::string& Folders::Package()
{
    return s_package;
}

const std::string& Folders::Data()
{
    return s_data;
}

const std::string& Folders::Temporary()
{
    return s_temporary;
}

void Folders::Set(std::string_view package, std::string_view data)
{
    s_package = WithoutSlash(package);
    s_data = WithoutSlash(data);
    s_temporary = s_data + "/temp";
    std::error_code failed;
    std::filesystem::create_directories(s_temporary, failed);
    if (failed)
        LogError("the data folder {} can't be {}: {}", s_data, std::filesystem::exists(s_data) ? "written to" : "made",
                 failed.message());
}

std::string Host::Call(std::string_view method, std::string_view /*argument*/)
{
    const nlohmann::json& answers = TheHost().answers;
    const auto found = answers.find(method);
    LogDebug("host: {}{}", method, found == answers.end() ? " (no answer)" : "");
    if (found == answers.end())
        return {};
    return found->is_string() ? found->get<std::string>() : found->dump();
}

std::shared_ptr<void> Host::OnCall(std::function<void(std::string_view, std::string_view)> listener)
{
    auto& listeners = TheHost().listeners;
    std::erase_if(listeners, [](const auto& one) { return one.expired(); });
    auto kept = std::make_shared<HostState::Listener>(std::move(listener));
    listeners.push_back(kept);
    return kept;
}

void Host::Tell(std::string_view method, std::string_view argument)
{
    const auto listeners = TheHost().listeners; // a listener may add or remove others
    for (const auto& one : listeners)
        if (const auto listener = one.lock())
            (*listener)(method, argument);
}

bool Host::LoadAnswers(const std::string& path)
{
    std::ifstream in(path);
    nlohmann::json answers = nlohmann::json::parse(in, nullptr, false);
    if (!answers.is_object()) {
        LogError("the host's answers in {} can't be read: they must be one JSON object", path);
        return false;
    }
    TheHost().answers = std::move(answers);
    return true;
}

} // namespace engine
