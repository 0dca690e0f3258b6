/*
 * Checks the choice of an address, the stuck state of a socket, and the way NetModule hands
 * received frames to handlers. The Sockets test talks to a real listener on the loopback address.
 * The NetModule tests need no connection: they give frames to OnRecv under session 0, which a
 * module holds before it connects, and call RecvDispatch by hand while handlers note what reaches
 * them.
 */
#include "game/net/net_module.h"

#include "game/protocol/frame.h"
#include "game/protocol/handlers.h"
#include "game/protocol/login_messages.h"
#include "game/protocol/servant_messages.h"
#include "game/protocol/session_messages.h"

#include <gtest/gtest.h>

#include <netinet/in.h>
#include <sys/socket.h>

#include <chrono>
#include <vector>

using namespace protocol;

namespace {

template <Declared T>
Buffer Frame(const T& message)
{
    Buffer frame;
    AppendFrame(message, frame);
    return frame;
}

// An empty message under other ids.
Buffer Frame(u16 module, u16 protocol)
{
    const FrameHeader header{sizeof header, module, protocol};
    Buffer frame;
    frame.Append({reinterpret_cast<const u8*>(&header), sizeof header});
    return frame;
}

struct NetModuleTest : testing::Test {
    // The registered handlers refer to the test's locals and outlive them, so they have to go
    // before another test runs.
    ~NetModuleTest() override { Handlers::Clear(); }
    NetModule net;
};

} // namespace

TEST(NetAdapter, ChoosesTheBestAddress)
{
    using Candidates = std::vector<NetAdapter::Candidate>; // delay, load
    // With 100 passed below, a delay of 100 beside one of 30 still lets the lower load win, and
    // 110 doesn't. In the last case the first stays although 40 is the shorter delay: delay
    // doesn't break a tie in load.
    const struct {
        const char* name;
        Candidates candidates;
        int best;
    } cases[] = {
        {"nobody answered", {}, -1},
        {"too far from the nearest", {{30, 80}, {110, 10}}, 0},
        {"just near enough", {{30, 80}, {100, 10}}, 1},
        {"all are crowded", {{30, 96}, {40, 97}}, 0},
        {"a crowded one is nearer", {{10, 96}, {60, 90}}, 1},
        {"equal loads", {{50, 20}, {40, 20}}, 0},
    };
    for (const auto& [name, candidates, best] : cases)
        EXPECT_EQ(NetAdapter::ChooseBest(candidates, 100), best) << name;
}

TEST(Sockets, KnowWhenNothingGetsThrough)
{
    struct : SocketEvents {
        void OnEstablish(SocketSession) override { isThere = true; }
        void OnRecv(SocketSession, Bytes) override {}
        void OnError(SocketSession, int) override {}
        void OnTerminate(SocketSession) override {}
        bool isThere = false;
    } events;
    const Descriptor listener(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0));
    // The port stays 0, so the system picks a free one and getsockname reads it back.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    const auto plain = reinterpret_cast<sockaddr*>(&address);
    ASSERT_EQ(::bind(listener.Get(), plain, size), 0);
    ASSERT_EQ(::listen(listener.Get(), 1), 0);
    ASSERT_EQ(::getsockname(listener.Get(), plain, &size), 0);

    Sockets sockets;
    const SocketSession session = sockets.Connect("127.0.0.1", ntohs(address.sin_port), events);
    const auto until = [&](const auto& isSo) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        bool was = false; // it may pass again
        while (!(was = isSo()) && std::chrono::steady_clock::now() < end)
            sockets.Run();
        return was;
    };
    ASSERT_TRUE(until([&] { return events.isThere; }));
    // The accepted socket doesn't block, so the reading loop below ends once it is drained and
    // Sockets::Run gets its turn to send more.
    const Descriptor peer(::accept4(listener.Get(), nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC));
    const std::vector<u8> much(16 << 20); // more than the system keeps for a peer that doesn't read
    EXPECT_TRUE(sockets.Send(session, much));
    EXPECT_TRUE(until([&] { return sockets.IsStuck(session); }));
    std::vector<u8> read(1 << 20);
    EXPECT_TRUE(until([&] {
        while (::recv(peer.Get(), read.data(), read.size(), 0) > 0)
            ;
        return !sockets.IsStuck(session);
    }));
}

