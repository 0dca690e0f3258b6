// The consignment market.
#pragma once

#include "game/protocol/item_records.h"
#include "game/protocol/message.h"

namespace protocol {
// clang-format off

RECORD(DELEGATE_SELL_ITEM, (u64,id)(str<48>,seller)(u32,item_value)(u32,item_unit)(u32,time)(ITEM_INFO,item)
      (u8,value_type))
RECORD(DELEGATE_BUY_ITEM, (u64,id)(str<48>,buyer)(u32,time)(str<48>,item_name)(u32,item_num)(u32,item_value)
      (u32,item_unit)(u8,value_type))
RECORD(DELEGATE_INFO, (u64,id)(u32,time)(str<48>,item_name)(u32,item_num)(u32,item_value)(u32,item_unit)
      (u8,value_type)(u8,trade_type))
RECORD(DELEGATE_SELL_ITEM_64, (u64,id)(str<48>,seller)(u32,item_value)(u32,item_unit)(u32,time)(ITEM_INFO_64,item)
      (u8,value_type))
RECORD(DELEGATE_BUY_ITEM2, (u64,id)(str<48>,buyer)(u32,time)(str<48>,item_name)(u16,item_template_id)(u32,item_num)
      (u32,item_value)(u32,item_unit)(u8,value_type))

PROTO(3, 180, DelegateSellCmd, (u64,item_guid)(u32,item_value)(u32,item_unit)(u8,value_type))
PROTO(3, 181, DelegateBuyCmd, (u16,item_id)(u32,item_count)(u32,item_value)(u32,item_unit)(u8,value_type))
PROTO(3, 182, DelegateSellListReq, (u32,start)(u32,count)(u16,type)(u16,subtype)(str<48>,item_name)(u8,is_reverse))
PROTO(3, 183, DelegateSellListAck, (u16,type)(u16,subtype)(u32,total)(u32,start)(u32,count)
      (DELEGATE_SELL_ITEM,items,count))
PROTO(3, 184, DelegateBuyListReq, (u32,start)(u32,count)(u16,type)(u16,subtype)(str<48>,item_name)(u8,is_reverse))
PROTO(3, 185, DelegateBuyListAck, (u16,type)(u16,subtype)(u32,total)(u32,start)(u32,count)
      (DELEGATE_BUY_ITEM,items,count))
PROTO(3, 186, MarketBuyCmd, (u64,trade_id)(u32,count))
PROTO(3, 187, MarketSellCmd, (u64,trade_id)(u64,item_guid))
PROTO(3, 188, DelegateCancel, (u64,trade_id))
PROTO(3, 189, DelegateMineReq, )
PROTO(3, 190, DelegateMineAck, (u32,count)(DELEGATE_INFO,trade,count))
PROTO(3, 342, DelegateMineAck2, (u32,count_buy)(u32,count_sell)(DELEGATE_BUY_ITEM2,buy_items,count_buy)
      (DELEGATE_SELL_ITEM,sell_items,count_sell))
PROTO(3, 343, DelegateBuyListAck2, (u16,type)(u16,subtype)(u32,total)(u32,start)(u32,count)
      (DELEGATE_BUY_ITEM2,items,count))
PROTO(3, 474, DelegateMineAck64, (u32,count_buy)(u32,count_sell)(DELEGATE_BUY_ITEM2,buy_items,count_buy)
      (DELEGATE_SELL_ITEM_64,sell_items,count_sell))
PROTO(3, 475, DelegateSellListAck64, (u16,type)(u16,subtype)(u32,total)(u32,start)(u32,count)
      (DELEGATE_SELL_ITEM_64,items,count))

// clang-format on
} // namespace protocol
