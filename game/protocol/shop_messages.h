// NPC shops, the mall, VIP levels and payments.
#pragma once

#include "game/protocol/item_records.h"
#include "game/protocol/message.h"

namespace protocol {
// clang-format off

RECORD(TAOBAO_ITEM_INFO_64, (ITEM_INFO_64,item)(u32,value))
RECORD(SHOP_ITEM_INFO, (u8,index)(u16,id)(u16,num)(u32,value))
RECORD(MALL_ITEM_INFO, (u32,item_index)(u16,item_id)(u8,is_hot)(u16,num)(u8,value_type)(u32,price)(u32,discount)
      (local<IPointerInterface>,m_Pointer))
RECORD(MALL_ITEM_DETAIL, (u32,item_index)(u16,item_id)(u16,image_desc)(str<256>,text_desc))
RECORD(VIP_ITEM, (u16,id)(u8,enable)(u32,remain)(u32,price))
RECORD(VIP_LEVEL, (u16,level)(u32,price)(u32,times))
RECORD(CQ_SHOP_ITEM_INFO, (u16,id)(u8,submenu)(u32,value)(u16,num))
RECORD(TAOBAO_ITEM_INFO, (ITEM_INFO,item)(u32,value))

PROTO(3, 84, TradeNpcBuy, (u16,shop_id)(u16,item_index)(u16,item_amount)(u8,is_bind))
PROTO(3, 85, TradeNpcSell, (u64,item_guid))
PROTO(3, 86, TradeNpcValueReq, (u64,item_guid))
PROTO(3, 87, TradeNpcValueAck, (u64,item_guid)(i32,value))
PROTO(3, 88, TradeNpcShopNtf, (u16,shop_id)(u8,item_count)(SHOP_ITEM_INFO,item_list,item_count))
PROTO(3, 159, TradeMallBuy, (u32,item_index)(u16,item_amount))
PROTO(3, 160, TradeMallListReq, (u8,page_id))
PROTO(3, 161, TradeMallListAck, (u8,page_id)(u8,item_count)(MALL_ITEM_INFO,item_list,item_count))
PROTO(3, 162, TradeMallItemDetailReq, (u32,item_index))
PROTO(3, 163, TradeMallItemDetailAck, (MALL_ITEM_DETAIL,item))
PROTO(3, 164, TradeMallChartsReq, )
PROTO(3, 165, TradeMallChartsAck, (u8,item_count)(MALL_ITEM_INFO,item_list,item_count))
PROTO(3, 212, TaobaoNpcBuy, (u16,shop_id)(u64,item_guid))
PROTO(3, 213, TaobaoNpcShopReq, (u16,shop_id)(u8,item_index)(u8,item_count))
PROTO(3, 214, TaobaoNpcShopAck, (u16,shop_id)(u8,total_count)(u8,item_index)(u8,item_count)
      (TAOBAO_ITEM_INFO,item_list,item_count))
PROTO(3, 230, VipItemListReq, )
PROTO(3, 231, VipItemListAck, (u16,vip_level)(u32,remain)(u32,num)(VIP_ITEM,items,num))
PROTO(3, 232, VipLevelBuyReq, (u16,vip_level))
PROTO(3, 233, VipLevelBuyAck, (u16,vip_level)(u32,errcode))
PROTO(3, 234, VipItemBuyReq, (u16,id))
PROTO(3, 235, VipItemBuyAck, (u16,id)(u32,errcode))
PROTO(3, 236, VipItemApplyReq, (u16,id))
PROTO(3, 237, VipItemApplyAck, (u16,id)(u32,errcode))
PROTO(3, 238, VipExpireNtf, (u16,vip_level))
PROTO(3, 239, VipLevelListReq, )
PROTO(3, 240, VipLevelListAck, (u32,num)(VIP_LEVEL,levels,num))
PROTO(3, 241, TradeNpcShopNumNtf, (u16,shop_id)(u16,item_index)(u16,item_amount))
PROTO(3, 358, NpcShopIdsNtf, (u64,guid)(u8,size)(u16,shops,size))
PROTO(3, 400, TaobaoNpcShopReqEx, (u16,shop_id)(u8,item_type)(u8,item_index)(u8,item_count))
PROTO(3, 401, TaobaoNpcShopAckEx, (u16,shop_id)(u8,item_type)(u8,total_count)(u8,item_index)(u8,item_count)
      (TAOBAO_ITEM_INFO,item_list,item_count))
PROTO(3, 434, BillInClientNtf, (str<2048>,bill_info))
PROTO(3, 464, TaobaoNpcShopAck64, (u16,shop_id)(u8,total_count)(u8,item_index)(u8,item_count)
      (TAOBAO_ITEM_INFO_64,item_list,item_count))
PROTO(3, 473, TaobaoNpcShopAckEx64, (u16,shop_id)(u8,item_type)(u8,total_count)(u8,item_index)(u8,item_count)
      (TAOBAO_ITEM_INFO_64,item_list,item_count))
PROTO(3, 484, CQNpcShopGoodListNtf, (u16,shop_id)(u8,item_count)(CQ_SHOP_ITEM_INFO,item_list,item_count))
PROTO(3, 485, CQNpcShopGoodDetailListReq, (u16,shop_id)(u16,id)(u16,item_index)(u8,item_count))
PROTO(3, 486, CQNpcShopGoodDetailListAck, (u16,shop_id)(u8,total_count)(u16,item_index)(u8,item_count)
      (TAOBAO_ITEM_INFO_64,item_list,item_count))
PROTO(3, 487, CQNpcShopBuy, (u16,shop_id)(u16,id)(u64,guid)(u8,is_bind))

// clang-format on
} // namespace protocol
