#include "portal/games/game_intro.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/games/game_shown.h"
#include "portal/games/tag_guide.h"

namespace portal {
namespace {

constexpr Num openState = 1;

CollectionReqVO gameOf(const AdvertisedGame& shown)
{
    return {.groupId = shown.game.groupId,
            .groupName = shown.game.groupName,
            .mainAgentId = shown.advert.agentId,
            .mainAgentName = shown.advert.agentName,
            .oemUrl = shown.game.oemUrl,
            .type = 1};
}

} // namespace

AdvertisedGame AdvertisedGame::read(const Arguments& arguments)
{
    AdvertisedGame shown;
    shown.game = fromJsonText<GameInfo>(arguments.required<QByteArray>("agentInfo"));
    shown.advert = fromJsonText<AdEntity>(arguments.required<QByteArray>("adEntity"));
    shown.pageName = arguments.value<QString>("pageName");
    shown.represent = arguments.value<QString>("reportRepresent");
    shown.serverState = arguments.find<Num>("serverState");
    return shown;
}

QVariantMap AdvertisedGame::arguments() const
{
    QVariantMap arguments{{"agentInfo", toJsonText(game)},
                          {"adEntity", toJsonText(advert)},
                          {"pageName", pageName},
                          {"reportRepresent", represent}};
    if (serverState)
        arguments["serverState"] = *serverState;
    return arguments;
}

Task<std::optional<AdvertisedGame>> fetchAdvert(GameInfo game)
{
    const Num id = game.id.value_or(0);
    const auto& endpoint = app().config.isQwyMulti() ? ep::qwyInfo : ep::adInfo;
    const auto advert = co_await api(endpoint, id);
    if (!advert.entity)
        co_return std::nullopt;
    AdvertisedGame shown;
    shown.game = std::move(game);
    shown.advert = *advert.entity;
    if (!shown.advert.groupId || !shown.advert.gameServerId)
        throw Failure("the advert names no server");
    const Num group = *shown.advert.groupId;
    const List<Num> servers{*shown.advert.gameServerId};
    const auto states = co_await api(ep::gameZoneStatus, group, servers);
    if (states.entity.empty())
        throw Failure("nobody knows the server's state");
    shown.serverState = states.entity.front().status.value_or(openState);
    co_return shown;
}

void startAdvertisedServer(const AdvertisedGame& shown)
{
    StartRequest request;
    request.agentName = request.groupName = shown.game.groupName.value_or("");
    request.groupId = shown.game.groupId;
    request.available = shown.serverState == openState;
    request.oemUrl = shown.game.oemUrl.value_or("");
    request.serverId = shown.advert.gameServerId;
    request.location = 1;
    request.subLocation = 3;
    request.onServerMissing = tellWhenItOpens(shown.advert.startTime.value_or(""));
    request.onBeforeDownload = [page = shown.pageName, represent = shown.represent,
                                advert = shown.game.id.value_or(0)](const FoundServer& found) {
        ReportDetails details = detailsOf(*found.list, *found.server);
        details.advertId = advert;
        details.represent = represent;
        spawn(nullptr, [=] { return ReportService::sendReport(4, 5, page, details); });
    };
    startGame(request);
}

GameIntroLogic::GameIntroLogic(const Arguments& arguments)
    : m_shown(AdvertisedGame::read(arguments)), m_follow(std::make_shared<FollowLogic>(gameOf(m_shown)))
{
}

void GameIntroLogic::onInit()
{
    adopt(m_follow);
    connect(m_follow.get(), &FollowLogic::changed, this, &GameIntroLogic::followersChanged);
}

QString GameIntroLogic::title() const
{
    return stripProductName(m_shown.game.groupName.value_or(""));
}

QString GameIntroLogic::name() const
{
    return (m_shown.advert.isShowVelTor == Num(1) ? "区服: " : "") + title();
}

QString GameIntroLogic::icon() const
{
    return gameIcon(m_shown.advert.iconUrl, m_shown.advert.gameInfoTypeId);
}

QString GameIntroLogic::infoTag() const
{
    return m_shown.advert.isShowGameInfoTag == Num(1) ? m_shown.advert.gameInfoTagUrl.value_or("") : QString();
}

QStringList GameIntroLogic::pictures() const
{
    QStringList addresses;
    if (m_shown.advert.screenshots)
        for (const IdUrlEntry& picture : *m_shown.advert.screenshots)
            addresses += picture.url.value_or("");
    return addresses;
}

QStringList GameIntroLogic::tags() const
{
    return tagPictures(m_shown.game.verTypes, m_shown.game.themeIcon);
}

QVariantList GameIntroLogic::marks() const
{
    return toMaps(gameMarks(m_shown.game));
}

QVariantList GameIntroLogic::gifts() const
{
    return giftRows(m_shown.advert.giftCodeList);
}

QString GameIntroLogic::openingTime() const
{
    return formatDate(readDate(m_shown.advert.startTime.value_or("")), "MM-dd HH:mm");
}

QString GameIntroLogic::followers() const
{
    constexpr Num unit = 10'000;
    const Num count = m_shown.advert.collectionNumber.value_or(0) + (m_follow->followed() ? 1 : 0);
    return count < unit ? QString::number(count) : QString::number(double(count) / double(unit), 'f', 1) + " 万";
}

void GameIntroLogic::start()
{
    if (m_shown.advert.startTime)
        startAdvertisedServer(m_shown);
}

void GameIntroLogic::showAgent()
{
    const GameInfo& game = m_shown.game;
    if (!m_shown.advert.agentId || !game.groupId || !game.groupName || !game.oemUrl || !game.gameId)
        return;
    AgentEntry entry;
    entry.agentId = *m_shown.advert.agentId;
    entry.groupId = *game.groupId;
    entry.groupName = *game.groupName;
    entry.oemUrl = *game.oemUrl;
    entry.serverId = *game.gameId;
    entry.source = PageSource::ADS_DETAIL;
    entry.pageName = m_shown.pageName;
    entry.advertId = game.id.value_or(0);
    entry.represent = m_shown.represent;
    openAgent(entry);
}

void GameIntroLogic::explainMarks()
{
    showTagGuide();
}

} // namespace portal
