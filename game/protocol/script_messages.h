// Commands, custom data and script calls.
#pragma once

#include "game/protocol/common_records.h"
#include "game/protocol/message.h"

namespace protocol {
// clang-format off

PROTO(3, 25, GMCommandReq, (str<256>,cmd)(str<256>,param))
PROTO(3, 206, PlayerCustomReq, )
PROTO(3, 207, PlayerCustomAck, (CUSTOM_INFO,info))
PROTO(3, 216, ObjCustomNtf, (u64,obj_guid)(CUSTOM_INFO,info))
PROTO(3, 252, TraceReq, (str<256>,text))
PROTO(7, 21, GSTrigScriptNtf, (str<256>,callback)(u16,param_len)(bytes,param,param_len))
PROTO(7, 32, SyncProhibitWord, (str<64000>,info))

// clang-format on
} // namespace protocol
