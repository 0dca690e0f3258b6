// Skills, buffs, the quick bar and shortcuts.
#pragma once

#include "game/protocol/appearance_messages.h"
#include "game/protocol/message.h"

namespace protocol {
// clang-format off

RECORD(SKILL_INFO, (u16,id)(u8,active)(u16,proficiency)(i32,cd))
RECORD(SKILL_INFO2, (u16,id)(u8,active)(u32,proficiency)(i32,cd))
RECORD(QUICK_BAR_INFO, (u8,type)(u8,slot)(u16,id)(u64,guid))

PROTO(3, 63, SkillAddReq, (u16,id))
PROTO(3, 64, SkillAddAck, (u16,num)(SKILL_INFO,info,num))
PROTO(3, 65, SkillDestroyReq, (u16,id))
PROTO(3, 66, SkillDestroyAck, (u16,id))
PROTO(3, 67, SkillSwitch, (u16,id)(u8,active))
PROTO(3, 68, SkillSwitchAck, (u16,id)(u8,active))
PROTO(3, 69, SkillProficiencyNtf, (u16,id)(u16,proficiency))
PROTO(3, 70, BuffAddAck, (u64,role_guid)(u16,num)(BUFF_INFO,info,num))
PROTO(3, 71, BuffDestroyReq, (u16,id))
PROTO(3, 72, BuffDestroyAck, (u64,role_guid)(u16,id))
PROTO(3, 73, BuffUpdateNtf, (u64,role_guid)(BUFF_INFO,info))
PROTO(3, 135, QuickBarSet, (u8,type)(u8,slot)(u16,id)(u64,guid))
PROTO(3, 136, QuickBarSetNtf, (u16,num)(QUICK_BAR_INFO,info,num))
PROTO(3, 137, QuickBarRemove, (u8,slot))
PROTO(3, 138, QuickBarRemoveNtf, (u8,slot))
PROTO(3, 139, QuickBarMove, (u8,src_slot)(u8,dst_slot))
PROTO(3, 140, ShortcutSet, (u16,info,16))
PROTO(3, 141, ShortcutNtf, (u16,info,16))
PROTO(3, 402, SkillCDChangedNtf, (u16,skill_id)(u32,new_cd))
PROTO(3, 406, SkillCDPermenantChangedNtf, (u16,skill_id)(u32,new_cd))
PROTO(3, 411, SkillProficiencyNtf2, (u16,id)(u32,proficiency))
PROTO(3, 412, SkillAddAck2, (u16,num)(SKILL_INFO2,info,num))

// clang-format on
} // namespace protocol
