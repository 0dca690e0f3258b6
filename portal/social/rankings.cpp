#include "portal/social/rankings.h"

#include "portal/app/core/app_context.h"
#include "portal/social/medals.h"

#include <QQmlEngine>
#include <QTextBoundaryFinder>

namespace portal {
namespace {

List<Text> titlesOf(const UserBillboardEntry& player)
{
    List<Text> titles;
    for (const UserMedalType type : {UserMedalType::Recharge, UserMedalType::Game, UserMedalType::Login})
        for (const BillboardGrade& medal : player.userBillboardBOS.value_or(List<BillboardGrade>()))
            if (medal.billboardType == Num(type))
                titles.push_back(medalFolder(Num(type)) + "title/" + QString::number(medal.grade.value_or(0)));
    return titles;
}

RankRow rowOf(const UserBillboardEntry& player)
{
    return {player.ranking, truncateNickname(player.userName.value_or("")), player.headImg, titlesOf(player)};
}

} // namespace

QString truncateNickname(const QString& name)
{
    constexpr int room = 24;
    int used = 0;
    QTextBoundaryFinder letters(QTextBoundaryFinder::Grapheme, name);
    for (qsizetype start = 0, end = 0; (end = letters.toNextBoundary()) > 0; start = end) {
        for (const QChar unit : QStringView(name).mid(start, end - start))
            used += unit.unicode() < 0x80 ? 1 : 3;
        if (used >= room)
            return name.left(start);
    }
    return name;
}

RankBoard::RankBoard(const UserBillboard& board)
    : m_isUnranked(board.userBillboardDetailList && board.userBillboardDetailList->empty()),
      m_total(int(board.topData.value_or(0))), m_myPlace(int(board.myRanking.value_or(0)))
{
    QQmlEngine::setObjectOwnership(this, QQmlEngine::CppOwnership);
    List<RankRow> rows;
    for (const UserBillboardEntry& player : board.userBillboardDetailList.value_or(List<UserBillboardEntry>()))
        rows.push_back(rowOf(player));
    if (rows.empty())
        return;
    m_first = toMap(rows.front());
    rows.erase(rows.begin());
    m_rows.show(std::move(rows));
}

void UserRankLogic::load()
{
    setStatus(Loading);
    loadState([this] { return ask(); });
}

Task<> UserRankLogic::ask()
{
    try {
        const auto reply = co_await api(ep::getUserBillboardList);
        m_boards.clear();
        for (const UserBillboard& board : reply.entity)
            m_boards.push_back(std::make_unique<RankBoard>(board));
    } catch (const std::exception& error) {
        tellFault(error);
        throw;
    }
    emit boardsChanged();
}

QVariantList UserRankLogic::boards() const
{
    QVariantList list;
    for (const auto& board : m_boards)
        list += QVariant::fromValue<QObject*>(board.get());
    return list;
}

void UserRankLogic::tapMyPlace()
{
    if (!app().isLoggedIn())
        open("/login_screen", {{"sourceScreen", "/user_rank_screen"}});
}

} // namespace portal
