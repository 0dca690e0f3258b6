// News of the points area.
#pragma once

#include "portal/api/endpoints/points.h"
#include "portal/app/core/events.h"

namespace portal {

// A mission of the hall is in another state for this user.
struct TaskJoinedEvent {
    Num id = 0;
    MissionState state = MissionState::JOINED;
};
struct CouponUsedEvent {
    Num couponId = 0;
};
// What was exchanged or won is on its way; `orderId` is its record's id.
struct PrizeReceivedEvent {
    Num orderId = 0;
};
// A list of the voucher pack asks anew, so its counts may be old.
struct VoucherChangedEvent {};

} // namespace portal
