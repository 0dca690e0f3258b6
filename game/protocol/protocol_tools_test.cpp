/*
 * Checks the bridges between old and new forms: extension blobs, converted items, forwarded
 * messages, role lists and form parameters. The forwarding test sends encoded messages through
 * Handlers as if they had arrived, so it covers the codec and the conversion together. It uses the
 * handler table that the whole program shares and therefore clears it before and after.
 */
#include "game/protocol/protocol_tools.h"

#include "game/protocol/appearance_messages.h"
#include "game/protocol/combat_messages.h"
#include "game/protocol/form_messages.h"
#include "game/protocol/handlers.h"
#include "game/protocol/item_extension.h"
#include "game/protocol/item_messages.h"
#include "game/protocol/notice_messages.h"
#include "game/protocol/role_messages.h"
#include "game/protocol/skill_messages.h"

#include "ClientDB.pb.h"

#include <gtest/gtest.h>

namespace protocol {
namespace {

using Values = std::vector<u8>;

// An item with values that a careless widening would spoil: 65535 turns into -1 if taken as
// signed, and -2 into a large number if taken as unsigned.
ITEM_INFO OldSword()
{
    Equip equip;
    equip.Version = 3;
    equip.Quality[0] = {0x105, 65535};
    equip.GemSlot = {1, 2, 3};
    equip.RefineData = {7, 9};
    equip.LuckCurse = -2;
    ITEM_INFO sword;
    sword.guid = 77;
    sword.name = "竹节剑";
    WriteExtension(sword, equip);
    return sword;
}

TEST(ItemExtension, BlobsHaveTheirPublishedSizes)
{
    EXPECT_EQ(OldSword().ext_len, kEquipSize);
    ITEM_INFO_64 item;
    WriteExtension(item, Equip64());
    EXPECT_EQ(item.ext_len, kEquip64Size);
}

// ext_len decides, not the size of ext_data. With 40 bytes present but 106 announced, reading
// fails and leaves equip at its defaults; with 0 announced, it succeeds although the 40 bytes are
// still there.
TEST(ItemExtension, ShortAndMissingBlobs)
{
    ITEM_INFO item = OldSword();
    Equip equip;
    item.ext_data.resize(40); // while ext_len still says 106
    EXPECT_FALSE(ReadExtension(item, equip));
    EXPECT_EQ(equip.Version, 0);
    item.ext_len = 0;
    EXPECT_TRUE(ReadExtension(item, equip));
    item.ext_len = 8;
    // Eight bytes of 0xff are -1 as a signed 64-bit number.
    item.ext_data = {0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff};
    GoldBag gold;
    EXPECT_TRUE(ReadExtension(item, gold));
    EXPECT_EQ(gold.Gold, -1);
}

TEST(ProtocolTools, ItemsOfTheOldFormKeepWhatTheyHold)
{
    ITEM_INFO_64 now;
    ProtocolTools::ItemInfoTo64(OldSword(), now);
    EXPECT_EQ(now.name, "竹节剑");
    EXPECT_EQ(now.ext_len, kEquip64Size);
    Equip64 equip;
    ASSERT_TRUE(ReadExtension(now, equip));
    EXPECT_EQ(equip.Quality[0].attr_name, 0x105);
    EXPECT_EQ(equip.Quality[0].attr_value, 65535); // widened as it was: without a sign
    EXPECT_EQ(equip.RefineData.attr_value, 9);
    EXPECT_EQ(equip.LuckCurse, -2);

    // A skill book is shorter than an Equip, so its bytes must come through unchanged. The target
    // still holds the sword, which shows that nothing of an earlier item stays behind.
    ITEM_INFO book;
    WriteExtension(book, SkillItem{1234});
    ProtocolTools::ItemInfoTo64(book, now);
    EXPECT_EQ(now.ext_data, book.ext_data);
}

TEST(ProtocolTools, OldFormsReachTheHandlersOfTheNew)
{
    Handlers::Clear();
    std::vector<std::string> seen;
    // With a handler of its own, SysMsgNtf is not forwarded; otherwise the line "once" would be
    // seen twice.
    Handlers::On<SysMsgNtf>([&](SysMsgNtf& line) { seen.push_back(line.msg); }); // knows both itself
    Handlers::On<CSSysMsgNtf>([&](CSSysMsgNtf& line) { seen.push_back(line.msg); });
    ProtocolTools::AcceptOldForms();
    // Registered after AcceptOldForms on purpose: forwarding must also reach handlers that come
    // later.
    Handlers::On<ItemAddAck64>([&](ItemAddAck64& add) { seen.push_back(Dump(add.info)); });
    Handlers::On<AttrShowNtf64>([&](AttrShowNtf64& show) { seen.push_back(std::to_string(show.target_hp)); });
    Handlers::On<PlayerAppearNtf64>([&](PlayerAppearNtf64& player) {
        seen.push_back(std::to_string(player.hp) + " " + std::to_string(player.reserve_values.at(0)));
    });
    Handlers::On<SubmitFormAck>([&](SubmitFormAck& ack) { seen.push_back(ack.result); });
    Handlers::On<SkillAddAck2>([&](SkillAddAck2& skills) { seen.push_back(Dump(skills)); });

    // Encodes the message and dispatches it under its own number. The ASSERT leaves only this
    // lambda, so a failed message shows up again in the count of seen entries below.
    const auto send = [](const auto& message) {
        Buffer body;
        std::string fault;
        ASSERT_TRUE(Encode(message, body, &fault)) << fault;
        EXPECT_TRUE(Handlers::Dispatch(message.kLayout.module, message.kLayout.protocol, body, fault)) << fault;
    };
    // The same sword goes out once in the old form and once converted by hand; both must give the
    // handler the same dump.
    ItemAddAck old;
    old.info = OldSword();
    send(old);
    ItemAddAck64 now;
    ProtocolTools::ItemInfoTo64(old.info, now.info);
    send(now);
    AttrShowNtf2 hit;
    hit.target_hp = -5;
    send(hit);
    PlayerAppearNtf3 player;
    // The same 32 bits are used twice: hp must stay unsigned and arrive as 4294967295, while the
    // reserve value must arrive as -1.
    player.hp = 0xffffffff;
    player.reserve_values = {0xffffffff};
    // Counts go out as stored, so without this call the vector's elements would not be sent.
    SetCounts(player);
    send(player);
    SubmitFormAck2 form;
    form.result = "done";
    send(form);
    SysMsgNtf line;
    line.msg = "once";
    send(line);
    SkillAddAck skills;
    skills.info = {{1010, 1, 65535, 9}};
    SetCounts(skills);
    send(skills);
    // The handlers refer to the local vector, so they must not outlive this test.
    Handlers::Clear();

    // Seven messages were sent and each must be heard exactly once. The indexes below rely on
    // this, hence ASSERT.
    ASSERT_EQ(seen.size(), 7u);
    EXPECT_EQ(seen[0], seen[1]);
    EXPECT_EQ(seen[2], "-5");
    EXPECT_EQ(seen[3], "4294967295 -1");
    EXPECT_EQ(seen[4], "done");
    EXPECT_EQ(seen[5], "once");
    EXPECT_EQ(seen[6], "SkillAddAck2 num=1 info=[{id=1010 active=1 proficiency=65535 cd=9}]");
}

TEST(ProtocolTools, RolesOfBothListsAreTheSame)
{
    ROLE_BRIEF_INFO plain;
    plain.name = "阿澈";
    // What is left of 70000 in 16 bits, so that both roles end up with the same head.
    plain.head = 4464;
    plain.job = 2;
    pb::ClientDB::ROLE_BRIEF_INFO packed;
    packed.set_name("阿澈");
    packed.set_head(70000); // more than the client keeps
    packed.set_job(2);
    packed.set_delete_time(99);
    const ROLE_INFO_LOCAL one = ProtocolTools::ROLE_BRIEF_INFO_to_ROLE_INFO_LOCAL(plain);
    const ROLE_INFO_LOCAL other = ProtocolTools::ROLE_BRIEF_INFO_to_ROLE_INFO_LOCAL(packed);
    // Compares only the part common to both lists; delete_time comes with the packed one alone and
    // is checked separately.
    EXPECT_EQ(Dump<ROLE_BRIEF_INFO>(one), Dump<ROLE_BRIEF_INFO>(other));
    EXPECT_EQ(one.delete_time, 0u);
    EXPECT_EQ(other.delete_time, 99u);
}

// Types go by width, signed before unsigned: int32_t is 5, uint8_t is 1 + 1 = 2, uint64_t is 7 + 1
// = 8. The value starts with its byte count, so -2 gives 4, 0 and then fe ff ff ff. Long text is
// cut to 1023 bytes behind the two of the count.
TEST(ProtocolTools, FormParameters)
{
    EXPECT_EQ(ProtocolTools::GetParmInfo(int32_t(-2)).type, 5);
    EXPECT_EQ(ProtocolTools::GetParmInfo(int32_t(-2)).value, (Values{4, 0, 0xfe, 0xff, 0xff, 0xff}));
    EXPECT_EQ(ProtocolTools::GetParmInfo(uint8_t(9)).type, 2);
    EXPECT_EQ(ProtocolTools::GetParmInfo(uint64_t(9)).type, 8);
    EXPECT_EQ(ProtocolTools::GetParmInfo("abc").type, 9);
    EXPECT_EQ(ProtocolTools::GetParmInfo("abc").value, (Values{3, 0, 'a', 'b', 'c'}));
    EXPECT_EQ(ProtocolTools::GetParmInfo(std::string(2000, 'x')).value.size(), 2u + 1023);
}

} // namespace
} // namespace protocol
