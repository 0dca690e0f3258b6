#include "portal/app/views/web_html.h"

#include <QRegularExpression>

namespace portal {

QString webHtml(const QString& html, int width)
{
    static const QRegularExpression breaks("[\\f\\n\\r\\t\\v]");
    static const QRegularExpression pictures("<img\\b[^>]*>", QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression source("\\bsrc\\s*=\\s*[\"']?(https?://[^\"'\\s>]+)",
                                           QRegularExpression::CaseInsensitiveOption);
    QString text = html;
    text.remove(breaks);
    QString shown;
    qsizetype end = 0;
    for (auto found = pictures.globalMatch(text); found.hasNext();) {
        const QRegularExpressionMatch picture = found.next();
        shown += text.mid(end, picture.capturedStart() - end);
        end = picture.capturedEnd();
        if (const auto address = source.match(picture.captured()); address.hasMatch())
            shown += QString("<img src=\"%1\" width=\"%2\">").arg(address.captured(1)).arg(width);
    }
    shown += text.mid(end);
    return shown.isEmpty() ? shown
                           : "<style>p{margin:0;line-height:130%} section,li{line-height:120%} ul,ol{margin-left:0;"
                             "list-style-type:none;-qt-list-indent:0}</style>" +
                                 shown;
}

} // namespace portal
