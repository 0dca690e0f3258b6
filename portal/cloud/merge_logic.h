// Puts the time of several cloud devices onto one of them, within two minutes.
#pragma once

#include "portal/api/endpoints/cloud.h"
#include "portal/app/core/list_model.h"
#include "portal/app/core/page_logic.h"

namespace portal {

MODEL(MergeRow, (Text, badge), (Real, badgeWidth), (Real, badgeHeight), (Text, name), (Text, remaining), (Flag, busy),
      (Text, icon), (Text, gameName), (Text, serverName), (Text, label), (Flag, selected), (Flag, disabled))

// The devices that last a day at least, and have another one of their type beside them.
List<CloudDevice> mergeCandidates(const List<CloudDevice>& devices, const QDateTime& now);

class MergeLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QObject* rows READ rows CONSTANT)
    Q_PROPERTY(QString timeLeft READ timeLeft NOTIFY timeChanged)
    Q_PROPERTY(int selectedCount READ selectedCount NOTIFY changed)
    Q_PROPERTY(QVariantList targets READ targets NOTIFY changed) // of the ticked devices, {row, chosen}
    Q_PROPERTY(bool choosesTarget MEMBER m_choosesTarget NOTIFY changed)
    Q_PROPERTY(QString mergedTime READ mergedTime NOTIFY changed)
public:
    void onInit() override;
    void onReady() override;
    bool onBack() override;

    QObject* rows() { return &m_rows; }
    QString timeLeft() const;
    int selectedCount() const { return int(m_selected.size()); }
    QVariantList targets() const;
    QString mergedTime() const;

    Q_INVOKABLE void toggle(int row);
    Q_INVOKABLE void confirmChoice();
    Q_INVOKABLE void chooseTarget(int row);
    Q_INVOKABLE void cancelTarget();
    Q_INVOKABLE void confirmMerge();

signals:
    void changed();
    void timeChanged();

private:
    bool isDisabled(const CloudDevice& device) const;
    void showRows();
    void tick();
    Task<> merge();

    QDateTime m_opened;
    List<CloudDevice> m_devices;
    ListModel<MergeRow> m_rows;
    List<int> m_selected; // rows, as they were ticked
    int m_target = 0;     // a row
    bool m_choosesTarget = false;
    int m_secondsLeft = 120;
};

} // namespace portal
