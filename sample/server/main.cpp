// Plays the servers that the client talks to:
//
//     sample_server game port=9001 load=10 script=world.txt game port=9002 delay=200 portal port=8080
//
// Each "game" begins one game server; `port=0` takes a free port, which the program prints. `echo=1` sends every
// message back, `shows=1` prints all messages. "portal" begins the portal's backend; `data=FOLDER` names its answers.
#include "common/file.h"
#include "sample/server/game_server.h"
#include "sample/server/portal_backend.h"

#include <fmt/format.h>

#include <atomic>
#include <csignal>
#include <cstdlib>

namespace {

std::atomic<bool> s_stop = false;

[[noreturn]] void Refuse(const std::string& why)
{
    fmt::print(
        stderr,
        "{}\nUse: sample_server game port=9001 [delay=MS] [load=N] [refusal=N] [script=FILE] [echo=1] [shows=1]\n"
        "     sample_server portal port=8080 [data=FOLDER]\n",
        why);
    std::exit(2);
}

} // namespace

int main(int count, char** words)
{
    struct Settings {
        sample::GameOptions options;
        sample::GameScript script;
    };
    struct Portal {
        uint16_t port = 0;
        std::string data = "sample/portal";
    };
    std::optional<Portal> portal;
    bool isPortal = false; // whose settings come
    std::vector<Settings> all;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        if (word == "game" || word == "portal") {
            isPortal = word == "portal";
            if (isPortal)
                portal.emplace();
            else
                all.emplace_back();
            continue;
        }
        const size_t sign = word.find('=');
        if ((all.empty() && !isPortal) || sign == word.npos)
            Refuse("'" + word + "' is no setting of a server");
        const std::string name = word.substr(0, sign), value = word.substr(sign + 1);
        const int number = std::atoi(value.c_str());
        if (isPortal) {
            if (name == "port")
                portal->port = uint16_t(number);
            else if (name == "data")
                portal->data = value;
            else
                Refuse("there is no setting '" + name + "'");
            continue;
        }
        sample::GameOptions& options = all.back().options;
        if (name == "port")
            options.port = uint16_t(number);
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
    if (all.empty() && !portal)
        Refuse("no server is asked for");

    std::signal(SIGTERM, [](int) { s_stop = true; });
    std::signal(SIGINT, [](int) { s_stop = true; });
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    try {
        std::vector<std::unique_ptr<sample::GameServer>> servers;
        for (Settings& settings : all) {
            servers.push_back(std::make_unique<sample::GameServer>(settings.options, std::move(settings.script)));
            fmt::print("game server on port {}\n", servers.back()->Port());
        }
        std::unique_ptr<sample::WebServer> web;
        if (portal) {
            web = std::make_unique<sample::WebServer>(portal->port);
            sample::ServePortal(*web, std::make_shared<sample::PortalBackend>(portal->data, web->Address()));
            fmt::print("portal backend on port {}\n", web->Port());
        }
        while (!s_stop && servers.empty())
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
        while (!s_stop)
            for (const auto& server : servers)
                server->Poll(int(10 / servers.size()));
        for (const auto& server : servers)
            server->Stop();
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
