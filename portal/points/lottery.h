// The daily lottery, a web page of the backend that speaks with this one.
#pragma once

#include "portal/app/core/page_logic.h"

namespace portal {

class DailyLotteryLogic : public PageLogic {
    Q_OBJECT
public:
    // With the room that the page has, and the user, signed.
    Q_INVOKABLE QString address(double screenHeight) const;
    Q_INVOKABLE bool follows(const QString& link);
    Q_INVOKABLE void hear(const QString& message);
    Q_INVOKABLE void fail();

private:
    Task<> tellMissingPoints();
};

} // namespace portal
