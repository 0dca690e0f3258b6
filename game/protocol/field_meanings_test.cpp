/*
 * Exercises the readers of ids, senders, mail bits and byte texts with small literal inputs, and
 * the name cleaning with whole messages. The name test fills real message types, runs GivenNames
 * or MakeNamesPlain over them, and compares both the fields that must change and those that must
 * not.
 */
#include "game/protocol/field_meanings.h"

#include "game/protocol/item_records.h"
#include "game/protocol/team_messages.h"
#include "game/util/files/gzip_utility.h"

#include "ClientGS.pb.h"

#include <gtest/gtest.h>

namespace protocol {
namespace {

TEST(FieldMeanings, Ids)
{
    EXPECT_EQ(GuidAt(std::vector<u32>{1, 2}, 0), 0x0000000100000002u);
    // -2 becomes fffffffe in the low half; a sign extension would have overwritten the high 1.
    EXPECT_EQ(GuidAt(std::vector<i32>{0, 0, 1, -2}, 2), 0x00000001fffffffeu);
    // The id would need indexes 2 and 3, but the vector ends at 2.
    EXPECT_EQ(GuidAt(std::vector<u32>{0, 0, 1}, 2), 0u) << "half an id";
}

TEST(FieldMeanings, Senders)
{
    // Gender 1 and job 1 are the defaults, which stay until a fifth part arrives.
    const struct {
        const char* descriptor;
        const char* name;
        int level, vip, gender, job;
    } cases[] = {
        {"", "", 0, 0, 1, 1},
        {"Lin", "Lin", 0, 0, 1, 1},
        {"Lin:60", "Lin", 0, 0, 1, 1},
        {"Lin:60:3", "Lin", 60, 3, 1, 1},
        {"Lin:60:3:2", "Lin", 60, 3, 1, 1},
        {"林:60:3:2:4", "林", 60, 3, 2, 4},
    };
    for (const auto& each : cases) {
        const ChatSender sender = ReadSender(each.descriptor);
        EXPECT_EQ(sender.name, each.name);
        EXPECT_EQ((std::vector{sender.level, sender.vip, sender.gender, sender.job}),
                  (std::vector{each.level, each.vip, each.gender, each.job}))
            << each.descriptor;
    }
}

// In a line of the game's own a code would be the system's word.
TEST(FieldMeanings, GivenNamesHoldNoCodes)
{
    const std::string code = "#UILINK<STR:a,WND:窗口打开网页,PARAM:b>#",
                      plain = "＃UILINK<STR:a,WND:窗口打开网页,PARAM:b>#";
    TeamInviteNtf invite{.inviter_name = code};
    invite.info.resize(1);
    invite.info[0].leader_name = "a#5#";
    invite.info[0].members.resize(2);
    invite.info[0].members[1].name = code;
    invite.info[0].members[1].map_name = code;
    GivenNames(TeamInviteNtf::kLayout).MakePlain(&invite);
    EXPECT_EQ(invite.inviter_name, plain);
    // The last "#" stays because nothing follows it.
    EXPECT_EQ(invite.info[0].leader_name, "a＃5#");
    EXPECT_EQ(invite.info[0].members[1].name, plain);
    EXPECT_EQ(invite.info[0].members[1].map_name, code) << "the world's own";

    // The item has a guid as well, so this holds only while no guid field stands directly beside
    // its name.
    ITEM_INFO_64 item{.guid = 1, .name = "#COLORCOLOR_RED#剑"};
    GivenNames(ITEM_INFO_64::kLayout).MakePlain(&item);
    EXPECT_EQ(item.name, "#COLORCOLOR_RED#剑");

    pb::ClientGS::BatchRoleInfoAck roles;
    roles.add_role_list()->set_name(code);
    MakeNamesPlain(roles);
    EXPECT_EQ(roles.role_list(0).name(), plain);

    // The real line break goes first. Of the two backslashes and two n's, the inner pair goes, the
    // outer pair closes up and goes too, and "#_" gets the wide sign.
    TeamJoinNtf lines{.joiner = "a\n【系统】\\\\nn#_TEXT"};
    GivenNames(TeamJoinNtf::kLayout).MakePlain(&lines);
    EXPECT_EQ(lines.joiner, "a【系统】＃_TEXT");

    // None of these starts a code: the digits lack a closing "#", and the other signs are followed
    // by nothing, a Chinese character or another "#".
    for (const char* harmless : {"小棠", "a#12", "#", "一#二", "##"}) {
        TeamJoinNtf join{.joiner = harmless};
        GivenNames(TeamJoinNtf::kLayout).MakePlain(&join);
        EXPECT_EQ(join.joiner, harmless);
    }
}

TEST(FieldMeanings, MailStatus)
{
    // 4 is bit 2 and 16 is bit 4, so the loop collects "24"; the unread bit 0 belongs to no
    // attachment.
    const u32 status = MAIL_STATUS_UNREAD | 4 | 16; // ingots and the second item
    std::string left;
    for (u32 attachment = 1; attachment <= 8; ++attachment)
        left += status & MAIL_STATUS_ATTACH(attachment) ? std::to_string(attachment) : "";
    EXPECT_EQ(left, "24");
    EXPECT_EQ(MAIL_STATUS_ATTACH(33), MAIL_STATUS_ATTACH(1));
}

TEST(FieldMeanings, TextsInPlainBytes)
{
    using namespace std::string_view_literals;
    // The sv suffix keeps the zero bytes in the view; a plain literal would end at the first one.
    EXPECT_EQ(BlockText("http://a.b\0\0"sv), "http://a.b");
    EXPECT_EQ(BlockText("\0\0"sv), "");
    EXPECT_EQ(BlockText("龙牙"), "龙牙");

    const std::string packed = GZipUtility::ZlibCompress("<form 龙牙>").value();
    EXPECT_EQ(PackedText(packed, 1), "<form 龙牙>");
    EXPECT_EQ(PackedText("<form 龙牙>", 0), "<form 龙牙>");
    EXPECT_EQ(PackedText("<form 龙牙>", 2), "<form 龙牙>") << "only 1 means packed";
    // A cut stream gives no text at all, not the part that could still be unpacked.
    EXPECT_EQ(PackedText(packed.substr(0, packed.size() / 2), 1), std::nullopt);
}

} // namespace
} // namespace protocol
