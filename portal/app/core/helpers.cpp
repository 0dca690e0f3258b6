#include "portal/app/core/helpers.h"

#include "portal/app/core/app_context.h"

#include <QClipboard>
#include <QColor>
#include <QDir>
#include <QFontMetricsF>
#include <QGuiApplication>

namespace portal {

bool acceptTap(int ms)
{
    std::optional<qint64>& last = app().lastTap;
    const qint64 now = app().clock.ticks();
    if (last && now - *last <= ms)
        return false;
    last = now;
    return true;
}

void throttleTap(const std::function<void()>& step, int ms)
{
    if (acceptTap(ms))
        step();
}

QSizeF measureTextSize(const QString& text, const QFont& font)
{
    return text.isEmpty() ? QSizeF(0, 0) : QFontMetricsF(font).size(Qt::TextSingleLine, text);
}

QDateTime readDate(const QString& text)
{
    return QDateTime::fromString(text.trimmed(), Qt::ISODateWithMs);
}

bool expiresWithinHour(const QString& time)
{
    const QDateTime end = readDate(time);
    if (!end.isValid())
        return false;
    const qint64 left = app().clock.now().msecsTo(end);
    return left >= 0 && left < 3600 * 1000;
}

QString formatDate(const QDateTime& date, const QString& pattern)
{
    return date.isValid() ? date.toString(pattern) : QString();
}

QString firstCharacters(const QString& text, int count)
{
    qsizetype end = 0;
    for (; count > 0 && end < text.size(); --count)
        end += text[end].isHighSurrogate() && end + 1 < text.size() ? 2 : 1;
    return text.left(end);
}

QString styledText(const QVariantList& runs)
{
    QString markup;
    for (const QVariant& entry : runs) {
        const QVariantList run = entry.toList();
        QString text = run.value(0).toString().toHtmlEscaped().replace('\n', "<br>");
        if (run.value(2).toBool())
            text = "<b>" + text + "</b>";
        if (const QColor color(run.value(1).toString()); color.isValid())
            text = "<font color=\"" + color.name() + "\">" + text + "</font>";
        markup += text;
    }
    return markup;
}

bool isHttpUrl(const QString& text)
{
    return text.startsWith("http://") || text.startsWith("https://");
}

void copyToClipboard(const QString& text)
{
    QGuiApplication::clipboard()->setText(text);
}

void ensureDirectory(const QString& path)
{
    QDir().mkpath(path);
}

} // namespace portal
