// What replaces the look of a role: transformations, fashion and hair styles.
#pragma once

#include "game/util/tables/table_row.h"

// A model of 0 keeps the role's own where the column beside it says "show". Sizes are percent.

// clang-format off
TABLE_ROW(AvatarDB,
    (u32,ID)(u8,AvatarType)(u8,ModelShow)(u32,ModelID)(text,Name)(u8,HpShow)(u8,ModifyHead)(u32,Head)
    (u8,NameShow)(u8,ModifyName)(u8,VIPShow)(u8,GuildShow)(u8,SpouseShow)(u8,MasterApprenticeShow)(u8,TitleShow)
    (u8,HairShow)(u32,HairID)(u8,ShadowShow)(u32,ShadowID)(u8,WingShow)(u32,WingID)(u8,WeaponsShow)
    (u32,WeaponsID)(u8,WeaponType)(u8,RightClikMenuShow)(u32,ChangeLevel)(u16,Bodysize)(text,Remarks)(text,Type)
    (u8,ShieldShow)(u32,ShieldID)(u8,BuffTitleShow)(u8,Transparency)(u32,FootStepID)(text,StandSound)
    (text,AttackSound)(text,DamageSound)(text,DieSound)(u32,NameVerticalOffset)(u32,HPVerticalOffset)
    (u8,IsHideInMap)(u8,CanTalk)(u8,CustomNameShow))

TABLE_ROW(FashionDB,
    (u32,Id)(u32,ClothModelID)(u32,WeapModelID)(u32,HairModelID)(u32,WingModelID)(u32,ShadowID)
    (u32,ClothBigIcon)(u32,WeapBigIcon)(u32,HairBigIcon)(u32,WingBigIcon)(u8,ClothShow)(u8,HairShow)
    (u8,WeaponsShow)(u8,WingShow)(u8,BigIconHairShow)(u8,BigIconWeaponsShow)(u8,BigIconWingShow)(u8,MotionShow)
    (u8,UseXPAction)(i16,WeapOffX)(i16,WeapOffY)(i16,HairOffX)(i16,HairOffY)(i16,WingOffX)(i16,WingOffY)
    (u32,SheildID)(u8,SheildShow)(u32,SheildBigIcon)(u8,BigIconSheildShow)(i16,SheildOffX)(i16,SheildOffY)
    (u32,HatID)(u8,HatShow)(u32,HatBigIcon)(u8,BigIconHatShow)(i16,HatOffX)(i16,HatOffY))

TABLE_ROW(HairDB,
    (text,Name)(u32,Avatar)(u8,Sex))
// clang-format on

class AvatarDBMgr : public KeyedTable<&AvatarDB::ID> {
public:
    static AvatarDBMgr& Instance();
    AvatarDBMgr();
};

class FashionDBMgr : public KeyedTable<&FashionDB::Id> {
public:
    static FashionDBMgr& Instance();
    FashionDBMgr();
};

class HairDBMgr : public KeyedTable<&HairDB::Name> {
public:
    static HairDBMgr& Instance();
    HairDBMgr();
};
