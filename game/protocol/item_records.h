// Items as the servers describe them.
#pragma once

#include "game/protocol/common_records.h"
#include "game/protocol/message.h"
#include "game/util/pointer_interface.h"

namespace protocol {
// clang-format off

RECORD(ITEM_INFO, (u64,guid)(u16,id)(str<48>,name)(u64,role)(u16,site)(u16,amount)(i32,durability)(i32,max_durability)
      (u16,use_count)(u8,is_bound)(u32,life)(u8,ext_len)(bytes,ext_data,ext_len)(CUSTOM_INFO,custom)
      (local<IPointerInterface>,m_Pointer))
RECORD(ITEM_INFO_64, (u64,guid)(u16,id)(str<48>,name)(u64,role)(u16,site)(u16,amount)(i32,durability)
      (i32,max_durability)(u16,use_count)(u8,is_bound)(u32,life)(u8,ext_len)(bytes,ext_data,ext_len)
      (CUSTOM_INFO,custom)(local<IPointerInterface>,m_Pointer))

// What `ext_data` of an equipment item holds: 106 bytes in ITEM_INFO, 241 in ITEM_INFO_64. A property whose attr_name is
// 0 is empty.
RECORD(Equip, (u16,Version)(Property,Quality,6)(u8,SlotNum)(u8,m_Reserved1)(u16,GemSlot,3)(Property,Gems,3)
      (Property,Identifies,3)(u8,RefineLevel)(u8,m_Reserved2)(Property,RefineData)(i8,LuckCurse)(u8,m_Reserved3)
      (Property,Ext,10))
RECORD(Equip64, (u16,Version)(Property64,Quality,6)(u8,SlotNum)(u16,GemSlot,3)(Property64,Gems,3)
      (Property64,Identifies,3)(u8,RefineLevel)(Property64,RefineData)(i8,LuckCurse)(Property64,Ext,10))
// That of a gold bag and of a skill book.
RECORD(GoldBag, (i64,Gold))
RECORD(SkillItem, (u16,SkillId))

// clang-format on
} // namespace protocol
