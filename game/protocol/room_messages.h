// Campaigns and match rooms.
#pragma once

#include "game/protocol/dialog_messages.h"
#include "game/protocol/message.h"

namespace protocol {
// clang-format off

RECORD(MOBA_ROOM_INFO, (i32,room_id)(str<48>,room_name)(u16,max_num)(u16,cur_num)(u8,state)(u8,lock_)(u16,map_id)
      (u16,room_mode))
RECORD(MOBA_ROOM_MEMBER_INFO, (str<48>,name)(u64,guid)(u8,camp)(u8,job)(u8,site)(u8,host)(u8,ready))

PROTO(3, 192, CampaignListReq, )
PROTO(3, 193, CampaignListAck, (u32,svr_time)(u32,count)(CAMPAIGN_INFO,campaigns,count))
PROTO(3, 194, CampaignDetailReq, (u32,id))
PROTO(3, 195, CampaignDetailAck, (u32,id)(str<256>,npc)(str<256>,desc)(str<256>,award))
PROTO(3, 217, CampaignJoinNtf, (u32,id))
PROTO(3, 226, CampaignRunNtf, (u32,id))
PROTO(3, 359, CreateMobaRoomReq, (u16,room_mode)(u16,vs_num)(u16,map_id)(secret<256>,room_pwd)(str<256>,room_name))
PROTO(3, 360, CreateMobaRoomAck, (i32,room_id)(i32,errcode)(str<256>,errmsg))
PROTO(3, 361, EnterMobaRoomReq, (i32,room_id)(secret<256>,room_pwd))
PROTO(3, 362, EnterMobaRoomAck, (i32,room_id)(i32,errcode)(str<256>,errmsg))
PROTO(3, 363, ExitMobaRoomReq, )
PROTO(3, 364, ExitMobaRoomAck, (i32,room_id)(i32,errcode)(str<256>,errmsg))
PROTO(3, 365, GetMobaRoomListReq, (u16,begin_pos))
PROTO(3, 366, MobaRoomListAck, (u16,begin_pos)(u16,all_pos)(u16,room_num)(MOBA_ROOM_INFO,room_list,room_num))
PROTO(3, 367, MobaRoomMemberListNtf, (i32,room_id)(u8,member_num)(MOBA_ROOM_MEMBER_INFO,member_list,member_num))
PROTO(3, 368, GetMobaMemberListReq, (i32,room_id))
PROTO(3, 369, MobaRoomKickReq, (u64,guid))
PROTO(3, 370, MobaRoomKickAck, (u64,guid)(i32,errcode)(str<256>,errmsg))
PROTO(3, 371, MobaRoomKickedNtf, )
PROTO(3, 372, MobaRoomCampReadyReq, )
PROTO(3, 373, MobaRoomCampReadyAck, (i32,errcode)(str<256>,errmsg))
PROTO(3, 374, MobaRoomCampReadyNtf, (u8,camp)(u8,yes))
PROTO(3, 375, MobaRoomGameStartNtf, (i32,room_id)(u8,success))
PROTO(3, 376, MobaRoomSetViceHostReq, (u64,guid))
PROTO(3, 377, MobaRoomSetViceHostAck, (i32,errcode)(str<256>,errmsg))
PROTO(3, 378, MobaRoomToggleCampReq, (u64,guid))
PROTO(3, 379, MobaRoomToggleCampAck, (u64,guid)(i32,errcode)(str<256>,errmsg))
PROTO(3, 380, MobaRoomDestroyNtf, (i32,room_id))
PROTO(3, 381, MobaRoomMemberReadyReq, )
PROTO(3, 382, MobaRoomMemberReadyAck, (i32,errcode)(str<256>,errmsg))
PROTO(3, 383, MobaRoomMemberReadyNtf, (u64,guid)(u8,yes))
PROTO(3, 384, MobaRoomUpdateNameAndPasswordReq, (str<256>,room_name)(secret<256>,room_pwd))
PROTO(3, 385, MobaRoomUpdateNameAndPasswordAck, (i32,errcode)(str<256>,errmsg))
PROTO(3, 386, MobaRoomNameUpdateNtf, (i32,room_id)(str<256>,room_name))
PROTO(3, 387, MobaRoomChangeCampAndPosReq, (u8,change_camp)(u8,pos))
PROTO(3, 388, MobaRoomChangeCampAndPosAck, (i32,errcode)(str<256>,errmsg))

// clang-format on
} // namespace protocol
