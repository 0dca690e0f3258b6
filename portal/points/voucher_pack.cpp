#include "portal/points/voucher_pack.h"

#include "portal/points/events.h"

namespace portal {

void VoucherPackLogic::onInit()
{
    adopt(m_coupons);
    adopt(m_packets);
    adopt(m_cards);
    on<CouponUsedEvent>([this](const CouponUsedEvent&) { load(); });
    on<PrizeReceivedEvent>([this](const PrizeReceivedEvent&) { load(); });
    on<VoucherChangedEvent>([this](const VoucherChangedEvent&) { load(); });
}

void VoucherPackLogic::load()
{
    spawn([this] { return ask(); });
}

// Without an answer the shown counts stay.
Task<> VoucherPackLogic::ask()
{
    const auto current = m_loads.next();
    const auto reply = co_await api(ep::cardCount);
    if (reply.error || !current())
        co_return;
    m_counts = reply.entity.value_or(VoucherCounts());
    emit changed();
}

QList<int> VoucherPackLogic::counts() const
{
    return {int(m_counts.couponCount.value_or(0)), int(m_counts.packetCount.value_or(0)),
            int(m_counts.voucherCount.value_or(0))};
}

QList<int> VoucherPackLogic::expiring() const
{
    return {int(m_counts.couponToExpiredCount.value_or(0)), int(m_counts.packetToExpiredCount.value_or(0)),
            int(m_counts.voucherToExpiredCount.value_or(0))};
}

void VoucherPackLogic::openHistory(int list)
{
    constexpr int redPackets = 3, cards = -1;
    if (list == 0)
        open("/voucher_pack_game_coupon_history_screen");
    else
        open("/voucher_pack_history_screen", {{"type", list == 1 ? redPackets : cards}});
}

} // namespace portal
