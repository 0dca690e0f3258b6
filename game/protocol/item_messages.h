// What happens to items: moved, used, enhanced, picked up.
#pragma once

#include "game/protocol/common_records.h"
#include "game/protocol/item_records.h"
#include "game/protocol/message.h"

namespace protocol {
// clang-format off

PROTO(3, 32, ItemAddReq, (u16,item_id)(i32,item_amount)(u8,is_bind))
PROTO(3, 33, ItemAddAck, (ITEM_INFO,info))
PROTO(3, 34, ItemDestroyReq, (u64,item_guid))
PROTO(3, 35, ItemDestroyAck, (u64,item_guid))
PROTO(3, 36, ItemMove, (u64,item_guid)(u16,dest_site))
PROTO(3, 37, ItemSplit, (u64,item_guid)(u16,item_amount)(u16,dest_site))
PROTO(3, 38, ItemAttrNtf, (u64,item_guid)(u32,attr_name)(i32,attr_value))
PROTO(3, 39, ItemUpdateNtf, (ITEM_INFO,info))
PROTO(3, 40, ItemBind, (u64,item_guid))
PROTO(3, 41, ItemApply, (u64,item_guid))
PROTO(3, 42, ItemApplyOnTarget, (u64,item_guid)(u64,target))
PROTO(3, 43, ItemApplyOnGrid, (u64,item_guid)(u16,target_x)(u16,target_y))
PROTO(3, 44, ItemArrange, (u8,type))
PROTO(3, 45, ItemPickUp, )
PROTO(3, 46, ItemDrop, (u64,item_guid))
PROTO(3, 47, ItemTieUp, (u64,item_guid))
PROTO(3, 48, ItemTip, (u64,owner_guid)(u64,item_guid))
PROTO(3, 49, ItemTipBrd, (u64,owner_guid)(u64,item_guid)(u32,target_userid))
PROTO(3, 50, ItemTipNtf, (ITEM_INFO,info))
PROTO(3, 51, ItemEnhance, (u64,item_guid)(u16,items_num)(u64,items_info,items_num)(u16,materials_num)
      (u64,materials_info,materials_num))
PROTO(3, 52, ItemDrill, (u64,item_guid)(u64,material_guid))
PROTO(3, 53, ItemSynthesis, (u64,material_guid)(u16,gems_num)(u64,gems_info,gems_num))
PROTO(3, 54, ItemEmbed, (u64,item_guid)(u64,material_guid)(u64,gem_guid))
PROTO(3, 55, ItemDig, (u64,item_guid)(u64,material_guid)(u8,slot))
PROTO(3, 56, ItemIdentify, (u64,item_guid)(u64,material_guid))
PROTO(3, 57, ItemRename, (u64,item_guid)(str<48>,new_name))
PROTO(3, 58, ItemRefine, (u64,item_guid)(u64,material_guid)(u64,lucky_guid))
PROTO(3, 59, ItemRepairQuery, (u64,item_guid)(u8,type))
PROTO(3, 60, ItemRepairQueryNtf, (i32,gold))
PROTO(3, 61, ItemRepair, (u64,item_guid)(u8,type))
PROTO(3, 62, ItemSeg, (u16,begin_site)(u16,end_site))
PROTO(3, 142, GoldDeposit, (i64,gold))
PROTO(3, 143, GoldTake, (i64,gold))
PROTO(3, 149, GoldDrop, (i64,gold))
PROTO(3, 211, ItemCustomNtf, (u64,role_guid)(u64,item_guid)(CUSTOM_INFO,info))
PROTO(3, 243, ItemAttrReq, (u64,item_guid)(u32,attr_name)(i32,attr_value))
PROTO(3, 293, ItemApply2, (u64,item_guid)(u64,check))
PROTO(3, 334, ItemBatchDestroyNtf, (u8,num)(u64,guids,num))
PROTO(3, 435, PickUpTriggerItemSpaceFull, (u64,guid)(u16,id))
PROTO(3, 465, ItemAddAck64, (ITEM_INFO_64,info))
PROTO(3, 466, ItemUpdateNtf64, (ITEM_INFO_64,info))
PROTO(3, 467, ItemTipNtf64, (ITEM_INFO_64,info))

// clang-format on
} // namespace protocol
