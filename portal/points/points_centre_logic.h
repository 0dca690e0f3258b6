#pragma once

#include "portal/api/endpoints/points.h"
#include "portal/app/core/page_logic.h"

namespace portal {

// The points centre: balance, calendar, tasks. Opening it signs the user in for today.
class PointsCentreLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(qlonglong balance MEMBER balance NOTIFY changed)
    Q_PROPERTY(bool todaySigned MEMBER todaySigned NOTIFY changed)
    Q_PROPERTY(bool reminderOn MEMBER reminderOn NOTIFY changed)
public:
    void onReady() override;
    Q_INVOKABLE void toggleReminder();
    Q_INVOKABLE void claimReward(qlonglong taskId);

    Num balance = 0;
    SignInDetail signInDetail;
    PointsTaskList taskList;
    bool todaySigned = false;
    bool reminderOn = true;

signals:
    void changed();

private:
    Task<> load();
    Task<> loadBalance();
    Task<> loadSignInDetail();
    Task<> loadTaskList();
    Task<> signIn();
    Task<> switchReminder();
    Task<> claim(Num taskId);
    bool isTodaySigned() const;
};

} // namespace portal
