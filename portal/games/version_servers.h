// The servers on which a version is played.
#pragma once

#include "portal/api/endpoints/hall.h"
#include "portal/app/core/list_model.h"
#include "portal/app/core/page_logic.h"

namespace portal {

// Where the page of a version was opened from. The numbers go into the reports of starts.
enum class VersionEntryKind { Version, VersionSearch };

// As a row shows it: "今 天 10:00:00".
MODEL(VersionServerRow, (Text, name), (Text, day), (Text, time), (Flag, isToday))
VersionServerRow rowOf(const VersionDetailServer& server);

// For buttons: starts the game there.
void startVersionServer(const VersionDetailServer& server, VersionEntryKind kind, Num versionId);

class VersionServersLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString title READ title CONSTANT)
    Q_PROPERTY(QObject* rows READ rows CONSTANT)
    Q_PROPERTY(int first MEMBER m_first CONSTANT) // the row that the list begins with
public:
    VersionServersLogic(const QString& versionName, const List<VersionDetailServer>& servers, int first,
                        VersionEntryKind kind, Num versionId);

    QString title() const;
    QObject* rows() { return &m_rows; }
    Q_INVOKABLE void start(int row);

private:
    const QString m_versionName;
    const List<VersionDetailServer> m_servers;
    ListModel<VersionServerRow> m_rows;
    int m_first;
    const VersionEntryKind m_kind;
    const Num m_versionId;
};

} // namespace portal
