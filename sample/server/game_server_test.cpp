// The client's connection against the sample server, which runs as a process of its own.
#include "sample/server/game_server.h"

#include "common/base64.h"
#include "common/cipher_keys.h"
#include "common/digest.h"
#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/shared_time.h"
#include "engine/core/world.h"
#include "engine/web/request.h"
#include "game/base/timer_manager.h"
#include "game/framework/message_module.h"
#include "game/handlers/refusal_handlers.h"
#include "game/handlers/session_handlers.h"
#include "game/login/register.h"
#include "game/lua/lua_manager.h"
#include "game/lua/lua_state.h"
#include "game/net/net_module.h"
#include "game/net/network_utility.h"
#include "game/net/submit_form.h"
#include "game/protocol/chat_messages.h"
#include "game/protocol/combat_messages.h"
#include "game/protocol/dialog_messages.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/family_messages.h"
#include "game/protocol/form_messages.h"
#include "game/protocol/frame.h"
#include "game/protocol/friend_messages.h"
#include "game/protocol/game_codes.h"
#include "game/protocol/global_messages.h"
#include "game/protocol/handlers.h"
#include "game/protocol/item_messages.h"
#include "game/protocol/login_digest.h"
#include "game/protocol/login_messages.h"
#include "game/protocol/map_messages.h"
#include "game/protocol/market_messages.h"
#include "game/protocol/notice_messages.h"
#include "game/protocol/protocol_tools.h"
#include "game/protocol/quest_messages.h"
#include "game/protocol/ranking_messages.h"
#include "game/protocol/registry.h"
#include "game/protocol/role_messages.h"
#include "game/protocol/room_messages.h"
#include "game/protocol/script_messages.h"
#include "game/protocol/servant_messages.h"
#include "game/protocol/session_messages.h"
#include "game/protocol/shop_messages.h"
#include "game/protocol/skill_messages.h"
#include "game/protocol/team_messages.h"
#include "game/protocol/trade_messages.h"
#include "game/protocol/tunnel.h"
#include "game/session/game_status.h"
#include "sample/server/accounts.h"
#include "sample/server/attacks.h"
#include "sample/server/database.h"
#include "sample/server/market_scene.h"
#include "sample/server/portal_accounts.h"
#include "sample/server/register_service.h"

#include "ClientGS.pb.h"

#include <gtest/gtest.h>

#include <array>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <map>
#include <set>
#include <spawn.h>
#include <sys/wait.h>
#include <tuple>
#include <unistd.h>

using namespace protocol;

namespace {

// sample_server with some words; one port for each "game".
class Server {
public:
    explicit Server(std::vector<std::string> words, std::string_view script = {})
    {
        if (!script.empty()) {
            m_script = std::filesystem::temp_directory_path() / fmt::format("world-{}.txt", ::getpid());
            std::ofstream(m_script) << script;
            words.push_back("script=" + m_script.string());
        }
        words.insert(words.begin(), fmt::format("seed={}", engine::Random::Int(0, 9999)));
        const std::string program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("sample_server");
        std::vector<char*> arguments{const_cast<char*>(program.c_str())};
        for (std::string& word : words)
            arguments.push_back(word.data());
        arguments.push_back(nullptr);
        int pipe[2];
        EXPECT_EQ(::pipe(pipe), 0);
        posix_spawn_file_actions_t actions;
        ::posix_spawn_file_actions_init(&actions);
        ::posix_spawn_file_actions_adddup2(&actions, pipe[1], 1);
        ::posix_spawn_file_actions_addclose(&actions, pipe[0]);
        EXPECT_EQ(::posix_spawn(&m_process, program.c_str(), &actions, nullptr, arguments.data(), environ), 0);
        ::posix_spawn_file_actions_destroy(&actions);
        ::close(pipe[1]);
        m_output = ::fdopen(pipe[0], "r");
        char line[200];
        while (ports.size() < size_t(std::count(words.begin(), words.end(), "game")) &&
               std::fgets(line, sizeof line, m_output)) {
            int port = 0;
            if (std::sscanf(line, "game server on port %d", &port) == 1)
                ports.push_back(std::to_string(port));
            else if (std::sscanf(line, "time on port %d", &port) == 1)
                time = "127.0.0.1:" + std::to_string(port);
        }
    }
    ~Server()
    {
        End(SIGTERM);
        std::fclose(m_output);
        std::error_code ignored;
        std::filesystem::remove(m_script, ignored);
    }
    void End(int signal)
    {
        if (m_process > 0 && ::kill(m_process, signal) == 0)
            ::waitpid(m_process, nullptr, 0);
        m_process = 0;
    }

    std::vector<std::string> ports;
    std::string time; // where it counts frames

private:
    pid_t m_process = 0;
    std::FILE* m_output = nullptr;
    std::filesystem::path m_script;
};

class Player;

// Frames of 5 ms that also take their time while a connection is open.
class ClientTest : public testing::Test {
protected:
    ClientTest()
    {
        engine::Clock::SetStep(5);
        const std::string folder = (std::filesystem::temp_directory_path() / fmt::format("client-{}", ::getpid()));
        engine::Folders::Set(folder + "/package", folder + "/data");
        Framework::Instance().OnInitialization();
        engine::World::The().Host().StartRoutine(Framework::Instance().OnCreate());
        Frame();
        for (const auto& [id, name] :
             {std::pair{FM::Connected, "connected"}, {FM::Disconnected, "disconnected"}, {FM::NoNet, "no net"}})
            Modules::Message()->Register(
                id, [this, name = std::string(name)](const BaseMessage&) { events.push_back(name); });
    }
    ~ClientTest() override
    {
        Framework::Instance().Release();
        Handlers::Clear();
        engine::World::End();
        std::error_code ignored;
        std::filesystem::remove_all(std::filesystem::path(engine::Folders::Data()).parent_path(), ignored);
    }

    static void Frame()
    {
        engine::World::The().Frame();
        TimerManager::Instance().RDSetTickCount();
        Framework::Instance().Update();
    }
    // Runs frames until it is so; false after `milliseconds`.
    template <class Condition>
    static bool Wait(Condition condition, int milliseconds = 5000)
    {
        for (const uint64_t start = engine::Clock::Milliseconds(); !condition();) {
            if (engine::Clock::Milliseconds() - start > uint64_t(milliseconds))
                return false;
            Frame();
        }
        return true;
    }
    bool HasEvent(std::string_view name) const { return std::find(events.begin(), events.end(), name) != events.end(); }

    // Connects and waits for the random key.
    bool Greet(const Server& server)
    {
        randomKey.clear();
        Handlers::Clear();
        Handlers::On<RandKeyNtf>([this](RandKeyNtf& ntf) { randomKey.assign(ntf.code.begin(), ntf.code.end()); });
        return Modules::Net()->Connect("127.0.0.1", std::stoi(server.ports[0])) &&
               Wait([&] { return !randomKey.empty(); });
    }
    // Sends a message and waits for the answer of that type.
    template <Declared Answer, Declared Request>
    Answer Ask(Request request)
    {
        auto answer = std::make_shared<std::optional<Answer>>();
        Handlers::On<Answer>([answer](Answer& message) { *answer = message; });
        SetCounts(request);
        EXPECT_TRUE(Modules::Net()->Send(request));
        EXPECT_TRUE(Wait([&] { return answer->has_value(); })) << Answer::kLayout.name << " is missing";
        return answer->value_or(Answer());
    }
    LoginAck LogIn(const std::string& account, const std::string& password)
    {
        LoginReq login;
        login.UserName = account;
        const std::string digest = LoginDigest(InnerLoginDigest(account, password), randomKey);
        login.password.assign(digest.begin(), digest.end());
        return Ask<LoginAck>(login);
    }

    // With charms, and potions one by one.
    static void FillBag(Player& player);

    std::vector<std::string> events;
    std::string randomKey;
};

// One frame there, one back.
struct Exchange final : SocketEvents {
    void OnEstablish(SocketSession session) override
    {
        isOpen = true;
        Sockets::Instance().Send(session, GetHandshakePkg(1, 0));
    }
    void OnRecv(SocketSession, Bytes frame) override { reply.emplace_back(frame.begin(), frame.end()); }
    void OnError(SocketSession, int) override {}
    void OnTerminate(SocketSession) override {}
    bool isOpen = false;
    std::vector<std::vector<u8>> reply;
};

// What is on a player's map, as the server has told him: creatures, players, their companions, and things that lie
// there.
class View {
public:
    struct Seen {
        int x = 0, y = 0, dir = 0;
        i64 hp = 0, mostHp = 0, level = 0, speed = 0, title = 0;
        std::array<u16, 4> look{}; // hair, clothes, weapon, mount
        int stall = stall_state_null;
        std::string stallName, family;
        std::set<u16> marks;
        bool operator==(const Seen&) const = default;
        void Go(int toX, int toY)
        {
            if (toX != x || toY != y) // he turns on the way
                dir = Direction8::GetServerDirection({x, y}, {toX, toY});
            x = toX, y = toY;
        }
    };
    std::string map;
    std::map<u64, Seen> all;

    void Take(const AnyMessage& message)
    {
        const auto marksOf = [](const std::vector<BUFF_INFO>& buffs) {
            std::set<u16> marks;
            for (const BUFF_INFO& buff : buffs)
                marks.insert(buff.id);
            return marks;
        };
        if (const auto* const entered = message.As<EnterMapNtf>()) {
            map = entered->logic;
            all.clear();
        } else if (const auto* const player = message.As<PlayerAppearNtf64>()) {
            all[player->player_guid] = {.x = player->dst_x,
                                        .y = player->dst_y,
                                        .dir = player->dir,
                                        .hp = player->hp,
                                        .mostHp = player->max_hp,
                                        .level = player->level,
                                        .speed = player->move_speed,
                                        .title = player->title,
                                        .look = {player->hair, player->body, player->weapon, player->mount},
                                        .stall = player->stall,
                                        .stallName = player->stall == stall_state_ok ? player->stall_name : "",
                                        .family = player->family_name,
                                        .marks = marksOf(player->buffs)};
        } else if (const auto* const creature = message.As<MonsterAppearNtf64Mobile>()) {
            all[creature->monster_guid] = {.x = creature->dst_x,
                                           .y = creature->dst_y,
                                           .dir = creature->dir,
                                           .hp = creature->cur_hp,
                                           .mostHp = creature->max_hp,
                                           .marks = marksOf(creature->buffs)};
        } else if (const auto* const thing = message.As<ItemAppearNtf5>()) {
            all[thing->item_guid] = {.x = thing->dst_x, .y = thing->dst_y};
        } else if (const auto* const gone = message.As<ObjDisappearNtf>()) {
            all.erase(gone->obj_guid);
        } else if (const auto* const step = message.As<MoveNtf>()) {
            Change(step->guid, [&](Seen& one) { one.Go(step->dst_x, step->dst_y); });
        } else if (const auto* const turn = message.As<TurnNtf>()) {
            Change(turn->guid, [&](Seen& one) { one.dir = turn->dir; });
        } else if (const auto* const hit = message.As<AttrShowNtfEx64>()) {
            Change(hit->target, [&](Seen& one) { one.hp = hit->target_hp; });
        } else if (const auto* const wound = message.As<AttrShowNtf64>()) {
            Change(wound->target, [&](Seen& one) { one.hp = wound->target_hp; });
        } else if (const auto* const look = message.As<RoleAppNtf2>()) {
            Change(look->player_guid,
                   [&](Seen& one) { one.look = {look->hair, look->body, look->weapon, look->mount}; });
        } else if (const auto* const family = message.As<PlayerFamilyChangeNtf>()) {
            Change(family->player_guid, [&](Seen& one) { one.family = family->family_name; });
        } else if (const auto* const opened = message.As<TradeStallNtf>()) {
            Change(opened->player_guid, [&](Seen& one) {
                one.stall = stall_state_ok;
                one.stallName = opened->stall_name;
            });
        } else if (const auto* const ready = message.As<TradeStallReadyNtf>()) {
            Change(ready->player_guid, [](Seen& one) { one.stall = stall_state_ready, one.stallName.clear(); });
        } else if (const auto* const closed = message.As<TradeStallCloseNtf>()) {
            Change(closed->player_guid, [](Seen& one) { one.stall = stall_state_null, one.stallName.clear(); });
        } else if (const auto* const marked = message.As<BuffAddAck>()) {
            Change(marked->role_guid, [&](Seen& one) { one.marks.merge(marksOf(marked->info)); });
        } else if (const auto* const ended = message.As<BuffDestroyAck>()) {
            Change(ended->role_guid, [&](Seen& one) { one.marks.erase(ended->id); });
        } else if (const auto* const values = message.As<RoleAttrNtf64>()) {
            TakeValues(*values);
        } else if (const auto* const smallValues = message.As<RoleAttrNtf>()) {
            TakeValues(*smallValues);
        }
    }

    // Who looks different there; empty when both see the same.
    std::vector<u64> Differences(const View& other) const
    {
        std::vector<u64> found;
        for (const auto& [one, others] : {std::pair(this, &other), {&other, this}})
            for (const auto& [guid, seen] : one->all)
                if (const auto same = others->all.find(guid); same == others->all.end() || same->second != seen)
                    found.push_back(guid);
        return found;
    }

private:
    template <Declared T>
    void TakeValues(const T& values)
    {
        Change(values.role_guid, [&](Seen& one) {
            for (size_t i = 0; i < values.attr_name.size(); ++i)
                for (const auto& [name, value] : {std::pair(role_hp, &one.hp),
                                                  {role_max_hp, &one.mostHp},
                                                  {role_level, &one.level},
                                                  {role_move_speed, &one.speed},
                                                  {role_title, &one.title}})
                    if (values.attr_name[i] == name)
                        *value = values.attr_value[i];
        });
    }
    template <class Deed>
    void Change(u64 guid, Deed deed)
    {
        if (const auto one = all.find(guid); one != all.end())
            deed(one->second);
    }
};

// A player without a game: what he owns is what the server says.
class Player final : public SocketEvents {
public:
    Player(const Server& server, std::string account, u64 role, size_t port = 0)
        : m_account(std::move(account)), m_role(role)
    {
        m_session = Sockets::Instance().Connect("127.0.0.1", std::stoi(server.ports.at(port)), *this);
    }
    ~Player() { Leave(); }

    bool IsInWorld() const { return m_gold >= 0; }
    u64 Role() const { return m_role; }
    i64 Gold() const { return m_gold; }
    // The number of his first thing of that kind; 0 when he has none.
    u64 Thing(u16 kind) const
    {
        const auto found = std::ranges::find_if(m_things, [=](const auto& one) { return one.second.kind == kind; });
        return found == m_things.end() ? 0 : found->first;
    }
    // Of his role, as he was told last.
    i64 Value(role_attr name) const
    {
        const auto found = m_values.find(name);
        return found == m_values.end() ? 0 : found->second;
    }
    // How many he has of each kind, wherever they lie.
    std::map<u16, int> Things() const
    {
        std::map<u16, int> counts;
        for (const auto& [guid, stack] : m_things)
            counts[stack.kind] += stack.amount;
        return counts;
    }
    // The last message of that type, which is forgotten by this.
    template <Declared T>
    std::optional<T> Heard()
    {
        const auto message = m_heard.extract(&T::kLayout);
        return message ? std::optional(*message.mapped().template As<T>()) : std::nullopt;
    }

