// Module 3, real-name reports, notices about playing time, and the check of a person before a role is sold.
#pragma once

#include "game/protocol/role_records.h"

namespace protocol {
// clang-format off

PROTO(3, 341, ClientFangChenMiNtf, (u8,type))
PROTO(3, 357, FangChenMiNtf, (u8,type))

PROTO(3, 420, RealnameLoginRpt, (u32,user_id)(u32,ip)(str<256>,user_name)(i64,timespan)(str<64>,hwid)(u32,zoneid))
PROTO(3, 421, RealnameLoginRptAck, (u32,user_id)(secret<64>,gamesession)(secret<64>,realname_token)(u32,realname_status))
PROTO(3, 422, RealnameHeartbeatRpt, (i32,data_size)(REAL_NAME_VERIFY_HEARTBEAT,rpt_data,data_size))
PROTO(3, 423, RealnameLogoutRpt, (u32,user_id)(u32,ip)(secret<64>,gamesession)(i64,timespan))

// The fields named encrypt… are masked, to be shown.
PROTO(3, 441, GetCurrentLoginInfosReq, (str<256>,data))
PROTO(3, 442, GetCurrentLoginInfosAck,
    (i32,code)(str<256>,message)(u8,success)(secret<256>,phoneNumber)(str<256>,encryptPhoneNumber)
    (secret<256>,trueName)(str<256>,encryptTrueName)(secret<256>,idCardNumber)(str<256>,encryptIdCardNumber)
    (str<256>,data))
PROTO(3, 443, SendVerifyCodeReq, (u8,verifyChannel)(secret<256>,phone)(u8,verifyCodeType)(str<256>,data))
PROTO(3, 444, SendVerifyCodeAck, (i32,code)(str<256>,message)(u8,success)(str<256>,data))
PROTO(3, 445, CheckVerifyCodeReq,
    (u8,verifyChannel)(secret<256>,phone)(u8,verifyCodeType)(secret<256>,verifyCode)(str<256>,data))
PROTO(3, 446, CheckVerifyCodeAck, (i32,code)(str<256>,message)(u8,result)(u8,success)(str<256>,data))

PROTO(3, 447, RoleOnPreCheckReq, (i32,price)(str<256>,data)) // in hundredths
PROTO(3, 448, RoleOnPreCheckAck, (i32,code)(str<256>,message)(str<256>,version)(str<256>,data))

// clang-format on
} // namespace protocol
