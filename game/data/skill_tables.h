// Skills, the states that they leave on roles, attacks of two, and the names of attributes.
#pragma once

#include "game/util/tables/table_row.h"

#include "game/base/value.h"

// SkillDB::Type
enum skill_type : uint8_t {
    skill_type_null,
    skill_type_fight,
    skill_type_passive,
    skill_type_restore,
    skill_type_life,
    skill_type_teleport,
    skill_type_joint,
    skill_type_relive = 8,
    skill_type_special,
    skill_type_combo
};
enum damage_type : uint8_t { damage_type_null, damage_type_phy, damage_type_mag, damage_type_curse, damage_type_max };
// SkillDB::NormalAttackType: the switch that a toggle skill flips.
enum normal_attack_type : uint8_t {
    normal_attack_null,
    normal_attack_liehuo,
    normal_attack_gongsha,
    normal_attack_cisha,
    normal_attack_banyue,
    normal_attack_self,
    normal_attack_max
};
// SkillDB::Shape
enum shape_type : uint8_t {
    shape_type_null,
    shape_type_line,
    shape_type_rect,
    shape_type_fan,
    shape_type_fan_ex,
    shape_type_script,
    shape_type_front_rect,
    shape_type_fan_ex_dir_priority,
    shape_type_max
};
enum juju_type : uint8_t { juju_null, juju_juju, juju_poison, juju_max };

// Times are milliseconds, distances tiles. Linkage is the family that all levels of a skill share. SkillOnGrid and
// BeforeCaging change while the game runs: the skill lock of the battle settings writes them.

// clang-format off
TABLE_ROW(SkillDB,
    (u16,Id)(text,Name)(text,KeyName)(u8,Type)(u8,Job)(flag,CommonAttack)(flag,NeedInstance)(u8,DamageType)
    (flag,Process)(flag,Fly)(u8,FlyType)(u32,FlySpeed)(u32,FixedFlyTime)(u8,FlyFindTarget)(flag,Block)
    (flag,Switch)(flag,NormalAttack)(u8,NormalAttackType)(u32,FireTime)(flag,Channel)(u16,ChannelItem)
    (flag,ChannelFire)(u32,Interval)(u32,TimeLimit)(i32,TimeCoff)(u32,MaxTime)(u16,Proficiency)(u16,Linkage)
    (u32,Level)(u16,NextLevel)(u16,RoleLevel)(u8,NeedWeapon)(u8,CDType)(u32,CD)(u16,Chain)(u32,ChainCD,hidden)
    (u8,UseAttackSpeed)(flag,NeedTarget)(flag,NeedTargetClient)(u8,Shape)(u16,ShapeParam1)(u16,ShapeParam2)
    (text,ExtParam1)(u16,MaxTarget)(u16,MaxCastDistance)(u16,MinCastDistance)(u32,Ready)(u8,Auto)(u16,CostAtt1)
    (i64,CostAttValue1)(u16,CostAtt2)(i64,CostAttValue2)(u16,CostAtt3)(i64,CostAttValue3)(u16,ItemSlot)
    (u8,JuJuType)(u16,ItemId)(u16,ItemAmount)(u16,ItemUseCount)(flag,Catch)(u8,CatchNum)(flag,SummonNew)
    (u16,SummonId)(flag,PctKill)(u8,HPPctKill)(u8,HPPctKillRate)(u16,PassiveAtt1)(i64,PassiveAttValue1)
    (u16,PassiveAtt2)(i64,PassiveAttValue2)(u16,PassiveAtt3)(i64,PassiveAttValue3)(u8,DamagePriority)
    (u8,RestorePriority)(u8,Collide)(u8,BeatGrid)(u8,Hatred)(i16,FixedHatred)(i64,Icon)(u8,Site)(text,Tips)
    (u32,SkillId)(u32,BegEffectID)(u32,ProEffectID)(u32,BruiseEffectID)(u32,EndEffectID)(text,BegSoundID)
    (text,ProSoundID)(text,EndSoundID)(u8,Rate)(u8,GroupRate)(u8,BuffRate)(u8,SelfBuffRate)(u16,BuffId)
    (u16,SelfBuffId)(u16,CollideBuffId)(u16,CollideTargetBuffId)(u8,RestoreType)(i64,HPRestore)
    (i32,HPRestorePct)(i64,MPRestore)(i32,MPRestorePct)(i64,A)(i64,B)(i64,C)(i64,D)(i32,E)(i32,DamageCoff)
    (i32,IgnoreDefPct)(u32,DamageValue)(i32,RestoreCoff)(i64,RestoreValue)(flag,Target_Place)(flag,BeforeCaging)
    (flag,Relive)(u8,TeleportType)(u16,TeleportRadiusX)(u16,TeleportRadiusY)(flag,TriggerStealth)
    (flag,IgnorePlayer)(u8,TriggerGroup)(u8,Group)(u8,GroupPriority)(flag,Inner)(flag,Initiative)(flag,DigMeat)
    (flag,SelfRelease)(flag,IgnoreHit)(u32,StiffCD)(u32,ClientStiffCD)(flag,IgnoreServant)(flag,MouseTurn)
    (flag,FootPlace)(flag,Direction)(flag,SeverDelay)(flag,ClientAction)(flag,SkillOnGrid)(flag,PlayerTarget)
    (flag,Mining)(flag,FlyTrack)(u16,MonsterDamageId)(i32,FlyErrorRange)(u8,OnRidingCanUse,hidden)
    (u8,HeroOrMasterPanel,hidden)(i32,ClientCD,hidden)(u8,UseTwoStage,hidden)(u16,ShiftSpeed,hidden)
    (u16,ShiftDistance,hidden)(u8,NullAction,hidden)(u8,CostType,hidden)(u8,StoreSkillPriority,hidden)
    (u8,IsNewStoreSkill,hidden)(u8,IgnoreCanNotUseSkill,hidden)(i32,OnActorSkillId,hidden))

