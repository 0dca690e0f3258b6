#pragma once

#include "portal/api/endpoints/points.h"
#include "portal/app/core/page_logic.h"
#include "portal/points/balance.h"

namespace portal {

MODEL(CalendarDay, (Text, name), (Text, picture), (Text, score), (Flag, today), (Flag, pays))

// The points centre: balance, calendar, tasks. Opening it signs the user in for today.
class PointsCentreLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QObject* balance READ balance CONSTANT)
    Q_PROPERTY(bool reminderOn READ reminderOn NOTIFY changed)
    Q_PROPERTY(int streak READ streak NOTIFY changed)              // days signed in one after the other
    Q_PROPERTY(QVariantList calendar READ calendar NOTIFY changed) // weeks of CalendarDay
    Q_PROPERTY(QVariantList tasks READ tasks NOTIFY changed)       // PointsTask
public:
    void onInit() override;
    void onReady() override { load(); }

    QObject* balance() const { return m_balance.get(); }
    bool reminderOn() const { return m_reminderOn; }
    int streak() const { return int(m_signIn.continuitySignIn); }
    QVariantList calendar() const;
    QVariantList tasks() const;

    Q_INVOKABLE void load();
    Q_INVOKABLE void toggleReminder();
    // A task's button: its reward, or the way to do it.
    Q_INVOKABLE void act(int task);
    Q_INVOKABLE void openMall();
    Q_INVOKABLE void explainPoints();
    // Beside the icon at that place of the screen.
    Q_INVOKABLE void explainCalendar(double x, double y);
    Q_INVOKABLE void offerComments();

signals:
    void changed();

private:
    Task<> fetch();
    Task<Envelope> loadSignInDetail();
    Task<Envelope> loadTaskList();
    Task<> refreshTasks();
    Task<> signIn();
    Task<> switchReminder();
    Task<> claim(Num taskId);
    Task<> askForComments();
    bool isTodaySigned() const;
    void leaveForGames();

    const std::shared_ptr<PointsBalance> m_balance = std::make_shared<PointsBalance>();
    SignInDetail m_signIn;
    PointsTaskList m_tasks;
    bool m_reminderOn = true;
};

} // namespace portal
