#include "game/protocol/codec.h"

#include "game/protocol/item_messages.h"
#include "game/protocol/login_messages.h"
#include "game/protocol/registry.h"

#include <gtest/gtest.h>

using namespace protocol;

namespace {

std::string Hex(Bytes bytes)
{
    std::string text;
    for (const u8 byte : bytes)
        text += fmt::format("{:02x}", byte);
    return text;
}

std::string EncodedHex(std::string_view line)
{
    std::string fault;
    const AnyMessage message = ParseMessage(line, &fault);
    Buffer body;
    if (!message || !Encode(message.GetLayout(), message.Get(), body, &fault))
        return "fault: " + fault;
    return Hex(body);
}

std::vector<u8> FromHex(std::string_view hex)
{
    std::vector<u8> bytes;
    for (size_t i = 0; i + 1 < hex.size(); i += 2)
        bytes.push_back(u8(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16)));
    return bytes;
}

} // namespace

// Each message with random content survives the wire and its own text.
TEST(Codec, EveryMessageComesBackEqual)
{
    std::mt19937 random(7);
    ASSERT_GT(Registry::Messages().size(), 20u);
    for (const Layout* layout : Registry::Messages()) {
        for (int round = 0; round < 20; ++round) {
            const AnyMessage sent(*layout), received(*layout), typed(*layout);
            FillRandom(*layout, sent.Get(), random);
            FillRandom(*layout, received.Get(), random); // leftovers must not show
            Buffer body;
            std::string fault;
            ASSERT_TRUE(Encode(*layout, sent.Get(), body, &fault)) << fault;
            ASSERT_TRUE(Decode(*layout, received.Get(), body, &fault)) << fault;
            const std::string text = Dump(*layout, sent.Get(), Secrets::Show);
            ASSERT_TRUE(IsEqual(*layout, sent.Get(), received.Get())) << text;

            ASSERT_TRUE(Parse(*layout, typed.Get(), std::string_view(text).substr(layout->name.size()), &fault))
                << fault << " in " << text;
            ASSERT_TRUE(IsEqual(*layout, sent.Get(), typed.Get())) << text;

            // Cut anywhere, it fails or reads a shorter text; it never reads past the end.
            const std::vector<u8> cut(Bytes(body).begin(),
                                      Bytes(body).begin() + ptrdiff_t(random() % (body.Size() + 1)));
            Decode(*layout, received.Get(), cut);
        }
    }
}

// Bodies written by hand, so that reader and writer can't share a mistake.
TEST(Codec, WireForm)
{
    const struct {
        const char* line;
        const char* body;
    } cases[] = {
        {"HeartBeatAck", ""},
        {"LogoutRpt info=0", "00"},
        {"LoginAck dbobjid=0x01020304 errcode=-2 errmsg=\"no\"", "04030201feffffff02006e6f"},
        {"DeleteRoleReq guid=0x1122334455667788", "8877665544332211"},
        {"RandKeyNtf code=0xa1b2c3", "03000000a1b2c3"},
        {"LoginReq UserName=\"é\" password=0x0102 hwid=\"d\"", "0200c3a90000000002000000010201006"
                                                               "4"},
        {"GetRoleListAck last_role=9 rolelist=[{guid=1 name=\"A\" head=2 level=3 status=4 job=5 hair=6 hair_color=7 "
         "gender=8 weapon=9 clothes=10 gssvrid=11}]",
         "000000000000010900000000000000"
         "0100000000000000010041020003000000040506070809000a000b000000"},
        {"EnterGSReqEx roleguid=1 clienttype=5", "0001000000000000000005"},
        {"CaptchaAck check1=255 check2=255", "ff0000ff0000"},
        {"GlobalNtf int_data=[{name=\"1001\" type=1 value=2}]", "010004003130303101020000000000000"
                                                                "00000"},
        {"GetCurrentLoginInfosReq", "0000"},
        {"RealnameHeartbeatRpt", "00000000"},
        {"SelectUserNtf", "00000000"},
    };
    for (const auto& [line, body] : cases)
        EXPECT_EQ(EncodedHex(line), body) << line;
}

TEST(Codec, TextsEndWithAWholeCharacter)
{
    LoginAdditionInfoNtf longText;
    DeleteRoleAck message;
    message.errmsg.assign(254, 'a').append("é"); // 256 bytes into 255
    Buffer body;
    ASSERT_TRUE(Encode(message, body));
    EXPECT_EQ(body.Size(), 8u + 4 + 2 + 254);
    DeleteRoleAck received;
    ASSERT_TRUE(Decode(received, body));
    EXPECT_EQ(received.errmsg, std::string(254, 'a'));

    message.errmsg = std::string(255, 'b');
    body.Clear();
    ASSERT_TRUE(Encode(message, body));
    ASSERT_TRUE(Decode(received, body));
    EXPECT_EQ(received.errmsg, message.errmsg);

    ASSERT_TRUE(Decode(longText, FromHex("040041ff42e9")));
    EXPECT_EQ(longText.json, "A\uFFFDB\uFFFD");
}

