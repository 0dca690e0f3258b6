// Plays the servers that the client and the portal talk to:
//
//     sample_server keys=ciphers.cfg game port=9001 load=10 script=world.txt
//         web port=8090 rules=web.rules gateway port=9101 portal port=8080 rules=publisher.rules time port=9200
//
// Each of the words "game", "web", "gateway", "cloud" and "portal" begins one server; its settings follow. "time" is
// where clients with counted frames tell them, so that all servers count with them; it stands still until `clients`
// have come. `port=0` takes a free port, which the program prints. A game server with `echo=1` sends every message
// back, with `shows=1` it prints them all. A web server may have several files of rules. A portal's backend reads its
// answers from `data` and keeps what people do in the file `world`; a game server that is given the same file knows
// their accounts. Before the first server stand the settings of all: `keys` lets the game servers read server forms,
// `tables` names the folder of the world's tables (without them nobody owns anything there), `maps` behind it the
// client's data folder, from which the server knows where one can't walk. `kept` is the file in which the game servers
// remember their people, and `seed` fixes what comes by chance. A game server's `day` lasts so many milliseconds.
#include "common/cipher_keys.h"
#include "common/file.h"
#include "engine/core/random.h"
#include "game/data/quest_template.h"
#include "game/data/table_lists.h"
#include "game/util/tables/idata_pool.h"
#include "sample/hunts.h"
#include "sample/server/cloud_device.h"
#include "sample/server/game_server.h"
#include "sample/server/grounds.h"
#include "sample/server/launcher_service.h"
#include "sample/server/listener.h"
#include "sample/server/payments.h"
#include "sample/server/portal_backend.h"
#include "sample/server/treasure_house_web.h"
#include "sample/server/voice_service.h"
#include "sample/server/web_server.h"
#include "sample/server/world_time.h"

#include <fmt/format.h>

#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <thread>

namespace {

constexpr const char* kUsage = "Use: sample_server [keys=FILE] [kept=FILE] [tables=FOLDER [maps=FOLDER]] [seed=N]\n"
                               "    game port=9001 [delay=MS] [uneven=MS] [load=N] [refusal=N] [seats=N] [crowd=N] "
                               "[script=FILE] [echo=1] [shows=1]\n"
                               "        [day=MS] [names=1] [world=FILE]\n"
                               "    web port=8090 rules=FILE ...\n"
                               "    gateway port=9101\n"
                               "    cloud port=9201 settings=FILE\n"
                               "    portal port=8080 [data=FOLDER] [world=FILE] [rules=FILE ...]\n"
                               "    time port=9200 [clients=N]\n";

std::atomic<bool> s_stop = false;

struct Setting {
    std::string name, value;
};

struct Order {
    std::string kind;
    std::vector<Setting> settings;
};

[[noreturn]] void Refuse(const std::string& why)
{
    throw std::invalid_argument(why);
}

std::string Contents(const std::string& file)
{
    if (auto text = common::ReadFile(file))
        return std::move(*text);
    Refuse(file + " can't be read");
}

std::string s_texts; // the file of the game's texts

void LoadTables(const std::string& folder)
{
    s_texts = folder + "/../Setting/MultiLanguages.xml";
    if (!std::filesystem::is_directory(folder))
        Refuse(folder + " is no folder of tables");
    for (IDataPool* const table : DBDataPoolsInfo::GetDataPools())
        if (const std::string file = folder + "/" + std::filesystem::path(table->Path()).filename().string();
            std::filesystem::exists(file))
            if (const std::string error = table->FromFile(file); !error.empty())
                Refuse(file + ": " + error);
    // The quests name what stands in the tables.
    const std::filesystem::path quests = std::filesystem::path(folder) / "../../tasks";
    if (std::filesystem::is_directory(quests))
        for (const auto& file : std::filesystem::directory_iterator(quests))
            QuestTemplate::Instance().Parse(file.path().filename(), sample::WithPlacesOfHunts(Contents(file.path())));
}

// Said before the worlds are loaded, which takes a while.
void RefuseTakenPorts(int count, char** words)
{
    for (int i = 1; i < count; ++i)
        if (const std::string word = words[i]; word.starts_with("port="))
            try {
                sample::Listener("", uint16_t(std::atoi(word.c_str() + 5)));
            } catch (const std::runtime_error&) {
                throw std::runtime_error("another program has port " + word.substr(5) + "; `ss -ltnp` names it");
            }
}

// Before the first server stand the settings of all; `kept` gets the file that is named there.
std::vector<Order> ReadOrders(int count, char** words, std::string& kept)
{
    std::vector<Order> orders;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        const size_t sign = word.find('=');
        if (sign == word.npos)
            orders.push_back({word, {}});
        else if (!orders.empty())
            orders.back().settings.push_back({word.substr(0, sign), word.substr(sign + 1)});
        else if (word.starts_with("kept="))
            kept = word.substr(5);
        else if (word.starts_with("tables="))
            LoadTables(word.substr(7));
        else if (word.starts_with("seed="))
            engine::Random::Seed(uint32_t(std::atoi(word.c_str() + 5)));
        else if (word.starts_with("maps=")) {
            if (const std::string error = sample::Grounds::Load(word.substr(5)); !error.empty())
                Refuse(error);
        } else if (!word.starts_with("keys="))
            Refuse("'" + word + "' is no setting of a server");
        else if (const std::string error = common::CipherKeys::Load(word.substr(5)); !error.empty())
            Refuse(error);
    }
    if (orders.empty())
        Refuse("no server is asked for");
    return orders;
}

