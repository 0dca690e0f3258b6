// Server forms: what a script submits and what the server answers.
#pragma once

#include "game/protocol/common_records.h"
#include "game/protocol/message.h"

namespace protocol {
// clang-format off

PROTO(3, 31, SubmitForm, (str<256>,script_name)(str<256>,function_name)(u16,num)(PARAM_INFO,info,num))
PROTO(3, 242, SubmitFormAck, (str<256>,script_name)(str<256>,result))
PROTO(3, 315, SubmitForm2, (str<256>,script_name)(str<256>,function_name)(u16,num)(PARAM_INFO,info,num)
      (bytes,check,32))
PROTO(3, 316, SubmitFormAck2, (str<256>,script_name)(str<256>,result)(bytes,check,32))
PROTO(3, 335, SubmitForm3, (u32,form_count)(bytes,script_name,256)(bytes,function_name,256)(u16,num)
      (PARAM_INFO2,info,num))
PROTO(3, 336, SubmitFormAck3, (str<256>,script_name)(str<256>,result))
PROTO(3, 403, SubmitForm4, (u32,form_count)(bytes,script_name,256)(bytes,function_name,256)(u16,num)
      (PARAM_INFO2,info,num))
PROTO(3, 404, SubmitFormAck4, (str<256>,script_name)(str<256>,result))

// clang-format on
} // namespace protocol
