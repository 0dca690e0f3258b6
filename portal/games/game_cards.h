// Lists of open servers: each is a card that leads to its advert or starts the game, and that can be sent away.
#pragma once

#include "portal/app/core/list_logic.h"
#include "portal/games/agent_entry.h"
#include "portal/games/game_shown.h"

namespace portal {

// A server as its card shows it, made once when it enters a list.
MODEL(GameCard, (Num, id), (Text, icon), (Text, title), (List<GameMark>, marks), (Text, synopsis), (Text, tag),
      (Text, time), (Text, background), (Flag, sweeps), (Flag, isNear), (Local<GameInfo>, game))

class GameCardsLogic : public ListLogic<GameCard> {
    Q_OBJECT
    Q_PROPERTY(qint64 selected READ selected NOTIFY selectedChanged) // the card that was tapped last
public:
    void onInit() override;

    qint64 selected() const { return m_selected; }

    Q_INVOKABLE void openAdvert(int row);
    Q_INVOKABLE void start(int row);
    // Asks why the game shall go, beside its card. `top` is where that stands in the window.
    Q_INVOKABLE void askWhy(int row, double top);
    void sendAway(const GameInfo& game, int reason);

signals:
    void selectedChanged();

protected:
    GameCardsLogic(PageSource source, const char* pageName, OpenTimeStyle times)
        : m_source(source), m_pageName(pageName), m_times(times)
    {
    }
    List<GameCard> cardsOf(const List<GameInfo>& games) const;
    virtual QString represent() const { return {}; } // what was searched for
    virtual int cardsThatOpenBelow() const { return 1; }

private:
    void select(Num id);
    Task<> showAdvert(GameInfo game);
    Task<> startAdvert(GameInfo game);
    Task<> showAgent(GameInfo game);
    Task<> giveReason(GameInfo game, int reason);

    const PageSource m_source;
    const QString m_pageName;
    const OpenTimeStyle m_times;
    Num m_selected = -1;
};

// Less than an hour away, in either direction. A text that is no time counts as near, a missing one doesn't.
bool isNearOpenTime(const QString& time);

} // namespace portal
