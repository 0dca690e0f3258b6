// Where cloud devices are bought, renewed and upgraded: the packages to choose from, and what they cost together.
#pragma once

#include "portal/api/endpoints/app_config.h"
#include "portal/app/core/router.h"
#include "portal/cloud/order.h"

namespace portal {

class CloudPurchaseLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(bool renews READ renews CONSTANT)
    Q_PROPERTY(QVariantMap device READ device CONSTANT) // {name, left, urgent}
    Q_PROPERTY(QString notice READ notice NOTIFY loaded)
    Q_PROPERTY(QVariantList sections READ sections NOTIFY loaded)  // {gameType, title, subtitle, packages}
    Q_PROPERTY(QVariantList packages READ packages NOTIFY changed) // those of a renewal, or of the chosen type
    Q_PROPERTY(QVariantList events READ events NOTIFY loaded)      // HrefModule
    Q_PROPERTY(QVariantMap service READ service NOTIFY loaded)     // a ServiceEntryList
    Q_PROPERTY(int selected READ selected NOTIFY changed)          // a package's id; 0 when none is
    Q_PROPERTY(int count READ count NOTIFY changed)
    Q_PROPERTY(int room READ room NOTIFY loaded) // for so many more devices
    Q_PROPERTY(QString total READ total NOTIFY changed)
public:
    explicit CloudPurchaseLogic(const Arguments& arguments);
    void onReady() override { load(); }

    bool renews() const { return m_renews; }
    QVariantMap device() const;
    QString notice() const { return m_notice.cloudSpacePackageNotice.value_or(""); }
    QVariantList sections() const;
    virtual QVariantList packages() const;
    QVariantList events() const;
    QVariantMap service() const { return toMap(m_service); }
    int selected() const { return int(m_selected); }
    int count() const { return m_count; }
    int room() const { return m_room; }
    QString total() const { return moneyText(cents()); }

    Q_INVOKABLE void load();
    Q_INVOKABLE void select(int package);
    Q_INVOKABLE virtual void buy();
    Q_INVOKABLE void leave();
    Q_INVOKABLE void openEvent(int event);

signals:
    void loaded();
    void changed();

protected:
    explicit CloudPurchaseLogic(Num gameType);
    virtual void onLoaded() {}
    List<CloudPackage> packagesOf(Num gameType) const;
    void setCount(int count);

private:
    Task<> fetch();
    Task<> order();
    Task<bool> confirmsCount(CloudPackage package);
    const CloudPackage* chosen() const;
    qint64 cents() const { return chosen() ? centsOf(chosen()->price) * m_count : 0; }

    const bool m_renews;
    const std::optional<CloudDevice> m_device;
    const Num m_gameType; // whose first package is chosen at first; -1: none
    CloudPackageNotice m_notice;
    ServiceEntryList m_service;
    List<CloudPackage> m_packages;
    Num m_selected = 0;
    int m_count = 1;
    int m_room = 0;
    Newest m_loads;
};

// Several devices at once: first their type, then how many, then the package.
class CloudBulkPurchaseLogic : public CloudPurchaseLogic {
    Q_OBJECT
    Q_PROPERTY(QVariantList types READ types NOTIFY changed) // {gameType, name}
    Q_PROPERTY(int type MEMBER m_type NOTIFY changed)        // an index; -1 at first
public:
    CloudBulkPurchaseLogic() : CloudPurchaseLogic(Num(-1)) {}

    QVariantList types() const;
    QVariantList packages() const override;

    Q_INVOKABLE void chooseType(int type);
    Q_INVOKABLE void chooseCount(int count);
    void buy() override;

protected:
    void onLoaded() override;

private:
    List<CloudPackage> shownPackages() const;
    int m_type = -1;
};

class CloudUpgradeLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QVariantMap device READ device CONSTANT)
    Q_PROPERTY(QVariantMap current READ current NOTIFY changed) // a CloudPackage
    Q_PROPERTY(QVariantList packages READ packages NOTIFY changed)
    Q_PROPERTY(int selected MEMBER m_selected NOTIFY changed) // an index; -1 at first
    Q_PROPERTY(QString total READ total NOTIFY changed)
public:
    explicit CloudUpgradeLogic(const Arguments& arguments);
    void onReady() override { load(); }
    void onClose() override;

    QVariantMap device() const;
    QVariantMap current() const;
    QVariantList packages() const;
    QString total() const { return moneyText(cents()); }

    Q_INVOKABLE void load();
    Q_INVOKABLE void buy();
    // Above the icon at that place of the screen.
    Q_INVOKABLE void explain(double x, double y);

signals:
    void changed();

private:
    Task<> fetch();
    Task<> order();
    const CloudPackage* chosen() const;
    qint64 cents() const { return chosen() ? centsOf(chosen()->diffPrice) : 0; }

    const std::optional<CloudDevice> m_device;
    CloudPackageList m_offer;
    int m_selected = -1;
};

// Asks again before several devices are bought at once.
class CloudBuyNoticeLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(int count MEMBER m_count CONSTANT)
    Q_PROPERTY(int days MEMBER m_days CONSTANT)
public:
    CloudBuyNoticeLogic(int count, Num days) : m_count(count), m_days(int(days)) {}
    Q_INVOKABLE void answer(bool buys, bool asksAgain);

private:
    const int m_count, m_days;
};

} // namespace portal
