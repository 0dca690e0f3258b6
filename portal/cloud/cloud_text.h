// How cloud devices are spoken of: the games that they play, and their times.
#pragma once

#include "portal/api/model.h"

namespace portal {

// Which games a device plays.
enum class CloudGames { All, Game2D, Game3D };

QString cloudGameTypeName(Num gameType);
QString cloudGameTypeLabel(Num gameType); // as the packages are sold

// The badge in a card's corner: a picture of the app or an address, and its size in pixels of the design.
struct CloudBadge {
    QString picture;
    double width = 133, height = 72;
};
CloudBadge cloudGameTypeBadge(Num gameType);

// The picture of a game without one.
QString cloudGameIcon(std::optional<Num> gameType, const Text& icon);

enum class Smallest { Hours, Minutes, Seconds };
// "1天3小时5分钟". Days and hours only when there are any, the smaller units always.
QString durationText(qint64 seconds, Smallest unit = Smallest::Minutes);
// How long somebody played: less than a minute has words of its own.
QString playedText(qint64 seconds);

// Seconds until the time, 0 when it has passed or can't be read.
qint64 secondsUntil(const QString& time);
// "" when nothing is left.
QString remainingTimeText(const QString& time, Smallest unit = Smallest::Minutes);
bool expiresWithinOneDay(const QString& time);

// Times of this year without the year.
QString recordTimeText(const QString& time);

} // namespace portal
