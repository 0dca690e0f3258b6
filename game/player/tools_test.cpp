#include "game/player/tools.h"

#include "game/gui/testing/window_test.h"

namespace {

using ToolsTest = WindowTest;

} // namespace

TEST_F(ToolsTest, CheckWhatIsTyped)
{
    struct Case {
        bool (*check)(std::string_view);
        const char* text;
        bool isRight;
    };
    for (const auto& [check, text, isRight] : {
             Case{Tools::CheckPassword, "abc123", true},
             Case{Tools::CheckPassword, "abc12", false},
             Case{Tools::CheckPassword, "abcdefgh123456789", false},
             Case{Tools::CheckPassword, "abc 123", false},
             Case{Tools::CheckAccount, "a.b_c@d", true},
             Case{Tools::CheckAccount, "a-bcd", false},
             Case{Tools::CheckPhone, "13800000000", true},
             Case{Tools::CheckPhone, "10800000000", false},
             Case{Tools::CheckPhone, "1380000000", false},
             Case{Tools::CheckPhoneVerifyCode, "01234", true},
             Case{Tools::CheckPhoneVerifyCode, "0123x", false},
             Case{Tools::CheckTrueName, "闻溪", true},
             Case{Tools::CheckTrueName, "阿·澈", true},
             Case{Tools::CheckTrueName, "闻", false},
             Case{Tools::CheckTrueName, "·闻溪", false},
             Case{Tools::CheckTrueName, "闻溪·", false},
             Case{Tools::CheckTrueName, "闻··溪", false},
             Case{Tools::CheckTrueName, "Wen", false},
             Case{Tools::CheckIDCard, "11010119900307001x", true},
             Case{Tools::CheckIDCard, "110101199013070011", false},
             Case{Tools::CheckIDCard, "110101199003000011", false},
             Case{Tools::CheckIDCard, "010101199003070011", false},
             Case{Tools::CheckIDCard, "110101170003070011", false},
         })
        EXPECT_EQ(check(text), isRight) << text;
    EXPECT_TRUE(Desktop()->FindChildM("MessageBox")) << "a wrong password is told";
}
