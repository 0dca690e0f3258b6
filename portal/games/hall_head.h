// What all heads of the hall have: the user, the messages, and the strip about the daily lottery.
#pragma once

#include "portal/app/core/page_logic.h"

namespace portal {

class HallHeadLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(bool hasRisk READ hasRisk NOTIFY changed)
    Q_PROPERTY(bool hasLottery READ hasLottery CONSTANT)
    Q_PROPERTY(bool isOfficial READ isOfficial CONSTANT)
public:
    // The report of the lottery names the page.
    explicit HallHeadLogic(const char* page) : m_page(page) {}
    void onInit() override;

    bool hasRisk() const; // something is missing for a safe account
    bool hasLottery() const;
    bool isOfficial() const; // the publisher's own package

    Q_INVOKABLE void openLottery();

signals:
    void changed();

private:
    const QString m_page;
};

} // namespace portal
