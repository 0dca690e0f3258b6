#include "game/handlers/shop_handlers.h"

#include "game/protocol/handlers.h"
#include "game/protocol/item_messages.h"
#include "game/protocol/shop_messages.h"
#include "game/stores/npc_shops.h"

using namespace protocol;

void HandleShopMessages()
{
    Handlers::On<TradeNpcShopNtf>([](TradeNpcShopNtf& ntf) { NpcShops::Show(ntf); });
    Handlers::On<TradeNpcShopNumNtf>([](TradeNpcShopNumNtf& ntf) { NpcShops::SetStock(ntf); });
    Handlers::On<TaobaoNpcShopAck64>([](TaobaoNpcShopAck64& ack) { NpcShops::ShowPieces(ack); });
    Handlers::On<TradeNpcValueAck>([](TradeNpcValueAck& ack) { NpcShops::ShowValue(ack.value); });
    Handlers::On<ItemRepairQueryNtf>([](ItemRepairQueryNtf& ntf) { NpcShops::ShowValue(ntf.gold); });
}
