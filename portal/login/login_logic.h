// The login page: for now it asks for the account's name alone.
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
    Task<> login(QString name);

    QString m_userName;
};

} // namespace portal
