// What carries the Protocol Buffers messages of each server: number, size and bytes. tunnel.h packs and unpacks them.
#pragma once

#include "game/protocol/message.h"

namespace protocol {
// clang-format off

PROTO(1, 33, ProtobufClientDB, (u16,proto_id)(u16,size)(bytes,data,size))
PROTO(2, 78, ProtobufClientCS, (u16,proto_id)(u16,size)(bytes,data,size))
PROTO(3, 490, ProtobufClientGS, (u16,proto_id)(u16,size)(bytes,data,size))
PROTO(21, 0, ProtobufRobotCtl, (u16,proto_id)(u16,size)(bytes,data,size))

// clang-format on
} // namespace protocol
