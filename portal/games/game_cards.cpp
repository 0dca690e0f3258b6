#include "portal/games/game_cards.h"

#include "portal/api/endpoints/messages.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/core/router.h"
#include "portal/app/home/remote_config.h"
#include "portal/app/theme/theme_util.h"
#include "portal/app/views/dialogs.h"
#include "portal/games/game_intro.h"
#include "portal/launcher/game_paths.h"

#include <QJsonDocument>
#include <QJsonObject>

namespace portal {
namespace {

constexpr int complaint = 4;

// The picture behind a card that the operators adorned.
QString backgroundOf(const GameInfo& game)
{
    if (app().config.isQwyMulti() || game.propAddress.value_or("").isEmpty())
        return {};
    const Num look = theme().isDarkMode() ? 1 : 2;
    if (game.themeProp)
        for (const ThemeIcon& icon : *game.themeProp)
            if (icon.themeId == look)
                return icon.iconImg.value_or(*game.propAddress);
    return *game.propAddress;
}

QString timeLine(const GameInfo& game, OpenTimeStyle style)
{
    const QString time = formatOpenTime(game.showTime.value_or(""), style), name = game.gameName.value_or("");
    return time + (time.isEmpty() || name.isEmpty() ? "" : " | ") + name;
}

// Whether the card's button leads straight into the game.
bool isNear(const GameInfo& game)
{
    return remoteConfig().chooseServerEnabled && isNearOpenTime(game.showTime.value_or(""));
}

class NotInterestedLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(double top MEMBER m_top CONSTANT)
    Q_PROPERTY(bool above MEMBER m_above CONSTANT)
public:
    NotInterestedLogic(double top, bool above, std::function<void(int)> chosen)
        : m_top(top), m_above(above), m_chosen(std::move(chosen))
    {
    }
    Q_INVOKABLE void choose(int reason)
    {
        throttleTap([this, reason] { m_chosen(reason); });
        close();
    }

private:
    double m_top;
    bool m_above;
    const std::function<void(int)> m_chosen;
};

Task<> askToLogIn()
{
    co_await tell("您还未登录，请先登录后再操作", "好的");
    router().open("/login_screen");
}

} // namespace

bool isNearOpenTime(const QString& time)
{
    constexpr qint64 hour = 3600;
    if (time.isEmpty())
        return false;
    const QDateTime opens = readDate(time);
    return !opens.isValid() || std::abs(app().clock.now().secsTo(opens)) < hour;
}

void GameCardsLogic::onInit()
{
    constexpr int minuteMs = 60'000;
    every(minuteMs, [this] { // "选服" turns into "开始", and back
        for (int row = 0; row < rows().count(); ++row)
            if (const bool near = isNear(rows()[row].game); rows()[row].isNear != near)
                rows().change(row, [near](GameCard& card) { card.isNear = near; });
    });
    on<ThemeChangedEvent>([this](const ThemeChangedEvent&) { // which some pictures are made for
        for (int row = 0; row < rows().count(); ++row)
            rows().change(row, [this](GameCard& card) { card = cardsOf({card.game}).front(); });
    });
    on<NotInterestedEvent>([this](const NotInterestedEvent& event) {
        for (int row = rows().count() - 1; row >= 0; --row)
            if (rows()[row].game.groupId == event.groupId)
                rows().remove(row);
        if (status() == Success && rows().count() == 0)
            setStatus(Empty);
    });
}

List<GameCard> GameCardsLogic::cardsOf(const List<GameInfo>& games) const
{
    List<GameCard> cards;
    cards.reserve(games.size());
    for (const GameInfo& game : games) {
        GameCard& card = cards.emplace_back();
        card.id = game.id.value_or(0);
        card.icon = gameIcon(game.iconUrl, game.gameInfoId);
        card.title = stripProductName(game.groupName.value_or(""));
        card.marks = gameMarks(game);
        card.synopsis = (game.advertSynopsis ? game.advertSynopsis : game.gameDesc).value_or("").remove('\n');
        card.tag = tagPictures(game.verTypes, game.themeIcon).value(0);
        card.time = timeLine(game, m_times);
        card.background = backgroundOf(game);
        card.sweeps = game.isNew == Num(1) || !game.useCrownSpecialEffectsV2.value_or("").isEmpty();
        card.isNear = isNear(game);
        card.game = game;
    }
    return cards;
}

void GameCardsLogic::select(Num id)
{
    if (std::exchange(m_selected, id) != id)
        emit selectedChanged();
}

void GameCardsLogic::openAdvert(int row)
{
    const GameInfo& game = rows()[row].game;
    select(game.id.value_or(-1));
    const bool hasPage = !app().config.isQwyMulti() || game.isPicUrls.value_or(false);
    if (hasPage && game.id.value_or(0) != 0)
        spawnOnce("advert", [this, game] { return showAdvert(game); });
}

