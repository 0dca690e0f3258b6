// Attributes of roles, levels, reviving, looking at other players.
#pragma once

#include "game/protocol/appearance_messages.h"
#include "game/protocol/item_records.h"
#include "game/protocol/message.h"

namespace protocol {
// clang-format off

PROTO(3, 8, SetRelivePT, )
PROTO(3, 9, PlayerReliveReq, (u8,relive_type))
PROTO(3, 10, PlayerReliveAck, (u8,relive_type)(i32,error_code))
PROTO(3, 26, RoleAppNtf, (u64,player_guid)(u16,hair)(u16,hair_color)(u16,body)(u16,weapon)(u16,wings)(u16,mount)
      (u16,weapon_effect)(u16,body_effect)(u16,mount_effect)(u16,amulet))
PROTO(3, 27, RoleAttrNtf, (u64,role_guid)(u16,num)(u16,attr_name,num)(i32,attr_value,num))
PROTO(3, 28, RoleAttrExtNtf, (u64,player_guid)(u16,num)(u16,attr_name,num)(i64,attr_value,num))
PROTO(3, 117, RoleAddPoint, (u8,hp)(u8,mp)(u8,phy_atk)(u8,mag_atk)(u8,tao_atk)(u8,phy_def)(u8,mag_def))
PROTO(3, 118, LevelUpNtf, (u64,player_guid)(i32,level))
PROTO(3, 119, PlayerQuery, (str<128>,player_name))
PROTO(3, 120, PlayerQueryBrd, (str<48>,target_name)(u32,target_userid))
PROTO(3, 121, PlayerQueryNtf, (u64,player_guid)(str<128>,name)(u8,gender)(u8,job)(u32,level)(str<48>,family_name)
      (str<48>,family_title)(str<64>,alias)(u16,item_num)(ITEM_INFO,item_info,item_num))
PROTO(3, 145, RoleAttrExtRefNtf, (u16,attr_name)(i64,attr_value))
PROTO(3, 283, PlayerQueryEx, (u64,player_guid))
PROTO(3, 284, PlayerQueryBrdEx, (u64,target_guid)(u32,target_userid))
PROTO(3, 309, BehaviorNtf, )
PROTO(3, 310, FashionReq, (u8,enable))
PROTO(3, 311, FashionNtf, (u8,enable))
PROTO(3, 317, RoleAddPointEx, (i32,hp)(i32,mp)(i32,phy_atk)(i32,mag_atk)(i32,tao_atk)(i32,phy_def)(i32,mag_def))
PROTO(3, 333, RoleAppNtf2, (u64,player_guid)(u16,hair)(u16,hair_color)(u16,body)(u16,weapon)(u16,wings)(u16,mount)
      (u16,weapon_effect)(u16,body_effect)(u16,mount_effect)(u16,amulet)(u16,equip_num)(EQUIP_INFO,equips,equip_num))
PROTO(3, 339, InnerForceLevelUpReq, (u8,type))
PROTO(3, 340, InnerForceLevelUpAck, (i32,errcode)(str<256>,errmsg))
PROTO(3, 344, FashionWeaponReq, (u8,enable))
PROTO(3, 345, FashionWeaponNtf, (u8,enable))
PROTO(3, 356, BehaviorReq, )
PROTO(3, 462, RoleAttrNtf64, (u64,role_guid)(u16,num)(u16,attr_name,num)(i64,attr_value,num))
PROTO(3, 470, PlayerQueryNtf64, (u64,player_guid)(str<128>,name)(u8,gender)(u8,job)(u32,level)(str<48>,family_name)
      (str<48>,family_title)(str<64>,alias)(u16,item_num)(ITEM_INFO_64,item_info,item_num))
PROTO(7, 17, RoleCallBackNtf, (u64,guid)(str<256>,callback)(str<256>,param))

// clang-format on
} // namespace protocol
