// Chat and mail.
#pragma once

#include "game/protocol/item_records.h"
#include "game/protocol/message.h"

namespace protocol {
// clang-format off

RECORD(CHAT_MSG, (str<256>,role_name)(str<256>,message))
RECORD(MAIL_HEADER_INFO, (u64,mail_id)(u32,send_time)(u32,left_time)(str<48>,sender)(u32,status)(u8,type))
RECORD(MAIL_BODY_INFO, (str<256>,text)(i32,gold)(i32,yuanbao)(u8,count)(ITEM_INFO,items,count))
RECORD(MAIL_BODY_INFO2, (str<256>,text)(i32,gold)(i32,yuanbao)(i32,integral)(u8,count)(ITEM_INFO,items,count))
RECORD(MAIL_BODY_INFO_64, (str<256>,text)(i32,gold)(i32,yuanbao)(i32,integral)(u8,count)(ITEM_INFO_64,items,count))

PROTO(2, 0, EnterCSNtf, (u32,objid))
PROTO(2, 1, PrivateChatNtf, (u8,type)(CHAT_MSG,chat_message))
PROTO(2, 2, RelationChatReq, (u8,type)(str<256>,message))
PROTO(2, 3, RelationChatAck, (u8,type)(CHAT_MSG,chat_message))
PROTO(2, 52, MaillistReq, (u8,type)(u64,mail_id))
PROTO(2, 53, MaillistAck, (i32,num)(MAIL_HEADER_INFO,mails,num))
PROTO(2, 54, MailOpenReq, (u64,id))
PROTO(2, 55, MailOpenAck, (u64,mail_id)(MAIL_BODY_INFO,mail))
PROTO(2, 56, MailAttachmentGetReq, (u64,mail_id)(u8,index))
PROTO(2, 57, MailAttachmentGetAck, (u64,mail_id)(u8,index)(u32,errcode))
PROTO(2, 58, MailDeleteReq, (u64,id))
PROTO(2, 59, MailDeleteAck, (u64,id)(u32,errcode))
PROTO(2, 60, MailSendReq, (str<48>,player_name)(str<256>,text)(u64,item_guid,5)(i32,gold)(i32,yuanbao))
PROTO(2, 61, MailSendAck, (u32,errcode))
PROTO(2, 62, SpeakerMsgReq, (str<256>,msg))
PROTO(2, 63, SpeakerMsgNtf, (str<256>,sender)(str<256>,msg))
PROTO(2, 73, MailOpenAck2, (u64,mail_id)(MAIL_BODY_INFO2,mail))
PROTO(2, 75, Voice2TextAuthReq, )
PROTO(2, 76, Voice2TextAuthAck, (secret<4096>,token))
PROTO(2, 77, MailOpenAck64, (u64,mail_id)(MAIL_BODY_INFO_64,mail))
PROTO(3, 24, ChatReq, (u8,type)(str<256>,sender)(str<256>,text))
PROTO(3, 131, RelationChatNtf, (u8,type)(CHAT_MSG,chat_message))
PROTO(3, 203, SpeakerMsgAck, (u8,ret)(i32,ecode)(str<256>,msg))

// clang-format on
} // namespace protocol
