// Servants, hero companions and the messages sent on their behalf.
#pragma once

#include "game/protocol/common_records.h"
#include "game/protocol/message.h"

namespace protocol {
// clang-format off

RECORD(SERVANT_INFO, (u64,servant_guid)(u16,monster_id)(u8,level)(u8,max_level)(u16,kill_count)(i64,hp)(u32,gen_tick)
      (u8,type)(i32,buff_data_len)(chars,buff_data,buff_data_len)(CUSTOM_INFO,custom_parms))

PROTO(3, 114, PlayerSwitch, (u8,id)(u8,value))
PROTO(3, 116, ServantModeReq, )
PROTO(3, 144, BeServantNtf, (u64,servant_guid)(u8,servant_level)(str<48>,master_name))
PROTO(3, 257, DummyPackage, (u64,dummy_guid)(i32,package_len)(bytes,package,package_len))
PROTO(3, 258, DummyItemMove, (u64,src_guid)(u64,dst_guid)(u16,dst_site)(u64,item_guid))
PROTO(3, 259, DummyControlNtf, (u64,dummy_guid)(u8,is_open))
PROTO(3, 260, ServantNumNtf, (u32,num))
PROTO(3, 261, DummyStateSwitchReq, (u64,dummy_guid)(u8,state)(u16,x)(u16,y))
PROTO(3, 262, DummyStateSwitchAck, (u64,dummy_guid)(i32,err_code)(u8,state))
PROTO(3, 263, HeroCreateNtf, (u64,dummy_guid))
PROTO(3, 264, HeroDestroyNtf, (u64,dummy_guid))
PROTO(3, 269, HeroSkillSwitchReq, (u64,hero_guid)(u16,skill_id)(u8,disable))
PROTO(3, 270, HeroSkillSwitchAck, (u64,hero_guid)(u16,skill_num)(u16,skill_id,skill_num))
PROTO(3, 274, HeroLockTargetCmd, (u64,hero_guid)(u64,target_guid))
PROTO(3, 275, ServantStatNtf, (u64,servant_guid)(u8,stat))
PROTO(3, 280, HeroLockTargetAck, (u64,hero_guid)(u64,target_guid)(u32,err))
PROTO(3, 456, BeServantExtraInfoNtf, (u64,master_guid)(u64,servant_guid))
PROTO(7, 1, GenServantNtf, (u64,master_guid)(SERVANT_INFO,servant))
PROTO(7, 2, KillServantNtf, (u64,master_guid)(u64,servant_guid))
PROTO(7, 3, ServantDieNtf, (u64,master_guid)(u64,servant_guid))
PROTO(7, 4, ServantModeNtf, (u8,mode)(u64,master_guid)(u64,servant_guid))
PROTO(7, 5, ServantModeResult, (u64,master_guid)(u64,servant_guid)(u8,result))
PROTO(7, 19, GenServantResult, (u64,master_guid)(u64,servant_guid)(u8,result))
PROTO(7, 24, DummyJumpMapBrd, (u64,dummy_guid)(u64,map_guid)(u16,map_x)(u16,map_y)(u64,lord_guid)
      (str<1024>,json_added))
PROTO(7, 25, DummyStateSwitchBrd, (u64,dummy_guid)(u64,player_guid))
PROTO(7, 26, DummyQuitBrd, (u64,dummy_guid)(u32,dummy_login_time)(u64,player_guid))

// clang-format on
} // namespace protocol