TEST(Codec, BrokenBodiesFail)
{
    const struct {
        const char* name;
        const char* body;
        const char* fault;
    } cases[] = {
        {"LoginAck", "0102", "LoginAck.dbobjid: lies past the end of the body"},
        {"LoginAck", "010203040102030405", "LoginAck.errmsg: lies past the end of the body"},
        {"GetRoleListAck",
         "000000000000020000000000000000"
         "01",
         "GetRoleListAck.rolelist: has more elements than the body can hold"},
        {"KickUserAck", "0000000000", "KickUserAck.errcode: lies past the end of the body"},
    };
    for (const auto& [name, body, expected] : cases) {
        const AnyMessage message(*Registry::Find(name));
        std::string fault;
        EXPECT_FALSE(Decode(message.GetLayout(), message.Get(), FromHex(body), &fault)) << name;
        EXPECT_EQ(fault, expected);
    }

    // A count of two thousand million, and a negative one.
    ROLE_DATA_INFO data;
    EXPECT_FALSE(Decode(data, FromHex("ffffff7f00000000000000000000")));
    EXPECT_FALSE(Decode(data, FromHex("ffffffff00000000000000000000")));

    // Blocks take what is left; the array then has its true size.
    RandKeyNtf key;
    ASSERT_TRUE(Decode(key, FromHex("ffffffff0102")));
    EXPECT_EQ(key.code, (std::vector<u8>{1, 2}));
}

TEST(Codec, AnArrayThatIsNotAsItsCountSaysIsNotSent)
{
    const std::pair<const char*, const char*> cases[] = {
        {"GetRoleListAck rolenum=2 rolelist=[{guid=1}]", "fault: GetRoleListAck.rolelist: has fewer elements than its "
                                                         "count says"},
        {"GetRoleListAck rolenum=0 rolelist=[{guid=1}]", "fault: GetRoleListAck.rolelist: has elements, but its count "
                                                         "is 0"},
        {"RandKeyNtf code_len=3 code=0x0102", "fault: RandKeyNtf.code: has fewer elements than its count says"},
        {"RandKeyNtf code_len=0 code=0x0102", "fault: RandKeyNtf.code: has elements, but its count is 0"},
    };
    for (const auto& [line, fault] : cases)
        EXPECT_EQ(EncodedHex(line), fault);

    GetRoleListAck list;
    list.rolelist.resize(1);
    Buffer body;
    body.Append(FromHex("aa"));
    EXPECT_FALSE(Encode(list, body));
    EXPECT_EQ(Hex(body), "aa");
    SetCounts(list);
    EXPECT_TRUE(Encode(list, body));
}

TEST(Codec, AScriptsHandleEndsWhenItsRecordBecomesAnother)
{
    static_assert(std::is_nothrow_move_constructible_v<ITEM_INFO_64>); // else lists copy their items
    ItemAddAck64 message;
    Buffer body;
    ASSERT_TRUE(Encode(message, body));
    const auto give = [&] { return IPointerInterface::Give(message.info.m_Pointer.value, message.info); };
    int handle = give();
    EXPECT_EQ(IPointerInterface::Find<ITEM_INFO_64>(handle), &message.info);
    ASSERT_TRUE(Decode(message, body));
    EXPECT_FALSE(IPointerInterface::Find<ITEM_INFO_64>(handle));
    handle = give();
    Reset(message);
    EXPECT_FALSE(IPointerInterface::Find<ITEM_INFO_64>(handle));
}

TEST(Codec, DumpsHideSecretsAndLinesNameTheirFault)
{
    LoginReq login;
    login.UserName = "lin";
    login.password = {1, 2, 3};
    SetCounts(login);
    EXPECT_EQ(Dump(login), "LoginReq UserName=\"lin\" ip=0 pwd_len=3 password=*** hwid=\"\"");

    const std::pair<const char*, const char*> lines[] = {
        {"Loginreq", "there is no message 'Loginreq'"},
        {"LoginAck colour=7", "LoginAck has no field 'colour'"},
        {"LogoutRpt info=256", "LogoutRpt.info has a wrong value"},
        {"LogoutRpt info=", "LogoutRpt.info has a wrong value"},
        {"LoginAck errmsg=\"open", "a text has no closing quote"},
        {"GetRoleListAck rolelist=[{guid=1}", "GetRoleListAck.rolelist has a wrong value"},
    };
    for (const auto& [line, expected] : lines) {
        std::string fault;
        EXPECT_FALSE(ParseMessage(line, &fault));
        EXPECT_EQ(fault, expected);
    }
}
