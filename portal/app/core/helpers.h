// Small functions that pages all over the portal call.
#pragma once

#include <QDateTime>
#include <QFont>
#include <QSizeF>
#include <QString>
#include <QVariantList>

#include <functional>

namespace portal {

// All throttled buttons share one time: after an accepted tap the next one counts only when more than `ms` have passed.
bool acceptTap(int ms = 2000);
void throttleTap(const std::function<void()>& step, int ms = 2000);

// On one line; 0 x 0 for an empty text.
QSizeF measureTextSize(const QString& text, const QFont& font);

// Reads "2024-05-01 10:00:00" and its ISO forms; without a zone it is local time. Invalid for anything else.
QDateTime readDate(const QString& text);
// True when the time is ahead and less than one hour away.
bool expiresWithinHour(const QString& time);
// "" for a missing date. Patterns as in "MM-dd HH:mm:ss".
QString formatDate(const QDateTime& date, const QString& pattern);

// The beginning of a text, with no character cut in half.
QString firstCharacters(const QString& text, int count);

// Runs of [text, colour, bold] as markup, in which only the colours and weights are markup. "" leaves the colour.
QString styledText(const QVariantList& runs);

bool isHttpUrl(const QString& text);
void copyToClipboard(const QString& text);
// Makes the folder and its parents.
void ensureDirectory(const QString& path);

} // namespace portal
