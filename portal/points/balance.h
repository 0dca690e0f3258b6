// The user's points on a page that shows them: they follow every exchange and reward, and the last known number stays
// when the backend can't be asked. Before there is one, nobody says "0".
#pragma once

#include "portal/api/model.h"
#include "portal/app/core/list_logic.h"

namespace portal {

class PointsBalance : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(int points READ points NOTIFY changed)
    Q_PROPERTY(QString text READ text NOTIFY changed)
public:
    void onInit() override;
    void onReady() override;

    int points() const { return int(m_points.value_or(0)); }
    std::optional<Num> known() const { return m_points; }
    QString text() const { return m_points ? QString::number(*m_points) : QString("--"); }
    void set(Num points);
    void refresh();
    // Asks anew whenever that list does, so that one pull mends both.
    void follow(const ListLogicBase& list);
    // The user's own question, which tells when there is no answer.
    Q_INVOKABLE void askAgain();
    // Throws when there is no answer.
    Task<> load();
    // Throws when there is no answer.
    static Task<Num> ask();

signals:
    void changed();

private:
    std::optional<Num> m_points;
    int m_asking = 0; // questions under way
    Newest m_loads;
};

} // namespace portal
