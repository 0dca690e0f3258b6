// What points buy.
#pragma once

#include "portal/app/core/list_logic.h"
#include "portal/app/core/router.h"
#include "portal/points/balance.h"

#include "portal/api/endpoints/points.h"

namespace portal {

class PointsLogic : public ListLogic<MallCommodity> {
    Q_OBJECT
    Q_PROPERTY(QObject* balance READ balance CONSTANT)
    Q_PROPERTY(QVariantList types READ types NOTIFY typesChanged) // CommodityTypeDesc
    Q_PROPERTY(int type READ type NOTIFY typesChanged)
public:
    explicit PointsLogic(const Arguments& arguments);
    void onInit() override;
    void onReady() override;

    QObject* balance() const { return m_balance.get(); }
    QVariantList types() const;
    int type() const { return int(m_type); }

    Q_INVOKABLE void selectType(int type);
    // The sheet that sells it.
    Q_INVOKABLE void choose(int row);

signals:
    void typesChanged();

protected:
    Task<List<MallCommodity>> loadPage(int page) override;

private:
    Task<> loadTypes();

    Num m_type; // -1: all
    List<CommodityTypeDesc> m_types;
    const std::shared_ptr<PointsBalance> m_balance = std::make_shared<PointsBalance>();
};

class CommoditySheetLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QVariantMap commodity READ commodity CONSTANT)
    Q_PROPERTY(QStringList terms READ terms CONSTANT)
    Q_PROPERTY(QString price READ price CONSTANT)
    Q_PROPERTY(bool tooDear READ tooDear CONSTANT)
    Q_PROPERTY(bool exchangeable READ exchangeable NOTIFY changed)
public:
    CommoditySheetLogic(const MallCommodity& commodity, std::optional<Num> points)
        : m_commodity(commodity), m_points(points)
    {
    }

    QVariantMap commodity() const { return toMap(m_commodity); }
    QStringList terms() const; // validity, stock, how often
    QString price() const;
    bool tooDear() const { return m_points && m_commodity.scorePrice.value_or(0) > double(*m_points); }
    bool exchangeable() const;

    Q_INVOKABLE void preview();
    Q_INVOKABLE void exchange();

signals:
    void changed();

private:
    Task<> buy();
    Task<> offerClaim(ExchangeRecord record);

    const MallCommodity m_commodity;
    const std::optional<Num> m_points; // none: nobody knows
    bool m_isSold = false;
};

} // namespace portal
