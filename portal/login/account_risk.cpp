#include "portal/login/account_risk.h"

#include "portal/login/user_state.h"

namespace portal {

bool needsRealNameAuth()
{
    constexpr Num verified = 1;
    constexpr Num beingVerified = 2;
    const auto& result = userState().realNameResult;
    const Num code = result ? result->code.value_or(0) : verified;
    return code != verified && code != beingVerified;
}

bool hasBindingRisk()
{
    return needsRealNameAuth() || userState().phoneBound == false || userState().passwordSet == false;
}

bool hasDefaultNickname()
{
    const auto& user = userState().user;
    return user && !user->userName.value_or("").isEmpty() && user->userName == user->nickName;
}

bool hasDefaultAvatar()
{
    const auto& user = userState().user;
    return user && user->headImg.value_or("").endsWith("/20201224165835.png");
}

bool hasSecurityRisk()
{
    return userState().user && (hasDefaultAvatar() || hasDefaultNickname() || hasBindingRisk());
}

} // namespace portal
