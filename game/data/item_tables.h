// Items, what they give together, and what is sold. Bags, shops, roles and scripts read them.
#pragma once

#include "game/util/tables/table_row.h"

#include "game/base/value.h"

// ItemDB::Type
enum item_type : uint8_t {
    item_type_null,
    item_type_equip,
    item_type_consumable,
    item_type_finite,
    item_type_material,
    item_type_sundries,
    item_type_bag,
    item_type_warehouse_adv,
    item_type_gold,
    item_type_bundle,
    item_type_skill,
    item_type_script,
    item_type_max
};

// ItemDB::SubType of equipment: where it is worn.
enum equip_type : uint8_t {
    equip_nullptr,
    equip_weapon,
    equip_helmet,
    equip_wrist,
    equip_armor,
    equip_juju,
    equip_shoes,
    equip_shoulder,
    equip_necklace,
    equip_ring,
    equip_medal,
    equip_gem,
    equip_wings,
    equip_amulet,
    equip_mount,
    equip_shield,
    equip_fashion,
    equip_hat,
    equip_gloves,
    equip_jewelry,
    equip_glasses,
    equip_bracelet,
    equip_mask,
    equip_kneelet,
    equip_chestplate,
    equip_cloak,
    equip_earrings,
    equip_headwear,
    equip_legguard,
    equip_jade,
    equip_instrument,
    equip_hangings,
    equip_fashion_weapon,
    equip_reserved_1,
    equip_reserved_9 = equip_reserved_1 + 8,
    equip_custom_0,
    equip_custom_19 = equip_custom_0 + 19,
    equip_max
};

// Icons are picture ids, avatars are model ids, sounds are file names with "0" for none. ModelScale is in percent, and
// 0 counts as 100.

