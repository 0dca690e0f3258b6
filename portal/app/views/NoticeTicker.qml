// The rolling notices of the hall. All tickers show the same texts, which are loaded once.
import QtQuick
import portal

Ticker {
    entries: User.noticeTexts
    Component.onCompleted: User.loadNoticeTexts()
}
