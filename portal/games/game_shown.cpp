/*
 * Turns what the backend sends about games, servers, tags and gifts into the texts, picture names
 * and rows that pages show. The functions keep no state, but some read the app's clock, theme or
 * configuration, so the same input can give another result once one of these has changed. Values
 * that are missing are left out or replaced by an empty text or a fallback.
 */
#include "portal/games/game_shown.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/theme/theme_util.h"
#include "portal/launcher/game_paths.h"

namespace portal {
namespace {

constexpr auto productName = "岑霁";

GameMark picture(const QString& name, double width, double height)
{
    return {.picture = name, .width = width, .height = height};
}

GameMark chip(const QString& label, double width, const char* top, const char* bottom)
{
    return {.width = width, .height = 15, .label = label, .top = top, .bottom = bottom};
}

} // namespace

QString formatOpenTime(const QString& time, OpenTimeStyle style)
{
    // "2024-05-01 10:00:00" gives {2024, 05, 01} and {10, 00, 00}, of which the year and the
    // seconds are dropped. A missing part splits into a single empty text, so the size check
    // catches it before the lists are indexed.
    const QStringList day = time.section(' ', 0, 0).split('-'), clock = time.section(' ', 1, 1).split(':');
    if (day.size() < 3 || clock.size() < 2)
        return {};
    const bool isToday = readDate(time).date() == app().clock.now().date();
    const bool hidesDay = style == OpenTimeStyle::TimeOnly || (style == OpenTimeStyle::TimeOnlyToday && isToday);
    return (hidesDay ? QString() : day[1] + "-" + day[2] + " ") + clock[0] + "点" + clock[1] + "分开放";
}

QStringList tagPictures(const std::optional<List<VersionBrief>>& tags, const std::optional<List<ThemeIcon>>& themed)
{
    QStringList pictures;
    // Among the themed icons, themeId 1 is the dark look and 2 the light one.
    const Num look = theme().isDarkMode() ? 1 : 2;
    // The limit counts tags, not pictures: if the second of four tags has no picture, two come out
    // and the fourth isn't tried.
    for (size_t i = 0; tags && i < std::min<size_t>(tags->size(), 3); ++i) {
        const VersionBrief& tag = (*tags)[i];
        QString picture = tag.verImg.value_or("");
        if (themed)
            for (const ThemeIcon& icon : *themed)
                if (icon.iconId == tag.id && icon.themeId == look) {
                    picture = icon.iconImg.value_or("");
                    break;
                }
        if (!picture.isEmpty())
            pictures += picture;
    }
    return pictures;
}

QString stripProductName(const QString& name)
{
    // Works on a copy, since remove() changes the text in place; it takes out each occurrence.
    return app().info.showVeltorText ? name : QString(name).remove(productName);
}

QVariantList giftRows(const std::optional<List<GiftCode>>& gifts)
{
    QVariantList rows;
    if (!gifts || gifts->empty())
        return rows;
    const auto row = [](const GiftCode& gift, const QString& title) {
        return QVariantMap{{"title", title}, {"code", gift.code.value_or("")}, {"reward", gift.content.value_or("")}};
    };
    // Two equal codes at the front count as one code for everybody, and the first gift then stands
    // for the whole list.
    if (gifts->size() > 1 && (*gifts)[0].code == (*gifts)[1].code)
        return {row(gifts->front(), "通用礼包码")};
    for (const GiftCode& gift : *gifts)
        rows += row(gift, gift.type.value_or(""));
    return rows;
}

List<GameMark> gameMarks(const GameInfo& game)
{
    constexpr double natural = 0; // as wide as the picture is
    constexpr auto blueTop = "#3DAAFF", blueBottom = "#2273F5";
    List<GameMark> marks;
    // An absent text and an empty one count alike, so a text that passes can be dereferenced.
    const auto has = [](const std::optional<Text>& text) { return !text.value_or("").isEmpty(); };
    if (has(game.newSpecialEffects))
        marks.push_back(picture(*game.newSpecialEffects, natural, 36));
    if (has(game.useCrownSpecialEffectsV2))
        marks.push_back(picture(*game.useCrownSpecialEffectsV2, natural, 20));
    if (game.gameInfoTypeId == gameInfoId(GameKind::Game3D))
        marks.push_back(chip("3D", 22, blueTop, blueBottom));
    if (has(game.retroUrl))
        marks.push_back(chip("复古", 30, "#FFB653", "#FD9029"));
    if (has(game.detailsSpecialEffects))
        marks.push_back(chip("详", 15.5, blueTop, blueBottom));
    if (has(game.welfareSpecialEffects))
        marks.push_back(chip("礼", 15.5, "#FF603D", "#F5222D"));
    // An absent value is unequal to any number, so such a game simply gets no mark.
    if (game.isSupportCloud == Num(1))
        marks.push_back(picture("ic_agentInfo_cloud_support", 15, 15));
    if (game.cbgOpened == Num(1))
        marks.push_back({.width = 15.5, .height = 15, .label = "宝", .fill = "#FCA000"});
    if (app().config.isQwyMulti() && game.isPicUrls.value_or(false))
        marks.push_back(picture("details", 32, 16));
    return marks;
}

QString gameIcon(const std::optional<Text>& address, const std::optional<Num>& kind)
{
    if (!address.value_or("").isEmpty())
        return *address;
    // An absent kind is unequal to Game3D too and ends at the second icon.
    return kind == gameInfoId(GameKind::Game3D) ? "jvq_icon" : "kwz_icon";
}

} // namespace portal
