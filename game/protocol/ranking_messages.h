// Rankings, titles and achievements.
#pragma once

#include "game/protocol/message.h"

namespace protocol {
// clang-format off

RECORD(TOPLIST_INFO, (str<48>,player_name)(u32,level)(u8,job)(u8,gender)(str<48>,ext1)(str<48>,ext2)(str<48>,ext3))
RECORD(TITLE_INFO, (u16,id)(u32,life))
RECORD(GLORY_STATE, (u16,template_id)(u8,state))
RECORD(GS_TOPLIST_INFO, (u64,guid)(str<48>,name)(u32,level)(u8,job)(u8,gender)(i64,value)(str<48>,family))
RECORD(GS_TOPLIST, (u8,num)(GS_TOPLIST_INFO,list,num))

PROTO(2, 50, ToplistReq, (u8,type))
PROTO(2, 51, ToplistAck, (u8,type)(u32,time)(u8,num)(TOPLIST_INFO,info,num))
PROTO(3, 125, TitleAdd, (u16,title_id))
PROTO(3, 126, TitleRemove, (u16,title_id))
PROTO(3, 127, TitleApply, (u16,title_id))
PROTO(3, 128, TitleAddAck, (i32,title_num)(TITLE_INFO,titles,title_num))
PROTO(3, 129, TitleRemoveAck, (u16,title_id))

// clang-format on
} // namespace protocol
