// News of the game group: activities, new and merged servers, maintenance. Of each kind the device keeps which one was
// read last.
#pragma once

#include "portal/api/endpoints/messages.h"
#include "portal/app/core/list_model.h"
#include "portal/app/core/page_logic.h"

namespace portal {

// A notice as its tab and the page below show it.
MODEL(NoticeRow, (Num, id), (Num, type), (Text, title), (Text, name), (Text, caption), (Text, time), (Text, picture),
      (Text, text), (Flag, unread), (Flag, isHtml))

class GameNoticesLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QObject* notices READ notices CONSTANT)
    Q_PROPERTY(int selected READ selected NOTIFY selectedChanged)
    Q_PROPERTY(QVariantMap notice READ notice NOTIFY selectedChanged)
public:
    // Begins with the notice of that id; 0: with the first unread one.
    GameNoticesLogic(const List<ActivityInfo>& notices, Num first);

    QObject* notices() { return &m_notices; }
    int selected() const { return m_selected; }
    QVariantMap notice() const { return toMap(m_notices[m_selected]); }

    // A tap on a notice's tab: it counts as read from now on.
    Q_INVOKABLE void select(int index);

signals:
    void selectedChanged();

private:
    ListModel<NoticeRow> m_notices;
    int m_selected = 0;
};

bool isUnread(const ActivityInfo& notice);
// Ends when the dialog closes. Does nothing without notices.
Task<> showNoticeDialog(Num first);
// Asks for the newest first, and says when there are none.
Task<> showGameNotices();

} // namespace portal
