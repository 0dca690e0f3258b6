// What cloud devices did: their runs one by one, the report of a run, and devices whose time is over.
#pragma once

#include "portal/api/endpoints/cloud.h"
#include "portal/app/core/list_logic.h"
#include "portal/app/core/router.h"

namespace portal {

// `report`: 1 the run has one, 0 it is too old for one, else nothing was gained.
MODEL(HangRecord, (Text, icon), (Text, title), (Text, time), (Num, report), (Flag, expanded), (Flag, loaded),
      (Text, places), (Text, items), (Text, gold), (Text, kills), (Text, levels), (Local<CloudDevice>, run))

// The runs of one device. Reports open below their run, or on a page of their own.
class HangHistoryLogic : public ListLogic<HangRecord> {
    Q_OBJECT
    Q_PROPERTY(QString title MEMBER m_title CONSTANT)
    Q_PROPERTY(bool unfolds MEMBER m_unfolds CONSTANT)
public:
    // With a title the device's time is over, and reports unfold in place.
    explicit HangHistoryLogic(const Arguments& arguments);

    Q_INVOKABLE void choose(int row);

protected:
    Task<List<HangRecord>> loadPage(int page) override;
    bool firstPageEnds(size_t received) const override { return received < fullPage(); }

private:
    Task<> loadReport(int row);

    const Num m_id;
    const QString m_title;
    const bool m_unfolds;
};

MODEL(ExpiredDevice, (Num, id), (Text, name), (Text, time))

class ExpiredDevicesLogic : public ListLogic<ExpiredDevice> {
    Q_OBJECT
public:
    Q_INVOKABLE void choose(int row);

protected:
    Task<List<ExpiredDevice>> loadPage(int page) override;
};

// The report of a run as a card that can be kept as a picture.
class BattleReportLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString played MEMBER m_played NOTIFY changed)
    Q_PROPERTY(QStringList lines MEMBER m_lines NOTIFY changed) // places, kills, levels, gold, things
    Q_PROPERTY(bool sharing MEMBER m_sharing NOTIFY changed)
public:
    explicit BattleReportLogic(const Arguments& arguments);
    void onReady() override;

    Q_INVOKABLE void load();
    Q_INVOKABLE void share();
    Q_INVOKABLE void save(QQuickItem* card);
    Q_INVOKABLE void endSharing();

signals:
    void changed();

private:
    Task<> fetch();
    Task<> askPermission();

    const Num m_id;
    const QString m_trace, m_start;
    QString m_played;
    QStringList m_lines;
    bool m_sharing = false;
};

} // namespace portal
