#include "portal/points/records.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/core/router.h"
#include "portal/points/coupons.h"
#include "portal/points/events.h"
#include "portal/points/orders.h"
#include "portal/points/result_dialog.h"

namespace portal {
namespace {

// What the backend calls a record's state and its thing.
enum ReceiveType { Waiting, Claimed, Expired, Received };
enum CommodityType { Goods = 1, Payout = 4, Device = 5, Coupon = 6 };

struct About {
    const char* title;
    Num source;        // of a list of records
    Num commodityType; // of a list of cards
    Num receiveType;
    const char* gained; // how the time that a record is good for begins
};
constexpr About kinds[]{{"我的奖品", 1, 0, 0, "中奖后"}, {"我的兑换", 2, 0, 0, "兑换后"},
                        {"红包", 0, 3, 0, ""},           {"兑换券", 0, -1, 0, ""},
                        {"历史红包", 0, 3, -1, ""},      {"历史兑换券", 0, -1, -1, ""}};

bool isCard(int kind)
{
    return kind >= RecordListLogic::RedPackets;
}

QString wholePoints(const std::optional<Real>& score)
{
    return QString::number(qint64(score.value_or(0))) + "积分";
}

QString deliveryText(Num commodityType)
{
    return commodityType == Goods ? "预计15个工作日内发货" : "待添加专属客服领取";
}

} // namespace

QString RecordListLogic::title() const
{
    return kinds[m_kind].title;
}

void RecordListLogic::onInit()
{
    on<PrizeReceivedEvent>([this](const PrizeReceivedEvent& event) { onReceived(event.orderId); });
    on<PointsChangedEvent>([this](const PointsChangedEvent&) { renew(); }); // a claim without an answer, too
}

Task<List<RecordRow>> RecordListLogic::loadPage(int page)
{
    const About& about = kinds[m_kind];
    if (page == 1 && isCard(m_kind) && about.receiveType == 0 && rows().count() > 0)
        app().events.post(VoucherChangedEvent{});
    List<ExchangeRecord> records;
    if (isCard(m_kind)) {
        auto reply = co_await api(ep::cardList, about.commodityType, page, about.receiveType);
        records = std::move(reply.entity);
    } else {
        auto reply = co_await api(ep::scoreOrderList, about.source, page);
        records = std::move(reply.entity);
    }
    List<RecordRow> list;
    for (const ExchangeRecord& record : records)
        list.push_back(rowOf(record));
    co_return list;
}

RecordRow RecordListLogic::rowOf(const ExchangeRecord& record) const
{
    RecordRow row;
    row.record = record;
    const Num state = record.receiveType.value_or(-1), thing = record.commodityType.value_or(0);
    row.action = state == Waiting ? "去领取" : state == Claimed || (state == Received && !isCard(m_kind)) ? "查看" : "";
    if (isCard(m_kind)) {
        row.first = "开始：" + record.createTime.value_or("");
        row.second = record.effectiveType == Num(0) ? "" : "结束：" + record.effectiveEndTime.value_or("");
        if (state == Claimed && (thing == Goods || thing == Payout))
            row.line = deliveryText(thing);
        row.tone = 1;
        row.stamp = state == Expired    ? "voucher_pack/icon_voucher_pack_have_expired"
                    : state == Received ? "voucher_pack/icon_voucher_pack_have_user"
                                        : "";
        row.faded = state == Expired;
        return row;
    }
    row.first = wholePoints(record.costScore);
    row.second = record.createTime;
    const QString days = record.effectiveDay ? QString::number(*record.effectiveDay) + "天内有效" : "";
    const QString validity = days.isEmpty() ? "" : kinds[m_kind].gained + days;
    if (state == Waiting) {
        row.line = record.effectiveType == Num(0) ? "长期有效" : validity;
    } else if (state == Claimed) {
        row.line = deliveryText(thing);
        row.tone = 1;
    } else if (state == Expired) {
        row.line = validity;
        row.stamp = "已失效";
    } else if (state == Received) {
        row.line = "领取成功";
        row.tone = 2;
    }
    return row;
}

void RecordListLogic::setReceived(int row, Num receiveType)
{
    rows().change(row, [&](RecordRow& shown) {
        ExchangeRecord record = *shown.record;
        record.receiveType = receiveType;
        shown = rowOf(record);
    });
}

void RecordListLogic::onReceived(Num id)
{
    for (int row = 0; row < rows().count(); ++row) {
        const ExchangeRecord& record = *rows()[row].record;
        if (record.id != id)
            continue;
        const bool isDevice = record.commodityType == Num(Device);
        if (isDevice && isCard(m_kind)) {
            renew();
            return;
        }
        setReceived(row, isDevice ? Received : Claimed);
    }
}

void RecordListLogic::act(int row)
{
    const ExchangeRecord record = *rows()[row].record;
    if (record.receiveType != Num(Waiting))
        openOrder(record);
    else if (record.commodityType == Num(Coupon))
        spawnOnce("claim", [this, record] { return claimCoupon(record); }, "领取失败，请稍后再试~");
    else
        claim(record);
}

void RecordListLogic::tap(int row)
{
    const ExchangeRecord& record = *rows()[row].record;
    if (isCard(m_kind) && record.receiveType == Num(Received))
        openOrder(record);
}

void RecordListLogic::openOrder(const ExchangeRecord& record)
{
    const Num source = isCard(m_kind) ? record.commodityUseType.value_or(1) : kinds[m_kind].source;
    open("/mall_order_detail_screen", {{"orderId", record.id.value_or(0)}, {"type", source}});
}

void RecordListLogic::claim(const ExchangeRecord& record)
{
    const bool card = isCard(m_kind);
    openPrizeReceive(record, card ? record.commodityUseType.value_or(1) : kinds[m_kind].source,
                     card ? "卡券包" : title(), record.gameInfoId);
}

Task<> RecordListLogic::claimCoupon(ExchangeRecord record)
{
    const Num id = record.id.value_or(0);
    const auto receipt = co_await api(ep::scoreOrderReceiveV2, id);
    for (int row = 0; row < rows().count(); ++row)
        if (rows()[row].record->id == record.id)
            setReceived(row, Received);
    const Num coupon = receipt.entity ? receipt.entity->couponId : 0;
    spawn([record, coupon] { return offerCoupon(record.commodityName.value_or(""), coupon); });
}

void RecordListLogic::preview(int row)
{
    const QString picture = rows()[row].record->commodityImage.value_or("");
    showImagePreview(picture.isEmpty() ? "bonus_points/ad_picture_placeholder_light" : picture, true);
}

void RecordListLogic::copyService()
{
    spawn([] { return copyServiceName(); });
}

Task<> copyServiceName()
{
    copyToClipboard("kefu_wechat");
    showToast("复制成功");
    co_await app().bridge.call("openWeChat");
}

void RecordListLogic::findSome()
{
    if (m_kind == Exchanges) {
        router().backToMain();
        app().events.post(MainTabSwitchEvent{0, MainTabKind::Mission, 3});
    } else if (m_kind == RedPackets || m_kind == Cards) {
        replaceWith(m_kind == RedPackets ? "/my_daily_lottery_page" : "/integral_mall_screen");
    }
}

} // namespace portal
