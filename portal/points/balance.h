// The user's points on a page that shows them: they follow every exchange and reward, and the last known number stays
// when the backend can't be asked.
#pragma once

#include "portal/api/model.h"
#include "portal/app/core/page_logic.h"

namespace portal {

class PointsBalance : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(int points READ points NOTIFY changed)
public:
    void onInit() override;
    void onReady() override { refresh(); }

    int points() const { return int(m_points); }
    void set(Num points);
    Q_INVOKABLE void refresh();
    // Throws when there is no answer.
    static Task<Num> ask();

signals:
    void changed();

private:
    Task<> load();

    Num m_points = 0;
    Newest m_loads;
};

} // namespace portal