TABLE_ROW(BuffDB,
    (u16,Id)(text,Name)(text,KeyName)(u8,Group)(u32,Interval)(u32,TimeLimit)(u8,UseAbsTime)(i32,TimeCoff)
    (u8,Stack)(i64,Att1Coff)(u16,Att1)(i64,AttValue1)(u16,Att2)(i64,AttValue2)(u16,Att3)(i64,AttValue3)
    (u16,Att4)(i64,AttValue4)(u16,Att5)(i64,AttValue5)(u16,Att6)(i64,AttValue6)(u16,Att7)(i64,AttValue7)
    (u16,Att8)(i64,AttValue8)(u16,Att9)(i64,AttValue9)(u16,Att10)(i64,AttValue10)(u16,Att11)(i64,AttValue11)
    (u16,Att12)(i64,AttValue12)(u16,Att13)(i64,AttValue13)(u16,Att14)(i64,AttValue14)(u16,Att15)(i64,AttValue15)
    (u16,Att16)(i64,AttValue16)(u16,Att17)(i64,AttValue17)(u16,Att18)(i64,AttValue18)(u16,Att19)(i64,AttValue19)
    (u16,Att20)(i64,AttValue20)(u16,Att21)(i64,AttValue21)(u16,Att22)(i64,AttValue22)(u16,Att23)(i64,AttValue23)
    (u16,Att24)(i64,AttValue24)(u16,Att25)(i64,AttValue25)(flag,ClientShow)(u32,Icon)(flag,OfflineSave)
    (u8,DieAutoDel)(flag,CanCancel)(text,Tips)(u32,MagicEffect)(u32,DisappearEffect)(flag,HasImmShield)
    (flag,HasManaShield)(u16,ImmShield)(flag,IsStealth)(u8,DisappearStealth,hidden)(u8,ChangeColor)
    (flag,CanLockMonster)(flag,CanTimeStack)(flag,CanEffectStack)(flag,HpFullAutoCancel)(flag,MpFullAutoCancel)
    (flag,JumpMapSave)(u16,Avatar)(u32,Prompt)(u8,OnRidingCanUse,hidden)(u32,TimeLimitMax,hidden)
    (u8,OtherHide,hidden)(text,BuffAddScript,hidden)(text,BuffDestroyScript,hidden)(u8,Type,hidden)
    (u8,AvatarType,hidden)(u32,NameColor,hidden)(u8,BuffUseMsTime))

TABLE_ROW(JoinHitData,
    (i32,ID,strict)(text,Name)(i32,ActorSkillID,strict)(i32,HelperSkillID,strict)(i32,ActorDelayTick,strict)(i32,HelperDelayTick,strict)
    (i32,ActorStiffTick,strict)(i32,HelperStiffTick,strict)(i32,HelperAttacToActor,strict))

TABLE_ROW(AttDB,
    (u16,Id)(text,Name)(text,ChinaName)(text,KeyName))
// clang-format on

// The column that scripts know by that number; nothing for an unknown one.
Value SKILL_PROP_VALUE_SWITCH(int number, const SkillDB& row);
Value BUFF_PROP_VALUE_SWITCH(int number, const BuffDB& row);
Value ATT_PROP_VALUE_SWITCH(int number, const AttDB& row);

class SkillDBMgr : public NamedTable<&SkillDB::Id> {
public:
    static SkillDBMgr& Instance();
    SkillDBMgr();
};

class BuffDBMgr : public NamedTable<&BuffDB::Id> {
public:
    static BuffDBMgr& Instance();
    BuffDBMgr();
};

struct EffectDB {
    uint16_t Id = 0;
    static const RecordType& Layout();
};
class EffectDBMgr : public KeyedTable<&EffectDB::Id> {
public:
    static EffectDBMgr& Instance();
    EffectDBMgr();
};

// What a player and his hero cast when they attack together.
class JoinHitTable : public KeyedTable<&JoinHitData::ID> {
public:
    static JoinHitTable& Instance();
    JoinHitTable();
    std::string RealType() const override { return "Type"; }
};

class AttDBMgr : public KeyedTable<&AttDB::Id> {
public:
    static AttDBMgr& Instance();
    AttDBMgr();
};
