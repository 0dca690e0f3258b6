// The rolling notices of the hall. All tickers show the same texts, which are loaded once; if that failed, whoever comes
// back to a ticker has them loaded again.
import QtQuick
import portal

Ticker {
    entries: User.noticeTexts
    Component.onCompleted: User.loadNoticeTexts()
    onVisibleChanged: {
        if (visible)
            User.loadNoticeTexts();
    }
}
