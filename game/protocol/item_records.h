// Items as the servers describe them.
#pragma once

#include "game/protocol/common_records.h"
#include "game/protocol/message.h"

namespace protocol {
// clang-format off

RECORD(ITEM_INFO, (u64,guid)(u16,id)(str<48>,name)(u64,role)(u16,site)(u16,amount)(i32,durability)(i32,max_durability)
      (u16,use_count)(u8,is_bound)(u32,life)(u8,ext_len)(bytes,ext_data,ext_len)(CUSTOM_INFO,custom)
      (local<int>,m_Pointer))
RECORD(ITEM_INFO_64, (u64,guid)(u16,id)(str<48>,name)(u64,role)(u16,site)(u16,amount)(i32,durability)
      (i32,max_durability)(u16,use_count)(u8,is_bound)(u32,life)(u8,ext_len)(bytes,ext_data,ext_len)
      (CUSTOM_INFO,custom)(local<int>,m_Pointer))

// clang-format on
} // namespace protocol
