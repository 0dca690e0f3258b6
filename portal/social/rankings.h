// Who leads among the players, in four rankings.
#pragma once

#include "portal/api/endpoints/social.h"
#include "portal/app/core/list_model.h"
#include "portal/app/core/page_logic.h"

namespace portal {

// At most 23 narrow letters or 7 Chinese ones; no character is cut in half.
QString truncateNickname(const QString& name);

MODEL(RankRow, (Num, place), (Text, name), (Text, headImg), (List<Text>, titles))

class RankBoard : public QObject {
    Q_OBJECT
    Q_PROPERTY(QObject* rows READ rows CONSTANT) // from the second place on
    Q_PROPERTY(QVariantMap first MEMBER m_first CONSTANT)
    Q_PROPERTY(bool unranked MEMBER m_isUnranked CONSTANT) // the backend says that nobody is
    Q_PROPERTY(int total MEMBER m_total CONSTANT)          // of the leader
    Q_PROPERTY(int myPlace MEMBER m_myPlace CONSTANT)      // 0: none
public:
    explicit RankBoard(const UserBillboard& board);
    QObject* rows() { return &m_rows; }

private:
    ListModel<RankRow> m_rows;
    QVariantMap m_first;
    bool m_isUnranked;
    int m_total, m_myPlace;
};

class UserRankLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QVariantList boards READ boards NOTIFY boardsChanged)
public:
    void onReady() override { load(); }
    QVariantList boards() const;

    Q_INVOKABLE void load();
    // The bar with the user's own place.
    Q_INVOKABLE void tapMyPlace();

signals:
    void boardsChanged();

private:
    Task<> ask();
    std::vector<std::unique_ptr<RankBoard>> m_boards;
};

} // namespace portal
