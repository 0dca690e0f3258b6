// Quests.
#pragma once

#include "game/protocol/message.h"

namespace protocol {
// clang-format off

RECORD(QUEST_HUNTING_INFO, (u16,id)(u16,count)(u16,required))
RECORD(QUEST_HUNTLEVEL_INFO, (u16,min_num)(u16,max_num)(u16,count)(u16,required))
RECORD(QUEST_ITEM_INFO, (u16,id)(u16,count)(u16,required))
RECORD(QUEST_NPC_INFO, (u16,id)(u16,count))
RECORD(QUEST_STATE_ITEM, (str<256>,title)(u16,template_id)(u8,state))
RECORD(QUEST_STATE_INFO, (u16,num)(QUEST_STATE_ITEM,item,num))

PROTO(3, 168, QuestAccept, (u16,quest_id))
PROTO(3, 169, QuestAddNtf, (u16,quest_id)(str<256>,quest_name)(u8,quest_type)(u16,group_huntings_len)
      (QUEST_HUNTING_INFO,group_huntings,group_huntings_len)(u16,huntings_len)
      (QUEST_HUNTING_INFO,huntings,huntings_len)(u16,huntlevels_len)(QUEST_HUNTLEVEL_INFO,huntlevels,huntlevels_len)
      (u16,group_items_len)(QUEST_ITEM_INFO,group_items,group_items_len)(u16,collect_items_len)
      (QUEST_ITEM_INFO,collect_items,collect_items_len)(u16,apply_items_len)
      (QUEST_ITEM_INFO,apply_items,apply_items_len)(u16,npcs_len)(QUEST_NPC_INFO,npcs,npcs_len)(u8,track_enabled)
      (u32,life)(str<256>,progressing)(str<256>,accomplishing))
PROTO(3, 170, QuestAccomplish, (u16,quest_id)(u16,select_index))
PROTO(3, 171, QuestUpdateNtf, (u16,quest_id)(i32,data_type)(i32,id)(i32,value))
PROTO(3, 172, QuestTrackChange, (u16,quest_id)(u8,track_enabled))
PROTO(3, 173, QuestTrackChangeNtf, (u16,quest_id)(u8,track_enabled))
PROTO(3, 174, QuestReadyNtf, (u16,quest_id))
PROTO(3, 175, QuestCompleteNtf, (u16,quest_id))
PROTO(3, 176, QuestDrop, (u16,quest_id))
PROTO(3, 177, QuestDropNtf, (u16,quest_id))
PROTO(3, 178, QuestQueryCanAccept, )
PROTO(3, 179, QuestQueryCanAcceptNtf, (u16,num)(u16,quests,num))
PROTO(3, 244, QuestStateReq, (u64,npc_guid))
PROTO(3, 245, QuestStateNtf, (u64,npc_guid)(QUEST_STATE_INFO,info))
PROTO(3, 246, QuestQueryReq, (u16,quest_id)(u8,use_context))
PROTO(3, 247, QuestQueryNtf, (u16,quest_id)(u8,result_type)(str<256>,quest_name)(u32,life))
PROTO(3, 253, QuestNpcStateNtf, (u16,npc_id)(u8,state))
PROTO(3, 278, QuestAcceptEx, (u16,quest_id)(u64,npc_guid))
PROTO(3, 279, QuestAccomplishEx, (u16,quest_id)(u16,select_index)(u64,npc_guid))
PROTO(3, 405, QuestAddNtf2, (u16,quest_id)(str<256>,quest_name)(u8,quest_type)(u16,group_huntings_len)
      (QUEST_HUNTING_INFO,group_huntings,group_huntings_len)(u16,huntings_len)
      (QUEST_HUNTING_INFO,huntings,huntings_len)(u16,huntlevels_len)(QUEST_HUNTLEVEL_INFO,huntlevels,huntlevels_len)
      (u16,group_items_len)(QUEST_ITEM_INFO,group_items,group_items_len)(u16,collect_items_len)
      (QUEST_ITEM_INFO,collect_items,collect_items_len)(u16,apply_items_len)
      (QUEST_ITEM_INFO,apply_items,apply_items_len)(u16,npcs_len)(QUEST_NPC_INFO,npcs,npcs_len)(u8,track_enabled)
      (u32,life)(str<256>,progressing)(str<256>,accomplishing))
PROTO(3, 427, QuestInProgressNtf, (u16,quest_id))

// clang-format on
} // namespace protocol
