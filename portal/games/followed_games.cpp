#include "portal/games/followed_games.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/not_built.h"
#include "portal/app/views/dialogs.h"

namespace portal {
namespace {

Task<> tellNotHere()
{
    DialogText text;
    text.message = "只可在微端进行游戏";
    text.mainText = "我知道了";
    co_await showCommonDialog(text);
}

} // namespace

void FollowedGamesLogic::onInit()
{
    on<ServerCollectionChangeEvent>([this](const ServerCollectionChangeEvent& event) {
        qInfo("NewCollectionListViewLogic event---->ServerCollectionChangeEvent{serverId: %lld, isCollect: %s}",
              event.serverId, event.isCollect ? "true" : "false");
        refresh();
    });
}

bool FollowedGamesLogic::plain() const
{
    return app().config.isQwyMulti();
}

Task<List<FollowedRow>> FollowedGamesLogic::loadPage(int page)
{
    const auto reply = co_await api(ep::collectionList, page);
    m_total = reply.count.value_or(Num(reply.entity.size()));
    List<FollowedRow> list;
    for (const FollowedGame& game : reply.entity)
        list.push_back({game, isSelected(game)});
    emit changed();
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
    DialogText text;
    text.message = QString("确定将 %1 个游戏从关注中删除吗？").arg(chosen.size());
    text.mainText = "取消";
    text.secondText = "删除";
    const Choice choice = co_await showCommonDialog(text);
    if (choice != Choice::Second)
        co_return;
    const auto reply = co_await api(ep::cancelCollectionByIds, chosen);
    if (reply.error || reply.code != 0) {
        showToast("删除失败");
        co_return;
    }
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
    showToast("删除成功");
    emit changed();
}

void FollowedGamesLogic::enter(int row)
{
    if (rows()[row].game->oemUrl.value_or("").contains("mobile"))
        NotBuilt("the page of a followed game");
    else
        spawnOnce("enter", [] { return tellNotHere(); });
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