// clang-format off
TABLE_ROW(ItemDB,
    (u16,Id)(text,Name)(text,KeyName)(u8,Type)(u8,SubType)(u8,WeaponType)(u8,JuJuType)(u16,LogicType)
    (u16,LogicSubType)(u32,LS2)(u8,ShopType)(flag,SaveLog)(text,Color)(u32,Quality)(i64,BigIcon)(i64,TipsIcon)
    (i64,Icon)(i64,DropIcon)(u32,AvatarMan)(u32,AvatarWomen)(u32,WingAvatarMan)(u32,WingAvatarWomen)
    (u32,ShadowAvatarMan)(u32,ShadowAvatarWomen)(text,Brief)(text,Desc)(text,NaQiSound)(text,FangXiaSound)
    (text,ShiYongSound)(text,DiaoLuoSound)(text,CutSound)(text,HitSound)(u32,SelfWeight)(i32,Durability)
    (flag,DurZeroAutoDel)(u16,Stack)(u8,BindType)(flag,Tradable)(u32,SpeDrop)(u8,TipDrop)(u8,TipSell)
    (flag,Confirmation)(u16,UseCount)(flag,UseZeroAutoDel)(u16,Level)(u8,Job)(u8,Gender)(i64,PhyLimit)(i64,MagLimit)
    (i64,TaoLimit)(u16,Effect)(flag,Dropable)(flag,Storable)(flag,Repairable)(flag,Sellable)(flag,CanAuction)
    (flag,CanPurchase)(flag,CanShortcut)(u32,TimeLimit)(u8,UseAbsTime)(flag,TimeUpAutoDel)(u8,Track)(text,Script)
    (u16,Suit)(flag,Identify)(flag,CanUnEquip)(flag,Drillable)(u16,MaxDrill)(flag,CanEnhance)(flag,CanRefine)
    (u32,RefineCostDur)(u8,BagSize)(u8,WarehouseSize)(u16,SkillId)(i64,HP)(i64,MP)(i64,MaxPhyDef)(i64,MinPhyDef)
    (i64,MaxMagDef)(i64,MinMagDef)(i64,MaxPhyAtk)(i64,MinPhyAtk)(i64,MaxMagAtk)(i64,MinMagAtk)(i64,MaxTaoAtk)
    (i64,MinTaoAtk)(i64,EA1)(i64,EA2)(i64,EA3)(i64,EA4)(i64,EA5)(i64,ED1)(i64,ED2)(i64,ED3)(i64,ED4)(i64,ED5)
    (u16,Weight)(u16,EquipWeight)(i32,Brawn)(i32,Hit)(i32,Miss)(i8,MagMiss)(i16,Burst)(i8,LC)(i16,MoveSpeed)
    (i16,AttackSpeed)(i64,Poison)(i64,HPRec)(i64,MPRec)(i8,Intensity)(u16,SuckHp)(u16,SuckHpPct)(u16,SuckMaxHpPct)
    (u16,SuckMp)(u16,SuckMpPct)(u16,SuckMaxMpPct)(u16,RefPhy)(u16,RefPhyPct)(u16,RefMag)(u16,RefMagPct)(u16,ImmMag)
    (u16,ImmMagPct)(u16,ImmPhy)(u16,ImmPhyPct)(u16,IsPhyImm)(u16,IsMagImm)(u32,SellPrice)(u32,BuyPrice)(u8,Bundle)
    (u16,BundleDstId)(u16,BuffId1)(u16,BuffId2)(u16,BuffId3)(u16,BuffId4)(u16,Rate)(u8,GemType)(u32,GemMatch)
    (u16,GemAtt1)(i32,GemAttValue1)(u32,GemWarrior)(u32,GemMage)(u32,GemTao)(u8,GemLevel)(u8,GemSynthesisLevel)
    (u8,GemDigLevel)(u16,SynthesisId)(u8,WhetherShowinHack,hidden)(u8,WhetherPick,hidden)
    (u8,WhetherShowinEarth,hidden)(u8,WhetherAcuraTip,hidden)(u8,User,hidden)(text,ItemIdentifier)
    (u8,DragType,hidden)(u8,BigIconSize,hidden)(u8,AvatarSize,hidden)(u16,FashionId)(u32,SceneEffectId,hidden)
    (u8,ForceShowName,hidden)(u8,ModelScale,100)(u8,ClientShowHair,hidden)(u32,Attr1)(u32,Attr2)(u32,Attr3)
    (u32,Attr4)(u32,Attr5)(u32,Attr6)(u32,Attr7)(u32,Attr8)(u32,Attr9)(u32,Attr10)(i64,Attr1Value)(i64,Attr2Value)
    (i64,Attr3Value)(i64,Attr4Value)(i64,Attr5Value)(i64,Attr6Value)(i64,Attr7Value)(i64,Attr8Value)(i64,Attr9Value)
    (i64,Attr10Value)(u8,UniversalItemForSuit)(u8,JuJuSubType,hidden)(u32,ClothWingMan,hidden)
    (u32,ClothWingWomen,hidden))

TABLE_ROW(ItemRefineDB,
    (u32,Level)(u32,Att1)(u32,AttValue1)(u32,Att2)(u32,AttValue2)(u32,Att3)(u32,AttValue3)(u32,Att4)
    (u32,AttValue4)(u32,Att5)(u32,AttValue5)(u32,Att6)(u32,AttValue6)(u32,Att7)(u32,AttValue7)(u32,Att8)
    (u32,AttValue8)(u32,Att9)(u32,AttValue9)(u32,Att10)(u32,AttValue10)(u32,Icon))

