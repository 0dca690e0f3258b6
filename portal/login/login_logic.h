// The login page: for now it knows a user by the typed name alone, on this device.
#pragma once

#include "portal/app/core/router.h"

namespace portal {

class LoginLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString userName MEMBER m_userName CONSTANT)
public:
    explicit LoginLogic(const Arguments& arguments);

    Q_INVOKABLE void submit(const QString& name);

private:
    QString m_userName;
};

} // namespace portal
