#include "portal/app/views/fold_text.h"

#include <QFontMetricsF>
#include <QTextBoundaryFinder>
#include <QTextLayout>

namespace portal {

Fold foldText(const QString& text, const QFont& font, qreal width, int lines, const QString& link)
{
    constexpr auto dots = "… ";
    if (width <= 0 || lines <= 0)
        return {};
    QString plain = text;
    plain.replace('\n', QChar::LineSeparator);
    QTextLayout layout(plain, font);
    QTextOption option;
    option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
    layout.setTextOption(option);
    layout.beginLayout();
    int start = 0; // of the last line that shows
    int end = 0;
    for (int count = 0;; ++count) {
        QTextLine line = layout.createLine();
        if (!line.isValid()) {
            layout.endLayout();
            return {};
        }
        if (count == lines)
            break;
        line.setLineWidth(width);
        start = line.textStart();
        end = start + line.textLength();
    }
    layout.endLayout();

    const QFontMetricsF metrics(font);
    const qreal room = width - metrics.horizontalAdvance(dots) - metrics.horizontalAdvance(link) - 1;
    QString last = text.mid(start, end - start);
    while (last.endsWith('\n'))
        last.chop(1);
    QTextBoundaryFinder characters(QTextBoundaryFinder::Grapheme, last);
    characters.toEnd();
    while (metrics.horizontalAdvance(last.left(characters.position())) > room && characters.toPreviousBoundary() > 0)
        ;
    last = last.left(characters.position()) + dots;
    return {true, text.left(start) + last, metrics.horizontalAdvance(last)};
}

} // namespace portal
