// System messages, tips and web pages that the server shows.
#pragma once

#include "game/protocol/message.h"

namespace protocol {
// clang-format off

PROTO(2, 4, CSSysMsgNtf, (u8,msg_type)(u8,scroll_count)(str<256>,msg))
PROTO(2, 64, NewMailNtf, )
PROTO(3, 130, SysMsgNtf, (u8,msg_type)(u8,scroll_count)(str<256>,msg))
PROTO(3, 201, OpenWebPageNtf, (u32,url_len)(chars,url,url_len))
PROTO(7, 8, TipsMsgNtf, (str<512>,msg))
PROTO(7, 9, TopMsgNtf, (u8,foreground)(u8,background)(u8,count)(str<512>,msg))

// clang-format on
} // namespace protocol
