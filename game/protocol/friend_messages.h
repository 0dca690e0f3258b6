// Friends.
#pragma once

#include "game/protocol/message.h"

namespace protocol {
// clang-format off

RECORD(FRIEND_INFO, (u64,guid)(str<48>,name)(u8,is_online)(i16,friendship))
RECORD(FRIEND_LIST, (u64,guid)(i32,friend_num)(FRIEND_INFO,friends,friend_num))
RECORD(FRIEND_DETAIL, (u64,guid)(str<48>,name)(str<48>,family)(str<48>,title)(str<48>,position)(u16,head)(u8,job)
      (u8,gender)(u32,level)(i16,friendship)(u8,is_in_team)(u8,members_num)(u8,is_online))
RECORD(FRIEND_RELATION, (u64,role1_guid)(str<256>,role1_name)(u64,role2_guid)(str<256>,role2_name)(i16,friendship)
      (u8,type))

PROTO(2, 13, FriendAddReq, (str<48>,player_name))
PROTO(2, 14, FriendAddReqVerify, (str<48>,applicant_name))
PROTO(2, 15, FriendAddReqAck, (str<48>,player_name)(u8,result))
PROTO(2, 16, FriendList, (FRIEND_LIST,friend_list))
PROTO(2, 17, FriendDelReq, (str<48>,applicant_name)(u8,move_blacklist))
PROTO(2, 18, FriendListChg, (u8,action)(FRIEND_INFO,friend_info))
PROTO(2, 19, FriendDetailReq, (str<48>,player_name))
PROTO(2, 20, FriendDetailAck, (FRIEND_DETAIL,friend_detail))

// clang-format on
} // namespace protocol
