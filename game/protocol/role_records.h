// Roles as the servers describe them at login and game entry.
#pragma once

#include "game/protocol/common_records.h"

namespace protocol {
// clang-format off

// `status`: 0 normal, 2 and 4 deleted but recoverable, 3 hidden, 5 on another server, 6 for sale; others are normal.
RECORD(ROLE_BRIEF_INFO,
    (u64,guid)(str<48>,name)(u16,head)(u32,level)(u8,status)(u8,job)(u8,hair)(u8,hair_color)(u8,gender)
    (u16,weapon)(u16,clothes)(u32,gssvrid))

RECORD(ROLE_DATA_INFO,
    (i32,intdatanum)(IntData,roleintdata,intdatanum)(i32,strdatanum)(StrData,rolestrdata,strdatanum)
    (i32,blobdatanum)(BlobData,roleblobdata,blobdatanum)(BlobData,gamedata)
    (i64,billinyuanbao)(i64,billoutyuanbao)(i64,gameinyuanbao)(i64,gameoutyuanbao))

RECORD(ROLE_ENTER_GS_DATA,
    (u32,userid)(str<256>,username)(u64,roleguid)(str<256>,rolename)(u8,entertype)(i32,errcode)(str<256>,errmsg)
    (i32,intdatanum)(IntData,roleintdata,intdatanum)(i32,strdatanum)(StrData,rolestrdata,strdatanum)
    (i32,blobdatanum)(BlobData,roleblobdata,blobdatanum)(BlobData,gamedata)
    (i64,billinyuanbao)(i64,billoutyuanbao)(i64,gameinyuanbao)(i64,gameoutyuanbao)
    (str<128>,hwid)(str<256>,platform)(str<4096>,platform_info)(i32,item_size)(bytes,item_buf,item_size))

RECORD(ROLE_FORBIDTALK_INFO, (str<48>,role_name)(str<256>,end_forbid_time)(str<256>,describe)(u8,type))
RECORD(REAL_NAME_VERIFY_HEARTBEAT, (u32,accountid)(str<64>,gamesession)(u32,ip)(i64,timespan))

// clang-format on

// The client's own copy of a role's summary.
struct ROLE_INFO_LOCAL : ROLE_BRIEF_INFO {
    u64 delete_time = 0; // of a deleted role, as the server gives it
};

} // namespace protocol
