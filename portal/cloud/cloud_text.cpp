#include "portal/cloud/cloud_text.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/home/remote_config.h"
#include "portal/app/theme/theme_util.h"

namespace portal {
namespace {

// As the backend has it; none when it doesn't know the type.
const CloudGameType* configured(Num gameType)
{
    const List<CloudGameType>& types = remoteConfig().cloudGameTypes;
    const auto found = std::ranges::find(types, std::optional(gameType), &CloudGameType::gameType);
    return found == types.end() ? nullptr : &*found;
}

constexpr qint64 minute = 60, hour = 60 * minute, day = 24 * hour;

} // namespace

QString cloudGameTypeName(Num gameType)
{
    const CloudGameType* type = configured(gameType);
    if (type && !type->gameTypeName.value_or("").isEmpty())
        return *type->gameTypeName;
    return gameType == Num(CloudGames::Game2D) ? "岑霁" : gameType == Num(CloudGames::Game3D) ? "3D" : "全能版";
}

QString cloudGameTypeLabel(Num gameType)
{
    const CloudGameType* type = configured(gameType);
    if (type && !type->packageDesc.value_or("").isEmpty())
        return *type->packageDesc;
    const bool isForOne = gameType == Num(CloudGames::Game2D) || gameType == Num(CloudGames::Game3D);
    return cloudGameTypeName(gameType) + (isForOne ? "专属" : "");
}

CloudBadge cloudGameTypeBadge(Num gameType)
{
    constexpr const char* own[] = {"all", "rj", "jvq"};
    CloudBadge badge;
    if (gameType >= 0 && gameType < Num(std::size(own)))
        badge.picture = QString("play_games/icon_cloud_games_type_support_") + own[gameType];
    if (const CloudGameType* type = configured(gameType)) {
        const bool isDark = theme().isDarkMode();
        const QString picture = (isDark ? type->gameTypeImgDark : type->gameTypeImgLight).value_or("");
        if (!picture.isEmpty())
            badge.picture = picture;
        badge.width = double((isDark ? type->darkWidth : type->lightWidth).value_or(Num(badge.width)));
        badge.height = double((isDark ? type->darkHeight : type->lightHeight).value_or(Num(badge.height)));
    }
    return badge;
}

QString cloudGameIcon(std::optional<Num> gameType, const Text& icon)
{
    if (!icon.isEmpty())
        return icon;
    return gameType == Num(CloudGames::Game3D) ? "jvq_icon" : "kwz_icon";
}

QString durationText(qint64 seconds, Smallest unit)
{
    QString text;
    if (seconds >= day)
        text += QString::number(seconds / day) + "天";
    if (seconds % day >= hour)
        text += QString::number(seconds % day / hour) + "小时";
    if (unit != Smallest::Hours)
        text += QString::number(seconds % hour / minute) + "分钟";
    if (unit == Smallest::Seconds)
        text += QString::number(seconds % minute) + "秒";
    return text;
}

QString playedText(qint64 seconds)
{
    return seconds < minute ? "不足1分钟" : durationText(seconds);
}

qint64 secondsUntil(const QString& time)
{
    const QDateTime end = readDate(time);
    return end.isValid() ? std::max<qint64>(0, app().clock.now().msecsTo(end) / 1000) : 0;
}

QString remainingTimeText(const QString& time, Smallest unit)
{
    const QDateTime end = readDate(time);
    const bool isAhead = end.isValid() && end >= app().clock.now();
    return isAhead ? durationText(secondsUntil(time), unit) : QString();
}

bool expiresWithinOneDay(const QString& time)
{
    const QDateTime end = readDate(time);
    return end.isValid() && end >= app().clock.now() && secondsUntil(time) < day;
}

QString recordTimeText(const QString& time)
{
    const QDateTime date = readDate(time);
    const bool isThisYear = date.isValid() && date.date().year() == app().clock.now().date().year();
    return isThisYear ? formatDate(date, "MM-dd HH:mm:ss") : date.isValid() ? time : QString();
}

} // namespace portal
