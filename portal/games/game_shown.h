// How games and their servers are written and marked, in lists and on pages alike.
#pragma once

#include "portal/api/endpoints/hall.h"

#include <QVariantMap>

namespace portal {

// For QML.
template <class Row>
QVariantList toMaps(const List<Row>& rows)
{
    return detail::ValueKind<List<Row>>::kind.shown(&rows).toList();
}

// "05-01 10点00分开放"; "" for a text that is no time. Times of today may leave out the day.
enum class OpenTimeStyle { Full, TimeOnly, TimeOnlyToday };
QString formatOpenTime(const QString& time, OpenTimeStyle style = OpenTimeStyle::Full);
// Pictures of the first three tags, in the look of the app.
QStringList tagPictures(const std::optional<List<VersionBrief>>& tags, const std::optional<List<ThemeIcon>>& themed);
// Without the product's own name, where the app mustn't show it.
QString stripProductName(const QString& name);

// Gift codes as pages show them: title, code and reward. One code for everybody is one row.
QVariantList giftRows(const std::optional<List<GiftCode>>& gifts);

// A mark behind a game's name: a picture, or a word in a frame of two colours or on a filled box. A width of 0 is the
// picture's own.
MODEL(GameMark, (Text, picture), (Real, width), (Real, height), (Text, label), (Text, top), (Text, bottom),
      (Text, fill))
List<GameMark> gameMarks(const GameInfo& game); // in their order
// The game's icon, or the app's own for its kind.
QString gameIcon(const std::optional<Text>& address, const std::optional<Num>& gameInfoId);

} // namespace portal
