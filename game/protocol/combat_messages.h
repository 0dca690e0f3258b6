// Spells, hits, shields and deaths.
#pragma once

#include "game/protocol/message.h"

namespace protocol {
// clang-format off

PROTO(3, 23, ObjDieNtf, (u64,die_guid)(u64,kill_guid)(str<48>,kill_name))
PROTO(3, 74, SpellTargetReadyNtf, (u64,actor)(u16,id)(u64,target))
PROTO(3, 75, SpellGridReadyNtf, (u64,actor)(u16,id)(u16,target_x)(u16,target_y))
PROTO(3, 76, SpellTarget, (u16,id)(u64,target)(u16,idx))
PROTO(3, 77, SpellGrid, (u16,id)(u16,target_x)(u16,target_y)(u16,idx)(u64,ref_target))
PROTO(3, 78, SpellAck, (u16,id)(i32,ecode)(str<256>,detail)(u16,idx))
PROTO(3, 79, SpellNtf, (u64,actor)(u16,id)(u16,target_x)(u16,target_y)(u16,num)(u64,targets,num))
PROTO(3, 80, AttrShowNtf, (u64,actor)(u16,skill_id)(u64,target)(u8,type)(i32,actor_hp_ref)(i32,target_hp_ref)
      (i32,target_hp))
PROTO(3, 81, MissNtf, (u64,actor)(u64,target)(u16,skill_id)(u8,type))
PROTO(3, 82, SpellDelayLostNtf, (u64,actor)(u16,skill_id)(u16,target_x)(u16,target_y))
PROTO(3, 83, SpellDelayHitNtf, (u64,actor)(u16,skill_id)(u16,num)(u64,targets,num))
PROTO(3, 115, AtkModeReq, (u8,atk_mode))
PROTO(3, 191, AttrShowExNtf, (u16,skill_id)(u64,target))
PROTO(3, 272, SpellTargetEx, (u16,id)(u64,target)(u16,idx)(u32,tick))
PROTO(3, 273, SpellGridEx, (u16,id)(u16,target_x)(u16,target_y)(u16,idx)(u64,ref_target)(u32,tick))
PROTO(3, 276, JointHitNtf, (u64,actor)(u64,helper)(u16,id)(u16,target_x)(u16,target_y)(u16,num)(u64,targets,num))
PROTO(3, 277, JointHit, (u16,id)(u64,hero)(u64,target))
PROTO(3, 281, ShieldActiveNtf, (u64,role_guid))
PROTO(3, 282, ShieldRemoveNtf, (u64,role_guid))
PROTO(3, 288, SpellTarget2, (u16,id)(u64,target)(u16,idx)(u32,tick)(u64,check))
PROTO(3, 289, SpellGrid2, (u16,id)(u16,target_x)(u16,target_y)(u16,idx)(u64,ref_target)(u32,tick)(u64,check))
PROTO(3, 306, AttrShowNtfEx, (u64,actor)(u16,skill_id)(u64,target)(u8,type)(i32,actor_hp_ref)(i32,target_hp_ref)
      (i32,target_hp)(i32,actor_mp_ref)(i32,target_mp_ref))
PROTO(3, 354, AttrShowNtf2, (u64,actor)(u16,skill_id)(u64,target)(u8,type)(i32,actor_hp_ref)(i32,target_hp_ref)
      (i32,target_hp)(i32,target_mp)(u8,reserve_size)(i32,reserve,reserve_size))
PROTO(3, 355, AttrShowNtfEx2, (u64,actor)(u16,skill_id)(u64,target)(u8,type)(i32,actor_hp_ref)(i32,target_hp_ref)
      (i32,target_hp)(i32,target_mp)(i32,actor_mp_ref)(i32,target_mp_ref)(u8,reserve_size)(i32,reserve,reserve_size))
PROTO(3, 438, SpellFireNtf, (u16,linkage)(u16,type)(str<256>,data))
PROTO(3, 460, AttrShowNtfEx64, (u64,actor)(u16,skill_id)(u64,target)(u8,type)(i64,actor_hp_ref)(i64,target_hp_ref)
      (i64,target_hp)(i64,target_mp)(i64,actor_mp_ref)(i64,target_mp_ref)(u8,reserve_size)(i32,reserve,reserve_size))
PROTO(3, 461, AttrShowNtf64, (u64,actor)(u16,skill_id)(u64,target)(u8,type)(i64,actor_hp_ref)(i64,target_hp_ref)
      (i64,target_hp)(i64,target_mp)(u8,reserve_size)(i32,reserve,reserve_size))
PROTO(3, 482, SkillCollideInterrupt, (u64,guid)(u64,data))

// clang-format on
} // namespace protocol
