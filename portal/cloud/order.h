// Paying for cloud devices: the order as the user confirms it, the way to the payment and back, and whether the money
// arrived. Amounts are whole cents until they are sent.
#pragma once

#include "portal/api/endpoints/cloud.h"
#include "portal/app/core/page_logic.h"
#include "portal/app/views/dialogs.h"

namespace portal {

enum class OrderSource { Purchase, Renewal, Upgrade };

struct DeviceOrder {
    OrderSource source = OrderSource::Purchase;
    CloudPackage package;
    int count = 1;
    qint64 cents = 0;
    std::optional<CloudDevice> device = {}; // that is renewed or upgraded
    std::optional<Num> oldGameType = {};    // of an upgraded one
};

qint64 centsOf(const std::optional<Real>& price);
QString moneyText(qint64 cents); // "29.70"
QString moneyText(const std::optional<Real>& price);

// The games that devices of a type play.
QString playableGames(Num gameType);

void reportPayment(int subType, const QString& name, OrderSource source);

// Asks the backend whether this may be ordered, and shows the order to be paid, unless the user has left meanwhile.
// Throws when it may not.
Task<> placeOrder(DeviceOrder order);

class CloudOrderConfirmLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString title READ title CONSTANT)
    Q_PROPERTY(QString money READ money CONSTANT)
    Q_PROPERTY(QVariantList facts READ facts CONSTANT) // [label, value, whether it stands out]
    Q_PROPERTY(bool upgrades READ upgrades CONSTANT)
    Q_PROPERTY(QString timeLeft READ timeLeft CONSTANT)
    Q_PROPERTY(QList<int> channels MEMBER m_channels NOTIFY changed)
    Q_PROPERTY(int channel MEMBER m_channel NOTIFY changed)
public:
    explicit CloudOrderConfirmLogic(DeviceOrder order) : m_order(std::move(order)) {}
    void onReady() override;
    // Whoever leaves is asked first.
    bool onBack() override;
    void onClose() override;

    QString title() const { return upgrades() ? "升级订单确认" : "订单确认"; }
    QString money() const { return moneyText(m_order.cents); }
    QVariantList facts() const;
    bool upgrades() const { return m_order.source == OrderSource::Upgrade; }
    QString timeLeft() const;

    Q_INVOKABLE void leave() { onBack(); }
    Q_INVOKABLE void showAgreement();
    Q_INVOKABLE void showGuarantee();
    Q_INVOKABLE void confirm();

signals:
    void changed();

private:
    Task<> loadChannels();
    Task<> askToLeave();
    Task<> pay(bool explains);
    Task<bool> agrees();
    Task<> sendOrder();

    const DeviceOrder m_order;
    QList<int> m_channels;
    int m_channel = 0;
    std::weak_ptr<Dialog> m_leaving; // the question whether to leave unpaid
};

// Whether an order is paid. The backend alone knows; it is asked up to three times, and again whenever the user comes
// back to the app.
class OrderStateLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(int result READ result NOTIFY changed)
    Q_PROPERTY(bool known READ known NOTIFY changed)
    Q_PROPERTY(QString money READ money NOTIFY changed)
    Q_PROPERTY(QVariantList facts READ facts NOTIFY changed) // [label, value]
public:
    enum Result { Success, Failed, Unknown };
    explicit OrderStateLogic(const Arguments& arguments);
    void onInit() override;
    void onReady() override { refresh(true); }
    void onShown() override { refresh(false); } // the user may have paid meanwhile
    bool onBack() override;
    void onClose() override;

    int result() const { return m_result; }
    bool known() const { return m_order.has_value(); }
    QString money() const;
    QVariantList facts() const;

    Q_INVOKABLE void leave();
    Q_INVOKABLE void act();
    Q_INVOKABLE void payAgain();

signals:
    void changed();

private:
    void refresh(bool forgets);
    Task<> query(bool forgets);
    Task<> repay();
    void showNotPaid();

    const Num m_id, m_payType, m_gameType;
    const OrderSource m_source;
    std::optional<CloudOrder> m_order;
    Result m_result = Unknown;
    Newest m_series;
    std::weak_ptr<Dialog> m_notPaid;
};

} // namespace portal
