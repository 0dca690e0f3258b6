/*
 * Turns versions from the server into cards, opens the page of a tapped card, and runs the version
 * hall on top of that. The hall loads its pages in the chosen order and starts over when the
 * order, the login or the theme changes. Its first page also supplies a random title as the search
 * hint, which caption() shows and search() passes on.
 */
#include "portal/games/version_cards.h"

#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/router.h"

#include <QRandomGenerator>

namespace portal {
namespace {

QString scoreOf(const GameVersionItem& version)
{
    // Flag 0 takes the overall score; any other flag, or none, takes the gamers' score. A score of
    // 9 reads "9.0", 10 or more reads "10", and a missing one is empty.
    const auto& score = version.scoreFlag == Num(0) ? version.overallScore : version.gamerScore;
    return !score ? "" : *score >= 10 ? "10" : QString::number(*score, 'f', 1);
}

} // namespace

List<VersionCard> VersionCardsLogic::cardsOf(const List<GameVersionItem>& versions)
{
    constexpr Num featured = 26;
    List<VersionCard> cards;
    for (const GameVersionItem& version : versions) {
        VersionCard& card = cards.emplace_back();
        card.id = version.id;
        card.sourceId = version.sourceId;
        card.title = version.versionName.value_or("");
        card.picture = version.screenshot.value_or("");
        card.score = scoreOf(version);
        card.labels = version.customLabels.value_or(List<Text>());
        const List<Text> names = version.labelName.value_or(List<Text>());
        card.about = QStringList(names.begin(), names.end()).join(" · ");
        card.shelfTime = version.shelfTime.value_or("");
        card.newLabel = version.verNewLabelUrl.value_or("");
        card.wide = !card.newLabel->isEmpty() && version.verLabelId == featured;
        // A version with no list of custom labels at all can be 3D; one whose list is there but
        // empty is not.
        card.is3D = version.isShow3D == Num(1) && (!version.customLabels || !version.customLabels->empty());
        card.recommended = version.isNewRecommend == Num(1);
        card.hasCloud = version.isSupportCloud == Num(1);
    }
    return cards;
}

void VersionCardsLogic::openVersion(int row, bool servers)
{
    const VersionCard& card = rows()[row];
    // Both numbers are dereferenced below, so a card that lacks either does not open.
    if (!card.id || !card.sourceId)
        return;
    ReportDetails details;
    details.represent = QString("{ \"versionId\" : %1}").arg(*card.id);
    details.sourceId = QString::number(*card.sourceId);
    // The report runs beside the opening of the page, which does not wait for it; it takes its own
    // copy of the details.
    spawn([details] { return ReportService::sendReport(6, 2, "version_hall", details); });
    const QVariantMap arguments{{"versionId", *card.id}, {"kind", int(m_kind)}, {"scrollToServers", servers}};
    router().open("/version_detail_screen", {.inTab = true, .arguments = arguments});
}

void VersionHallLogic::onInit()
{
    adopt(m_head);
    on<LoginStateChangeEvent>([this](const LoginStateChangeEvent&) { reload(); });
    on<ThemeChangedEvent>([this](const ThemeChangedEvent&) { reload(); });
    on<DoubleTapRefreshEvent>([this](const DoubleTapRefreshEvent& event) {
        if (event.kind == MainTabKind::VersionHall && isTop())
            emit pullWanted();
    });
}

Task<List<VersionCard>> VersionHallLogic::loadPage(int page)
{
    const Num package = Num(app().config.packageType);
    // Orders count from 0 here and from 1 in the request: order 0 asks for sort type 1.
    const int sortType = m_order + 1;
    const auto reply = co_await api(ep::hallList, package, page, sortType);
    List<VersionCard> cards = cardsOf(reply.entity);
    // Later pages leave the hint alone. The bound is exclusive, so 10 cards give 0 to 9, and an
    // empty page must not get that far.
    if (page == 1 && !cards.empty())
        withRows([this, hint = cards[QRandomGenerator::global()->bounded(quint32(cards.size()))].title.value_or("")] {
            m_hint = hint;
            emit hintChanged();
        });
    co_return cards;
}

void VersionHallLogic::setOrder(int order)
{
    // Choosing the same order again does not reload.
    if (std::exchange(m_order, order) == order)
        return;
    emit orderChanged();
    reload();
}

QString VersionHallLogic::caption() const
{
    return m_hint.isEmpty() ? "找岑霁" : app().config.isQwyMulti() ? "大家都在搜 " + m_hint : m_hint;
}

void VersionHallLogic::search()
{
    // Passes the bare title, not caption(), which may put words before it; it is empty until a
    // first page has come.
    open("/search_screen", {{"hintText", m_hint}});
}

} // namespace portal