    template <Declared T>
    void Say(T message)
    {
        SetCounts(message);
        Buffer frame;
        EXPECT_TRUE(AppendFrame(message, frame));
        Sockets::Instance().Send(m_session, frame);
    }
    void Send(Bytes frame) { Sockets::Instance().Send(m_session, frame); }
    void Leave() { Sockets::Instance().Disconnect(std::exchange(m_session, 0)); }
    // Goes on where his line was cut.
    void Return(const Server& server)
    {
        m_isGreeted = false;
        m_session = Sockets::Instance().Connect("127.0.0.1", std::stoi(server.ports.at(0)), *this);
    }
    const View& Sees() const { return m_view; }

private:
    void OnEstablish(SocketSession session) override { Sockets::Instance().Send(session, GetHandshakePkg(1, 0)); }
    void OnRecv(SocketSession, Bytes frame) override
    {
        if (!std::exchange(m_isGreeted, true)) {
            if (m_user)
                return Say(ReLoginReq{m_user, m_key});
            LoginReq login;
            login.UserName = m_account;
            return Say(login);
        }
        const FrameHeader header = FrameHeader::Of(frame.data());
        const Layout* const layout = Registry::Find(header.module, header.protocol);
        AnyMessage message(*layout);
        ASSERT_TRUE(Decode(*layout, message.Get(), frame.subspan(sizeof header)));
        if (const auto* const key = message.As<RandKeyNtf>(); key && !m_user) {
            m_key.assign(key->code.begin(), key->code.end());
        } else if (message.As<ReLoginAck>()) {
            Say(ReloginRefreshReq());
        } else if (const auto* const login = message.As<LoginAck>()) {
            m_user = login->dbobjid;
            EnterGSReqEx enter;
            enter.roleguid = m_role;
            Say(enter);
        } else if (const auto* const values = message.As<RoleAttrExtNtf>()) {
            for (size_t i = 0; i < values->attr_name.size(); ++i)
                if (values->attr_name[i] == role_gold)
                    m_gold = values->attr_value[i];
        } else if (const auto* const own = message.As<RoleAttrNtf64>(); own && own->role_guid == m_role) {
            for (size_t i = 0; i < own->attr_name.size(); ++i)
                m_values[own->attr_name[i]] = own->attr_value[i];
        } else if (const auto* const thing = message.As<ItemAddAck64>()) {
            m_things[thing->info.guid] = {thing->info.id, thing->info.amount};
        } else if (const auto* const gone = message.As<ItemDestroyAck>()) {
            m_things.erase(gone->item_guid);
        } else if (const auto* const change = message.As<ItemAttrNtf>();
                   change && change->attr_name == item_att_amount) {
            m_things[change->item_guid].amount = change->attr_value;
        }
        m_view.Take(message);
        if (const auto* const step = message.As<MoveAck>()) // his own
            m_view.all[m_role].Go(step->dst_x, step->dst_y);
        else if (const auto* const turn = message.As<TurnAck>())
            m_view.all[m_role].dir = turn->dir;
        m_heard.insert_or_assign(layout, std::move(message));
    }
    void OnError(SocketSession, int) override {}
    void OnTerminate(SocketSession) override {}

    std::string m_account;
    u64 m_role;
    SocketSession m_session = 0;
    bool m_isGreeted = false;
    u32 m_user = 0; // 0 before the login
    std::string m_key;
    View m_view;
    i64 m_gold = -1;
    std::map<int, i64> m_values;
    struct Stack {
        u16 kind = 0;
        int amount = 0;
    };
    std::map<u64, Stack> m_things; // by their numbers
    std::map<const Layout*, AnyMessage> m_heard;
};

void ClientTest::FillBag(Player& player)
{
    constexpr u16 kCharm = 104;
    while (player.Heard<ErrorAck>().value_or(ErrorAck()).ecode != ERR_ITEM_SPACE_FULL) {
        ASSERT_LT(player.Things()[kCharm], 80);
        for (const u16 potion : {201, 202})
            player.Say(ItemSplit{player.Thing(potion), 1, 0});
        player.Say(TradeNpcBuy{3, 3, 1, 0});
        Wait([] { return false; }, 20);
    }
}

} // namespace

TEST_F(ClientTest, ALineThatIsCutLeavesATradeDoneOrUndone)
{
    constexpr u16 kOar = 102;
    constexpr i64 kGold = 1280, kPrice = 30;
    constexpr int kSteps = 8;
    std::string people;
    for (int i = 0; i < 4 * kSteps; ++i)
        people += fmt::format("role p{} name=\"P{}\" guid={} level=5\n", i, i, 2000 + i);
    const Server server({"tables=sample/content/resources/DB", "game", "port=0"}, people);
    for (int cut = 0; cut < kSteps; ++cut)
        for (const bool sellerIsCut : {true, false}) {
            SCOPED_TRACE(fmt::format("after step {}, the {}", cut, sellerIsCut ? "seller" : "buyer"));
            const int number = 4 * cut + 2 * sellerIsCut;
            const auto come = [&](int who) {
                auto player = std::make_unique<Player>(server, fmt::format("p{}", number + who), 2000 + number + who);
                EXPECT_TRUE(Wait([&] { return player->IsInWorld(); }));
                return player;
            };
            auto seller = come(0), buyer = come(1);
            const std::function<void()> steps[kSteps] = {
                [&] { seller->Say(TradeP2PRequest{buyer->Role()}); },
                [&] { buyer->Say(TradeP2PResponse{seller->Role(), 1}); },
                [&] { seller->Say(TradeP2PArrange{0, seller->Thing(kOar)}); },
                [&] { buyer->Say(TradeP2PGold{kPrice}); },
                [&] { seller->Say(TradeP2PLock{1}); },
                [&] { buyer->Say(TradeP2PLock{1}); },
                [&] { seller->Say(TradeP2PConfirme{}); },
                [&] { buyer->Say(TradeP2PConfirme{}); },
            };
            for (int step = 0; step <= cut; ++step) {
                steps[step]();
                Wait([] { return false; }, 40);
            }
            (sellerIsCut ? seller : buyer)->Leave();
            Wait([] { return false; }, 40);
            seller->Leave();
            buyer->Leave();
            Wait([] { return false; }, 40);

            seller = come(0);
            buyer = come(1);
            const bool isDone = cut == kSteps - 1;
            EXPECT_EQ(seller->Gold(), kGold + isDone * kPrice);
            EXPECT_EQ(buyer->Gold(), kGold - isDone * kPrice);
            EXPECT_EQ(seller->Thing(kOar) == 0, isDone);
        }
}

TEST_F(ClientTest, NoTrickMakesOrMovesWhatIsOthers)
{
    constexpr u16 kPotion = 202, kCharm = 104, kLeft = 19;
    constexpr int kPotions = 20;
    constexpr i64 kPrice = 500;
    struct Case {
        const char* name;
        std::vector<std::function<void(Player& thief, Player& victim)>> steps;
        i32 thiefHears = 0, victimHears = 0; // in the end; 0 for nothing
        bool isFair = false;                 // what the tricks are made of works without them
    };
    const auto lock = [](Player& thief, Player& victim) {
        thief.Say(TradeP2PLock{1});
        victim.Say(TradeP2PLock{1});
    };
    const auto agree = [](Player& thief, Player& victim) {
        thief.Say(TradeP2PConfirme{});
        victim.Say(TradeP2PConfirme{});
    };
    const auto ask = [](Player& thief, Player& victim) { thief.Say(TradeP2PRequest{victim.Role()}); };
    const auto answer = [](Player& thief, Player& victim) { victim.Say(TradeP2PResponse{thief.Role(), 1}); };
    const auto offer = [](Player& thief, Player& victim) {
        thief.Say(TradeP2PArrange{0, thief.Thing(kPotion)});
        victim.Say(TradeP2PGold{kPrice});
    };
    const auto split = [](Player& thief, Player&) { thief.Say(ItemSplit{thief.Thing(kPotion), kLeft, 0}); };
    const auto openStall = [](Player& thief, Player&) {
        thief.Say(TradeStallReady{});
        TradeStall stall;
        stall.item_guids = {thief.Thing(kPotion)};
        stall.item_prices = {kPrice};
        stall.price_types = {0};
        thief.Say(stall);
    };
    const auto look = [](Player& thief, Player& victim) { victim.Say(TradeStallQuery{thief.Role()}); };
    const auto wish = [](i64 price) {
        return [price](Player& thief, Player&) {
            TradeStallSetBuyList wishes;
            wishes.item_ids = {kCharm};
            wishes.item_nums = {1};
            wishes.item_prices = {price};
            wishes.price_types = {0};
            thief.Say(wishes);
        };
    };
    const auto serve = [](Player& thief, Player& victim) {
        victim.Say(TradeStallSell{thief.Role(), victim.Thing(kCharm), 1});
    };
    const Case cases[] = {
        {"who wishes for less than nothing would be paid for it",
         {openStall, wish(-kPrice), look, serve},
         ERR_TRADE_STALL_PRICE_LESS_ZERO,
         ERR_TRADE_STALL_ITEM_NOT_BUY},
        {"a wish is worth less than it was said to be",
         {openStall, wish(kPrice), look, wish(1), serve},
         0,
         ERR_TRADE_STALL_ITEM_DATA},
        {"a stack on a stall has shrunk",
         {openStall, look, split,
          [](Player& thief, Player& victim) { victim.Say(TradeStallBuy{thief.Role(), thief.Thing(kPotion), 1}); }},
         0,
         ERR_TRADE_STALL_ITEM_NOT_SELL},
        {"nobody has asked for this trade",
         {[](Player& thief, Player& victim) { thief.Say(TradeP2PResponse{victim.Role(), 1}); },
          [](Player&, Player& victim) { victim.Say(TradeP2PGold{kPrice}); }, lock, agree},
         ERR_TRADE_P2P_INVITE_EXPIRE,
         0},
        {"a stack has shrunk after both had locked", {ask, answer, offer, lock, split, agree}},
        {"a thing is taken back while the other one agrees",
         {ask, answer, offer, lock,
          [](Player& thief, Player&) {
              thief.Say(TradeP2PLock{0});
              thief.Say(TradeP2PArrange{1, thief.Thing(kPotion)});
              thief.Say(TradeP2PLock{1});
          },
          agree}},
        {"a trade fails, and what it was about is taken back",
         {ask, answer, offer, [](Player& thief, Player&) { thief.Say(TradeP2PGold{1}); }, lock,
          [](Player& thief, Player& victim) {
              const i64 gold = thief.Gold();
              thief.Say(GoldDeposit{gold});
              victim.Say(TradeP2PConfirme{});
              Wait([] { return false; }, 40);
              thief.Say(TradeP2PConfirme{});
              thief.Say(GoldTake{gold});
              thief.Say(TradeP2PGold{0});
              thief.Say(TradeP2PArrange{1, thief.Thing(kPotion)});
              thief.Say(TradeP2PLock{1});
          },
          agree},
         ERR_TRADE_P2P_FAILED,
         ERR_TRADE_P2P_FAILED},
        {"a price has changed while he buys twice",
         {openStall, look, [](Player& thief, Player&) { thief.Say(TradeStallReady{}); }, openStall,
          [](Player& thief, Player& victim) {
              for (int i = 0; i < 2; ++i)
                  victim.Say(TradeStallBuy{thief.Role(), thief.Thing(kPotion), 1});
          }},
         0,
         ERR_TRADE_STALL_ITEM_DATA},
        {"a stall without a trick",
         {openStall, look,
          [](Player& thief, Player& victim) { victim.Say(TradeStallBuy{thief.Role(), thief.Thing(kPotion), 1}); }},
         0,
         0,
         true},
        {"a trade without a trick", {ask, answer, offer, lock, agree}, 0, 0, true},
        {"nobody buys a letter",
         {[](Player& thief, Player&) { thief.Say(TradeNpcSell{thief.Thing(401)}); }},
         ERR_NPC_NO_ACCEPT,
         0},
        {"nobody walked to the gate", {[](Player& thief, Player&) { thief.Say(GloryAwardGet{1}); }}, 0, 0},
    };
    std::string people;
    for (size_t i = 0; i < 2 * std::size(cases); ++i)
        people += fmt::format("role p{} name=\"P{}\" guid={} level=5\n", i, i, 2000 + i);
    const Server server({"tables=sample/content/resources/DB", "time", "port=0", "game", "port=0"}, people);
    ASSERT_EQ(engine::SharedTime::Join(server.time), "");
    for (size_t i = 0; i < std::size(cases); ++i) {
        SCOPED_TRACE(cases[i].name);
        Player thief(server, fmt::format("p{}", 2 * i), 2000 + 2 * i);
        Player victim(server, fmt::format("p{}", 2 * i + 1), 2001 + 2 * i);
        ASSERT_TRUE(Wait([&] { return thief.IsInWorld() && victim.IsInWorld(); }));
        Wait([] { return false; }, 40);
        const i64 gold[] = {thief.Gold(), victim.Gold()};
        const std::map<u16, int> things[] = {thief.Things(), victim.Things()};
        ASSERT_EQ(things[0].at(kPotion), kPotions);
        for (const auto& step : cases[i].steps) {
            step(thief, victim);
            Wait([] { return false; }, 40);
        }
        const i64 paid = cases[i].isFair ? kPrice : 0;
        EXPECT_EQ(thief.Gold(), gold[0] + paid);
        EXPECT_EQ(victim.Gold(), gold[1] - paid);
        EXPECT_EQ(thief.Things() == things[0], !cases[i].isFair);
        EXPECT_EQ(victim.Things() == things[1], !cases[i].isFair);
        EXPECT_EQ(thief.Heard<ErrorAck>().value_or(ErrorAck()).ecode, cases[i].thiefHears);
        EXPECT_EQ(victim.Heard<ErrorAck>().value_or(ErrorAck()).ecode, cases[i].victimHears);
    }
}

TEST_F(ClientTest, TheSmithTakesNoSwordForItsOwnStone)
{
    constexpr u16 kOar = 102;
    const Server server({"tables=sample/content/resources/DB", "game", "port=0"},
                        "role lin name=\"Lin\" guid=7 level=5\n");
    Player player(server, "lin", 7);
    ASSERT_TRUE(Wait([&] { return player.IsInWorld() && player.Thing(kOar); }));
    const auto submit = [&](const char* form, int material) {
        SubmitForm request{.script_name = form};
        for (const int value : {int(site_bag_0), material, int(role_max_hp)})
            request.info.push_back(ProtocolTools::GetParmInfo(std::to_string(value)));
        player.Say(request);
        std::optional<SubmitFormAck> answer;
        EXPECT_TRUE(Wait([&] { return (answer = player.Heard<SubmitFormAck>()).has_value(); })) << form;
        return answer ? answer->result : "";
    };
    EXPECT_EQ(submit("精炼表单", site_bag_0 + 20), "");
    EXPECT_EQ(submit("精炼改变表单", site_bag_0), "这样的东西，我改不了。");
    EXPECT_NE(player.Thing(kOar), 0u);
}

