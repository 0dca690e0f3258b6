// What the user exchanged for points or won, as lists: each row says how far it is, and offers the next step.
#pragma once

#include "portal/api/endpoints/points.h"
#include "portal/app/core/list_logic.h"

namespace portal {

// `tone` 0 is quiet, 1 wants attention, 2 is good news.
MODEL(RecordRow, (ExchangeRecord, record), (Text, line), (Num, tone), (Text, first), (Text, second), (Text, action),
      (Text, stamp), (Flag, faded))

class RecordListLogic : public ListLogic<RecordRow> {
    Q_OBJECT
    Q_PROPERTY(int kind MEMBER m_kind CONSTANT)
    Q_PROPERTY(QString title READ title CONSTANT)
public:
    enum Kind { Prizes, Exchanges, RedPackets, Cards, OldRedPackets, OldCards };
    Q_ENUM(Kind)
    explicit RecordListLogic(Kind kind) : m_kind(kind) {}
    void onInit() override;

    QString title() const;

    // The row's button.
    Q_INVOKABLE void act(int row);
    // A used card shows its order at a tap.
    Q_INVOKABLE void tap(int row);
    Q_INVOKABLE void preview(int row);
    Q_INVOKABLE void copyService();
    // Where the list is empty: the way to fill it.
    Q_INVOKABLE void findSome();

protected:
    Task<List<RecordRow>> loadPage(int page) override;

private:
    RecordRow rowOf(const ExchangeRecord& record) const;
    void onReceived(Num id);
    void setReceived(int row, Num receiveType);
    void openOrder(const ExchangeRecord& record);
    void claim(const ExchangeRecord& record);
    Task<> claimCoupon(ExchangeRecord record);

    const int m_kind;
};

// Puts the name of the customer service on the clipboard and opens the messenger.
Task<> copyServiceName();

} // namespace portal
