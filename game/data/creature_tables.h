// Monsters and people: what they look and sound like, and where they stand.
#pragma once

#include "game/util/tables/table_row.h"

// Models are model ids, offsets pixels, sizes percent. Of sounds "0" is none.

// clang-format off
TABLE_ROW(MonsterDB,
    (u16,Id)(text,Name)(text,KeyName)(u8,Type)(u16,Model)(u32,Head)(u8,Race)(u32,Level)(i64,HP)(i64,MP)
    (i64,MaxPhyDef)(i64,MinPhyDef)(i64,MaxMagDef)(i64,MinMagDef)(i64,MaxPhyAtk)(i64,MinPhyAtk)(i64,MaxMagAtk)
    (i64,MinMagAtk)(u32,Hit)(u32,Miss)(u8,LC)(u16,Burst)(u32,EA1)(u32,EA2)(u32,EA3)(u32,EA4)(u32,EA5)(u32,ED1)
    (u32,ED2)(u32,ED3)(u32,ED4)(u32,ED5)(u8,Poison)(u32,HPRec)(u8,MPRec)(u32,Interval)(u8,AtkType)(u8,FigType)
    (u8,InvDetect)(u16,VieRange)(u16,TraRange)(u16,MovRange)(u32,MovTime)(u32,AttackSpeed)(u32,AttackReady)
    (u32,MoveSpeed)(u32,MoveReady)(u8,Step)(u32,StepWait)(u16,Back)(u16,EscapeStep)(u16,EscapeRate)(text,Script)
    (u8,Catch)(u8,CanAtk)(u8,Transparency)(u8,BodySize)(u32,TimeReborn)(u16,RefreshMagic)(u16,Magic)
    (u16,DieMagic)(u32,CorpseTime)(text,StandSound)(text,AttackSound)(text,DamageSound)(text,DieSound)
    (u8,CanTalk)(u16,ShowIcon)(u8,Direction)(i32,NameVerticalOffset)(i32,HPVerticalOffset)(u16,ShadowImage)
    (u16,WeaponImage)(u16,WingImage)(u16,HelmetImage)(u8,ShowBeAttackedAction)(u8,IsMirror)
    (u8,ShowNameWhenNoFocused)(u32,NameColor)(u8,Volume)(u8,Announce)(i8,XDrawOffset)(i8,YDrawOffset)
    (u8,ActionTypeInMotion)(i16,TitleOffset)(i32,NameHorizontalOffset)(i32,HPHorizontalOffset)
    (i64,MultiHPSingleValue)(u8,ShowHP)(u8,RandPlayStandSoundInMoving))

TABLE_ROW(MonsInfoDB,
    (text,map_name)(text,KeyName)(u32,image)(u32,x)(u32,y)(text,Tips))

TABLE_ROW(NpcDB,
    (u16,Id)(text,Name)(text,Subname)(text,KeyName)(u32,Show)(u32,PicId)(u16,Model)(u32,Speak)(u16,Path)
    (u8,Icontype)(u8,HasRandomAction)(u32,HalfBody)(u8,FixDirection)(i32,NameVerticalOffset)(u32,NameImage)
    (u32,NameColor)(u8,BodySize)(i8,XDrawOffset)(i8,YDrawOffset)(i32,NameVerticalOffsetMObile)
    (text,MobileNPCName)(i32,NameHorizontalOffset)(u32,WeaponImage)(u32,WingImage)(u32,HelmetImage)
    (text,NameShowOnLittleMap))

TABLE_ROW(NpcGenDB,
    (u16,x)(u16,y)(text,KeyName)(text,map_name)(u16,direction)(u16,r)(u8,AddToMap)(u32,color)(u8,NameNotToMap))
// clang-format on

class MonsterDBMgr : public NamedTable<&MonsterDB::Id> {
public:
    static MonsterDBMgr& Instance();
    MonsterDBMgr();
};

// Pictures of monsters on the big map.
class MonsInfoConfig : public GroupedTable<MonsInfoDB, &MonsInfoDB::KeyName> {
public:
    static MonsInfoConfig& Instance();
    MonsInfoConfig();
    // The last one of that name.
    MonsInfoDB* GetByKeyName(std::string_view keyName) const;
};

class NpcDBMgr : public NamedTable<&NpcDB::Id> {
public:
    static NpcDBMgr& Instance();
    NpcDBMgr();
};

// Where people stand.
class NpcGenDBMgr : public GroupedTable<NpcGenDB, &NpcGenDB::KeyName> {
public:
    static NpcGenDBMgr& Instance();
    NpcGenDBMgr();
    // The last one of that name.
    NpcGenDB* GetByKeyName(std::string_view keyName) const;
};
