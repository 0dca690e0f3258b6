#include "game/handlers/shop_handlers.h"

#include "common/json.h"
#include "game/platform/game_report.h"
#include "game/platform/sdk_delegate.h"
#include "game/protocol/handlers.h"
#include "game/protocol/item_messages.h"
#include "game/protocol/shop_messages.h"
#include "game/stores/npc_shops.h"
#include "game/util/values/json_extension.h"

using namespace protocol;

namespace {

// Money has come in, in hundredths. Whoever counts payments hears of it.
void OnRecv_BillInClientNtf(BillInClientNtf& ntf)
{
    const auto bill = nlohmann::json::parse(ntf.bill_info, nullptr, false);
    if (!bill.is_object())
        return;
    const auto number = [&](const char* name) { return JsonExtension::AsInt(bill.value(name, nlohmann::json())); };
    const int money = number("Money"), way = number("PayMethodID");
    const std::string id = std::to_string(number("ID"));
    GameReport::Instance().ReportPay(uint32_t(money), uint32_t(way), id);
    if (money > 99)
        SDKDelegate::Instance().ReportFinishPayData(money / 100, way, id, "元宝");
}

} // namespace

void HandleShopMessages()
{
    Handlers::On<BillInClientNtf>(OnRecv_BillInClientNtf);
    Handlers::On<TradeNpcShopNtf>([](TradeNpcShopNtf& ntf) { NpcShops::Show(ntf); });
    Handlers::On<TradeNpcShopNumNtf>([](TradeNpcShopNumNtf& ntf) { NpcShops::SetStock(ntf); });
    Handlers::On<TaobaoNpcShopAck64>([](TaobaoNpcShopAck64& ack) { NpcShops::ShowPieces(ack); });
    Handlers::On<TradeNpcValueAck>([](TradeNpcValueAck& ack) { NpcShops::ShowValue(ack.value); });
    Handlers::On<ItemRepairQueryNtf>([](ItemRepairQueryNtf& ntf) { NpcShops::ShowValue(ntf.gold); });
}
