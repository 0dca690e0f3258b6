#include "game/net/submit_form.h"

#include "common/cipher_keys.h"
#include "game/protocol/protocol_tools.h"
#include "game/session/game_status.h"

#include <gtest/gtest.h>

using namespace protocol;

namespace {

constexpr FormNumbers kNumbers{2147480009, 6364136223846793005, 1442695040888963407, 18446744073709551557ull};

using Block = std::array<uint8_t, 32>;

SubmitForm Bank()
{
    SubmitForm form{.script_name = "bank", .function_name = "take"};
    form.info = {ProtocolTools::GetParmInfo("abc"), ProtocolTools::GetParmInfo(int32_t(-2))};
    SetCounts(form);
    return form;
}

TEST(SubmitForm, AnswersEachKindOfChallenge)
{
    struct Case {
        const char* name;
        Block challenge;
        std::vector<uint8_t> answer;
    };
    const Case cases[] = {
        {"sums, no round", {1, 0, 5, 0, 0, 0, 9, 0, 0, 0}, {0, 0, 0, 0}},
        {"sums, one round", {1, 1, 5, 0, 0, 0, 9, 0, 0, 0}, {5, 0, 0, 0}},
        {"sums, three rounds", {1, 3, 5, 0, 0, 0, 9, 0, 0, 0}, {14, 0, 0, 0}},
        {"product", {2, 3, 0, 0, 0, 16, 0, 0, 0, 5, 0, 0, 0, 7, 0, 0, 0}, {26, 0, 0, 0}},
        {"shifts", {3, 1, 7, 0x81, 0x01}, {0xff, 0x02}},
        {"unknown", {4, 1, 1, 1}, {0, 0}},
    };
    for (const Case& one : cases) {
        Block expected{};
        std::copy(one.answer.begin(), one.answer.end(), expected.begin());
        EXPECT_EQ(AnswerFormChallenge(one.challenge, kNumbers.challengeModulus), expected) << one.name;
    }
}

TEST(SubmitForm, TheServerReadsAScrambledForm)
{
    const uint64_t role = 0x1234567890abcdef;
    const auto scrambled = ScrambleForm(Bank(), role, 1, kNumbers);
    ASSERT_TRUE(scrambled);
    EXPECT_EQ(scrambled->form_count, 1u ^ uint32_t(kNumbers.Next(role)));
    EXPECT_EQ(scrambled->info[0].size, 4); // the text and its zero
    EXPECT_EQ(scrambled->info[1].size, 4);
    EXPECT_EQ(scrambled->info[1].value.size(), 5u);

    Buffer body;
    ASSERT_TRUE(Encode(*scrambled, body));
    int32_t count = 0;
    const auto plain = UnscrambleForm(*scrambled, role, count, kNumbers);
    ASSERT_TRUE(plain);
    EXPECT_EQ(count, 1);
    EXPECT_EQ(Dump(*plain), Dump(Bank()));

    SubmitForm longName = Bank();
    longName.script_name.assign(257, 'x');
    EXPECT_FALSE(ScrambleForm(longName, role, 1, kNumbers));
}

TEST(SubmitForm, TheServerChoosesTheForm)
{
    ASSERT_EQ(common::CipherKeys::Load("sample/content/settings/ciphers.cfg"), "");
    GameStatus& status = GameStatus::Instance();
    EXPECT_TRUE(PackSubmitForm(Bank()).As<SubmitForm>());
    status.m_SubmitFormCheckBuff = {2, 3};
    const AnyMessage answered = PackSubmitForm(Bank());
    ASSERT_TRUE(answered.As<SubmitForm2>());
    EXPECT_EQ(answered.As<SubmitForm2>()->info.size(), 2u);
    status.m_UseCryptedForm = true;
    EXPECT_TRUE(PackSubmitForm(Bank()).As<SubmitForm4>());
    SubmitForm longName = Bank();
    longName.script_name.assign(257, 'x');
    EXPECT_FALSE(SendSubmitForm(longName));
    EXPECT_EQ(status.m_SubFormCount, 1); // the refused form didn't count
    status.m_UseCryptedForm = false;
    status.m_SubmitFormCheckBuff = {};
    status.m_SubFormCount = 0;
}

} // namespace
