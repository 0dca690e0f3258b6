#include "portal/games/followed_games.h"

#include "portal/app/core/app_context.h"
#include "portal/app/views/dialogs.h"
#include "portal/games/agent_entry.h"
#include "portal/games/delete_games.h"

namespace portal {

void FollowedGamesLogic::onInit()
{
    on<ServerCollectionChangeEvent>([this](const ServerCollectionChangeEvent& event) {
        qInfo("NewCollectionListViewLogic event---->ServerCollectionChangeEvent{serverId: %lld, isCollect: %s}",
              event.serverId, event.isCollect ? "true" : "false");
        refresh();
    });
}

bool FollowedGamesLogic::onBack()
{
    if (!m_editing)
        return false;
    toggleEditing();
    return true;
}

bool FollowedGamesLogic::plain() const
{
    return app().config.isQwyMulti();
}

Task<List<FollowedRow>> FollowedGamesLogic::loadPage(int page)
{
    const auto reply = co_await api(ep::collectionList, page);
    List<FollowedRow> list;
    for (const FollowedGame& game : reply.entity)
        list.push_back({game, isSelected(game)});
    withRows([this, total = reply.count.value_or(Num(reply.entity.size()))] {
        m_total = total;
        emit changed();
    });
    co_return list;
}

bool FollowedGamesLogic::isSelected(const FollowedGame& game) const
{
    return std::ranges::find(m_selected, game.id.value_or(0)) != m_selected.end();
}

void FollowedGamesLogic::select(const List<Num>& ids)
{
    m_selected = ids;
    for (int i = 0; i < rows().count(); ++i)
        if (const bool now = isSelected(*rows()[i].game); rows()[i].selected != now)
            rows().change(i, [now](FollowedRow& row) { row.selected = now; });
    emit changed();
}

void FollowedGamesLogic::toggleEditing()
{
    m_editing = !m_editing;
    select({});
}

void FollowedGamesLogic::toggleSelected(int row)
{
    if (!m_editing)
        return;
    List<Num> ids = m_selected;
    const Num id = rows()[row].game->id.value_or(0);
    if (std::erase(ids, id) == 0)
        ids.push_back(id);
    select(ids);
}

void FollowedGamesLogic::toggleSelectAll()
{
    List<Num> ids;
    if (!allSelected())
        for (const FollowedRow& row : rows().rows())
            ids.push_back(row.game->id.value_or(0));
    select(ids);
}

void FollowedGamesLogic::askToDelete()
{
    if (m_selected.empty())
        showToast("请选择游戏");
    else
        spawnOnce("delete", [this] { return deleteSelected(); });
}

Task<> FollowedGamesLogic::deleteSelected()
{
    const List<Num> chosen = m_selected; // ticks may change meanwhile
    const bool areGone = co_await deleteGames(ep::cancelCollectionByIds, chosen, "确定将 %1 个游戏从关注中删除吗？", 0);
    if (!areGone)
        co_return;
    for (int i = rows().count() - 1; i >= 0; --i)
        if (std::ranges::find(chosen, rows()[i].game->id.value_or(0)) != chosen.end())
            rows().remove(i);
    m_total = std::max<Num>(0, m_total - Num(chosen.size()));
    std::erase_if(m_selected, [&](Num id) { return std::ranges::find(chosen, id) != chosen.end(); });
    if (rows().count() == 0) {
        if (m_editing)
            toggleEditing();
        setStatus(Empty);
    }
    emit changed();
}

void FollowedGamesLogic::enter(int row)
{
    const FollowedGame& game = *rows()[row].game;
    if (!game.groupId || !game.groupName || !game.mainAgentId || !game.oemUrl)
        return;
    if (!game.oemUrl->contains("mobile")) {
        spawnOnce("enter", [] { return tell("只可在微端进行游戏"); });
        return;
    }
    AgentEntry entry;
    entry.agentId = *game.mainAgentId;
    entry.groupId = *game.groupId;
    entry.groupName = *game.groupName;
    entry.oemUrl = *game.oemUrl;
    entry.source = PageSource::FLAVOR;
    openAgent(entry);
}

QStringList FollowedGamesLogic::fittingTags(const QVariantList& tags, double width)
{
    constexpr int letter = 11, around = 15;
    double room = width - 101;
    QStringList fitting;
    for (const QVariant& tag : tags) {
        const QString text = tag.toString();
        const double cost = double(text.size()) * letter + around;
        if (cost > room)
            continue;
        room -= cost;
        fitting += text;
    }
    return fitting;
}

} // namespace portal