Task<> GameCardsLogic::showAdvert(GameInfo game)
{
    const auto stays = router().stay();
    std::optional<AdvertisedGame> advert;
    try {
        advert = co_await fetchAdvert(game);
    } catch (const std::exception& error) {
        showErrorToast(error);
        co_return;
    }
    if (!advert || !stays())
        co_return;
    advert->pageName = m_pageName;
    advert->represent = represent();
    ReportDetails details;
    details.advertId = game.id.value_or(0);
    details.gameAgentId = advert->advert.agentId.value_or(0);
    details.gameGroupId = advert->advert.groupId.value_or(0);
    details.serverId = advert->advert.gameServerId.value_or(0);
    details.represent = advert->represent;
    spawn([details, page = m_pageName] { return ReportService::sendReport(4, 2, page, details); });
    open("/agent_detail_screen", advert->arguments());
}

void GameCardsLogic::start(int row)
{
    const GameCard& card = rows()[row];
    const GameInfo& game = card.game;
    if (card.isNear.value_or(false) && remoteConfig().chooseServerEnabled) {
        spawnOnce("start", [this, game] { return startAdvert(game); });
        return;
    }
    select(game.id.value_or(-1));
    spawnOnce("agent", [this, game] { return showAgent(game); });
}

// Around the opening the button leads straight into the game. Its failures are reported, not told.
Task<> GameCardsLogic::startAdvert(GameInfo game)
{
    const auto stays = router().stay();
    std::optional<AdvertisedGame> advert = co_await fetchAdvert(game);
    if (!advert || !advert->advert.startTime || !stays())
        co_return;
    advert->pageName = m_pageName;
    advert->represent = represent();
    startAdvertisedServer(*advert);
}

Task<> GameCardsLogic::showAgent(GameInfo game)
{
    const auto stays = router().stay();
    AgentEntry entry;
    entry.agentId = game.agentId.value_or(0);
    entry.advertId = game.id.value_or(0);
    if (entry.advertId != 0) {
        try {
            const Num id = entry.advertId;
            const auto& endpoint = app().config.isQwyMulti() ? ep::qwyInfo : ep::adInfo;
            const auto advert = co_await api(endpoint, id);
            entry.agentId = advert.entity ? advert.entity->agentId.value_or(0) : 0;
        } catch (const std::exception& error) {
            showErrorToast(error);
            co_return;
        }
    }
    if (!stays())
        co_return;
    entry.groupId = game.groupId.value_or(0);
    entry.groupName = game.groupName.value_or("");
    entry.oemUrl = game.oemUrl.value_or("");
    entry.serverId = game.gameId.value_or(0);
    entry.source = PageSource::ADS_ITEM;
    entry.is3D = game.gameInfoId == gameInfoId(GameKind::Game3D);
    entry.pageName = m_pageName;
    entry.represent = represent();
    ReportDetails details;
    details.advertId = entry.advertId;
    details.gameAgentId = entry.agentId;
    details.gameGroupId = entry.groupId;
    details.serverId = entry.serverId;
    details.represent = entry.represent;
    spawn([details, page = m_pageName] { return ReportService::sendReport(4, 1, page, details); });
    openAgent(entry);
}

void GameCardsLogic::askWhy(int row, double top)
{
    const auto chosen = [weak = weak_from_this(), this, game = GameInfo(rows()[row].game)](int reason) {
        if (const auto self = weak.lock())
            sendAway(game, reason);
    };
    ShowOptions options;
    options.kind = PageKind::Busy;
    const bool above = row >= cardsThatOpenBelow();
    router().show("games/NotInterestedPopup.qml", std::make_shared<NotInterestedLogic>(top, above, chosen), options);
}

void GameCardsLogic::sendAway(const GameInfo& game, int reason)
{
    if (app().isLoggedIn())
        spawn([this, game, reason] { return giveReason(game, reason); });
    else
        spawn([] { return askToLogIn(); });
}

Task<> GameCardsLogic::giveReason(GameInfo game, int reason)
{
    QVariantMap record{{"feedbackType", reason},
                       {"groupId", game.groupId.value_or(0)},
                       {"groupName", game.groupName.value_or("")},
                       {"serverId", game.id.value_or(0)},
                       {"isFromPreStartPage", false}};
    bool isSent = false;
    if (reason == complaint) {
        const auto stays = router().stay();
        const auto type = co_await api(ep::getDefaultFeedbackType);
        if (!stays())
            co_return;
        if (type.entity)
            record["promptText"] = type.entity->promptText.value_or("");
        PushOptions options;
        options.arguments = record;
        const QString page = "/feedback_screen";
        const QVariant result = co_await router().push(page, options);
        isSent = result.toBool();
    } else {
        const Body body{QJsonDocument(QJsonObject::fromVariantMap(record)).toJson(QJsonDocument::Compact)};
        const auto reply = co_await api(ep::addFeedbackRecord, body);
        isSent = !reply.error;
    }
    if (!isSent)
        co_return;
    app().events.post(NotInterestedEvent{game.groupId.value_or(0)});
    showToast("成功反馈，近7日内将不再推荐该游戏");
}

} // namespace portal

#include "game_cards.moc"