TEST_F(NetModuleTest, ABurstIsSpreadOverFrames)
{
    int handled = 0;
    Handlers::On<HeartBeatReq>([&](HeartBeatReq&) { ++handled; }); // without a body, and yet it must arrive
    const auto queue = [&](size_t count, const Buffer& frame) {
        for (size_t i = 0; i < count; ++i)
            net.OnRecv(0, frame);
    };
    const Buffer beat = Frame(HeartBeatReq());
    queue(1200, beat);
    std::vector<int> frames;
    for (int before = 0; net.RecvPackageCount() > 0; before = handled) {
        net.RecvDispatch();
        frames.push_back(handled - before);
    }
    EXPECT_EQ(frames, (std::vector<int>{400, 300, 300, 200}));

    // Attribute notices are taken along for nothing while there is budget.
    handled = 0;
    // The 299 beats leave one of a share of 300 when the 400 notices come. If a notice cost as
    // much as a beat, two calls would take about 600 of these 702 frames and leave the last beats
    // waiting.
    queue(299, beat);
    queue(400, Frame(3, 27));
    queue(2, beat);
    queue(1, Frame(0, 0)); // the answer to the handshake
    for (int i = 0; i < 2; ++i)
        net.RecvDispatch();
    EXPECT_EQ(handled, 301);
    EXPECT_EQ(net.RecvPackageCount(), 0u);
}

TEST_F(NetModuleTest, AHerosPackageInsideAnotherIsDropped)
{
    int handled = 0;
    Handlers::On<DummyPackage>([&](DummyPackage& package) {
        ++handled;
        net.HandleDummyPkg(package.package);
    });
    Buffer package; // ever the same inside itself
    // Each turn wraps the package so far in another DummyPackage. The bytes are copied into it
    // before the buffer is cleared, and subspan(4) drops the length, as HandleDummyPkg takes only
    // module, protocol and body.
    for (int depth = 0; depth < 3; ++depth) {
        DummyPackage outer;
        outer.package.assign(package.Data(), package.Data() + package.Size());
        SetCounts(outer);
        package.Clear();
        package.Append(Bytes(Frame(outer)).subspan(4));
    }
    net.HandleDummyPkg(package);
    // If they were let through, the handler would run once for each of the three layers.
    EXPECT_EQ(handled, 0);
}

TEST_F(NetModuleTest, HandlersMayCloseDispatchAndThrow)
{
    std::vector<std::string> said;
    Handlers::On<KickUserNtf>([&](KickUserNtf& kick) {
        said.push_back(std::move(kick.errmsg)); // may be taken
        // The outer message makes the size 1; the inner one is handled within this call and makes
        // it 2, which takes the other branch. Its exception doesn't come out of HandleDummyPkg,
        // and the hero flag is down again when that returns.
        if (said.size() == 1) {
            Buffer inner; // the same message inside itself
            inner.Append(Bytes(Frame(KickUserNtf{7, "inner"})).subspan(4));
            net.HandleDummyPkg(inner);
            EXPECT_FALSE(net.IsUseDummyPkg());
        } else if (net.IsUseDummyPkg()) {
            said.back() += " for the hero";
        }
        throw std::runtime_error("a fault of the handler's");
    });
    Handlers::On<LoginAck>([&](LoginAck&) {
        net.Disconnect(true);
        said.push_back("closed");
    });
    net.OnRecv(0, Frame(KickUserNtf{1, "outer"}));
    Buffer cut = Frame(KickUserNtf{1, "cut"});
    cut.Cut(10);
    // Sets the length in front to the 10 bytes kept, so that only the body is too short.
    cut.Data()[0] = 10;
    net.OnRecv(0, cut); // logged, and no handler sees it
    net.OnRecv(0, Frame(LoginAck()));
    net.OnRecv(0, Frame(KickUserNtf{1, "in the same frame"}));
    net.RecvDispatch();
    // The frame behind LoginAck is still handled although that handler closed the connection.
    EXPECT_EQ(said, (std::vector<std::string>{"outer", "inner for the hero", "closed", "in the same frame"}));
    EXPECT_EQ(net.RecvPackageCount(), 0u);
}
