// Module 1: the login server. From the connection's random key to a chosen role.
//
// The server speaks first (RandKeyNtf). The client answers with ClientAdditionalInfoReq and one login request; after
// LoginAck it asks for the roles. The names don't always tell the direction: HeartBeatReq comes from the server.
#pragma once

#include "game/protocol/role_records.h"

namespace protocol {
// clang-format off

// `password` is MD5(inner digest + random key), the inner digest MD5(lower-case account name + password).
PROTO(1, 0, LoginReq, (str<256>,UserName)(u32,ip)(u32,pwd_len)(secret_bytes,password,pwd_len)(str<256>,hwid))
PROTO(1, 1, LoginAck, (u32,dbobjid)(i32,errcode)(str<256>,errmsg))
PROTO(1, 2, LogoutRpt, (u8,info))
PROTO(1, 3, CreateRoleReq, (ROLE_BRIEF_INFO,createrole))
PROTO(1, 4, CreateRoleAck, (i32,errcode)(str<256>,errmsg)(ROLE_BRIEF_INFO,newrole))
PROTO(1, 5, DeleteRoleReq, (u64,guid))
PROTO(1, 6, DeleteRoleAck, (u64,guid)(i32,errcode)(str<256>,errmsg))
PROTO(1, 7, RecoverRoleReq, (u64,guid))
PROTO(1, 8, RecoverRoleAck, (i32,errcode)(str<256>,errmsg)(ROLE_BRIEF_INFO,recoverrole))
PROTO(1, 9, GetRoleListReq, )
PROTO(1, 10, GetRoleListAck,
    (i32,errcode)(str<256>,errmsg)(u8,rolenum)(u64,last_role)(ROLE_BRIEF_INFO,rolelist,rolenum))
PROTO(1, 11, KickUserNtf, (i32,errcode)(str<256>,errmsg))
PROTO(1, 12, RandKeyNtf, (u32,code_len)(secret_bytes,code,code_len))
// `session_key` is the random key of the earlier connection, byte for byte.
PROTO(1, 13, ReLoginReq, (u32,user_id)(secret<256>,session_key))
PROTO(1, 14, ReLoginAck, (i32,errcode)(str<256>,errmsg))
PROTO(1, 15, LoginReq3rd,
    (str<256>,user_name)(u32,token_len)(secret_bytes,token,token_len)(str<256>,platform)(u32,login_ip)(str<256>,hwid))
PROTO(1, 16, EncryptNtf,
    (u32,encode_len)(secret_bytes,encode_data,encode_len)(u32,decode_len)(secret_bytes,decode_data,decode_len))
PROTO(1, 17, KickUserReq, (u32,user_id)(i32,errcode)(str<256>,errmsg))
PROTO(1, 18, KickUserAck, (u32,user_id)(i32,errcode))
PROTO(1, 19, HeartBeatReq, )
PROTO(1, 20, HeartBeatAck, )
PROTO(1, 21, ClientTypeNtf, (u8,type))
PROTO(1, 22, GTLoginReq,
    (str<256>,UserName)(u32,ip)(u32,pwd_len)(secret_bytes,password,pwd_len)(str<256>,hwid)
    (str<256>,platform)(str<4096>,platform_info))
PROTO(1, 23, QueueRankNtf, (u32,user_id)(u32,rank))
PROTO(1, 24, CancelQueueNtf, )
PROTO(1, 25, PlayerOnlineQueryReq, (u32,user_id))
PROTO(1, 26, PlayerOnlineQueryAck, (u32,user_id)(u8,is_online))
PROTO(1, 27, RealnameInfoNtf, (u32,realname_status)(secret<64>,auth)(secret<64>,realname_token))
PROTO(1, 28, LoginAdditionInfoNtf, (str<2048>,json))
PROTO(1, 31, ClientAdditionalInfoReq, (str<2048>,json))
PROTO(1, 32, CloudLoginReq3rd,
    (str<256>,user_name)(u32,token_len)(secret_bytes,token,token_len)(str<256>,platform)(u32,login_ip)(str<256>,hwid)
    (u64,space_resource_id)(str<16000>,data))

// clang-format on
} // namespace protocol
