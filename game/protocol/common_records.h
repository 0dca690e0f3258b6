// Small records that recur in the messages of several servers.
#pragma once

#include "game/protocol/message.h"

namespace protocol {
// clang-format off

RECORD(IntData, (str<32>,name)(u8,type)(u64,value))
RECORD(StrData, (str<32>,name)(str<256>,value))
RECORD(KEY_VALUE_PAIR, (str<32>,key)(str<256>,value))
RECORD(BlobData, (str<32>,name)(i32,size)(bytes,buf,size))

// `buf` is a CustomMap in its serialised form.
RECORD(CUSTOM_INFO, (u16,num)(bytes,buf,num))
RECORD(CUSTOM_INFO_GSCS, (u32,num)(bytes,buf,num))

// One parameter of a server form. `value` starts with its own byte count.
RECORD(PARAM_INFO, (u8,type)(sized,value))
// `value` is written whole: for numbers it is one byte longer than `size` says.
RECORD(PARAM_INFO2, (u8,type)(i32,size)(bytes,value,size))

// Attributes inside the equipment data of items.
RECORD(Property, (u16,attr_name)(u16,attr_value))
RECORD(Property64, (u16,attr_name)(i64,attr_value))

// clang-format on
} // namespace protocol