class Servers {
public:
    explicit Servers(const std::string& kept) : m_kept(std::make_shared<sample::KeptRecords>(kept)) {}

    void Start(const Order& order)
    {
        if (order.kind == "game")
            StartGame(order);
        else if (order.kind == "web")
            StartWeb(order);
        else if (order.kind == "gateway")
            StartGateway(order);
        else if (order.kind == "cloud")
            StartCloud(order);
        else if (order.kind == "portal")
            StartPortal(order);
        else if (order.kind == "time")
            StartTime(order);
        else
            Refuse("there is no server '" + order.kind + "'");
    }

    // Web servers have threads of their own.
    void Run()
    {
        while (!s_stop) {
            const bool isCounted = m_time && m_time->IsCounted();
            const bool goesOn = m_time && m_time->Wait(isCounted ? 5 : 0);
            for (const auto& game : m_games)
                game->Poll(isCounted || goesOn ? 0 : int(10 / m_games.size()));
            for (const auto& gateway : m_gateways)
                gateway->Poll();
            for (const auto& device : m_devices)
                device->Poll();
            if (goesOn)
                m_time->Answer();
            else if (m_games.empty())
                std::this_thread::sleep_for(std::chrono::milliseconds(m_gateways.empty() ? 50 : 5));
        }
        for (const auto& game : m_games)
            game->Stop();
    }

private:
    void StartGame(const Order& order)
    {
        sample::GameOptions options;
        sample::GameScript script;
        for (const auto& [name, value] : order.settings) {
            const int number = std::atoi(value.c_str());
            if (name == "port")
                options.port = uint16_t(number);
            else if (name == "delay")
                options.delay = number;
            else if (name == "uneven")
                options.uneven = number;
            else if (name == "load")
                options.load = number;
            else if (name == "refusal")
                options.refusal = uint32_t(number);
            else if (name == "seats")
                options.seats = number;
            else if (name == "crowd")
                options.crowd = number;
            else if (name == "day")
                options.day = std::max(number, 1);
            else if (name == "echo")
                options.echo = number;
            else if (name == "names")
                options.names = number != 0;
            else if (name == "shows")
                options.shows = number;
            else if (name == "world")
                m_kept->Join(std::make_shared<sample::WorldStore>(value));
            else if (name != "script")
                Refuse("a game server has no setting '" + name + "'");
            else if (const std::string error = script.Load(Contents(value)); !error.empty())
                Refuse(value + ", " + error);
        }
        m_games.push_back(std::make_unique<sample::GameServer>(options, std::move(script), m_kept));
        fmt::print("game server on port {}\n", m_games.back()->Port());
    }

    void StartWeb(const Order& order)
    {
        uint16_t port = 0;
        for (const auto& [name, value] : order.settings)
            if (name == "port")
                port = uint16_t(std::atoi(value.c_str()));
            else if (name != "rules")
                Refuse("a web server has no setting '" + name + "'");
        m_webs.push_back(std::make_unique<sample::WebServer>(port));
        sample::ServeReports(*m_webs.back());
        sample::RealNames::Serve(*m_webs.back());
        sample::ServeLoginPage(*m_webs.back(), m_kept->World());
        sample::ServeTreasureHouse(*m_webs.back());
        sample::ServeLauncher(*m_webs.back(), m_games.empty() ? 9001 : m_games.front()->Port(), s_texts);
        AddRules(order);
        sample::ServeVoice(*m_webs.back(), "/voice/");
        fmt::print("web server on port {}\n", m_webs.back()->Port());
    }

