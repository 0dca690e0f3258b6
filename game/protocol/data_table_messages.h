// Tables that the server sends.
#pragma once

#include "game/protocol/message.h"

namespace protocol {
// clang-format off

RECORD(TABLE_INFO, (u32,version)(i32,lines)(i32,size)(str<48>,name))

PROTO(3, 222, TableReq, )
PROTO(3, 223, TableNtf, (u16,count)(TABLE_INFO,info,count))
PROTO(3, 224, TableDataReq, (str<48>,name)(i32,index)(u16,count))
PROTO(3, 225, TableDataNtf, (str<48>,name)(i32,index)(i32,size)(bytes,buf,size))

// clang-format on
} // namespace protocol
