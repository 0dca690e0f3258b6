/*
 * Merges account and user state changes into one signal, upon which QML reads the risk again, and
 * leads to the lottery.
 */
#include "portal/games/hall_head.h"

#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/login/account_risk.h"
#include "portal/login/user_state.h"

namespace portal {

void HallHeadLogic::onInit()
{
    on<AccountChangedEvent>([this](const AccountChangedEvent&) { emit changed(); });
    connect(&userState(), &UserState::changed, this, &HallHeadLogic::changed);
}

bool HallHeadLogic::hasRisk() const
{
    return hasSecurityRisk();
}

bool HallHeadLogic::hasLottery() const
{
    return userState().isUserScoreShown();
}

bool HallHeadLogic::isOfficial() const
{
    return app().config.isQwyMulti();
}

void HallHeadLogic::openLottery()
{
    // The name is copied into the lambda, which therefore keeps no pointer to this page.
    spawn([page = m_page] { return ReportService::sendReport(4, 13, page); });
    open("/my_daily_lottery_page");
}

} // namespace portal
