// How accounts and phones are written where others may look on.
#pragma once

#include <QString>

namespace portal {

// "微信登录" for the names that the messenger's logins get.
QString displayAccountName(const QString& userName);
// "138******78"; shorter texts stay as they are.
QString maskPhoneNumber(const QString& phone);

} // namespace portal
