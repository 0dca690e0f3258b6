// Module 7: the servers' error reply, and notices of their own bookkeeping. The client sends none of them.
#pragma once

#include "game/protocol/common_records.h"

namespace protocol {
// clang-format off

PROTO(7, 0, ErrorAck, (i32,ecode)(u64,guid)(str<256>,detail)) // `guid` is the item or role concerned
PROTO(7, 16, LogInfo,
    (str<256>,role_name)(i32,action)(str<256>,map_name)(u16,x)(u16,y)(str<256>,item_name)(u64,item_guid)
    (str<256>,target_name)(i64,src_value)(i64,ref_value)(str<256>,descript)(u32,create_time)(str<32768>,detail))
PROTO(7, 18, StopSvrNtf, )
PROTO(7, 27, GS2GTNtf, (u16,int_count)(IntData,int_data,int_count)(u16,str_count)(StrData,str_data,str_count))
PROTO(7, 28, LogCountNtf, (str<16384>,content))
PROTO(7, 29, MaxServerPlayerNumNtf, (u32,max_player_num)(u32,online_player_num)(str<2048>,accout))
PROTO(7, 30, SelectUserNtf, (u32,select_user_num))

// clang-format on
} // namespace protocol
