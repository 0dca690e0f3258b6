// Dialogs with NPCs, notices on the screen, scripts that the server starts.
#pragma once

#include "game/protocol/common_records.h"
#include "game/protocol/message.h"
#include "game/protocol/quest_messages.h"
#include "game/protocol/ranking_messages.h"

namespace protocol {
// clang-format off

RECORD(CAMPAIGN_INFO, (u32,id)(str<256>,name)(u8,type)(str<256>,begin)(str<256>,end)(u32,minlevel)(u32,maxlevel)
      (u8,count)(u8,max_count)(u8,status))

PROTO(3, 30, ShowFormNtf, (str<256>,form_name)(u16,size)(bytes,form_content,size)(i8,comp))
PROTO(3, 132, NpcSelect, (u64,npc_guid))
PROTO(3, 133, NpcTalkReq, (u64,npc_guid)(str<256>,func))
PROTO(3, 134, NpcTalkAck, (u16,width)(u16,height)(u64,npc_guid)(u16,talk_len)(bytes,talk,talk_len)
      (u16,quest_state_num)(QUEST_STATE_INFO,quest_states,quest_state_num)(i8,comp))
PROTO(3, 152, RoleTalkNtf, (u64,role_guid)(str<256>,msg))
PROTO(3, 153, ProgressStartNtf, (u64,player_guid)(str<256>,desc)(u32,duration))
PROTO(3, 154, ProgressCancelNtf, (u64,player_guid)(u8,complete))
PROTO(3, 155, VerifyImageQuestion, (u16,size)(bytes,buffer,size))
PROTO(3, 156, VerifyImageAnswer, (str<16>,answer))
PROTO(3, 157, VerifyImageReset, )
PROTO(3, 158, VerifyImageResultNtf, (u32,fail_count))
PROTO(3, 166, NpcTalkReqEx, (str<256>,func))
PROTO(3, 167, NpcTalkAckEx, (u16,width)(u16,height)(u16,talk_len)(bytes,talk,talk_len)(i8,comp))
PROTO(3, 196, InputDlgReq, (u32,dlg_id)(u32,timeout)(u32,param_len)(u32,str_len)(chars,str,str_len))
PROTO(3, 197, InputDlgAck, (u32,dlg_id)(u32,str_len)(chars,str,str_len))
PROTO(3, 198, MsgDlgReq, (u32,dlg_id)(u32,timeout)(u32,str_len)(chars,str,str_len))
PROTO(3, 199, MsgDlgAck, (u32,dlg_id)(u8,key))
PROTO(3, 200, WebDlgNtf, (str<256>,title)(str<256>,parm)(u32,url_len)(chars,url,url_len))
PROTO(3, 208, WebPageNtf, (u16,url_len)(chars,url,url_len))
PROTO(3, 209, CustomNtf, (u8,type)(KEY_VALUE_PAIR,info))
PROTO(3, 210, CustomBroadcast, (u64,player_guid)(u8,type)(KEY_VALUE_PAIR,info))
PROTO(3, 215, RunClientScriptNtf, (str<256>,lua_name)(str<256>,lua_func)(str<256>,lua_params))
PROTO(3, 248, GloryFinishNtf, (GLORY_STATE,status))
PROTO(3, 249, GloryStateQuery, )
PROTO(3, 250, GloryStateAck, (u16,count)(GLORY_STATE,glories,count))
PROTO(3, 251, GloryAwardGet, (u16,id))
PROTO(3, 265, AutoSetOptNtf, (u8,is_auto_fight)(u8,is_auto_pick)(u32,auto_time))
PROTO(3, 266, AutoRunBeginNtf, (bytes,opt,256))
PROTO(3, 267, AutoRunEndNtf, )
PROTO(3, 290, NpcSelect2, (u64,npc_guid)(u64,check))
PROTO(3, 291, NpcTalkReq2, (u64,npc_guid)(str<256>,func)(u64,check))
PROTO(3, 304, NpcTalkReq3, (u64,npc_guid)(str<256>,func)(bytes,check,32))
PROTO(3, 305, NpcTalkAck3, (u16,width)(u16,height)(u64,npc_guid)(u16,talk_len)(chars,talk,talk_len)
      (u16,quest_state_num)(QUEST_STATE_INFO,quest_states,quest_state_num)(i8,comp)(bytes,check,32))
PROTO(3, 313, NpcTalkReqEx3, (str<256>,func)(bytes,check,32))
PROTO(3, 314, NpcTalkAckEx3, (u16,width)(u16,height)(u16,talk_len)(bytes,talk,talk_len)(i8,comp)(bytes,check,32))
PROTO(7, 10, CenterMsgNtf, (u8,foreground)(u8,background)(str<512>,msg))
PROTO(7, 11, BottomMsgNtf, (u8,foreground)(u8,background)(str<512>,msg))
PROTO(7, 12, PopDlgMsgNtf, (str<512>,msg))
PROTO(7, 23, BoardMsgNtf, (str<256>,title)(str<512>,msg)(u32,timeout))
PROTO(7, 31, ScrollMsgNtf, (u8,foreground)(u8,background)(str<256>,msg)(u8,speed)(u32,count))

// clang-format on
} // namespace protocol
