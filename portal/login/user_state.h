// Who is logged in. Lives as long as the app; the session outlives it in the preferences.
#pragma once

#include "portal/api/model.h"

#include <QObject>

#include <memory>

namespace portal {

// The keys are written in this order.
MODEL(UserInfo, (Text, cellphone), (Text, city), (Text, country), (Text, headImg), (Num, isNew), (Num, isQvxNew),
      (Text, loginToken), (Text, nickName), (Text, platform), (Num, platformUsrId), (Text, province), (Num, userId),
      (Text, userName), (Num, cancelFlag))

class UserState : public QObject {
    Q_OBJECT
    Q_PROPERTY(bool loggedIn READ isLoggedIn NOTIFY changed)
public:
    UserState();
    ~UserState() override;

    // Takes up the stored session. It needs both the cookie and the user; otherwise nobody is logged in.
    void restoreSession();
    void setSessionUser(const UserInfo& user);
    void saveLoginEntity() const;
    // Forgets the session on this device.
    void clearSession();

    bool isLoggedIn() const { return bool(user); }

    std::shared_ptr<UserInfo> user; // none when nobody is logged in
    Text token;
    Text platform;

signals:
    void changed();
};

UserState& userState();

} // namespace portal
