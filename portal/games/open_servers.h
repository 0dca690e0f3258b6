// The calendar of servers: open today, soon, and opened before.
#pragma once

#include "portal/app/home/open_area_cache.h"
#include "portal/games/game_cards.h"
#include "portal/games/hall_head.h"

#include <array>

namespace portal {

class OpenServerListLogic : public GameCardsLogic {
    Q_OBJECT
public:
    explicit OpenServerListLogic(OpenArea area);
    void onInit() override;
    void onReady() override;

    // When the server in that row opens, for the band above the list.
    Q_INVOKABLE QString openTimeText(int row) const;

signals:
    void toTop();

protected:
    Task<List<GameCard>> loadPage(int page) override;
    size_t fullPage() const override { return 1; } // only an empty page ends the list

private:
    const OpenArea m_area;
};

class OpenCalendarLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QVariantList lists READ lists CONSTANT)
    Q_PROPERTY(QObject* head READ head CONSTANT)
    Q_PROPERTY(int current READ current WRITE setCurrent NOTIFY currentChanged)
    Q_PROPERTY(QString hint READ hint NOTIFY hintChanged)
    Q_PROPERTY(QString caption READ caption NOTIFY hintChanged)
public:
    // `alone`: as a page of its own, which reports each list that is looked at.
    explicit OpenCalendarLogic(bool alone = true);
    void onInit() override;

    QVariantList lists() const;
    QObject* head() const { return m_head.get(); }
    int current() const { return m_current; }
    void setCurrent(int list);
    QString hint() const { return m_hint; } // a game that the search may begin with; "" while none is known
    QString caption() const;
    void pull(); // the list that shows

    Q_INVOKABLE void search();

signals:
    void currentChanged();
    void hintChanged();

private:
    void pickHint();

    const std::array<std::shared_ptr<OpenServerListLogic>, 3> m_lists;
    const std::shared_ptr<HallHeadLogic> m_head = std::make_shared<HallHeadLogic>("service");
    const bool m_isAlone;
    int m_current = 0;
    QString m_hint;
};

} // namespace portal
