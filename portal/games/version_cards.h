// The version hall: the ways to play the game, one card each, in one of three orders.
#pragma once

#include "portal/api/endpoints/hall.h"
#include "portal/app/core/list_logic.h"
#include "portal/games/hall_head.h"
#include "portal/games/version_servers.h"

namespace portal {

// A version as its card shows it. Some have a wide one.
MODEL(VersionCard, (Num, id), (Num, sourceId), (Text, title), (Text, picture), (Text, score), (List<Text>, labels),
      (Text, about), (Text, shelfTime), (Text, newLabel), (Flag, wide), (Flag, is3D), (Flag, recommended),
      (Flag, hasCloud))

class VersionCardsLogic : public ListLogic<VersionCard> {
    Q_OBJECT
public:
    explicit VersionCardsLogic(VersionEntryKind kind) : m_kind(kind) {}

    // `servers`: the page begins at them.
    Q_INVOKABLE void openVersion(int row, bool servers = false);

protected:
    static List<VersionCard> cardsOf(const List<GameVersionItem>& versions);

private:
    const VersionEntryKind m_kind;
};

class VersionHallLogic : public VersionCardsLogic {
    Q_OBJECT
    Q_PROPERTY(QObject* head READ head CONSTANT)
    Q_PROPERTY(int order READ order WRITE setOrder NOTIFY orderChanged)
    Q_PROPERTY(QString hint READ hint NOTIFY hintChanged)
    Q_PROPERTY(QString caption READ caption NOTIFY hintChanged)
public:
    VersionHallLogic() : VersionCardsLogic(VersionEntryKind::Version) {}
    void onInit() override;

    QObject* head() const { return m_head.get(); }
    int order() const { return m_order; } // 0 recommended, 1 opened today, 2 newest
    void setOrder(int order);
    QString hint() const { return m_hint; } // a version's name, for the search
    QString caption() const;

    Q_INVOKABLE void search();

signals:
    void orderChanged();
    void hintChanged();

protected:
    Task<List<VersionCard>> loadPage(int page) override;

private:
    const std::shared_ptr<HallHeadLogic> m_head = std::make_shared<HallHeadLogic>("version_hall");
    int m_order = 0;
    QString m_hint;
};

} // namespace portal
