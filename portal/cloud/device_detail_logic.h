// One playing cloud device: its time left, its role, and the feed of what that role lives through.
#pragma once

#include "portal/app/core/router.h"
#include "portal/cloud/report_feed.h"

namespace portal {

class DeviceDetailLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QVariantMap device READ device NOTIFY changed)
    Q_PROPERTY(QString icon READ icon NOTIFY changed)
    Q_PROPERTY(QString remaining MEMBER m_remaining NOTIFY timeChanged)
    Q_PROPERTY(QString played READ played NOTIFY timeChanged)
    Q_PROPERTY(bool offersRenewal MEMBER m_offersRenewal NOTIFY changed)
    Q_PROPERTY(QString place MEMBER m_place NOTIFY changed)
    Q_PROPERTY(QVariantList attributes READ attributes NOTIFY changed) // empty before they are known
    Q_PROPERTY(QVariantList currencies READ currencies NOTIFY changed)
    Q_PROPERTY(bool roleOpen MEMBER m_roleOpen NOTIFY changed)
    Q_PROPERTY(QObject* feed READ feed CONSTANT)
    Q_PROPERTY(bool ascending READ ascending NOTIFY changed)
    Q_PROPERTY(bool turned MEMBER m_turned NOTIFY changed) // the order was ever switched
    Q_PROPERTY(double offset MEMBER m_offset)              // of the feed's list, from its start
public:
    explicit DeviceDetailLogic(const Arguments& arguments);

    void onInit() override;
    void onReady() override;
    void onShown() override;

    QVariantMap device() const { return toMap(m_device); }
    QString icon() const;
    QString played() const;
    QVariantList attributes() const;
    QVariantList currencies() const;
    QObject* feed() { return &m_feed.rows(); }
    bool ascending() const { return m_feed.ascending(); }

    Q_INVOKABLE void toggleOrder();
    Q_INVOKABLE void load();
    Q_INVOKABLE void openHistory();
    Q_INVOKABLE void renew();

signals:
    void changed();
    void timeChanged();

private:
    Task<> fetch();
    Task<> query(bool first);
    Task<> ask(bool first);
    void tick();
    void resume();
    void apply(const CloudPlayerData& data);
    void leaveLostDevice();

    const Num m_id, m_server;
    CloudDevice m_device;
    QString m_remaining, m_place;
    bool m_offersRenewal = false, m_roleOpen = false, m_turned = false;
    double m_offset = 0;
    ReportFeed m_feed;
    std::optional<CloudRoleAttributes> m_role;
    std::optional<CloudCurrencyAttributes> m_currency;

    Timer m_ticker;
    bool m_asking = false, m_stopped = false;
    int m_failures = 0;
    int m_ticks = 0, m_roleTicks = 0; // since the last question, and since the role was last looked at
    Num m_lastKey = 0;
    std::optional<qint64> m_lastAsked; // clock ticks
};

} // namespace portal
