/*
 * Sends messages through the tunnel and back without a network. Wrap packs them, Arrive encodes
 * the wrapper and hands the body to Handlers, and lambdas added with Tunnel::On note what comes
 * out. Those lambdas refer to locals of their test, so none may outlive it; the fixture's
 * destructor sees to that.
 */
#include "game/protocol/tunnel.h"

#include "game/protocol/handlers.h"
#include "game/protocol/tunnel_messages.h"

#include "ClientDB.pb.h"
#include "ClientGS.pb.h"
#include "RobotCtl.pb.h"

#include <gtest/gtest.h>

namespace protocol {
namespace {

class TunnelTest : public testing::Test {
protected:
    ~TunnelTest() override
    {
        // Both are cleared together. The tunnel registers its wrappers only while its own map is
        // empty, so clearing Handlers alone would leave the next test without a way in.
        Tunnel::Clear();
        Handlers::Clear();
    }

    // Returns the text that Encode and Dispatch get for faults, so "" means that neither told of
    // one. Inner bytes that can't be parsed come out as an exception instead.
    static std::string Arrive(const AnyMessage& wrapper)
    {
        Buffer body;
        std::string fault;
        Encode(wrapper.GetLayout(), wrapper.Get(), body, &fault);
        Handlers::Dispatch(wrapper.GetLayout().module, wrapper.GetLayout().protocol, body, fault);
        return fault;
    }
};

TEST_F(TunnelTest, MessagesGoThroughUnderTheirNumbers)
{
    std::vector<uint64_t> targets;
    Tunnel::On<pb::ClientGS::SpellNtf>(
        [&](const pb::ClientGS::SpellNtf& spell) { targets.assign(spell.targets().begin(), spell.targets().end()); });
    pb::ClientGS::SpellNtf spell;
    spell.add_targets(7);
    spell.add_targets(9);
    const AnyMessage wrapper = Tunnel::Wrap(spell);
    // Stops the test on a wrong wrapper, before the next line goes through the pointer.
    ASSERT_TRUE(wrapper.As<ProtobufClientGS>());
    EXPECT_EQ(wrapper.As<ProtobufClientGS>()->proto_id, 1019);
    EXPECT_EQ(Arrive(wrapper), "");
    EXPECT_EQ(targets, (std::vector<uint64_t>{7, 9}));

    EXPECT_EQ(Tunnel::Wrap(pb::ClientDB::GetRoleListReq()).As<ProtobufClientDB>()->proto_id, 20001);
    EXPECT_EQ(Tunnel::Wrap(pb::RobotCtl::HeartBeatReq()).As<ProtobufRobotCtl>()->proto_id, 60002);
}

TEST_F(TunnelTest, AnEmptyMessageStillReachesItsHandlerFromItsOwnServer)
{
    int beats = 0;
    Tunnel::On<pb::RobotCtl::HeartBeatAck>([&](const pb::RobotCtl::HeartBeatAck&) { ++beats; });
    // No field is set, so the wrapper carries a number and no bytes; the handler must be called
    // all the same.
    const AnyMessage own = Tunnel::Wrap(pb::RobotCtl::HeartBeatAck());
    Arrive(own);
    EXPECT_EQ(beats, 1);
    AnyMessage other(ProtobufClientGS::kLayout);
    // The same number under another server's wrapper must not count as a beat.
    other.As<ProtobufClientGS>()->proto_id = own.As<ProtobufRobotCtl>()->proto_id;
    Arrive(other);
    EXPECT_EQ(beats, 1);
}

TEST_F(TunnelTest, WhatDoesNotFitIsNotPacked)
{
    EXPECT_FALSE(Tunnel::Wrap(pb::ClientGS::ROLE_INFO())); // a record without a number
    pb::ClientGS::GameNoticeNtf notice;
    // The content needs 4 bytes more than its characters: one for the tag and three for the
    // length, as a varint above 16,383 takes three. 65,531 + 4 is 65,535, the most that the u16
    // size can say; one character more is too many.
    notice.set_content(std::string(65531, 'x'));
    ASSERT_EQ(notice.ByteSizeLong(), 65535u);
    EXPECT_TRUE(Tunnel::Wrap(notice));
    notice.set_content(std::string(65532, 'x'));
    EXPECT_FALSE(Tunnel::Wrap(notice));
}

TEST_F(TunnelTest, ABrokenMessageIsToldAndUnknownNumbersAreDropped)
{
    bool isCalled = false;
    Tunnel::On<pb::ClientGS::SpellNtf>([&](const pb::ClientGS::SpellNtf&) { isCalled = true; });
    AnyMessage wrapper(ProtobufClientGS::kLayout);
    *wrapper.As<ProtobufClientGS>() = {1019, 3, {0x2a, 0xff, 0xff}};
    EXPECT_THROW(Arrive(wrapper), std::runtime_error);
    // The number is looked up before anything is parsed, so the same broken bytes raise nothing
    // under a number without handlers.
    wrapper.As<ProtobufClientGS>()->proto_id = 4711;
    EXPECT_EQ(Arrive(wrapper), "");
    EXPECT_FALSE(isCalled);
}

} // namespace
} // namespace protocol
