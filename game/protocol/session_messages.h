// Module 3, the session with a game server: entering and leaving, keep-alives, versions, switches, the picture
// question.
//
// The names don't always tell the direction: CaptchaReq and NetDelayReq come from the server.
#pragma once

#include "game/protocol/common_records.h"

namespace protocol {

enum EExitType : u8 {
    E_EXIT_EXITGS = 1,
    E_EXIT_LOGOUTGS,
    E_EXIT_JUMPGS,
    E_EXIT_DBKICK,
    E_EXIT_GSKICK,
    E_EXIT_GTKICK,
    E_EXIT_SAVE,
    E_EXIT_NETERROR,
    E_EXIT_RELOGIN,
    E_EXIT_FORCE_KICK,
    E_EXIT_KICK_OFFLINE,
};

enum CLIENT_TYPE : u8 {
    CLIENT_TYPE_PC,
    CLIENT_TYPE_WEB,
    CLIENT_TYPE_MOBILE,
    CLIENT_TYPE_H5,
    CLIENT_TYPE_3D_PC,
    CLIENT_TYPE_3D_MOBILE,
};

// clang-format off

// Entering and leaving. `exittype` is an EExitType, `clienttype` a CLIENT_TYPE.
PROTO(3, 0, EnterGSReq, (u8,entertype)(u64,roleguid)(u8,fangchenmi))
PROTO(3, 307, EnterGSReqEx, (u8,entertype)(u64,roleguid)(u8,fangchenmi)(u8,clienttype))
// `entertype` 0 after the choice of a role, else the role arrives by a jump between servers or maps.
PROTO(3, 1, EnterGSAck, (u8,entertype)(u64,roleguid)(u32,gsobjid)(i32,errcode)(str<256>,errmsg))
PROTO(3, 2, ExitGSReq, (u8,exittype))
PROTO(3, 3, ExitGSAck, (u8,exittype)(i32,errcode)(str<256>,errmsg))
PROTO(3, 4, JumpGSNtf, (u8,jumptype)(u32,gssvrid)(u64,mapcode))
PROTO(3, 5, KickRoleNtf, (u64,roleguid)(i32,errcode)(str<256>,errmsg))
// `status` 1: the move of the role's data has begun; 2: it has ended, well when `errcode` is 0.
PROTO(3, 331, MigrateRoleDataNtf,
    (u64,role_guid)(str<256>,user_name)(u32,dst_zone_id)(u32,status)(i32,errcode)(str<256>,errmsg))
PROTO(3, 255, RemoveClientNtf, (str<256>,user_name))

// Keep-alives and delay probes. The answer repeats the probe's ticks in the opposite order.
PROTO(3, 204, ClientKeepAlive, )
PROTO(3, 254, ClientKeepAliveRet, )
PROTO(3, 296, ClientKeepAliveEx, (i32,seed)(i16,opt_num)(i32,opt,opt_num))
PROTO(3, 299, NetDelayReq, (u32,gs_tick)(u32,gt_tick)(u32,sg_tick)(u8,ping))
PROTO(3, 300, NetDelayAck,
    (i32,sg_elpase)(i32,gt_elpase)(i32,gs_elpase)(i32,baidu_delay)(i32,taobao_delay)(str<256>,sg_id))
PROTO(3, 268, NetCheckNtf, (u8,opt))

PROTO(3, 285, GSVersion, (str<256>,version))
PROTO(3, 297, GSVersionEx, (bytes,version,256))

PROTO(3, 308, ReloginNtf, )
PROTO(3, 389, ReloginRefreshReq, ) // asks for the role's data again after a new connection

// Switches by name, errors and closing.
PROTO(3, 202, GlobalNtf, (u16,int_count)(IntData,int_data,int_count)(u16,str_count)(StrData,str_data,str_count))
PROTO(3, 229, PermissionReq, (str<256>,key)(str<256>,value))
PROTO(3, 312, ErrorNtf, (str<256>,errmsg))
PROTO(3, 322, DelayCloseNtf, (i32,delay))

// The picture question. `check1` and `check2` 255 ask for another picture.
PROTO(3, 349, CaptchaReq,
    (u16,seed)(u16,type)(u16,timeout)(u8,qsize)(bytes,qvalue,qsize)(u16,size)(bytes,value,size))
PROTO(3, 350, CaptchaAck, (u8,check1)(u16,size1)(bytes,value1,size1)(u8,check2)(u16,size2)(bytes,value2,size2))

PROTO(3, 351, AgentKeyReq, )
PROTO(3, 352, AgentKeyAck, (secret<128>,key)) // enciphered

PROTO(3, 353, PlatformInfoNtf, (str<256>,platform)(str<4096>,info))
PROTO(3, 428, SSOTicketNtf, (secret<64>,ticket))
PROTO(3, 483, ClientAdditionalInfoNtfGT2GS, (str<2048>,json))

// clang-format on
} // namespace protocol
