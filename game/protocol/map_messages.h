// Maps, doors, walking and turning.
#pragma once

#include "game/protocol/message.h"

namespace protocol {
// clang-format off

RECORD(MAP_REGION_INFO, (u8,rg_type)(u16,min_x)(u16,max_x)(u16,min_y)(u16,max_y))
RECORD(MAP_INFO, (u16,width)(u16,height)(str<48>,name))

PROTO(3, 6, EnterMapNtf, (u64,mapcode)(str<256>,logic)(u16,view_x)(u16,view_y)(u16,width)(u16,height))
PROTO(3, 7, MapRegionNtf, (u64,mapcode)(str<256>,logic)(u8,rg_num)(MAP_REGION_INFO,rg_info,rg_num))
PROTO(3, 17, MoveReq, (u8,type)(u16,dst_x)(u16,dst_y)(u32,idx))
PROTO(3, 18, MoveNtf, (u64,guid)(u8,type)(u16,dst_x)(u16,dst_y))
PROTO(3, 19, MoveAck, (u8,ret)(u8,type)(u16,dst_x)(u16,dst_y)(u32,idx))
PROTO(3, 20, TurnReq, (u8,dir))
PROTO(3, 21, TurnNtf, (u64,guid)(u8,dir))
PROTO(3, 22, TurnAck, (u8,ret)(u8,dir))
PROTO(3, 122, PlayerSiteSeg, (u64,player_guid))
PROTO(3, 123, PlayerSiteSegBrd, (u64,player_guid))
PROTO(3, 124, PlayerSiteSegNtf, (u64,player_guid))
PROTO(3, 151, NotifyMapEffect, (u32,effect_id)(u16,effect_x)(u16,effect_y)(u32,effect_life))
PROTO(3, 218, MapReq, )
PROTO(3, 219, MapNtf, (u16,count)(MAP_INFO,info,count))
PROTO(3, 220, GridReq, (str<48>,logic)(i32,index)(u16,count))
PROTO(3, 221, GridNtf, (str<48>,logic)(i32,index)(u16,count)(u32,info,count))
PROTO(3, 227, RideReq, (u8,enable))
PROTO(3, 228, RideNtf, (u8,enable))
PROTO(3, 271, MoveReqEx, (u8,type)(u16,dst_x)(u16,dst_y)(u32,idx)(u32,tick))
PROTO(3, 287, MoveReq2, (u8,type)(u16,dst_x)(u16,dst_y)(u32,idx)(u32,tick)(u64,check))
PROTO(3, 455, MonsterDistanceNtf, (u16,template_id)(u64,guid)(u8,type)(u16,x)(u16,y))
PROTO(3, 480, OpenDoorReq, (u16,x)(u16,y)(i32,reserved))
PROTO(3, 481, OpenCloseDoorNtf, (u16,x)(u16,y)(i32,reserved)(u8,open))
PROTO(3, 488, MapBossRefreshListReq, )
PROTO(3, 489, MapBossRefreshListAck, (u16,map_id)(str<16000>,json))
PROTO(7, 6, DgnCreateRpt, (u64,map_code)(u16,dgn_id)(u32,create_time)(u32,life_time)(u8,load_grid))
PROTO(7, 7, DgnDestroyRpt, (u64,map_code))
PROTO(7, 13, JumpToRoleReq, (str<256>,role_name)(u64,self_guid))
PROTO(7, 14, JumpToRoleAck, (u64,map_guid)(u16,pos_x)(u16,pos_y)(u64,self_guid))
PROTO(7, 15, DragRoleNtf, (str<256>,role_name)(str<256>,self_name))
PROTO(7, 22, EscortFailNtf, (u64,escorter))

// clang-format on
} // namespace protocol
