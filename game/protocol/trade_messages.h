// Trade between two players, and stalls.
#pragma once

#include "game/protocol/item_records.h"
#include "game/protocol/message.h"

namespace protocol {
// clang-format off

PROTO(3, 89, TradeP2PRequest, (u64,responsor))
PROTO(3, 90, TradeP2PRequestNtf, (u64,requestor)(str<48>,requestor_name))
PROTO(3, 91, TradeP2PResponse, (u64,requestor)(u8,accepted))
PROTO(3, 92, TradeP2POpenNtf, (u64,requestor)(u64,responsor)(str<48>,requestor_name)(str<48>,responsor_name))
PROTO(3, 93, TradeP2PArrange, (u8,remove)(u64,item_guid))
PROTO(3, 94, TradeP2PArrangeNtf, (u64,player_guid)(u8,remove)(u64,item_guid)(u16,item_num)
      (ITEM_INFO,item_info,item_num))
PROTO(3, 95, TradeP2PGold, (i64,gold))
PROTO(3, 96, TradeP2PGoldNtf, (u64,player_guid)(i64,gold))
PROTO(3, 97, TradeP2PLock, (u8,locked))
PROTO(3, 98, TradeP2PLockNtf, (u64,player_guid)(u8,locked))
PROTO(3, 99, TradeP2PConfirme, )
PROTO(3, 100, TradeP2PConfirmeNtf, (u64,player_guid)(u8,confirmed))
PROTO(3, 101, TradeP2PClose, )
PROTO(3, 102, TradeP2PCloseNtf, (u64,player_guid))
PROTO(3, 103, TradeStallReady, )
PROTO(3, 104, TradeStallReadyNtf, (u64,player_guid))
PROTO(3, 105, TradeStall, (str<48>,stall_name)(u16,item_num)(u64,item_guids,item_num)(bytes,price_types,item_num)
      (i64,item_prices,item_num))
PROTO(3, 106, TradeStallNtf, (u64,player_guid)(str<48>,stall_name))
PROTO(3, 107, TradeStallArrange, )
PROTO(3, 108, TradeStallQuery, (u64,player_guid))
PROTO(3, 109, TradeStallQueryNtf, (u64,player_guid)(str<48>,stall_name)(u16,item_num)(i64,item_prices,item_num)
      (bytes,price_types,item_num)(ITEM_INFO,item_info,item_num))
PROTO(3, 110, TradeStallBuy, (u64,player_guid)(u64,item_guid)(u16,item_amount))
PROTO(3, 111, TradeStallBuyNtf, (u64,buyer_guid)(u64,seller_guid)(u64,item_guid)(u16,item_id)(u16,item_amount)
      (u8,price_type)(i64,price))
PROTO(3, 112, TradeStallClose, )
PROTO(3, 113, TradeStallCloseNtf, (u64,player_guid))
PROTO(3, 396, TradeStallSetBuyList, (u16,buy_num)(u16,item_ids,buy_num)(u16,item_nums,buy_num)
      (bytes,price_types,buy_num)(i64,item_prices,buy_num))
PROTO(3, 397, TradeStallQueryBuyGoodsNtf, (u64,player_guid)(u16,buy_num)(u16,item_ids,buy_num)(u16,item_nums,buy_num)
      (bytes,price_types,buy_num)(i64,item_prices,buy_num))
PROTO(3, 398, TradeStallSell, (u64,player_guid)(u64,item_guid)(u16,item_amount))
PROTO(3, 399, TradeStallSellNtf, (u64,buyer_guid)(u64,seller_guid)(u64,item_guid)(u16,item_id)(u16,item_amount)
      (u8,price_type)(i64,price))
PROTO(3, 468, TradeP2PArrangeNtf64, (u64,player_guid)(u8,remove)(u64,item_guid)(u16,item_num)
      (ITEM_INFO_64,item_info,item_num))
PROTO(3, 469, TradeStallQueryNtf64, (u64,player_guid)(str<48>,stall_name)(u16,item_num)(i64,item_prices,item_num)
      (bytes,price_types,item_num)(ITEM_INFO_64,item_info,item_num))

// clang-format on
} // namespace protocol
