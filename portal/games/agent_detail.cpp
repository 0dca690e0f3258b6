#include "portal/games/agent_detail.h"

#include "portal/api/identity.h"
#include "portal/app/core/app_context.h"
#include "portal/app/home/game_notices.h"
#include "portal/app/home/trading_shop.h"
#include "portal/login/user_state.h"

namespace portal {
namespace {

// The group that this app was published for.
AgentEntry ownEntry()
{
    AgentEntry entry;
    entry.agentId = currentAgentId();
    entry.groupId = currentGroupId();
    entry.groupName = app().launcher.appName;
    const auto& group = userState().loggerConfig;
    if (group && group->isShowGameAlias == Num(1) && !group->gameAlias.value_or("").isEmpty())
        entry.groupName = *group->gameAlias;
    entry.oemUrl = app().launcher.serverListUrls;
    entry.is3D = app().launcher.is3DGame();
    entry.pageName = "home";
    return entry;
}

CollectionReqVO gameOf(const AgentEntry& entry)
{
    return {.groupId = entry.groupId,
            .groupName = entry.groupName,
            .mainAgentId = entry.agentId,
            .mainAgentName = entry.groupName,
            .oemUrl = entry.oemUrl,
            .type = 1};
}

Task<> reportEdition(Num agentId, Num groupId)
{
    ReportDetails details;
    details.gameAgentId = agentId;
    details.gameGroupId = groupId;
    const QString page = "home";
    co_await ReportService::sendReport(4, 8, page, details);
}

} // namespace

void FollowLogic::onInit()
{
    on<LoginStateChangeEvent>([this](const LoginStateChangeEvent&) { load(); });
    on<ServerCollectionChangeEvent>([this](const ServerCollectionChangeEvent& event) {
        if (event.serverId != m_game.groupId)
            return;
        m_load.next(); // an answer that is under way is older
        set(event.isCollect);
    });
}

void FollowLogic::load()
{
    spawn([this] { return ask(); });
}

Task<> FollowLogic::ask()
{
    const auto isNewest = m_load.next();
    Num answer = 0;
    if (app().isLoggedIn())
        answer = co_await isCollection(m_game);
    if (isNewest() && !closed())
        set(answer == 1);
}

void FollowLogic::set(bool followed)
{
    if (std::exchange(m_followed, followed) != followed)
        emit changed();
}

void FollowLogic::toggle()
{
    spawnOnce("follow", [this] { return change(); });
}

Task<> FollowLogic::change()
{
    const bool wasLoggedIn = app().isLoggedIn();
    const bool isLoggedIn = co_await ensureLogin();
    if (!isLoggedIn)
        co_return;
    if (!wasLoggedIn) { // whoever logs in for this wants to follow, and may do so already
        const Num known = co_await isCollection(m_game);
        set(known == 1);
        if (m_followed)
            co_return;
    }
    const bool follows = !m_followed;
    CollectionReqVO wish = m_game;
    wish.type = follows ? 1 : 0;
    wish.mainAgentName = wish.groupName; // as the list of followed games calls it
    const Body body = bodyOf(wish);
    try {
        co_await api(ep::collection, body);
    } catch (const std::exception& error) {
        showErrorToast(error);
        co_return;
    }
    app().events.post(ServerCollectionChangeEvent{m_game.groupId.value_or(0), follows});
    showToast(follows ? "关注成功" : "取消关注成功");
}

AgentDetailLogic::AgentDetailLogic(const AgentEntry& entry)
    : m_entry(entry), m_follow(std::make_shared<FollowLogic>(gameOf(entry))),
      m_servers(std::make_shared<ServerListLogic>(entry))
{
}

AgentDetailLogic::AgentDetailLogic(const Arguments& arguments)
    : AgentDetailLogic(arguments.given.contains("agentId") ? AgentEntry::read(arguments.given) : ownEntry())
{
}

void AgentDetailLogic::onInit()
{
    adopt(m_follow);
    adopt(m_servers);
    on<DoubleTapRefreshEvent>([this](const DoubleTapRefreshEvent& event) {
        if (!isHome() || event.kind != MainTabKind::Profile)
            return;
        spawn([this] { return load(); });
        for (const auto& [id, profile] : m_profiles)
            profile->load();
    });
}

void AgentDetailLogic::onReady()
{
    spawn([this] { return load(); });
    if (isHome() && userState().isTradingBankShown())
        spawn([this] { return loadShop(); });
}

bool AgentDetailLogic::hasTabs() const
{
    return !app().config.isQwyMulti();
}

Task<> AgentDetailLogic::load()
{
    const auto isNewest = m_load.next();
    List<EditionInfo> editions;
    if (hasTabs()) {
        const Num groupId = m_entry.groupId;
        const auto reply = co_await api(ep::getTemplateConfiguration, groupId);
        if (reply.entity)
            editions = reply.entity->homepageConfigBaseVOS.value_or(List<EditionInfo>());
        if (reply.error && !m_editions.empty())
            editions = m_editions;
    }
    if (!isNewest() || closed())
        co_return;
    m_editions = std::move(editions);
    setStatus(Success);
    emit loaded();
}

Task<> AgentDetailLogic::loadShop()
{
    const Num agentId = m_entry.agentId;
    const auto reply = co_await api(ep::getAgentTradeBankFlag, agentId);
    m_hasShop = reply.entity == 1;
    emit shopChanged();
}

QVariantList AgentDetailLogic::editions() const
{
    QVariantList tabs;
    for (const EditionInfo& edition : m_editions) {
        const bool hasGifts = !edition.welfareExistFlag.value_or("").isEmpty();
        const bool hasServers = !edition.serverExistFlag.value_or("").isEmpty();
        tabs += QVariantMap{{"title", edition.templateName.value_or("")},
                            {"badge", hasGifts     ? "礼包"
                                      : hasServers ? "新服"
                                                   : ""}};
    }
    return tabs;
}

QStringList AgentDetailLogic::pages() const
{
    if (status() != Success)
        return {};
    QStringList ids{"servers"};
    for (const EditionInfo& edition : m_editions)
        ids += QString::number(edition.editionId.value_or(0));
    return ids;
}

void AgentDetailLogic::setCurrent(int page)
{
    if (std::exchange(m_current, page) == page)
        return;
    emit currentChanged();
    if (page == 0)
        return;
    spawn([agent = m_entry.agentId, group = m_entry.groupId] { return reportEdition(agent, group); });
}

QObject* AgentDetailLogic::edition(int index)
{
    const Num id = m_editions.at(size_t(index)).editionId.value_or(0);
    std::shared_ptr<VersionProfileLogic>& profile = m_profiles[id];
    if (!profile) {
        profile = std::make_shared<VersionProfileLogic>(m_entry, id);
        adopt(profile);
    }
    return profile.get();
}

void AgentDetailLogic::showNotices()
{
    spawnOnce("notices", [] { return showGameNotices(); });
}

void AgentDetailLogic::openShop()
{
    ShopVisit shop;
    shop.operatorId = m_entry.agentId;
    shop.is3D = m_entry.is3D;
    shop.visitedPage = "agent_treasure_house";
    shop.visitKind = 2;
    spawnOnce("shop", [shop] { return openTradingShop(shop); });
}

} // namespace portal
