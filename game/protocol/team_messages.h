// Teams.
#pragma once

#include "game/protocol/message.h"

namespace protocol {
// clang-format off

RECORD(TEAM_MEMBER, (u64,guid)(str<48>,name)(u16,head)(u8,is_online)(u32,level)(u8,job)(u8,gender)(u64,map_code)
      (str<48>,map_name)(u16,x)(u16,y))
RECORD(TEAM_INFO, (u64,guid)(u64,leader_guid)(str<48>,leader_name)(u8,permission)(i32,member_num)
      (TEAM_MEMBER,members,member_num))

PROTO(2, 5, TeamInvite, (str<256>,invitee_name))
PROTO(2, 6, TeamInviteNtf, (str<256>,inviter_name)(u8,exist)(u16,num)(TEAM_INFO,info,num))
PROTO(2, 7, TeamInviteResponse, (str<256>,inviter_name)(u8,accepted))
PROTO(2, 8, TeamKick, (str<48>,name))
PROTO(2, 9, TeamLeave, )
PROTO(2, 10, TeamLeaveNtf, (u64,player_guid)(u8,type))
PROTO(2, 11, TeamLeaderNtf, (u64,leader_guid))
PROTO(2, 12, TeamNtf, (TEAM_INFO,info))
PROTO(2, 65, Teamoperation, (u8,operation)(str<256>,content))
PROTO(2, 66, TeamJoin, (str<256>,team_member))
PROTO(2, 67, TeamJoinNtf, (str<256>,joiner))
PROTO(2, 68, TeamJoinResponse, (str<256>,joiner)(u8,accepted))
PROTO(2, 69, TeamLeaveEx, )
PROTO(2, 70, TeamKickEx, (str<48>,name))
PROTO(2, 74, TeamCancelJoinNtf, (str<256>,joiner))
PROTO(3, 29, TeamMemberNtf, (u64,member_guid)(u16,x)(u16,y))
PROTO(3, 329, GetAroundTeamReq, )
PROTO(3, 330, GetAroundTeamAck, (u8,list_size)(TEAM_MEMBER,list_data,list_size))

// clang-format on
} // namespace protocol