TABLE_ROW(SuitDB,
    (u16,Id)(text,Name)(text,KeyName)(u8,AttSize1)(u16,Att1)(i64,AttValue1)(u8,AttSize2)(u16,Att2)
    (i64,AttValue2)(u8,AttSize3)(u16,Att3)(i64,AttValue3)(u8,AttSize4)(u16,Att4)(i64,AttValue4)(u8,AttSize5)
    (u16,Att5)(i64,AttValue5)(u8,AttSize6)(u16,Att6)(i64,AttValue6)(u8,AttSize7)(u16,Att7)(i64,AttValue7)
    (u8,AttSize8)(u16,Att8)(i64,AttValue8)(u8,AttSize9)(u16,Att9)(i64,AttValue9)(u8,AttSize10)(u16,Att10)
    (i64,AttValue10)(u8,AttSize11)(u16,Att11)(i64,AttValue11)(u8,AttSize12)(u16,Att12)(i64,AttValue12)
    (u8,AttSize13)(u16,Att13)(i64,AttValue13)(u8,AttSize14)(u16,Att14)(i64,AttValue14)(u8,AttSize15)(u16,Att15)
    (i64,AttValue15)(u8,AttSize16)(u16,Att16)(i64,AttValue16)(u8,AttSize17)(u16,Att17)(i64,AttValue17)
    (u8,AttSize18)(u16,Att18)(i64,AttValue18)(u8,AttSize19)(u16,Att19)(i64,AttValue19)(u8,AttSize20)(u16,Att20)
    (i64,AttValue20)(u8,AttSize21)(u16,Att21)(i64,AttValue21)(u8,AttSize22)(u16,Att22)(i64,AttValue22)
    (u8,AttSize23)(u16,Att23)(i64,AttValue23)(u8,AttSize24)(u16,Att24)(i64,AttValue24)(u8,AttSize25)(u16,Att25)
    (i64,AttValue25)(u8,SuitCountType)(u8,NotOverlay))

TABLE_ROW(MallDB,
    (u32,ID)(text,KeyName)(u32,Price)(u32,Discount)(u8,Hot)(u8,Page)(u8,Chart)(text,textDesc)(u32,CmageDescID))

TABLE_ROW(ShopDB,
    (u16,Id)(u32,Icon)(u8,Index)(u16,ItemNum))

TABLE_ROW(VipshopDB,
    (u16,Id)(text,Name)(u32,Icon)(u32,Index)(u8,Level)(text,desc)(u32,Price)(u32,Time))
// clang-format on

// The column that scripts know by that number (ITEM_PROP_ and SUIT_PROP_); nothing for an unknown one.
Value ITEM_PROP_VALUE_SWITCH(int number, const ItemDB& row);
Value SUIT_PROP_VALUE_SWITCH(int number, const SuitDB& row);

class ItemDBMgr : public NamedTable<&ItemDB::Id> {
public:
    static ItemDBMgr& Instance();
    ItemDBMgr();
};

// What the whole equipment gives at its refine level.
class ItemRefineDBMgr : public KeyedTable<&ItemRefineDB::Level> {
public:
    static ItemRefineDBMgr& Instance();
    ItemRefineDBMgr();
};

class SuitDBMgr : public KeyedTable<&SuitDB::Id> {
public:
    static SuitDBMgr& Instance();
    SuitDBMgr();
};

class MallDBMgr : public KeyedTable<&MallDB::ID> {
public:
    static MallDBMgr& Instance();
    MallDBMgr();
    // The last one that was loaded.
    MallDB* GetByKeyName(std::string_view keyName) const;
    void OnItemLoadDone(MallDB& row) override { m_names.Put(row.KeyName, &row); }
    void Clear() override;

private:
    KeyedRows<std::string, MallDB*> m_names;
};

// The goods of NPCs' shops by their place.
class ShopDBMgr : public TwoKeyTable<&ShopDB::Id, &ShopDB::Index> {
public:
    static ShopDBMgr& Instance();
    ShopDBMgr();
    // Of the title; 0 for none.
    uint32_t PictureOf(uint16_t shop) const;
};

class VipshopDBMgr : public KeyedTable<&VipshopDB::Id> {
public:
    static VipshopDBMgr& Instance();
    VipshopDBMgr();
};
