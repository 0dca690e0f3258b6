// Everything that the user can still turn into something: coupons, red packets and cards.
#pragma once

#include "portal/points/coupons.h"
#include "portal/points/records.h"

namespace portal {

class VoucherPackLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QList<QObject*> lists READ lists CONSTANT)
    Q_PROPERTY(QList<int> counts READ counts NOTIFY changed)     // one for each list
    Q_PROPERTY(QList<int> expiring READ expiring NOTIFY changed) // of these, soon over
public:
    void onInit() override;
    void onReady() override { load(); }

    QList<QObject*> lists() const { return {m_coupons.get(), m_packets.get(), m_cards.get()}; }
    QList<int> counts() const;
    QList<int> expiring() const;

    Q_INVOKABLE void openHistory(int list);

signals:
    void changed();

private:
    void load();
    Task<> ask();

    VoucherCounts m_counts;
    Newest m_loads;
    const std::shared_ptr<CouponListLogic> m_coupons = std::make_shared<CouponListLogic>(1, false);
    const std::shared_ptr<RecordListLogic> m_packets = std::make_shared<RecordListLogic>(RecordListLogic::RedPackets);
    const std::shared_ptr<RecordListLogic> m_cards = std::make_shared<RecordListLogic>(RecordListLogic::Cards);
};

} // namespace portal
