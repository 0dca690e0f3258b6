// The treasure house: items and roles sold for money.
#pragma once

#include "game/protocol/item_records.h"
#include "game/protocol/message.h"

namespace protocol {
// clang-format off

RECORD(CANGBAOGE_SELL_ITEM_INFO, (str<64>,trade_id)(u32,item_id)(str<32>,seller)(u32,item_price)(u32,time)
      (ITEM_INFO,item))
RECORD(CANGBAOGE_SOLD_ITEM_INFO, (str<64>,trade_id)(u32,item_id)(str<32>,seller)(u32,item_price)(u32,time)
      (ITEM_INFO,item)(str<32>,buyer_name)(str<1024>,data))
RECORD(CANGBAOGE_SOLD_GOOD_INFO, (u32,type)(u32,trade_id)(u32,price)(u32,time)(u32,userid)(str<48>,role_name)
      (str<48>,buyer_name)(ITEM_INFO,item)(u8,job)(u32,level)(i64,icon)(str<1024>,data))
RECORD(CANGBAOGE_SOLD_ROLE_INFO, (u32,trade_id)(str<48>,role_name)(u32,price)(u32,time)(u8,job)(u32,level)(i64,icon)
      (u32,userid)(str<1024>,data))
RECORD(CANGBAOGE_SELL_ITEM_INFO_64, (str<64>,trade_id)(u32,item_id)(str<48>,seller)(u32,item_price)(u32,time)
      (ITEM_INFO_64,item))
RECORD(CANGBAOGE_SOLD_ITEM_INFO_64, (str<64>,trade_id)(u32,item_id)(str<48>,seller)(u32,item_price)(u32,time)
      (ITEM_INFO_64,item)(str<48>,buyer_name)(str<1024>,data))

PROTO(1, 29, CangBaoGeCancelSellRoleReq, (u32,user_id)(u64,role_guid)(str<256>,data))
PROTO(1, 30, CangBaoGeCancelSellRoleAck, (u8,result)(str<256>,message)(str<256>,data)(u32,user_id)(u64,role_guid))
PROTO(3, 413, CangBaoGeSellItemReq, (u64,item_guid)(u32,item_price))
PROTO(3, 414, CangBaogeSellItemListReq, (u32,start)(u32,count)(u16,type)(u16,subtype)(str<32>,item_name)(u32,item_id)
      (u8,is_reverse))
PROTO(3, 415, CangBaoGeSellItemListAck, (u16,type)(u16,subtype)(u32,total)(u32,start)(u32,count)
      (CANGBAOGE_SELL_ITEM_INFO,items,count))
PROTO(3, 416, CangBaoGeCancelSellReq, (str<64>,trade_id))
PROTO(3, 417, CangBaoGeMineReq, (u32,start)(u32,count)(u8,is_reverse))
PROTO(3, 418, CangBaoGeMineAck, (u32,start)(u32,count)(u32,total)(CANGBAOGE_SELL_ITEM_INFO,trade,count))
PROTO(3, 419, CangBaoGeEventNtf, (u8,type)(u8,result)(u64,itemguid)(str<128>,data))
PROTO(3, 429, CBGTicketReq, (str<64>,params_))
PROTO(3, 430, CBGTicketAck, (secret<64>,ticket)(str<64>,params_))
PROTO(3, 431, CangBaoGeSellItemReq2, (u64,item_guid)(u32,item_price)(u32,item_count))
PROTO(3, 432, CangBaoGeSellItemReq3, (u64,item_guid)(u32,item_price)(u32,item_count)(str<4096>,buffer))
PROTO(3, 436, CangBaogeSoldListReq, (u32,start)(u32,count)(u16,type)(u16,subtype)(str<32>,item_name)(u32,item_id)
      (u8,is_reverse)(str<256>,data))
PROTO(3, 437, CangBaoGeSoldListAck, (u32,total)(u32,count)(CANGBAOGE_SOLD_ITEM_INFO,items,count)(str<256>,data))
PROTO(3, 439, CangBaoGeSellRoleReq, (str<256>,data)(u32,price))
PROTO(3, 440, CangBaoGeSellRoleAck, (u8,result)(str<256>,message)(str<256>,data))
PROTO(3, 449, CBGOpenStatusReq, (str<256>,data))
PROTO(3, 450, CBGOpenStatusAck, (u32,status)(str<256>,data))
PROTO(3, 451, RefreshCBGTicketReq, (str<256>,data))
PROTO(3, 452, RefreshCBGTicketAck, (u32,result)(str<256>,data))
PROTO(3, 453, CBGQueryConfigReq, (str<256>,data))
PROTO(3, 454, CBGQueryConfigAck, (str<4096>,data))
PROTO(3, 463, CangBaoGeSoldListAck64, (u32,total)(u32,count)(CANGBAOGE_SOLD_ITEM_INFO_64,items,count)(str<256>,data))
PROTO(3, 471, CangBaoGeSellItemListAck64, (u16,type)(u16,subtype)(u32,total)(u32,start)(u32,count)
      (CANGBAOGE_SELL_ITEM_INFO_64,items,count))
PROTO(3, 472, CangBaoGeMineAck64, (u32,start)(u32,count)(u32,total)(CANGBAOGE_SELL_ITEM_INFO_64,trade,count))
PROTO(3, 476, CangBaogeSoldListReq2, (u32,start)(u32,count)(u16,type)(u16,subtype)(str<48>,item_name)(u32,item_id)
      (u8,is_reverse)(str<256>,data))
PROTO(3, 477, CangBaoGeSoldListAck2, (u32,total)(u32,start)(u32,count)(CANGBAOGE_SOLD_GOOD_INFO,goods,count))
PROTO(3, 478, CangBaogeSellRoleListReq, (u32,start)(u32,count)(u16,job)(u32,trade_id)(str<48>,role_name)
      (u8,is_reverse))
PROTO(3, 479, CangBaoGeSellRoleListAck, (u32,total)(u32,start)(u32,count)(CANGBAOGE_SOLD_ROLE_INFO,roles,count))

// clang-format on
} // namespace protocol
