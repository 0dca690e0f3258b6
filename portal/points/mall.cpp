#include "portal/points/mall.h"

#include "portal/api/user_errors.h"
#include "portal/app/core/app_context.h"
#include "portal/app/views/dialogs.h"
#include "portal/points/events.h"
#include "portal/points/orders.h"

namespace portal {

PointsLogic::PointsLogic(const Arguments& arguments) : m_type(arguments.value<Num>("commodityType", -1)) {}

void PointsLogic::onInit()
{
    adopt(m_balance);
    m_balance->follow(*this);
    on<PointsChangedEvent>([this](const PointsChangedEvent&) { renew(); });
}

void PointsLogic::onReady()
{
    refresh();
    spawn([this] { return loadTypes(); });
}

Task<> PointsLogic::loadTypes()
{
    const auto types = co_await api(ep::mallCommodity);
    m_types = types.entity;
    emit typesChanged();
}

QVariantList PointsLogic::types() const
{
    QVariantList list;
    for (const CommodityTypeDesc& type : m_types)
        list += toMap(type);
    return list;
}

void PointsLogic::selectType(int type)
{
    if (type == m_type)
        return;
    m_type = type;
    emit typesChanged();
    reload();
}

Task<List<MallCommodity>> PointsLogic::loadPage(int page)
{
    auto reply = co_await api(ep::mallList, page, m_type);
    co_return std::move(reply.entity);
}

void PointsLogic::choose(int row)
{
    router().show("points/CommoditySheet.qml", std::make_shared<CommoditySheetLogic>(rows()[row], m_balance->known()),
                  {.kind = PageKind::Sheet});
}

QStringList CommoditySheetLogic::terms() const
{
    const auto term = [](const std::optional<Num>& type, const QString& none, const std::optional<Num>& value,
                         const QString& text) {
        return type.value_or(0) == 0 ? none : value ? text.arg(*value) : QString();
    };
    return {term(m_commodity.effectiveType, "不限", m_commodity.effectiveDay, "兑换后%1天内有效"),
            term(m_commodity.stockType, "不限", m_commodity.stock, "%1"),
            term(m_commodity.exchangeType, "不限制", m_commodity.exchangeTimes, "同一用户限兑%1次")};
}

QString CommoditySheetLogic::price() const
{
    return QString::number(qint64(m_commodity.scorePrice.value_or(0)));
}

bool CommoditySheetLogic::exchangeable() const
{
    const bool isThere = m_commodity.stock != Num(0) || m_commodity.stockType.value_or(0) == 0;
    return !tooDear() && isThere && !m_isSold;
}

void CommoditySheetLogic::preview()
{
    const QString picture = m_commodity.commodityImage.value_or("");
    showImagePreview(picture.isEmpty() ? "bonus_points/ad_picture_placeholder_light" : picture, true);
}

// What is being paid for, also after its sheet has closed: whoever looks again doesn't buy it twice.
static std::set<Num>& underWay()
{
    static std::set<Num> commodities;
    return commodities;
}

void CommoditySheetLogic::exchange()
{
    if (underWay().contains(m_commodity.id.value_or(0)))
        showToast("正在兑换，请稍候");
    else if (exchangeable())
        spawnOnce("buy", [this] { return buy(); });
}

Task<> CommoditySheetLogic::buy()
{
    const Num id = m_commodity.id.value_or(0);
    ExchangeRecord record;
    underWay().insert(id);
    try {
        const auto ended = qScopeGuard([id] { underWay().erase(id); });
        const auto reply = co_await api(ep::confirmExchangeV2, id);
        record = reply.entity.value_or(ExchangeRecord());
    } catch (const std::exception& error) {
        showErrorToast(error);
        if (isUnanswered(std::current_exception()) && !closed()) { // it may be done all the same: the records tell
            replaceWith("/my_exchange_screen");
        }
        co_return;
    }
    if (!record.id)
        co_return;
    m_isSold = true; // the sheet stays under the question, and sells nothing more
    emit changed();
    app().events.post(PointsChangedEvent{});
    co_await offerClaim(record);
}

Task<> CommoditySheetLogic::offerClaim(ExchangeRecord record)
{
    constexpr Num coupon = 6, exchanges = 2;
    const bool claims = co_await confirm("兑换成功", "继续逛逛", "现在领取");
    close();
    if (!claims)
        co_return;
    if (m_commodity.commodityType == coupon)
        router().open("/my_exchange_screen"); // where it is claimed in place
    else
        openPrizeReceive(record, exchanges, "我的兑换", m_commodity.gameInfoId);
}

} // namespace portal