TEST_F(ClientTest, WhatIsWornCountsAndWhatTheForgeMadeOfIt)
{
    constexpr u16 kOar = 102, kRing = 116;
    const Server server({"tables=sample/content/resources/DB", "game", "port=0", "crowd=0"},
                        "role lin name=\"Lin\" guid=7 job=1 gender=1 level=5\n");
    Player player(server, "lin", 7);
    ASSERT_TRUE(Wait([&] { return player.IsInWorld() && player.Thing(kRing) && player.Value(role_hit); }));
    SubmitForm refine{.script_name = "精炼表单"};
    for (const int value : {int(site_weapon), site_bag_0 + 20, int(role_max_phy_atk)})
        refine.info.push_back(ProtocolTools::GetParmInfo(std::to_string(value)));
    const auto raises = [&](role_attr value, const auto& request) {
        const i64 before = player.Value(value);
        player.Say(request);
        Wait([&] { return player.Value(value) != before; });
        return player.Value(value) - before;
    };
    EXPECT_EQ(raises(role_hit, ItemMove{player.Thing(kRing), site_ring_0}), 1);
    EXPECT_EQ(raises(role_max_phy_atk, ItemMove{player.Thing(kOar), site_weapon}), 14 - 5) << "instead of bamboo";
    EXPECT_EQ(raises(role_max_phy_atk, refine), 2);

    constexpr u16 kStone = 311;
    const int stone = site_bag_0 + 50;
    player.Say(NpcTalkReq{0, "forge#basket"});
    ASSERT_TRUE(Wait([&] { return player.Thing(kStone) != 0; }));
    player.Say(ItemMove{player.Thing(kStone), u16(stone)});
    SubmitForm transfer{.script_name = "精炼转移表单"};
    for (const int site : {int(site_weapon), stone, int(site_bag_0)})
        transfer.info.push_back(ProtocolTools::GetParmInfo(std::to_string(site)));
    EXPECT_EQ(raises(role_max_phy_atk, transfer), -2);
    player.Heard<SubmitFormAck>();
    player.Say(transfer);
    std::optional<SubmitFormAck> answer;
    ASSERT_TRUE(Wait([&] { return (answer = player.Heard<SubmitFormAck>()).has_value(); }));
    EXPECT_EQ(answer->result, "这两件对不上。") << "of two taps the second would take it from both";
}

TEST_F(ClientTest, QuestsAndBasketsWaitUntilThereIsRoom)
{
    constexpr u16 kFirst = 3006, kSecond = 3007, kClothes = 111, kCharm = 104, kYoungBird = 331;
    constexpr u64 kStoryteller = 7, kHunter = 8;
    const Server server({"tables=sample/content/resources/DB", "game", "port=0"},
                        "role lin name=\"Lin\" guid=7 level=5\n");
    Player player(server, "lin", 7);
    ASSERT_TRUE(Wait([&] { return player.IsInWorld(); }));
    player.Say(QuestAccept{kFirst});
    player.Say(NpcSelect{kStoryteller});
    player.Say(QuestAccomplish{kFirst, 0});
    player.Say(QuestAccept{kSecond});
    player.Say(NpcSelect{kHunter});
    const auto refused = [&] { return player.Heard<ErrorAck>().value_or(ErrorAck()); };
    FillBag(player);
    const int clothes = player.Things()[kClothes];
    player.Say(QuestAccomplish{kSecond, 0});
    ErrorAck refusal;
    EXPECT_TRUE(Wait([&] { return (refusal = refused()).ecode != 0; }));
    EXPECT_EQ(refusal.ecode, ERR_ITEM_SPACE_FULL);
    EXPECT_EQ(refusal.detail, "背包已满。");
    EXPECT_EQ(player.Things()[kClothes], clothes);
    const NpcTalkReq basket{kHunter, "mount#basket"};
    player.Say(basket);
    EXPECT_TRUE(Wait([&] { return refused().ecode == ERR_ITEM_SPACE_FULL; }));
    player.Say(TradeNpcSell{player.Thing(kCharm)});
    player.Say(QuestAccomplish{kSecond, 0});
    EXPECT_TRUE(Wait([&] { return player.Things()[kClothes] == clothes + 1; })) << "it still counts";
    for (const u16 kind : {u16(102), u16(112), u16(114)})
        player.Say(TradeNpcSell{player.Thing(kind)});
    player.Say(basket);
    EXPECT_TRUE(Wait([&] { return player.Thing(kYoungBird) != 0; }));
}

// Quest 1 wants three of the shells that everybody has in his warehouse, twice a day; quest 2 is for others. The
// program's other server counts its own rounds.
TEST_F(ClientTest, QuestsTakeWhatTheyAskForAndSayWhyNot)
{
    namespace fs = std::filesystem;
    constexpr u16 kShell = 301, kStaff = 103, kNoChoice = 0xffff;
    const fs::path world = fs::temp_directory_path() / fmt::format("quests-{}", ::getpid());
    fs::create_directories(world / "resources/DB");
    fs::create_directories(world / "tasks");
    for (const auto& table : fs::directory_iterator("sample/content/resources/DB"))
        fs::create_symlink(fs::absolute(table.path()), world / "resources/DB" / table.path().filename());
    std::ofstream(world / "tasks/quests.xml") << R"(<quests>
        <quest id="1" name="shells" type="2"><requirements><repeat enable="1" times="2"/></requirements>
            <achievements><items><item keyname="crab_shell" n="3"/></items></achievements>
            <rewards><optionals><optional keyname="red_lotus_juice" n="1"/><optional keyname="glow_staff" n="1"/>
            </optionals><buffs><buff keyname="warm_lamp" manual_time="30"/></buffs></rewards></quest>
        <quest id="2" name="later" type="2"><requirements><level min_num="50" max_num="60"/></requirements></quest>
        </quests>)";
    const Server server({"tables=" + (world / "resources/DB").string(), "time", "port=0", "game", "port=0", "crowd=0",
                         "game", "port=0", "crowd=0"},
                        "role lin name=\"Lin\" guid=7 job=1 gender=1 level=8\n");
    fs::remove_all(world);
    ASSERT_EQ(engine::SharedTime::Join(server.time), "");
    Player player(server, "lin", 7, 1);
    ASSERT_TRUE(Wait([&] { return player.IsInWorld(); }));
    player.Say(ItemSeg{site_warehouse, site_warehouse_adv});
    ASSERT_TRUE(Wait([&] { return player.Thing(kShell) != 0; }));
    const int staffs = player.Things()[kStaff], shells = player.Things()[kShell];
    const auto hears = [&](std::string_view part) {
        return Wait([&] {
            const auto line = player.Heard<CSSysMsgNtf>();
            return line && line->msg.find(part) != line->msg.npos;
        });
    };
    const auto getReady = [&] {
        player.Say(QuestAccept{1});
        player.Say(ItemMove{player.Thing(kShell), site_bag_0 + 30});
        return Wait([&] { return player.Heard<QuestReadyNtf>().has_value(); });
    };

    player.Say(QuestAccept{2});
    EXPECT_TRUE(hears("50 级"));
    player.Say(QuestAccomplish{1, 0});
    EXPECT_TRUE(hears("没有接"));
    ASSERT_TRUE(getReady());
    player.Say(ItemMove{player.Thing(kShell), site_warehouse + 2});
    player.Say(QuestAccomplish{1, 1});
    EXPECT_TRUE(hears("还差蟹壳×3"));
    ASSERT_TRUE(getReady()) << "it goes on";
    player.Say(QuestAccomplish{1, kNoChoice});
    EXPECT_TRUE(hears("先点一样"));
    for (int times = 1; times <= 2; ++times) {
        player.Say(QuestAccomplish{1, 1});
        ASSERT_TRUE(Wait([&] { return player.Heard<QuestCompleteNtf>().has_value(); }));
        EXPECT_EQ(player.Things()[kStaff], staffs + times);
        EXPECT_EQ(player.Things()[kShell], shells - 3 * times);
        EXPECT_TRUE(player.Heard<BuffAddAck>());
        if (times == 1) {
            ASSERT_TRUE(getReady());
        }
    }
    player.Say(QuestAccept{1});
    EXPECT_TRUE(hears("做过 2 次"));
}

TEST_F(ClientTest, WhatTheMarketOwesWaitsUntilThereIsRoom)
{
    constexpr u16 kOar = 102, kPotion = 201, kCharm = 104;
    constexpr u32 kWished = 3, kPrice = 7;
    constexpr u8 kThing = 3; // in a letter
    const Server server({"tables=sample/content/resources/DB", "game", "port=0"},
                        "role lin name=\"Lin\" guid=7 level=5\n"
                        "role bo name=\"Bo\" guid=8 level=5\n");
    Player lin(server, "lin", 7), bo(server, "bo", 8);
    ASSERT_TRUE(Wait([&] { return lin.IsInWorld() && bo.IsInWorld() && lin.Thing(kOar) && bo.Thing(kPotion); }));
    const auto ask = [&](auto request, auto answer) { // of that type
        lin.Heard<decltype(answer)>();
        lin.Say(request);
        std::optional<decltype(answer)> heard;
        EXPECT_TRUE(Wait([&] { return (heard = lin.Heard<decltype(answer)>()).has_value(); }));
        return heard.value_or(answer);
    };

    lin.Say(DelegateSellCmd{lin.Thing(kOar), kPrice, 1, 0});
    lin.Say(DelegateBuyCmd{kPotion, kWished, kPrice, 1, 0});
    const DelegateMineAck64 orders = ask(DelegateMineReq{}, DelegateMineAck64());
    ASSERT_EQ(orders.sell_items.size() + orders.buy_items.size(), 2u);
    FillBag(lin);
    const DelegateCancel cancel{orders.sell_items[0].id};
    EXPECT_EQ(ask(cancel, ErrorAck()).ecode, ERR_ITEM_SPACE_FULL);
    EXPECT_EQ(ask(DelegateMineReq{}, DelegateMineAck64()).sell_items.size(), 1u);
    const i64 gold = bo.Gold();
    bo.Say(MarketSellCmd{orders.buy_items[0].id, bo.Thing(kPotion)});
    EXPECT_TRUE(Wait([&] { return bo.Gold() == gold + kWished * kPrice; }));

    const u64 letter = ask(MaillistReq{}, MaillistAck()).mails.back().mail_id;
    const MailAttachmentGetReq take{letter, kThing};
    EXPECT_EQ(ask(take, MailAttachmentGetAck()).errcode, u32(ERR_ITEM_SPACE_FULL));
    EXPECT_NE(ask(MailDeleteReq{letter}, MailDeleteAck()).errcode, u32(ERR_OK)) << "it holds something";
    const int potions = lin.Things()[kPotion];
    lin.Say(TradeNpcSell{lin.Thing(kCharm)});
    EXPECT_EQ(ask(take, MailAttachmentGetAck()).errcode, u32(ERR_OK));
    EXPECT_EQ(lin.Things()[kPotion], potions + int(kWished));
    EXPECT_EQ(ask(MailDeleteReq{letter}, MailDeleteAck()).errcode, u32(ERR_OK));
    lin.Say(TradeNpcSell{lin.Thing(kCharm)});
    lin.Say(cancel);
    EXPECT_TRUE(Wait([&] { return lin.Thing(kOar) != 0; }));
}

TEST_F(ClientTest, ALockedRoleKeepsItsThings)
{
    constexpr u16 kOar = 102;
    const Server server({"tables=sample/content/resources/DB", "game", "port=0"},
                        "role lin name=\"Lin\" guid=7 level=5\n");
    const auto come = [&] {
        auto player = std::make_unique<Player>(server, "lin", 7);
        EXPECT_TRUE(Wait([&] { return player->IsInWorld() && player->Thing(kOar); }));
        return player;
    };
    const auto submit = [&](Player& player, const char* form) {
        player.Say(SubmitForm{.script_name = form, .info = {ProtocolTools::GetParmInfo("lamp")}});
        EXPECT_TRUE(Wait([&] { return player.Heard<SubmitFormAck>().has_value(); })) << form;
    };
    std::unique_ptr<Player> player = come();
    submit(*player, "设置密码");
    player.reset();
    player = come();
    const std::map<u16, int> things = player->Things();
    const u64 oar = player->Thing(kOar);
    const auto refused = [&] {
        return Wait([&] { return player->Heard<ErrorAck>().value_or(ErrorAck()).ecode == ERR_LOCKSWITCH; });
    };
    player->Say(TradeNpcSell{oar});
    EXPECT_TRUE(refused());
    player->Say(ItemDrop{oar});
    EXPECT_TRUE(refused());
    player->Say(DelegateSellCmd{oar, 1, 1, 0});
    EXPECT_TRUE(refused());
    player->Say(ExitGSReq()); // a password of nobody's opens nothing
    submit(*player, "设置密码");
    player->Say(EnterGSReqEx{.roleguid = 7});
    player->Say(ItemDrop{oar});
    EXPECT_TRUE(refused());
    EXPECT_EQ(player->Things(), things);
    submit(*player, "解锁");
    player->Say(TradeNpcSell{oar});
    EXPECT_TRUE(Wait([&] { return player->Thing(kOar) == 0; }));
}

TEST_F(ClientTest, AnAchievementGivesItsThingsOnce)
{
    constexpr u16 kHundredCrabs = 3, kStone = 305;
    const std::string kept = engine::Folders::Data() + "/kept.txt";
    const std::vector<std::string> words = {"kept=" + kept, "tables=sample/content/resources/DB", "game", "port=0"};
    {
        Server makesTheFile(words);
    }
    sample::Database(kept).Run("INSERT INTO kept VALUES ('SampleDeeds', '7', 'SampleDeeds crabs=100')");
    const Server server(words, "role lin name=\"Lin\" guid=7 level=5\n");
    Player player(server, "lin", 7);
    ASSERT_TRUE(Wait([&] { return player.IsInWorld() && player.Thing(kStone); }));
    const int stones = player.Things()[kStone];
    for (int i = 0; i < 2; ++i)
        player.Say(GloryAwardGet{kHundredCrabs});
    player.Say(TradeNpcValueReq{1});
    EXPECT_TRUE(Wait([&] { return player.Heard<TradeNpcValueAck>().has_value(); }));
    EXPECT_EQ(player.Things()[kStone], stones + 2);
}

