// CL: purchases.
#include "game/platform/payment.h"
#include "game/platform/sdk_delegate.h"
#include "game/script/api/window_arguments.h"
#include "game/session/game_status.h"

namespace {

void Pay(int platform, int money, int count, TextOrNil productId, TextOrNil productName, TextOrNil productDesc,
         TextOrNil customParam)
{
    constexpr int kThroughChannel = 3;
    const std::string name(productName), param(customParam);
    if (platform == kThroughChannel)
        SDKDelegate::Instance().Pay(money, std::string(productId), name, std::string(productDesc), count, param);
    else if (!GameStatus::Instance().m_IsEnterGame)
        return;
    else if (platform == int(PAY_PLATFORM::WECHAT))
        PayHelper::Instance().Buy(Payment::Way::WeChat, money, name, param);
    else if (platform == int(PAY_PLATFORM::ALIPAY))
        PayHelper::Instance().Buy(Payment::Way::Alipay, money, name, param);
}

const ClMembers s_payment = {Member("Pay", Pay)};

} // namespace
