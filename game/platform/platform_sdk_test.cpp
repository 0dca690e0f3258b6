#include "game/platform/platform_sdk.h"

#include "engine/core/device.h"

#include <gmock/gmock.h>

#include <vector>

// Another program of the phone can send an answer as well, with a stranger's account in it.
TEST(PlatformSDK, OneMessengersAnswerForEachQuestion)
{
    PlatformSDK& phone = PlatformSDK::Instance();
    std::vector<std::string> heard;
    const auto ask = [&] {
        phone.WechatAuth(
            [&](WX_AUTH_CODE result, const std::string& code) { heard.push_back(std::to_string(int(result)) + code); });
    };
    const auto answer = [](const char* text) { engine::Host::Tell("onWechatAuthResponse", text); };
    answer("0|unasked");
    ask();
    answer("no answer");
    answer("2|refused");
    answer("0|stranger");
    ask();
    answer("0|own");
    answer("0|stranger");
    EXPECT_THAT(heard, testing::ElementsAre("2refused", "0own"));
}
