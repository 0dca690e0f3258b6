// Where points came from and went.
#pragma once

#include "portal/api/endpoints/points.h"
#include "portal/app/core/list_logic.h"
#include "portal/points/balance.h"

namespace portal {

class PointsHistoryList : public ListLogic<PointsRecord> {
    Q_OBJECT
    Q_PROPERTY(QString sign READ sign CONSTANT)
public:
    enum Type { Gained = 1, Spent };
    explicit PointsHistoryList(Type type) : m_type(type) {}
    QString sign() const { return m_type == Gained ? "+" : "-"; }

protected:
    Task<List<PointsRecord>> loadPage(int page) override;

private:
    const Type m_type;
};

class PointsHistoryLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QObject* balance READ balance CONSTANT)
    Q_PROPERTY(QList<QObject*> lists READ lists CONSTANT)
public:
    void onInit() override;
    QObject* balance() const { return m_balance.get(); }
    QList<QObject*> lists() const { return {m_gained.get(), m_spent.get()}; }

private:
    const std::shared_ptr<PointsBalance> m_balance = std::make_shared<PointsBalance>();
    const std::shared_ptr<PointsHistoryList> m_gained = std::make_shared<PointsHistoryList>(PointsHistoryList::Gained);
    const std::shared_ptr<PointsHistoryList> m_spent = std::make_shared<PointsHistoryList>(PointsHistoryList::Spent);
};

} // namespace portal