TEST_F(ClientTest, WhoFallsHasNoStallAndLiesThereUntilHeGetsUp)
{
    constexpr u16 kBlow = 25, kPotion = 202;
    constexpr u32 kLanterns = 1; // 夜放河灯
    const Server server({"tables=sample/content/resources/DB", "time", "port=0", "game", "port=0", "crowd=0"},
                        "role lin name=\"Lin\" guid=7 job=1 gender=1 level=50\n"
                        "role bo name=\"Bo\" guid=8 job=1 gender=1 level=1\n");
    ASSERT_EQ(engine::SharedTime::Join(server.time), "");
    Player lin(server, "lin", 7), bo(server, "bo", 8);
    ASSERT_TRUE(Wait([&] { return lin.IsInWorld() && bo.Thing(kPotion); }));
    engine::Clock::SetStep(700);    // milliseconds, a step of theirs
    for (u16 y = 52; y > 34; --y) { // out of the town, where it is safe
        lin.Say(MoveReq{move_walk, 58, y, y});
        bo.Say(MoveReq{move_walk, 59, y, y});
        Frame();
    }
    bo.Say(TradeStallReady{});
    TradeStall stall;
    stall.item_guids = {bo.Thing(kPotion)};
    stall.item_prices = {1};
    stall.price_types = {0};
    bo.Say(stall);
    ASSERT_TRUE(Wait([&] { return lin.Heard<TradeStallNtf>().has_value(); }, 20'000));
    for (u16 i = 0; i < 50 && !lin.Heard<ObjDieNtf>(); ++i) {
        lin.Say(SpellTarget{kBlow, bo.Role(), i});
        Frame();
    }
    EXPECT_TRUE(Wait([&] { return lin.Heard<TradeStallCloseNtf>().has_value(); }, 20'000));
    const auto statusAfter = [&](const auto& request) {
        lin.Heard<PlayerAppearNtf64>();
        bo.Say(request);
        std::optional<PlayerAppearNtf64> look;
        EXPECT_TRUE(Wait([&] { return (look = lin.Heard<PlayerAppearNtf64>()).has_value(); }, 20'000));
        return int(look.value_or(PlayerAppearNtf64()).status);
    };
    EXPECT_EQ(statusAfter(ReloginRefreshReq{}), 1) << "his line was cut";
    const int potions = bo.Things()[kPotion];
    bo.Say(ItemApply{bo.Thing(kPotion)});
    EXPECT_TRUE(Wait([&] { return bo.Heard<ErrorAck>().value_or(ErrorAck()).ecode == ERR_USESTATEWRONG; }, 20'000));
    EXPECT_EQ(bo.Things()[kPotion], potions);
    for (int i = 0; i < 3; ++i)
        bo.Say(CampaignJoinNtf{kLanterns});
    EXPECT_TRUE(Wait([&] { return bo.Heard<LevelUpNtf>().has_value(); }, 20'000)) << "he gets what he has earned";
    EXPECT_EQ(statusAfter(PlayerReliveReq{1}), 0);
}

TEST_F(ClientTest, ABlowThatIsAllowedHitsHimForWhomItIs)
{
    const Server server({"tables=sample/content/resources/DB", "time", "port=0", "game", "port=0", "crowd=0"},
                        "role lin name=\"Lin\" guid=7 job=1 gender=1 level=9\n"
                        "role bo name=\"Bo\" guid=8 job=1 gender=1 level=50\n");
    ASSERT_EQ(engine::SharedTime::Join(server.time), "");
    Player lin(server, "lin", 7), bo(server, "bo", 8);
    ASSERT_TRUE(Wait([&] { return lin.IsInWorld() && bo.IsInWorld(); }));
    engine::Clock::SetStep(700);
    for (u16 y = 52; y > 34; --y) { // out of the town, where it is safe
        lin.Say(MoveReq{move_walk, 58, y, y});
        bo.Say(MoveReq{move_walk, 59, y, y});
        Frame();
    }
    for (u16 distance = 1; distance < 5; ++distance) {
        SCOPED_TRACE(distance);
        bo.Say(MoveReq{move_walk, u16(58 + distance), 35, distance});
        Frame();
        lin.Heard<SpellNtf>();
        lin.Say(SpellTarget{25, bo.Role(), distance});
        std::optional<SpellAck> answer;
        ASSERT_TRUE(Wait([&] { return (answer = lin.Heard<SpellAck>()).has_value(); }, 20'000));
        Frame();
        const bool hits = !lin.Heard<SpellNtf>().value_or(SpellNtf()).targets.empty();
        EXPECT_EQ(hits, answer->ecode == ERR_OK);
        EXPECT_EQ(hits, distance < 3);
    }
}

// Two play at random, one of them on a line that is cut now and then, and one looks on. Now and then another one comes.
TEST_F(ClientTest, WhoComesLaterSeesWhatTheOthersSee)
{
    constexpr u16 kPotion = 202, kCharm = 104, kBlow = 25, kPaperCharm = 3011;
    constexpr int kRounds = 8, kDeeds = 30;
    const Server server({"tables=sample/content/resources/DB", "time", "port=0", "game", "port=0", "crowd=6"},
                        "role lin name=\"Lin\" guid=7 job=3 gender=1 level=20\n"
                        "role bo name=\"Bo\" guid=8 job=3 gender=1 level=20\n"
                        "role mo name=\"Mo\" guid=9 job=1 gender=1 level=1\n"
                        "role yu name=\"Yu\" guid=10 job=1 gender=1 level=1\n");
    ASSERT_EQ(engine::SharedTime::Join(server.time), "");
    Player lin(server, "lin", 7), bo(server, "bo", 8), mo(server, "mo", 9);
    ASSERT_TRUE(Wait([&] { return lin.Thing(kCharm) && bo.Thing(kCharm) && mo.IsInWorld(); }, 20'000));
    engine::Clock::SetStep(700);
    for (u16 y = 52; y > 34; --y) { // out of the town, where it is safe
        lin.Say(MoveReq{move_walk, 58, y, y});
        bo.Say(MoveReq{move_walk, 59, y, y});
        Frame();
    }
    for (Player* const one : {&lin, &bo})
        one->Say(ItemMove{one->Thing(kCharm), site_juju});
    const auto play = [](Player& one, const Player& other) {
        const View::Seen& self = one.Sees().all.at(one.Role());
        switch (engine::Random::Int(0, 10)) {
        case 0:
            return one.Say(SubmitForm{.script_name = "hero", .function_name = "summon"});
        case 1:
            return one.Say(SubmitForm{.script_name = "hero", .function_name = "home"});
        case 2:
            return one.Say(TradeStallReady{});
        case 3: {
            TradeStall stall{.stall_name = "灯"};
            stall.item_guids = {one.Thing(kPotion)};
            stall.item_prices = {1};
            stall.price_types = {0};
            return one.Say(stall);
        }
        case 4:
            return one.Say(RideReq{u8(engine::Random::Int(0, 1))});
        case 5:
            return one.Say(ItemMove{one.Thing(101), site_weapon});
        case 6:
            return one.Say(PlayerReliveReq{1});
        case 7:
            return one.Say(MoveReq{move_walk, u16(self.x + engine::Random::Int(-1, 1)),
                                   u16(self.y + engine::Random::Int(-1, 1)), 1});
        case 8:
            return one.Say(TurnReq{u8(engine::Random::Int(0, 7))});
        case 9:
            return one.Say(SpellTarget{kPaperCharm, other.Role(), 1});
        default:
            return one.Say(SpellTarget{kBlow, other.Role(), 1});
        }
    };
    for (int round = 0; round < kRounds; ++round) {
        SCOPED_TRACE(fmt::format("round {}", round));
        for (int i = 0; i < kDeeds; ++i) {
            play(lin, bo);
            play(bo, lin);
            Frame();
        }
        bo.Leave();
        Frame();
        bo.Return(server);
        Player yu(server, "yu", 10);
        ASSERT_TRUE(Wait([&] { return yu.IsInWorld() && bo.Heard<ReLoginAck>(); }, 20'000));
        for (const Player* const other : {&yu, &bo, &lin})
            EXPECT_TRUE(Wait([&] { return other->Sees().Differences(mo.Sees()).empty(); }, 20'000))
                << "for " << other->Role() << ": " << testing::PrintToString(other->Sees().Differences(mo.Sees()));
    }
}

TEST_F(ClientTest, ACompanionStaysNowhereWithoutItsPlayer)
{
    const Server server({"tables=sample/content/resources/DB", "time", "port=0", "game", "port=0", "crowd=0"},
                        "role lin name=\"Lin\" guid=7 job=1 gender=1 level=20\n"
                        "role mo name=\"Mo\" guid=9 job=1 gender=1 level=1\n");
    ASSERT_EQ(engine::SharedTime::Join(server.time), "");
    Player lin(server, "lin", 7), mo(server, "mo", 9);
    ASSERT_TRUE(Wait([&] { return lin.IsInWorld() && mo.IsInWorld(); }, 20'000));
    const u64 companion = u64(E_OBJ_DUMMY) << 60 | lin.Role();
    lin.Say(SubmitForm{.script_name = "hero", .function_name = "summon"});
    ASSERT_TRUE(Wait([&] { return mo.Sees().all.contains(companion); }, 20'000));
    const std::string town = lin.Sees().map;
    const auto step = [&](int x, int y) { lin.Say(MoveReq{move_walk, u16(x), u16(y), 1}); };
    engine::Clock::SetStep(700); // milliseconds, a step of theirs
    for (int y = 52; y >= 49; --y, Frame())
        step(58, y);
    for (int x = 59; x < 117; ++x, Frame())
        step(x, 49);
    engine::Clock::SetStep(20); // his line is cut before the companion has followed him
    step(117, 49);
    ASSERT_TRUE(Wait([&] { return lin.Sees().map != town; }, 20'000));
    EXPECT_TRUE(mo.Sees().all.contains(companion));
    lin.Leave();
    EXPECT_TRUE(Wait([&] { return !mo.Sees().all.contains(companion); }, 20'000));
}

TEST_F(ClientTest, ACompanionMindsItsThingsAndNothingElse)
{
    const Server server({"tables=sample/content/resources/DB", "time", "port=0", "game", "port=0", "crowd=0"},
                        "role lin name=\"Lin\" guid=7 job=1 gender=1 level=20\n"
                        "role bo name=\"Bo\" guid=8 job=1 gender=1 level=20\n");
    ASSERT_EQ(engine::SharedTime::Join(server.time), "");
    Player lin(server, "lin", 7), bo(server, "bo", 8);
    const u64 companion = u64(E_OBJ_DUMMY) << 60 | lin.Role();
    ASSERT_TRUE(Wait([&] { return lin.IsInWorld() && bo.IsInWorld(); }, 20'000));
    lin.Say(SubmitForm{.script_name = "hero", .function_name = "summon"});
    ASSERT_TRUE(Wait([&] { return bo.Sees().all.contains(companion); }, 20'000));
    const auto isAnswered = [&](const auto& request) {
        Wait([] { return false; }, 1000);
        lin.Heard<DummyPackage>();
        Buffer frame;
        AppendFrame(request, frame);
        DummyPackage package;
        package.dummy_guid = companion;
        package.package.assign(frame.Data() + sizeof(u32), frame.Data() + frame.Size()); // without its length
        lin.Say(package);
        return Wait([&] { return lin.Heard<DummyPackage>().has_value(); }, 1000);
    };
    EXPECT_TRUE(isAnswered(ItemSplit{}));
    EXPECT_FALSE(isAnswered(NpcTalkReq{0, "forge#basket"})) << "a present, once for each role";
    EXPECT_FALSE(isAnswered(ReloginRefreshReq{})) << "letters with presents";
    FillBag(lin);
    const std::map<u16, int> things = lin.Things();
    const u16 nowhere = site_bag_0 + 40; // in the companion's bag
    lin.Say(DummyItemMove{lin.Role(), companion, nowhere, lin.Thing(101)});
    EXPECT_TRUE(Wait([&] { return lin.Heard<ErrorAck>().has_value(); }, 1000));
    EXPECT_EQ(lin.Things(), things) << "what he wears and has no room for";
    lin.Say(ExitGSReq());
    EXPECT_TRUE(Wait([&] { return !bo.Sees().all.contains(companion); }, 20'000));
    lin.Say(SubmitForm{.script_name = "hero", .function_name = "summon"});
    EXPECT_FALSE(Wait([&] { return bo.Sees().all.contains(companion); }, 1000)) << "nobody leads it";
}

TEST_F(ClientTest, ACompanionSaysWhatItIsAtWheneverItComes)
{
    const Server server({"tables=sample/content/resources/DB", "game", "port=0", "crowd=0"},
                        "role lin name=\"Lin\" guid=7 job=1 gender=1 level=20\n");
    Player lin(server, "lin", 7);
    ASSERT_TRUE(Wait([&] { return lin.IsInWorld(); }));
    const auto submit = [&](const char* function) {
        lin.Say(SubmitForm{.script_name = "hero", .function_name = function});
    };
    const auto state = [&] {
        std::optional<DummyStateSwitchAck> told;
        Wait([&] { return (told = lin.Heard<DummyStateSwitchAck>()).has_value(); });
        return told ? int(told->state) : -1;
    };
    submit("summon");
    EXPECT_EQ(state(), CLIENT_DUMMY_STATE_FIGHT);
    for (const int order : {CLIENT_DUMMY_STATE_FOLLOW, CLIENT_DUMMY_STATE_FIGHT}) {
        lin.Say(DummyStateSwitchReq{.state = u8(order)});
        EXPECT_EQ(state(), order);
        lin.Leave();
        lin.Return(server);
        EXPECT_EQ(state(), order) << "after a cut line";
        submit("home");
        submit("summon");
        EXPECT_EQ(state(), order) << "after a rest";
    }
}

TEST_F(ClientTest, WhatARoleHasOutlivesItsLine)
{
    constexpr u16 kThrust = 1021, kPotion = 202;
    const Server server({"tables=sample/content/resources/DB", "game", "port=0", "crowd=0"},
                        "role lin name=\"Lin\" guid=7 job=1 gender=1 level=5\n"
                        "role bo name=\"Bo\" guid=8 job=1 gender=1 level=5\n");
    auto lin = std::make_unique<Player>(server, "lin", 7);
    Player bo(server, "bo", 8);
    ASSERT_TRUE(Wait([&] { return lin->Thing(kPotion) && bo.IsInWorld(); }));
    lin->Heard<TeamNtf>();
    lin->Say(TeamInvite{"Bo"});
    ASSERT_TRUE(Wait([&] { return bo.Heard<TeamInviteNtf>().has_value(); }));
    bo.Say(TeamInviteResponse{"Lin", 1});
    const auto sizeFor = [](Player& player) { return player.Heard<TeamNtf>().value_or(TeamNtf()).info.members.size(); };
    ASSERT_TRUE(Wait([&] { return sizeFor(bo) == 2; }));
    lin->Heard<CSSysMsgNtf>();
    lin->Say(TeamKickEx{.name = "Nobody"});
    EXPECT_TRUE(Wait([&] { return lin->Heard<CSSysMsgNtf>().has_value(); }));
    lin->Say(TradeStallReady{});
    lin->Say(AtkModeReq{atk_mode_team});
    lin->Say(SkillSwitch{kThrust, 0});
    ASSERT_TRUE(Wait([&] { return lin->Heard<SkillSwitchAck>().has_value(); }));

    lin->Leave();
    std::optional<TeamNtf> news;
    EXPECT_TRUE(Wait([&] { return (news = bo.Heard<TeamNtf>()) && !news->info.members[0].is_online; }));
    lin->Heard<TeamNtf>();
    lin->Heard<TradeStallCloseNtf>();
    lin->Return(server);
    EXPECT_TRUE(Wait([&] { return sizeFor(*lin) == 2; }));
    EXPECT_TRUE(Wait([&] { return lin->Heard<TradeStallCloseNtf>().has_value(); }));
    EXPECT_FALSE(bo.Heard<TeamLeaveNtf>().has_value());

    lin->Say(ExitGSReq());
    EXPECT_TRUE(Wait([&] { return bo.Heard<TeamLeaveNtf>().has_value(); })) << "he went";
    lin.reset();
    Wait([] { return false; }, 40);
    lin = std::make_unique<Player>(server, "lin", 7);
    std::optional<SkillAddAck2> skills;
    EXPECT_TRUE(Wait([&] { return (skills = lin->Heard<SkillAddAck2>()).has_value(); }));
    for (const SKILL_INFO2& skill : skills.value_or(SkillAddAck2()).info)
        EXPECT_EQ(skill.active, skill.id != kThrust) << skill.id;
}

TEST_F(ClientTest, WhoComesBackHearsThatHisFamilyHasGone)
{
    const Server server({"tables=sample/content/resources/DB", "game", "port=0", "crowd=0"},
                        "role lin name=\"Lin\" guid=7 level=5\n");
    Player lin(server, "lin", 7);
    ASSERT_TRUE(Wait([&] { return lin.IsInWorld(); }));
    const auto hearsOf = [&](const char* family) {
        std::optional<PlayerFamilyChangeNtf> news;
        return Wait([&] { return (news = lin.Heard<PlayerFamilyChangeNtf>()) && news->family_name == family; });
    };
    lin.Say(FamilyNameInputAck{"守灯人"});
    ASSERT_TRUE(hearsOf("守灯人"));
    lin.Say(FamilyDestroyReq());
    ASSERT_TRUE(hearsOf(""));
    lin.Leave();
    lin.Return(server);
    EXPECT_TRUE(hearsOf("")) << "the first news may have been lost with the line";
}

TEST_F(ClientTest, TalkReachesThoseWhomItIsFor)
{
    const Server server({"tables=sample/content/resources/DB", "game", "port=0", "crowd=9"},
                        "role lin name=\"Lin\" guid=7 level=5\n"
                        "role bo name=\"Bo\" guid=8 level=5\n"
                        "role mo name=\"Mo\" guid=9 level=5\n"
                        "role yu name=\"Yu\" guid=10 level=5\n");
    Player lin(server, "lin", 7), bo(server, "bo", 8), mo(server, "mo", 9), yu(server, "yu", 10);
    ASSERT_TRUE(Wait([&] { return lin.IsInWorld() && bo.IsInWorld() && mo.IsInWorld() && yu.IsInWorld(); }));
    bo.Say(TeamInvite{"Mo"});
    ASSERT_TRUE(Wait([&] { return mo.Heard<TeamInviteNtf>().has_value(); }));
    lin.Say(TeamInvite{"Bo"});
    ASSERT_TRUE(Wait([&] { return bo.Heard<TeamInviteNtf>().has_value(); }));
    bo.Say(TeamInviteResponse{"Lin", 1});
    Wait([] { return false; }, 40);
    mo.Say(TeamInviteResponse{"Bo", 1}); // who leads nobody by now
    yu.Say(FriendDelReq{"Lin", 1});
    for (Player* const one : {&lin, &mo}) { // whom a stroller leads
        one->Say(GetFamilyInfoReq{.reqType = 256});
        std::optional<FamilyListNtfAck> list;
        ASSERT_TRUE(Wait([&] { return (list = one->Heard<FamilyListNtfAck>()) && !list->familys.empty(); }));
        one->Say(FamilyJoinReq{list->familys[0].guid});
    }
    Wait([] { return false; }, 60);
    const struct {
        const char* name;
        u8 channel;
        bool bo, mo, yu;
    } cases[] = {
        {"near", 1, true, true, false}, {"the team", 2, true, false, false}, {"the family", 3, false, true, false}};
    for (const auto& [name, channel, boHears, moHears, yuHears] : cases) {
        SCOPED_TRACE(name);
        for (Player* const one : {&lin, &bo, &mo, &yu})
            one->Heard<RelationChatNtf>();
        lin.Say(RelationChatReq{channel, "听得到吗"});
        EXPECT_TRUE(Wait([&] { return lin.Heard<RelationChatNtf>().has_value(); }));
        Wait([] { return false; }, 40);
        EXPECT_EQ(bo.Heard<RelationChatNtf>().has_value(), boHears);
        EXPECT_EQ(mo.Heard<RelationChatNtf>().has_value(), moHears);
        EXPECT_EQ(yu.Heard<RelationChatNtf>().has_value(), yuHears) << "he has blocked him";
    }
    yu.Heard<CSSysMsgNtf>();
    for (const AnyMessage& unheard :
         {ParseMessage("RelationChatReq type=2 message=\"a\""), ParseMessage("RelationChatReq type=3 message=\"a\""),
          ParseMessage("GMCommandReq cmd=\"a\"")}) {
        Buffer frame;
        ASSERT_TRUE(AppendFrame(unheard.GetLayout(), unheard.Get(), frame));
        yu.Send(frame);
        EXPECT_TRUE(Wait([&] { return yu.Heard<CSSysMsgNtf>().has_value(); })) << unheard.GetLayout().name;
    }
}

TEST_F(ClientTest, NobodyIsAFriendBeforeHeAgrees)
{
    const Server server({"tables=sample/content/resources/DB", "game", "port=0", "crowd=9"},
                        "role lin name=\"Lin\" guid=7 level=5\n"
                        "role bo name=\"Bo\" guid=8 level=5\n");
    Player lin(server, "lin", 7), bo(server, "bo", 8);
    ASSERT_TRUE(Wait([&] { return lin.IsInWorld() && bo.IsInWorld(); }));
    enum : u8 { kFriends, kRefused, kNobody, kUnwanted };
    const auto hears = [&](Player& player, u8 result) {
        std::optional<FriendAddReqAck> ack;
        EXPECT_TRUE(Wait([&] { return (ack = player.Heard<FriendAddReqAck>()).has_value(); }));
        EXPECT_EQ(int(ack.value_or(FriendAddReqAck()).result), int(result));
    };
    lin.Say(FriendAddReq{"nobody"});
    hears(lin, kNobody);
    lin.Say(FriendAddReq{"阿澈"}); // strolls about in the town
    hears(lin, kRefused);
    const auto changes = [&](u8 blocks) {
        lin.Say(FriendDelReq{"Bo", blocks});
        EXPECT_TRUE(Wait([&] { return lin.Heard<FriendListChg>().has_value(); }));
    };
    lin.Say(FriendAddReq{"Bo"});
    std::optional<MsgDlgReq> late;
    ASSERT_TRUE(Wait([&] { return (late = bo.Heard<MsgDlgReq>()).has_value(); }));
    changes(1);
    bo.Say(MsgDlgAck{late->dlg_id, 0});
    hears(bo, kUnwanted); // Lin has thought better of it
    changes(0);
    changes(0); // who hasn't heard the answer tries again
    for (const u8 button : {1, 0}) {
        lin.Say(FriendAddReq{"Bo"});
        std::optional<MsgDlgReq> question;
        ASSERT_TRUE(Wait([&] { return (question = bo.Heard<MsgDlgReq>()).has_value(); }));
        EXPECT_FALSE(lin.Heard<FriendAddReqAck>() || lin.Heard<FriendListChg>()) << "he hasn't said anything yet";
        bo.Say(MsgDlgAck{question->dlg_id, button});
        hears(lin, button ? kRefused : kFriends);
    }
    hears(bo, kFriends);
    EXPECT_TRUE(lin.Heard<FriendListChg>() && bo.Heard<FriendListChg>());
}

TEST_F(ClientTest, NamesCarryNoCodes)
{
    const Server server({"game", "port=0"});
    ASSERT_TRUE(Greet(server));
    EXPECT_EQ(LogIn("lin", "any").errcode, ERR_OK);
    const auto create = [this](const char* name, u8 job) {
        CreateRoleReq request;
        request.createrole.name = name;
        request.createrole.job = job;
        request.createrole.gender = gender_male;
        return Ask<CreateRoleAck>(request).errcode;
    };
    for (const char* const name : {"", "#UILINK<a>#", "小棠:35:0:2", "小棠(夜)", "<b>", "a\nb", "a\x7f", "小\t棠",
                                   "a\u0085", "小\u200b棠", "\u202e棠", "小棠 ", "\u3000小棠", "\xff"})
        EXPECT_EQ(create(name, job_mage), ERR_ILLEGALITY) << name;
    for (const u8 job : {job_nullptr, job_max})
        EXPECT_EQ(create("小棠", job), ERR_ILLEGALITY) << int(job);
    EXPECT_EQ(create("小 棠", job_mage), ERR_OK);
}

TEST_F(ClientTest, NobodyStrikesFasterThanAnArmCan)
{
    constexpr u16 kBlow = 25;
    const Server server({"tables=sample/content/resources/DB", "game", "port=0", "crowd=0"},
                        "role lin name=\"Lin\" guid=7 job=1 gender=1 level=5\n");
    Player lin(server, "lin", 7);
    ASSERT_TRUE(Wait([&] { return lin.IsInWorld(); }));
    const auto strike = [&](int times) {
        lin.Heard<SpellAck>();
        for (u16 i = 1; i <= times; ++i)
            lin.Say(SpellTarget{.id = kBlow, .idx = i});
        std::optional<SpellAck> last;
        EXPECT_TRUE(Wait([&] {
            const auto heard = lin.Heard<SpellAck>();
            last = heard ? heard : last;
            return last && last->idx == times;
        }));
        return last.value_or(SpellAck()).ecode;
    };
    EXPECT_EQ(strike(1), ERR_OK);
    EXPECT_EQ(strike(9), ERR_SKILL_CD_CHAIN);
    Wait([] { return false; }, 1500);
    EXPECT_EQ(strike(1), ERR_OK);
}

TEST_F(ClientTest, ARoleCastsWhatItHasLearned)
{
    const Server server({"tables=sample/content/resources/DB", "game", "port=0", "crowd=0"},
                        "role lin name=\"Lin\" guid=7 job=1 gender=1 level=5\n");
    Player lin(server, "lin", 7);
    ASSERT_TRUE(Wait([&] { return lin.IsInWorld(); }));
    const std::tuple<const char*, u16, i32> cases[] = {{"everybody strikes", 25, ERR_OK},
                                                       {"his own", 1011, ERR_OK},
                                                       {"its next level", 1012, ERR_SKILL_NOT_LEARNED},
                                                       {"a mage's", 2011, ERR_SKILL_NOT_LEARNED}};
    for (const auto& [name, skill, expected] : cases) {
        SCOPED_TRACE(name);
        lin.Say(SpellTarget{.id = skill});
        std::optional<SpellAck> answer;
        ASSERT_TRUE(Wait([&] { return (answer = lin.Heard<SpellAck>()).has_value(); }));
        EXPECT_EQ(answer->ecode, expected);
    }
}

// Of any kind and with any content, for himself and in his hero's name, who can't log in or leave for him either.
TEST_F(ClientTest, WhateverOnePlayerSendsTheOthersPlayOn)
{
    constexpr int kRounds = 12, kRequests = 400;
    const Server server({"tables=sample/content/resources/DB", "game", "port=0", "crowd=5"},
                        "role lin name=\"Lin\" guid=7 job=1 gender=1 level=5\n"
                        "role mo name=\"Mo\" guid=9 job=1 gender=1 level=5\n"
                        "role bo name=\"Bo\" guid=8 job=2 gender=2 level=5\n");
    Player bo(server, "bo", 8);
    ASSERT_TRUE(Wait([&] { return bo.IsInWorld(); }));
    for (u16 round = 0; round < kRounds; ++round) {
        Player lin(server, "lin", 7);
        ASSERT_TRUE(Wait([&] { return lin.IsInWorld(); }));
        const auto sayAsHero = [&](Buffer& frame) {
            DummyPackage hero;
            hero.dummy_guid = u64(E_OBJ_DUMMY) << 60 | lin.Role();
            hero.package.assign(frame.Data() + sizeof(u32), frame.Data() + frame.Size()); // without its length
            lin.Say(hero);
        };
        lin.Say(SubmitForm{.script_name = "hero", .function_name = "summon"});
        Wait([] { return false; }, 30);
        for (int i = 0; i < kRequests; ++i) {
            const u64 about[] = {lin.Role(), bo.Role(), lin.Thing(202), lin.Thing(102), bo.Thing(202)};
            Buffer frame;
            sample::AppendRandomFrame(frame, about[engine::Random::Int(0, int(std::size(about)) - 1)]);
            i % 2 ? sayAsHero(frame) : lin.Send({frame.Data(), frame.Size()});
        }
        Buffer login, enter, exit;
        AppendFrame(LoginReq{.UserName = "mo"}, login);
        AppendFrame(EnterGSReqEx{.roleguid = 9}, enter);
        AppendFrame(ExitGSReq(), exit);
        for (Buffer* const frame : {&login, &enter, &exit, &enter})
            sayAsHero(*frame);
        Wait([] { return false; }, 60);
        bo.Heard<SpellAck>();
        bo.Say(SpellTarget{.id = 25, .idx = round});
        ASSERT_TRUE(Wait([&] { return bo.Heard<SpellAck>().has_value(); })) << "round " << round;
    }
}

TEST_F(ClientTest, ARoleIsOnOneServerOfItsWorld)
{
    const Server server({"tables=sample/content/resources/DB", "game", "port=0", "game", "port=0"},
                        "role lin name=\"Lin\" guid=7 level=5\n");
    Player here(server, "lin", 7);
    ASSERT_TRUE(Wait([&] { return here.IsInWorld(); }));
    const Player there(server, "Lin", 7, 1);
    EXPECT_TRUE(Wait([&] { return here.Heard<KickUserNtf>().has_value(); }));
    EXPECT_FALSE(there.IsInWorld());
    const Player again(server, "Lin", 7, 1);
    EXPECT_TRUE(Wait([&] { return again.IsInWorld(); }));
}

TEST_F(ClientTest, ALoginOnTheSameLineEndsTheStayBeforeIt)
{
    const Server server({"tables=sample/content/resources/DB", "game", "port=0", "crowd=0"},
                        "role lin name=\"Lin\" guid=7 job=1 gender=1 level=5\n"
                        "role bo name=\"Bo\" guid=8 job=1 gender=1 level=5\n");
    Player bo(server, "bo", 8), lin(server, "lin", 7);
    ASSERT_TRUE(Wait([&] { return bo.IsInWorld() && lin.IsInWorld(); }));
    bo.Heard<ObjDisappearNtf>();
    LoginReq other;
    other.UserName = "mo";
    lin.Say(other);
    std::optional<ObjDisappearNtf> gone;
    EXPECT_TRUE(Wait([&] { return (gone = bo.Heard<ObjDisappearNtf>()).has_value(); }));
    EXPECT_EQ(gone.value_or(ObjDisappearNtf()).obj_guid, 7u);
}

// For another device of the account, which waited for a seat meanwhile.
TEST_F(ClientTest, NobodyStandsThereWhenHisLineIsClosed)
{
    const Server server({"tables=sample/content/resources/DB", "game", "port=0", "crowd=0", "seats=3"},
                        "role lin name=\"Lin\" guid=7 level=5\n"
                        "role bo name=\"Bo\" guid=8 level=5\n"
                        "role mo name=\"Mo\" guid=9 level=5\n"
                        "role yu name=\"Yu\" guid=10 level=5\n");
    Player lin(server, "lin", 7), bo(server, "bo", 8), mo(server, "mo", 9);
    ASSERT_TRUE(Wait([&] { return lin.IsInWorld() && bo.IsInWorld() && mo.IsInWorld(); }));
    lin.Leave();
    ASSERT_TRUE(Wait([&] { return mo.Heard<ObjDisappearNtf>().has_value(); }));
    Player yu(server, "yu", 10);
    ASSERT_TRUE(Wait([&] { return yu.IsInWorld(); }));
    Player device(server, "lin", 7);
    ASSERT_TRUE(Wait([&] { return device.Heard<QueueRankNtf>().has_value(); }));
    lin.Return(server);
    ASSERT_TRUE(Wait([&] { return mo.Sees().all.contains(lin.Role()); }));
    bo.Leave();
    yu.Leave();
    EXPECT_TRUE(Wait([&] { return lin.Heard<KickUserNtf>().has_value(); }));
    EXPECT_TRUE(Wait([&] {
        const auto gone = mo.Heard<ObjDisappearNtf>();
        return gone && gone->obj_guid == lin.Role();
    }));
    EXPECT_TRUE(Wait([&] { return device.IsInWorld(); }));
}

TEST_F(ClientTest, ALoginEndsTheSessionOfTheOtherDevice)
{
    const Server server({"game", "port=0"});
    ASSERT_TRUE(Greet(server));
    ReLoginReq old;
    old.user_id = LogIn("lin", "any").dbobjid;
    old.session_key = randomKey;
    ASSERT_TRUE(Greet(server));
    EXPECT_EQ(LogIn("Lin", "any").errcode, ERR_OK);
    ASSERT_TRUE(Greet(server));
    EXPECT_EQ(Ask<ReLoginAck>(old).errcode, ERR_LOGINTIMEOUT);
}

TEST_F(ClientTest, CampaignsGiveWhatTheyPromiseToWhomTheyAreFor)
{
    constexpr u32 kLanterns = 1, kFoxHunt = 2; // three times each; the hunt is for level 10
    constexpr u16 kPotion = 202, kGrass = 303;
    const Server server({"tables=sample/content/resources/DB", "game", "port=0", "crowd=0"},
                        "role lin name=\"Lin\" guid=7 job=1 gender=1 level=8\n");
    Player player(server, "lin", 7);
    ASSERT_TRUE(Wait([&] { return player.IsInWorld() && player.Thing(kPotion); }));
    const int potions = player.Things()[kPotion];
    player.Say(CampaignJoinNtf{kFoxHunt});
    for (int i = 0; i < 4; ++i)
        player.Say(CampaignJoinNtf{kLanterns});
    player.Say(CampaignListReq{});
    const auto joined = [&] {
        const CampaignListAck list = player.Heard<CampaignListAck>().value_or(CampaignListAck());
        return !list.campaigns.empty() && list.campaigns[0].count == 3;
    };
    EXPECT_TRUE(Wait(joined));
    EXPECT_EQ(player.Things()[kPotion], potions + 9);
    EXPECT_EQ(player.Things()[kGrass], 0);
}

TEST_F(ClientTest, WhoStrikesAtTheBridgeGetsAShare)
{
    constexpr u32 kBridge = 6;
    const Server server({"tables=sample/content/resources/DB", "time", "port=0", "game", "port=0", "crowd=0", "game",
                         "port=0", "crowd=0"},
                        "role lin name=\"Lin\" guid=7 job=1 gender=1 level=12\n"
                        "role mei name=\"Mei\" guid=8 job=1 gender=1 level=12\n");
    ASSERT_EQ(engine::SharedTime::Join(server.time), "");
    const auto pass = [](int minutes) {
        engine::Clock::SetStep(30'000);
        for (int i = 0; i < 2 * minutes; ++i)
            Frame();
        engine::Clock::SetStep(50);
    };
    engine::Clock::SetStep(50);
    const auto goTo2nd = [&] {
        auto player = std::make_unique<Player>(server, "lin", 7, 1);
        EXPECT_TRUE(Wait([&] { return player->IsInWorld(); }));
        return player;
    };
    goTo2nd(); // nothing comes to a town where nobody has been
    Player lin(server, "lin", 7), mei(server, "mei", 8);
    ASSERT_TRUE(Wait([&] { return lin.IsInWorld() && mei.IsInWorld(); }));
    pass(16);
    for (Player* const one : {&lin, &mei})
        one->Say(CampaignJoinNtf{kBridge});
    u64 crab = 0;
    const auto strike = [&](Player& one) {
        ASSERT_TRUE(Wait([&] {
            for (const auto& [guid, seen] : one.Sees().all)
                crab = guid >> 60 == E_OBJ_MONSTER && seen.y > 80 ? guid : crab;
            return crab != 0;
        }));
        one.Say(SpellTarget{.id = 25, .target = crab});
        ASSERT_TRUE(Wait([&] { return one.Heard<SpellAck>().has_value(); }));
    };
    strike(lin);
    lin.Leave();
    const auto there = goTo2nd(); // its bridge is attacked too
    there->Say(CampaignJoinNtf{kBridge});
    crab = 0;
    strike(*there);
    for (Player* const one : {there.get(), &mei})
        one->Heard<NewMailNtf>();
    pass(11);
    EXPECT_TRUE(Wait([&] { return there->Heard<NewMailNtf>().has_value(); }));
    EXPECT_FALSE(mei.Heard<NewMailNtf>());
    EXPECT_TRUE(Wait([&] { return !there->Sees().all.contains(crab); }, 15'000)) << "it stays";
    const auto letters = [&](Player& one) {
        one.Say(MaillistReq{});
        std::optional<MaillistAck> list;
        EXPECT_TRUE(Wait([&] { return (list = one.Heard<MaillistAck>()).has_value(); }));
        return list.value_or(MaillistAck()).mails.size();
    };
    const size_t count = letters(*there);
    there->Leave();
    Player back(server, "lin", 7);
    Wait([] { return false; }, 2000);
    EXPECT_EQ(letters(back), count) << "one share is enough";
}

// Else a night with cut lines would bring more than a quiet one.
TEST_F(ClientTest, ACutLineIsNoRestFromHunting)
{
    constexpr u32 kBridge = 6;
    const std::string kept = engine::Folders::Data() + "/kept.txt";
    const std::vector<std::string> words = {
        "kept=" + kept, "tables=sample/content/resources/DB", "time", "port=0", "game", "port=0", "crowd=0"};
    {
        Server makesTheFile(words);
    }
    sample::Database(kept).Run("INSERT INTO kept VALUES ('SampleGrowth', '7', 'SampleGrowth experience=133900')");
    const Server server(words, "role lin name=\"Lin\" guid=7 job=1 gender=1 level=40\n");
    ASSERT_EQ(engine::SharedTime::Join(server.time), "");
    engine::Clock::SetStep(50);
    Player lin(server, "lin", 7);
    ASSERT_TRUE(Wait([&] { return lin.IsInWorld(); }));
    engine::Clock::SetStep(30'000);
    Wait([] { return false; }, 16 * 60'000);
    engine::Clock::SetStep(50);
    lin.Say(CampaignJoinNtf{kBridge});
    const auto hunt = [&] { // answers what the next crab teaches
        std::optional<RoleAttrExtRefNtf> learned;
        Wait(
            [&] {
                for (const auto& [guid, one] : lin.Sees().all)
                    if (guid >> 60 == E_OBJ_MONSTER && one.mostHp == 60 && std::abs(one.x - 60) <= 3 && one.y > 78)
                        lin.Say(SpellTarget{.id = 25, .target = guid});
                return (learned = lin.Heard<RoleAttrExtRefNtf>()).has_value();
            },
            60'000);
        return learned ? learned->attr_value : 0;
    };
    const i64 first = hunt();
    ASSERT_GT(first, 1);
    EXPECT_EQ(hunt(), first * 3 / 5) << "he has a level more";
    lin.Leave();
    lin.Return(server);
    EXPECT_EQ(hunt(), first * 3 / 5);
}

TEST_F(ClientTest, AfterAMonthCampaignsComeAgainAndLettersHaveGone)
{
    const Server server({"tables=sample/content/resources/DB", "time", "port=0", "game", "port=0"},
                        "role lin name=\"Lin\" guid=7 level=5\n");
    ASSERT_EQ(engine::SharedTime::Join(server.time), "");
    const auto look = [&] {
        engine::Clock::SetStep(5);
        Player player(server, "lin", 7);
        EXPECT_TRUE(Wait([&] { return player.IsInWorld(); }));
        player.Say(CampaignListReq{});
        player.Say(MaillistReq{});
        std::optional<CampaignListAck> campaigns;
        std::optional<MaillistAck> letters;
        EXPECT_TRUE(Wait([&] { return (campaigns = player.Heard<CampaignListAck>()).has_value(); }));
        EXPECT_TRUE(Wait([&] { return (letters = player.Heard<MaillistAck>()).has_value(); }));
        const auto hasMore = [](const CAMPAIGN_INFO& one) { return one.status != 3; };
        return std::pair(std::ranges::any_of(campaigns.value_or(CampaignListAck()).campaigns, hasMore),
                         letters.value_or(MaillistAck()).mails.size());
    };
    const auto [hadCampaigns, letters] = look();
    EXPECT_TRUE(hadCampaigns);
    EXPECT_GT(letters, 0u);
    engine::Clock::SetStep(60'000);
    constexpr int kMonth = 31 * 24 * 60;
    for (int minute = 0; minute < kMonth; ++minute)
        Frame();
    EXPECT_EQ(look(), std::pair(true, size_t()));
}

TEST_F(ClientTest, VipLastsItsDaysAndGoodsComeAgainEachDay)
{
    constexpr u32 kEgret = 3; // in the mall; there is one each day
    constexpr u16 kLamp = 1;
    constexpr int kDay = 10; // minutes
    const Server server({"tables=sample/content/resources/DB", "time", "port=0", "game", "port=0", "day=600000"},
                        "role lin name=\"Lin\" guid=7 level=5\n");
    ASSERT_EQ(engine::SharedTime::Join(server.time), "");
    const auto look = [&](bool buys) { // at his level, and how many egrets are left
        engine::Clock::SetStep(5);
        Player player(server, "lin", 7);
        EXPECT_TRUE(Wait([&] { return player.IsInWorld(); }));
        if (buys) {
            for (int i = 0; i < 2; ++i)
                player.Say(VipItemBuyReq{kLamp});
            player.Say(VipLevelBuyReq{1});
            player.Say(TradeMallBuy{.item_index = kEgret, .item_amount = 1});
        }
        player.Say(TradeMallListReq{0});
        player.Say(VipItemListReq{});
        std::optional<TradeMallListAck> goods;
        std::optional<VipItemListAck> vip;
        EXPECT_TRUE(Wait([&] { return (goods = player.Heard<TradeMallListAck>()).has_value(); }));
        EXPECT_TRUE(Wait([&] { return (vip = player.Heard<VipItemListAck>()).has_value(); }));
        if (buys)
            EXPECT_EQ(player.Heard<VipItemBuyAck>().value_or(VipItemBuyAck()).errcode, u32(ERR_VIP_ENABLE)) << "once";
        return std::pair(int(vip->vip_level), int(goods->item_list.at(kEgret - 1).num));
    };
    const auto pass = [](int days) {
        engine::Clock::SetStep(60'000);
        for (int minute = 0; minute < days * kDay; ++minute)
            Frame();
    };
    EXPECT_EQ(look(true), std::pair(1, 0));
    pass(29);
    EXPECT_EQ(look(false), std::pair(1, 1));
    pass(2);
    EXPECT_EQ(look(false), std::pair(0, 1));
}

TEST_F(ClientTest, EveryMessageGoesToTheServerAndBack)
{
    const Server server({"game", "port=0", "echo=1"});
    Exchange exchange;
    const SocketSession session = Sockets::Instance().Connect("127.0.0.1", std::stoi(server.ports.at(0)), exchange);
    ASSERT_TRUE(Wait([&] { return exchange.reply.size() == 1; }));
    exchange.reply.clear();

    std::mt19937 random(11);
    std::vector<AnyMessage> sent;
    for (int round = 0; round < 3; ++round)
        for (const Layout* layout : Registry::Messages()) {
            const AnyMessage& message = sent.emplace_back(*layout);
            FillRandom(*layout, message.Get(), random);
            Buffer frame;
            ASSERT_TRUE(AppendFrame(*layout, message.Get(), frame));
            ASSERT_TRUE(Sockets::Instance().Send(session, frame));
        }
    ASSERT_TRUE(Wait([&] { return exchange.reply.size() == sent.size(); }))
        << exchange.reply.size() << " of " << sent.size();
    for (size_t i = 0; i < sent.size(); ++i) {
        const Layout& layout = sent[i].GetLayout();
        const AnyMessage received(layout);
        std::string fault;
        ASSERT_TRUE(Decode(layout, received.Get(), Bytes(exchange.reply[i]).subspan(8), &fault)) << fault;
        EXPECT_TRUE(IsEqual(layout, sent[i].Get(), received.Get())) << Dump(layout, sent[i].Get(), Secrets::Show);
    }
    Sockets::Instance().Disconnect(session);
}

TEST_F(ClientTest, TheRightServerIsChosenAndLetsIn)
{
    const Server server({"game", "port=0", "refusal=1",           // doesn't want anybody
                         "game", "port=0", "delay=900", "load=1", // too slow
                         "game", "port=0", "delay=20", "load=99", // full
                         "game", "port=0", "load=40"},            // this one
                        "account lin secret\n"
                        "role lin name=\"Lin\" guid=7 level=30\n"
                        "on EnterGSReqEx roleguid=7\n"
                        "    usual\n"
                        "    repeat 3\n"
                        "        send GSVersion version=\"world $(i*2+1)\"\n");
    NetModule& net = *Modules::Net();
    Handlers::On<RandKeyNtf>([this](RandKeyNtf& ntf) { randomKey.assign(ntf.code.begin(), ntf.code.end()); });
    // Frames as long as on a phone, so that quick answers come together.
    engine::Clock::SetStep(33);
    ASSERT_TRUE(net.Connect({"127.0.0.1", "127.0.0.1", "127.0.0.1", "localhost"}, server.ports));
    ASSERT_TRUE(Wait([&] { return !randomKey.empty(); }));
    EXPECT_EQ(std::to_string(net.CurrentPort), server.ports[3]);
    EXPECT_EQ(events, (std::vector<std::string>{"connected"}));

    EXPECT_EQ(LogIn("lin", "wrong").errcode, ERR_LOGIN_WRONG_PASSWORD);
    EXPECT_EQ(LogIn("tom", "secret").errcode, ERR_LOGIN_WRONG_USER);
    const LoginAck login = LogIn("Lin", "secret");
    EXPECT_EQ(login.errcode, ERR_OK);
    const u32 user = login.dbobjid;

    CreateRoleReq create;
    create.createrole.job = job_mage;
    create.createrole.gender = gender_male;
    create.createrole.name = "Mei";
    EXPECT_EQ(Ask<CreateRoleAck>(create).errcode, ERR_OK);
    EXPECT_EQ(Ask<CreateRoleAck>(create).errcode, ERR_ROLENAMEEXIST);
    const auto roles = Ask<GetRoleListAck>(GetRoleListReq()).rolelist;
    ASSERT_EQ(roles.size(), 2u);
    EXPECT_EQ(roles[0].name + " " + roles[1].name, "Lin Mei");

    std::vector<std::string> versions;
    Handlers::On<GSVersion>([&](GSVersion& version) { versions.push_back(version.version); });
    EnterGSReqEx enter;
    enter.roleguid = 7;
    EXPECT_EQ(Ask<EnterGSAck>(enter).errcode, ERR_OK);
    EXPECT_TRUE(Wait([&] { return versions.size() == 3; }));
    EXPECT_EQ(versions, (std::vector<std::string>{"world 1", "world 3", "world 5"}));

    // The connection is lost and the same person goes on, known by the key of the old one: any bytes.
    ReLoginReq again;
    again.user_id = user;
    again.session_key = randomKey;
    randomKey.clear();
    ASSERT_TRUE(net.Connect("127.0.0.1", std::stoi(server.ports[3])));
    ASSERT_TRUE(Wait([&] { return !randomKey.empty(); }));
    ++again.user_id;
    EXPECT_EQ(Ask<ReLoginAck>(again).errcode, ERR_LOGINTIMEOUT);
    --again.user_id;
    EXPECT_EQ(Ask<ReLoginAck>(again).errcode, ERR_OK);
    EXPECT_EQ(Ask<GetRoleListAck>(GetRoleListReq()).rolelist.size(), 2u);
}

TEST_F(ClientTest, RolesAreThereWhenTheServerStartsAnew)
{
    const std::string kept = engine::Folders::Data() + "/kept.txt";
    for (const int signal : {SIGKILL, SIGTERM}) {
        Server server({"kept=" + kept, "game", "port=0"});
        ASSERT_TRUE(Greet(server));
        EXPECT_EQ(LogIn("lin", "any").errcode, ERR_OK);
        CreateRoleReq create;
        create.createrole.name = signal == SIGKILL ? "阿澈" : "小棠 \"二\"";
        create.createrole.job = create.createrole.gender = 1;
        EXPECT_EQ(Ask<CreateRoleAck>(create).errcode, ERR_OK);
        Wait([] { return false; }, 100); // a moment later it is in the file
        server.End(signal);
    }
    const Server server({"kept=" + kept, "game", "port=0"});
    ASSERT_TRUE(Greet(server));
    EXPECT_EQ(LogIn("LIN", "any").errcode, ERR_OK);
    const auto roles = Ask<GetRoleListAck>(GetRoleListReq()).rolelist;
    ASSERT_EQ(roles.size(), 2u);
    EXPECT_EQ(roles[0].name + " " + roles[1].name, "阿澈 小棠 \"二\"");
    EXPECT_NE(roles[0].guid, roles[1].guid);
}

// What goes from one to another would else be lost, or be there twice.
TEST_F(ClientTest, AFullDiskKeepsNoHalfOfAChange)
{
    const std::string file = engine::Folders::Data() + "/kept.txt";
    {
        sample::KeptRecords kept(file);
        sample::Database(file).Run("CREATE TRIGGER full BEFORE INSERT ON kept WHEN NEW.owner = 'b' "
                                   "BEGIN SELECT RAISE(ROLLBACK, 'database or disk is full'); END");
        for (const char* owner : {"a", "b", "c"})
            kept.Of<SampleAccount>(owner).user_id = 5;
        EXPECT_THROW(kept.Save(), std::runtime_error);
    }
    std::string owners;
    sample::Database(file).Run("SELECT owner FROM kept", {}, [&](const auto& row) { owners += row[0]; });
    EXPECT_EQ(owners, "");
}

// Time goes on while no server runs, even if the machine was started anew.
TEST_F(ClientTest, WhatWasBoughtAndWonOutlivesTheServer)
{
    const std::string kept = engine::Folders::Data() + "/kept.txt";
    const auto start = [&] {
        return std::make_unique<Server>(
            std::vector<std::string>{"kept=" + kept, "tables=sample/content/resources/DB", "game", "port=0", "crowd=0"},
            "role lin name=\"Lin\" guid=7 job=1 gender=1 level=5\n");
    };
    constexpr int kPlace = 52; // one step from where he begins
    std::unique_ptr<Server> server = start();
    {
        Player player(*server, "lin", 7);
        ASSERT_TRUE(Wait([&] { return player.IsInWorld(); }));
        player.Say(VipLevelBuyReq{2});
        player.Say(FamilyNameInputAck{"守灯人"});
        player.Say(SubmitForm{"攻城战申请表单", "", 0, {}});
        std::optional<PlayerFamilyChangeNtf> family;
        EXPECT_TRUE(Wait([&] {
            const auto heard = player.Heard<PlayerFamilyChangeNtf>();
            family = heard ? heard : family;
            return family && family->castle_name == "苇桥";
        }));
        player.Say(MoveReq{move_walk, 58, kPlace, 1});
        EXPECT_TRUE(Wait([&] { return player.Sees().all.at(player.Role()).y == kPlace; }));
        server.reset();
    }
    server = start();
    Player player(*server, "lin", 7);
    ASSERT_TRUE(Wait([&] { return player.IsInWorld(); }));
    player.Say(VipItemListReq{});
    std::optional<VipItemListAck> vip;
    EXPECT_TRUE(Wait([&] { return (vip = player.Heard<VipItemListAck>()).has_value(); }));
    EXPECT_EQ(vip.value_or(VipItemListAck()).vip_level, 2);
    EXPECT_TRUE(Wait([&] {
        const auto family = player.Heard<PlayerFamilyChangeNtf>();
        return family && family->castle_name == "苇桥";
    }));
    EXPECT_EQ(player.Sees().all.at(player.Role()).y, kPlace);
}

TEST_F(ClientTest, AccountsOfThePortalAreGoodHereToo)
{
    const std::string file = engine::Folders::Data() + "/world.db";
    sample::WorldStore world(file);
    sample::PortalAccounts portal(world);
    const Server server({"game", "port=0", "world=" + file});
    const auto logIn = [&](const char* account, const char* password) {
        EXPECT_TRUE(Greet(server));
        return LogIn(account, password).errcode;
    };
    EXPECT_EQ(logIn("ache", "lantern"), ERR_LOGIN_WRONG_PASSWORD);
    EXPECT_EQ(logIn("Ache", "lantern1"), ERR_OK);
    const auto byWord = [&](auto login, std::string_view token) {
        EXPECT_TRUE(Greet(server));
        login.user_name = "Ache";
        login.token.assign(token.begin(), token.end());
        return Ask<LoginAck>(login).errcode;
    };
    const auto reply = portal.Answer("/smallTarget/login", {{"userName", "ache"}, {"passWord", "lantern1"}}, "");
    ASSERT_TRUE(reply);
    const std::string token = reply->entity.value("token", "");
    for (const std::string& wrong : {std::string(), std::string("any"), token + "x"}) {
        EXPECT_EQ(byWord(LoginReq3rd(), wrong), ERR_LOGIN_WRONG_PASSWORD) << wrong;
        EXPECT_EQ(byWord(CloudLoginReq3rd(), wrong), ERR_LOGIN_WRONG_PASSWORD) << wrong;
    }
    EXPECT_EQ(byWord(LoginReq3rd(), token), ERR_OK) << reply->entity.dump();
    EXPECT_EQ(byWord(CloudLoginReq3rd(), token), ERR_OK);
    EXPECT_EQ(logIn("newcomer", "reeds123"), ERR_LOGIN_WRONG_USER);
    portal.Answer("/smallTarget/register",
                  {{"username", "newcomer"}, {"password", "reeds123"}, {"password2", "reeds123"}}, "");
    EXPECT_EQ(logIn("newcomer", "reeds124"), ERR_LOGIN_WRONG_PASSWORD) << "the portal made it meanwhile";
    EXPECT_EQ(logIn("newcomer", "reeds123"), ERR_OK);

    // Nobody puts his own phone in the place of the one that can set a new password, which logs out the others.
    const std::string phone = "13800000001", other = "13900000001";
    portal.Answer("/qvx/user/sendCode", {{"tel", other}}, reply->session);
    EXPECT_NE(
        portal.Answer("/qvx/user/bindTel", {{"tel", other}, {"verifyCode", portal.CodeFor(other)}}, reply->session)
            ->code,
        0);
    portal.Answer("/smallTarget/sendCode", {{"userName", "ache"}, {"cellphone", phone}}, "");
    portal.Answer("/smallTarget/editPassword",
                  {{"username", "ache"}, {"password", "lantern9"}, {"verycode", portal.CodeFor(phone)}}, "");
    EXPECT_EQ(byWord(LoginReq3rd(), token), ERR_LOGIN_WRONG_PASSWORD);
    EXPECT_FALSE(portal.IsOpen(reply->session));
}

// Whoever knows nothing but a name or a number.
TEST_F(ClientTest, StrangersOpenNoAccount)
{
    ASSERT_EQ(common::CipherKeys::Load("sample/content/settings/ciphers.cfg"), "");
    const std::string file = engine::Folders::Data() + "/world.db";
    const auto kept = std::make_shared<sample::KeptRecords>();
    kept->Join(std::make_shared<sample::WorldStore>(file));
    sample::PortalAccounts portal(*kept->World());
    sample::RegisterService service(kept);
    sample::WebServer web;
    sample::ServeLoginPage(web, kept->World());
    const Server server({"game", "port=0", "world=" + file});
    const std::string phone = "13800012345";

    const auto forward = [&](const char* path, const nlohmann::json& request) {
        const nlohmann::json envelope{{"url", common::EncodeBase64(path)},
                                      {"postdata", common::EncodeBase64(request.dump())}};
        return nlohmann::json::parse(service.Answer(envelope.dump()));
    };
    const auto form = [&](const std::string& fields) {
        return nlohmann::json::parse(service.Answer(fields))["state"].get<int>();
    };
    const auto sendCode = [&] {
        return forward("/SendVerifyCode", {{"phone", phone}, {"biztype", "1"}, {"sign", SignOfCode(phone + "1")}});
    };
    const auto code = [&] { return portal.CodeFor(phone); };
    const auto logIn = [&](const std::string& account, const std::string& password) {
        EXPECT_TRUE(Greet(server));
        return LogIn(account, password).errcode;
    };
    const auto byWord = [&](const std::string& account, const std::string& token) {
        EXPECT_TRUE(Greet(server));
        LoginReq3rd login;
        login.user_name = account;
        login.token.assign(token.begin(), token.end());
        return Ask<LoginAck>(login).errcode;
    };

    // The number says nothing of the code, and nobody tries them all.
    EXPECT_EQ(sendCode()["code"], 0);
    const std::string first = code(), wrong = first == "12345" ? "54321" : "12345";
    for (int i = 0; i < 5; ++i)
        EXPECT_NE(forward("/Register", {{"accountname", phone}, {"verifycode", wrong}})["code"], 0);
    EXPECT_NE(forward("/Register", {{"accountname", phone}, {"verifycode", first}})["code"], 0);
    EXPECT_NE(forward("/Register", {{"accountname", phone}, {"password", "lantern1"}})["code"], 0);
    sendCode();
    nlohmann::json old = kept->World()->Get("code", "", phone);
    old["at"] = old["at"].get<int64_t>() - 3600;
    kept->World()->Put("code", "", phone, old);
    EXPECT_NE(forward("/Register", {{"accountname", phone}, {"verifycode", code()}})["code"], 0) << "an old one";
    sendCode();
    const auto made = forward("/Register", {{"accountname", phone}, {"verifycode", code()}});
    ASSERT_EQ(made["code"], 0) << made;

    // An account without a password opens by its own token.
    EXPECT_EQ(logIn(phone, "any"), ERR_LOGIN_WRONG_PASSWORD);
    EXPECT_EQ(byWord(phone, "any"), ERR_LOGIN_WRONG_PASSWORD);
    EXPECT_EQ(byWord(phone, made["entitydata"]["logintoken"]), ERR_OK);

    // Nor does a stranger's phone become that of somebody of the portal.
    sendCode();
    const std::string bind = "act=bindphonenumber&username=xiaotang&phonenumber=13800012346&verycode=";
    EXPECT_EQ(form("act=sendphonecode&username=xiaotang&phonenumber=13800012346&apptype=1&sign=" +
                   SignOfCode("xiaotang138000123461")),
              1);
    const std::string known = portal.CodeFor("13800012346");
    EXPECT_EQ(form(bind + known), 2);
    EXPECT_EQ(form(bind + known + "&password=" + common::Md5HexUpper("xiaotanglantern2")), 1);

    // One name is one person's, whoever was asked first.
    EXPECT_EQ(forward("/Register", {{"accountname", "Ache"}, {"password", "mine1234"}})["code"], 9024);
    EXPECT_EQ(forward("/Register", {{"accountname", "river"}, {"password", "lantern1"}})["code"], 0);
    for (const char* const name : {"ACHE", "river"})
        EXPECT_EQ(portal
                      .Answer("/smallTarget/register",
                              {{"username", name}, {"password", "mine1234"}, {"password2", "mine1234"}}, "")
                      ->code,
                  9024)
            << name;
    EXPECT_EQ(portal.Answer("/smallTarget/login", {{"userName", "river"}, {"passWord", "lantern1"}}, "")->code, 0);

    // The login page asks for the password, too.
    const auto page = [&](const std::string& body) {
        const auto request = engine::WebRequest::Post(web.Address() + "/accounts/lamp", body, 30);
        EXPECT_TRUE(Wait([&] { return request->IsDone(); }));
        return request->Status() == 200 ? request->Body() : "";
    };
    for (const std::string& body : {std::string("ache"), std::string("ache\nmine1234"), phone + "\n", phone})
        EXPECT_EQ(page(body), "") << body;
    EXPECT_EQ(byWord("ache", page("ache\nlantern1")), ERR_OK);
    EXPECT_EQ(byWord("灯客", page("灯客\nreeds123")), ERR_OK) << "somebody new";
}

TEST_F(ClientTest, AnothersWordOpensNoAccountThatHasAPassword)
{
    const Server server({"game", "port=0"}, "account lin lantern1\n");
    for (const char* const name : {"lin", "Lin"}) {
        ASSERT_TRUE(Greet(server));
        LoginReq3rd login;
        login.user_name = name;
        EXPECT_EQ(Ask<LoginAck>(login).errcode, ERR_LOGIN_WRONG_PASSWORD) << name;
    }
}

TEST_F(ClientTest, WhatCantBeAnsweredEndsNoServer)
{
    const Server server({"game", "port=0"}, "role lin name=\"Lin\" guid=7 level=5\n"); // without keys for forms
    ASSERT_TRUE(Greet(server));
    EXPECT_EQ(LogIn("lin", "any").errcode, ERR_OK);
    EXPECT_TRUE(Modules::Net()->Send(SubmitForm2()));
    EXPECT_EQ(Ask<GetRoleListAck>(GetRoleListReq()).rolelist.size(), 1u);
}

TEST_F(ClientTest, NobodyGetsInWithAnEmptyKey)
{
    const Server server({"game", "port=0", "delay=100"});
    for (int i = 0; i < 2; ++i) {
        Exchange exchange; // speaks before the server has greeted
        const SocketSession session = Sockets::Instance().Connect("127.0.0.1", std::stoi(server.ports[0]), exchange);
        ASSERT_TRUE(Wait([&] { return exchange.isOpen; }));
        Buffer frame;
        ASSERT_TRUE(AppendFrame(ReLoginReq(), frame));
        Sockets::Instance().Send(session, frame);
        ASSERT_TRUE(Wait([&] { return exchange.reply.size() >= 3; })); // the handshake, the key, the answer
        ReLoginAck ack;
        ASSERT_TRUE(Decode(ack, Bytes(exchange.reply[2]).subspan(8)));
        EXPECT_EQ(ack.errcode, ERR_LOGINTIMEOUT);
        Sockets::Instance().Disconnect(session);
    }
}

TEST_F(ClientTest, AServerThatEndsIsHeardToTheLastWord)
{
    for (const int signal : {SIGTERM, SIGKILL}) {
        Server server({"game", "port=0"});
        ASSERT_TRUE(Greet(server));
        events.clear();
        Handlers::On<KickUserNtf>([&](KickUserNtf& kick) { events.push_back(kick.errmsg); });
        server.End(signal);
        EXPECT_TRUE(Wait([&] { return HasEvent("disconnected"); }, 1000));
        EXPECT_EQ(events, signal == SIGTERM ? (std::vector<std::string>{"服务器停止", "disconnected"})
                                            : (std::vector<std::string>{"disconnected"}));
        EXPECT_FALSE(Modules::Net()->Send(HeartBeatAck()));
    }
    // Nobody is there any more.
    events.clear();
    EXPECT_TRUE(Modules::Net()->Connect("127.0.0.1", 1));
    EXPECT_TRUE(Wait([&] { return HasEvent("no net"); }));
    EXPECT_FALSE(Modules::Net()->Connect(std::vector<std::string>(), std::vector<std::string>()));
}

TEST_F(ClientTest, ANewAttemptReplacesTheOld)
{
    const Server server({"game", "port=0", "delay=300", "game", "port=0"});
    NetModule& net = *Modules::Net();
    const auto runFrames = [&](int count) {
        for (int i = 0; i < count; ++i)
            Frame();
    };
    net.Connect("127.0.0.1", std::stoi(server.ports[0]));
    Frame();
    net.Connect("127.0.0.1", std::stoi(server.ports[1]));
    EXPECT_TRUE(Wait([&] { return HasEvent("connected"); }));
    runFrames(90); // longer than the first server thinks
    EXPECT_EQ(events, (std::vector<std::string>{"connected"}));
    EXPECT_EQ(std::to_string(net.CurrentPort), server.ports[1]);

    net.Connect("127.0.0.1", std::stoi(server.ports[0]));
    Frame();
    net.Disconnect(true);
    runFrames(90);
    EXPECT_EQ(events, (std::vector<std::string>{"connected"}));
    EXPECT_FALSE(net.IsConnected());
}

TEST_F(ClientTest, BrokenFramesHurtNobody)
{
    const struct {
        const char* name;
        const char* bytes;
        bool ends; // the session
    } cases[] = {
        {"shorter than its own length", "03000000", true},
        {"no length at all", "00000000", true},
        {"longer than anything", "01004000", true},
        {"negative", "ffffffff", true},
        {"no ids", "0600000001000a00000001000100aabb", false},
        {"a number cut short", "0a000000010001000102", false},
        {"two thousand million roles", "0c0000000300a60100943577", false},
        {"a list longer than the body", "1700000001000a00000000000000ff0000000000000000", false},
        {"unknown ids", "08000000ffffffff", false},
        {"the begin of a frame, then the end", "64000000010001", true},
    };
    std::string script; // the role's number chooses the case
    for (size_t i = 0; i < std::size(cases); ++i)
        script +=
            fmt::format("on DeleteRoleReq guid={}\n"
                        "    send KickUserNtf errmsg=\"before\"\n"
                        "    raw {}\n"
                        "    {}\n",
                        i, cases[i].bytes, cases[i].ends ? "wait 50\n    close" : "send KickUserNtf errmsg=\"after\"");
    const Server server({"game", "port=0"}, script);
    for (size_t i = 0; i < std::size(cases); ++i) {
        const auto& [name, bytes, ends] = cases[i];
        ASSERT_TRUE(Greet(server)) << name;
        events.clear();
        Handlers::On<KickUserNtf>([&](KickUserNtf& kick) { events.push_back(kick.errmsg); });
        Modules::Net()->Send(DeleteRoleReq{i});
        const std::string last = ends ? "disconnected" : "after";
        EXPECT_TRUE(Wait([&] { return HasEvent(last); }, 2000)) << name;
        EXPECT_EQ(events, (std::vector<std::string>{"before", last})) << name;
    }
}

TEST_F(ClientTest, AnHourTakesNoLongerThanItsFrames)
{
    const Server server({"time", "port=0", "game", "port=0"}, "on LogoutRpt\n"
                                                              "    wait 3600000\n"
                                                              "    send GSVersion version=\"later\"\n");
    ASSERT_EQ(engine::SharedTime::Join(server.time), "");
    ASSERT_TRUE(Greet(server));
    bool isLater = false;
    Handlers::On<GSVersion>([&](GSVersion&) { isLater = true; });
    engine::Clock::SetStep(500);
    const uint64_t start = engine::Clock::Milliseconds();
    Modules::Net()->Send(LogoutRpt());
    EXPECT_TRUE(Wait([&] { return isLater; }, 4'000'000));
    EXPECT_NEAR(double(engine::Clock::Milliseconds() - start), 3'600'000, 2000);
}

TEST_F(ClientTest, PingsMeasureTheWayNotTheFrame)
{
    const Server server({"game", "port=0"});
    engine::Clock::SetStep(50);
    PingAdapter::Port = std::stoi(server.ports[0]);
    PingAdapter pings;
    pings.Connect("localhost");
    pings.Connect("no.such.host.invalid");
    EXPECT_EQ(pings.GetTick("localhost"), 0);
    EXPECT_TRUE(Wait([&] { return pings.GetTick("localhost") > 0; }));
    EXPECT_LT(pings.GetTick("localhost"), 40);
    EXPECT_EQ(pings.GetTick("no.such.host.invalid"), 0);
    pings.Clear();
    EXPECT_EQ(pings.GetTick("localhost"), 0);
}

TEST_F(ClientTest, TheServerIsAnsweredByItself)
{
    const Server server({"game", "port=0"},
                        "on LogoutRpt\n"
                        "    send GlobalNtf int_data=[{name=\"NpcDistance\" value=5} {name=\"x\"}]\n"
                        "    send ErrorAck ecode=3502\n"
                        "    send ErrorAck ecode=1000\n"
                        "    send DummyPackage package=0x07000000e903000000000000000000000000\n"
                        "    send HeartBeatReq\n"
                        "    send NetDelayReq ping=1\n"
                        "    wait 100\n"
                        "    send NetDelayReq gs_tick=1 gt_tick=2 sg_tick=3\n"
                        "    send NetDelayReq\n"
                        "on HeartBeatAck\n"
                        "    send GSVersion version=\"beat\"\n"
                        "on NetDelayAck sg_elpase=3 gt_elpase=2 gs_elpase=1\n"
                        "    send GSVersion version=\"$baidu_delay\"\n"
                        "on NetDelayAck\n"
                        "    send GSVersion version=\"unasked\"\n");
    PingAdapter::SearchHost = "127.0.0.1";
    PingAdapter::ShopHost = "no.such.host.invalid";
    PingAdapter::Port = std::stoi(server.ports[0]);
    ASSERT_TRUE(Greet(server));
    LuaManager::Instance().RunLuaString(
        "errors = '' function OnGameLuaEvent(id) errors = errors .. id .. ':' .. LuaParam[1] .. ' ' end");
    HandleSessionMessages();
    HandleRefusals();
    std::vector<std::string> said;
    Handlers::On<GSVersion>([&](GSVersion& version) { said.push_back(version.version); });
    Modules::Net()->Send(LogoutRpt());
    ASSERT_TRUE(Wait([&] { return said.size() == 2; }));
    EXPECT_EQ(said[0], "beat");
    EXPECT_GT(std::stoi(said[1]), 0);
    EXPECT_EQ(GameStatus::Instance().m_NPCTalkDistance, 5u);
    EXPECT_EQ(LuaState::GetVar<std::string>("errors"), "83:1000 84:1001 "); // the player's, the hero's
    EXPECT_FALSE(Wait([&] { return said.size() > 2; }, 100));
}

TEST_F(ClientTest, StepsAreThrottledInOrder)
{
    const Server server({"game", "port=0", "echo=1"});
    NetModule& net = *Modules::Net();
    std::vector<std::string> back;
    Handlers::On<GSVersion>([&](GSVersion& version) { back.push_back(version.version); });
    ASSERT_TRUE(net.Connect("127.0.0.1", std::stoi(server.ports[0])));
    ASSERT_TRUE(Wait([&] { return net.IsConnected(); }));
    // Anything with the ids of a step will do.
    static constexpr Field kNone[1] = {};
    static const Layout step{"Step", 3, 17, true, std::span(kNone).first(0), nullptr, nullptr};
    int steps = 0;
    const DoorFilled speed(NetModule::MoveSpeed, [&] {
        ++steps;
        return 50u;
    });
    for (const char* text : {"a", "b"}) {
        net.Send(step, nullptr);
        GSVersion version;
        version.version = text;
        net.Send(version);
    }
    EXPECT_TRUE(Wait([&] { return back.size() == 2; }, 90)); // others go past a step that waits
    EXPECT_TRUE(Wait([&] { return steps > 20; }));
}

TEST_F(ClientTest, FormsAndTunnelledRequestsAreAnswered)
{
    const char* keys = "sample/content/settings/ciphers.cfg";
    ASSERT_EQ(common::CipherKeys::Load(keys), "");
    const Server server({std::string("keys=") + keys, "game", "port=0"},
                        "role lin name=\"Lin\" guid=7 level=30\n"
                        "on GMCommandReq\n"
                        "    send SubmitFormAck2 check=0x0203000000\n");
    ASSERT_TRUE(Greet(server));
    EXPECT_EQ(LogIn("lin", "any").errcode, ERR_OK);
    EnterGSReqEx enter;
    enter.roleguid = 7;
    EXPECT_EQ(Ask<EnterGSAck>(enter).errcode, ERR_OK);

    GameStatus& status = GameStatus::Instance();
    status.m_PlayerSelfID = 7;
    std::vector<std::string> results;
    Handlers::On<SubmitFormAck>([&](SubmitFormAck& ack) { results.push_back(ack.result); });
    const auto submit = [&] {
        SubmitForm form{.script_name = "bank", .function_name = "take"};
        form.info = {ProtocolTools::GetParmInfo("玉"), ProtocolTools::GetParmInfo(int32_t(-2))};
        const size_t before = results.size();
        EXPECT_TRUE(SendSubmitForm(form));
        EXPECT_TRUE(Wait([&] { return results.size() > before; }));
    };
    submit(); // plain
    Handlers::On<SubmitFormAck2>([&](SubmitFormAck2& ack) { status.m_SubmitFormCheckBuff = ack.check; });
    Ask<SubmitFormAck2>(GMCommandReq());
    submit(); // with the answer to the challenge
    status.m_UseCryptedForm = true;
    submit(); // scrambled
    status.m_UseCryptedForm = false;
    status.m_SubmitFormCheckBuff = {};
    EXPECT_EQ(results, std::vector<std::string>(3, "bank.take(玉, -2)"));

    std::string name;
    Tunnel::On<pb::ClientGS::BatchRoleInfoAck>(
        [&](const pb::ClientGS::BatchRoleInfoAck& ack) { name = ack.role_list(0).name() + " " + ack.param(); });
    pb::ClientGS::BatchRoleInfoReq request;
    request.set_param("OnTeams");
    request.add_guid_list(7);
    EXPECT_TRUE(Modules::Net()->SendProtobufMsg(request));
    EXPECT_TRUE(Wait([&] { return !name.empty(); }));
    EXPECT_EQ(name, "Lin OnTeams");
    Tunnel::Clear();
}

TEST_F(ClientTest, AWholeSceneArrivesAsItWasRecorded)
{
    const sample::MarketScene scene;
    std::vector<std::string> recorded;
    std::string script = "on LogoutRpt\n";
    for (const AnyMessage& message : scene.messages) {
        recorded.push_back(Dump(message.GetLayout(), message.Get()));
        script += "    send " + recorded.back() + "\n";
    }
    const Server server({"game", "port=0"}, script);
    ASSERT_TRUE(Greet(server));
    std::vector<std::string> received;
    for (const Layout* layout : Registry::Messages())
        if (layout->module == 3)
            Handlers::Add(*layout, [&, layout](void* message) { received.push_back(Dump(*layout, message)); });
    Modules::Net()->Send(LogoutRpt());
    EXPECT_TRUE(Wait([&] { return received.size() >= recorded.size(); }));
    ASSERT_EQ(received.size(), recorded.size());
    for (size_t i = 0; i < recorded.size(); ++i)
        ASSERT_EQ(received[i], recorded[i]);
}

TEST(GameScript, FaultsNameTheirLine)
{
    const std::pair<const char*, const char*> cases[] = {
        {"on Nothing\n", "line 1: there is no message 'Nothing'"},
        {"# a note\non connect\n    send LoginAck colour=1\n", "line 3: LoginAck has no field 'colour'"},
        {"on connect\n    jump\n", "line 2: there is no step 'jump'"},
        {"sometimes\n", "line 1: 'sometimes' is no account, role, on or every"},
        {"role lin level=x\n", "line 1: ROLE_BRIEF_INFO.level has a wrong value"},
    };
    for (const auto& [text, fault] : cases)
        EXPECT_EQ(sample::GameScript().Load(text), fault);
}
