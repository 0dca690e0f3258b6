// Plays the servers that the client talks to:
//
//     sample_server game port=9001 load=10 script=world.txt game port=9002 delay=200 web port=8090 rules=web.rules
//
// Each "game" begins one game server; `port=0` takes a free port, which the program prints. `echo=1` sends every
// message back, `shows=1` prints all messages. Each "web" begins a web server, which may have several files of rules.
#include "common/file.h"
#include "sample/server/game_server.h"
#include "sample/server/web_server.h"

#include <fmt/format.h>

#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <thread>

namespace {

std::atomic<bool> s_stop = false;

[[noreturn]] void Refuse(const std::string& why)
{
    fmt::print(
        stderr,
        "{}\nUse: sample_server game port=9001 [delay=MS] [load=N] [refusal=N] [script=FILE] [echo=1] [shows=1]\n"
        "                   web port=8090 rules=FILE ...\n",
        why);
    std::exit(2);
}

} // namespace

int main(int count, char** words)
{
    struct Settings {
        bool isWeb;
        std::vector<std::string> rules;
        sample::GameOptions options;
        sample::GameScript script;
    };
    std::vector<Settings> all;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        if (word == "game" || word == "web") {
            all.emplace_back().isWeb = word == "web";
            continue;
        }
        const size_t sign = word.find('=');
        if (all.empty() || sign == word.npos)
            Refuse("'" + word + "' is no setting of a server");
        const std::string name = word.substr(0, sign), value = word.substr(sign + 1);
        const int number = std::atoi(value.c_str());
        sample::GameOptions& options = all.back().options;
        if (name == "port")
            options.port = uint16_t(number);
        else if (all.back().isWeb && name == "rules")
            all.back().rules.push_back(value);
        else if (all.back().isWeb)
            Refuse("'" + word + "' is no setting of a web server");
        else if (name == "delay")
            options.delay = number;
        else if (name == "load")
            options.load = number;
        else if (name == "refusal")
            options.refusal = uint32_t(number);
        else if (name == "echo")
            options.echo = number;
        else if (name == "shows")
            options.shows = number;
        else if (name != "script")
            Refuse("there is no setting '" + name + "'");
        else if (const auto text = common::ReadFile(value); !text)
            Refuse("the script " + value + " can't be read");
        else if (const std::string error = all.back().script.Load(*text); !error.empty())
            Refuse(value + ", " + error);
    }
    if (all.empty())
        Refuse("no server is asked for");

    std::signal(SIGTERM, [](int) { s_stop = true; });
    std::signal(SIGINT, [](int) { s_stop = true; });
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    try {
        std::vector<std::unique_ptr<sample::GameServer>> servers;
        std::vector<std::unique_ptr<sample::WebServer>> webServers;
        for (Settings& settings : all) {
            if (!settings.isWeb) {
                servers.push_back(std::make_unique<sample::GameServer>(settings.options, std::move(settings.script)));
                fmt::print("game server on port {}\n", servers.back()->Port());
                continue;
            }
            webServers.push_back(std::make_unique<sample::WebServer>(settings.options.port));
            for (const std::string& file : settings.rules) {
                const std::optional<std::string> rules = common::ReadFile(file);
                const std::string folder = std::filesystem::absolute(file).parent_path();
                if (!rules)
                    Refuse("the rules " + file + " can't be read");
                if (const std::string error = webServers.back()->AddRules(*rules, folder); !error.empty())
                    Refuse(file + ", " + error);
            }
            fmt::print("web server on port {}\n", webServers.back()->Port());
        }
        while (!s_stop) {
            for (const auto& server : servers)
                server->Poll(int(10 / servers.size()));
            if (servers.empty())
                std::this_thread::sleep_for(std::chrono::milliseconds(50));
        }
        for (const auto& server : servers)
            server->Stop();
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