    // To the web server that was made last.
    void AddRules(const Order& order)
    {
        for (const auto& [name, value] : order.settings)
            if (name == "rules") {
                const std::string folder = std::filesystem::absolute(value).parent_path();
                if (const std::string error = m_webs.back()->AddRules(Contents(value), folder); !error.empty())
                    Refuse(value + ", " + error);
            }
    }

    void StartGateway(const Order& order)
    {
        uint16_t port = 0;
        for (const auto& [name, value] : order.settings)
            if (name == "port")
                port = uint16_t(std::atoi(value.c_str()));
            else
                Refuse("a gateway has no setting '" + name + "'");
        const std::string shop = m_webs.empty() ? "http://127.0.0.1:8090" : m_webs.front()->Address();
        m_gateways.push_back(std::make_unique<sample::PayGateway>(port, shop, m_kept));
        fmt::print("gateway on port {}\n", m_gateways.back()->Port());
    }

    void StartTime(const Order& order)
    {
        uint16_t port = 0;
        int clients = 1;
        for (const auto& [name, value] : order.settings)
            if (name == "port")
                port = uint16_t(std::atoi(value.c_str()));
            else if (name == "clients")
                clients = std::atoi(value.c_str());
            else
                Refuse("the time has no setting '" + name + "'");
        m_time = std::make_unique<sample::WorldTime>(port, clients);
        fmt::print("time on port {}\n", m_time->Port());
    }

    // Phones hand their role over at the web server that was made last.
    void StartCloud(const Order& order)
    {
        uint16_t port = 0;
        std::string settings = "cloud_settings.json";
        for (const auto& [name, value] : order.settings)
            if (name == "port")
                port = uint16_t(std::atoi(value.c_str()));
            else if (name == "settings")
                settings = value;
            else
                Refuse("a cloud device has no setting '" + name + "'");
        if (m_webs.empty())
            Refuse("a cloud device needs a web server before it");
        sample::ServeCloudPlay(*m_webs.back(), settings);
        m_devices.push_back(std::make_unique<sample::CloudController>(port));
        fmt::print("cloud device on port {}\n", m_devices.back()->Port());
    }

    void StartPortal(const Order& order)
    {
        uint16_t port = 0;
        std::string data = "sample/portal";
        std::string world;
        for (const auto& [name, value] : order.settings)
            if (name == "port")
                port = uint16_t(std::atoi(value.c_str()));
            else if (name == "data")
                data = value;
            else if (name == "world")
                world = value;
            else if (name != "rules")
                Refuse("a portal's backend has no setting '" + name + "'");
        m_webs.push_back(std::make_unique<sample::WebServer>(port));
        sample::WebServer& web = *m_webs.back();
        const auto backend = std::make_shared<sample::PortalBackend>(data, web.Address());
        backend->KeepWorld(world);
        sample::ServePortal(web, backend);
        web.AddRules("files / pages", std::filesystem::absolute(data));
        AddRules(order);
        fmt::print("portal backend on port {}\n", web.Port());
    }

    std::shared_ptr<sample::KeptRecords> m_kept;
    std::vector<std::unique_ptr<sample::GameServer>> m_games;
    std::vector<std::unique_ptr<sample::WebServer>> m_webs;
    std::vector<std::unique_ptr<sample::PayGateway>> m_gateways;
    std::unique_ptr<sample::WorldTime> m_time;
    std::vector<std::unique_ptr<sample::CloudController>> m_devices;
};

} // namespace

int main(int count, char** words)
{
    std::signal(SIGTERM, [](int) { s_stop = true; });
    std::signal(SIGINT, [](int) { s_stop = true; });
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    try {
        RefuseTakenPorts(count, words);
        std::string kept;
        const std::vector<Order> orders = ReadOrders(count, words, kept);
        Servers servers(kept);
        for (const Order& order : orders)
            servers.Start(order);
        servers.Run();
    } catch (const std::invalid_argument& error) {
        fmt::print(stderr, "{}\n{}", error.what(), kUsage);
        return 2;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
