// What players, heroes and companions have at each level. The second key is the job, or a companion's level.
#pragma once

#include "game/util/tables/table_row.h"

// clang-format off
TABLE_ROW(RoleDB,
    (u32,Level)(u8,Job)(u64,UpgradeExp)(u32,HP)(u32,MP)(u16,Weight)(u16,EquipWeight)(u16,Brawn)(u32,MaxPhyDef)
    (u32,MinPhyDef)(u32,MaxMagDef)(u32,MinMagDef)(u32,MaxPhyAtk)(u32,MinPhyAtk)(u32,MaxMagAtk)(u32,MinMagAtk)
    (u32,MaxTaoAtk)(u32,MinTaoAtk)(u32,Hit)(u32,Miss)(u8,LC)(u8,Burst)(i64,Poison)(i64,HPRec)(i64,MPRec)
    (u16,MoveSpeed))

TABLE_ROW(HeroDB,
    (u32,Level)(u8,Job)(u64,UpgradeExp)(u32,HP)(u32,MP)(u16,Weight)(u16,EquipWeight)(u16,Brawn)(u32,MaxPhyDef)
    (u32,MinPhyDef)(u32,MaxMagDef)(u32,MinMagDef)(u32,MaxPhyAtk)(u32,MinPhyAtk)(u32,MaxMagAtk)(u32,MinMagAtk)
    (u32,MaxTaoAtk)(u32,MinTaoAtk)(u32,Hit)(u32,Miss)(u8,LC)(u8,Burst)(i64,Poison)(i64,HPRec)(i64,MPRec))

TABLE_ROW(InnerForceDB,
    (u32,Level)(u8,Job)(u64,UpgradeExp)(u32,InnerForceValue)(u32,InnerForceRec)(u32,Interval)(u16,DeratePct))

TABLE_ROW(ServantDB,
    (text,KeyName)(u16,Level))
// clang-format on

class RoleDBMgr : public TwoKeyTable<&RoleDB::Level, &RoleDB::Job> {
public:
    static RoleDBMgr& Instance();
    RoleDBMgr();
};

class HeroDBMgr : public TwoKeyTable<&HeroDB::Level, &HeroDB::Job> {
public:
    static HeroDBMgr& Instance();
    HeroDBMgr();
};

class InnerForceDBMgr : public TwoKeyTable<&InnerForceDB::Level, &InnerForceDB::Job> {
public:
    static InnerForceDBMgr& Instance();
    InnerForceDBMgr();
};

class ServantDBMgr : public TwoKeyTable<&ServantDB::KeyName, &ServantDB::Level> {
public:
    static ServantDBMgr& Instance();
    ServantDBMgr();
};
