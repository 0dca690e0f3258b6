#include "portal/login/account_text.h"

namespace portal {

QString displayAccountName(const QString& userName)
{
    return userName.startsWith("rj_mobile") && userName.size() > 20 ? "微信登录" : userName;
}

QString maskPhoneNumber(const QString& phone)
{
    return phone.size() < 10 ? phone : phone.left(3) + "******" + phone.mid(9);
}

} // namespace portal
