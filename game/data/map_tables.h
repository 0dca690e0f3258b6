// Maps, the marks on their pictures, their special areas and the ways between them. A map is named everywhere by its
// KeyName. Places are tiles as the servers count them.
#pragma once

#include "game/util/tables/table_row.h"

// MapDB::SkillType and the like are lists with "," between their items.

// clang-format off
TABLE_ROW(MapDB,
    (u16,Id)(text,KeyName)(text,Logic)(u8,MapType)(text,Name)(text,Script)(text,ItemType)(text,ItemId)
    (text,SkillType)(text,SkillId)(u8,Option)(u16,ShowUI)(u16,BackPic)(u16,EnterEffect)(u16,LeftEffect)
    (i64,MiniMap)(u8,CrossHuman)(u8,CrossMonster)(u8,Mask)(text,CustomMiniMap)(u32,MapBg)(u8,ShowBigThumbnail)
    (text,SoundInfo)(i32,SoundLoopCount)(u8,PKeffectsocial)(u8,ForbidShowBigMap)(u8,FightOnHorse)
    (u8,ForbidCloud))

TABLE_ROW(MapiconDB,
    (u32,Id)(text,KeyName)(text,JumpName)(u32,MapX)(u32,MapY)(u32,NameColor)(text,MonsterName)
    (u32,NotKilledImage)(u32,KilledImage))

TABLE_ROW(WorldIconDB,
    (u32,Id)(text,KeyName)(u32,Icon)(text,BtnName)(u32,PosX)(u32,PosY))

TABLE_ROW(RegionInfoDB,
    (text,KeyName)(u32,left)(u32,top)(u32,width)(u32,height)(u32,top2)(u32,left2)(i32,BorderStyle)
    (u32,RenderType)(u8,type)(u32,oval_a)(u32,oval_b))

TABLE_ROW(JumpDB,
    (text,from_map)(u32,from_left)(u32,from_top)(u32,from_width)(u32,from_height)(text,to_map)(u32,to_left)
    (u32,to_top)(u32,to_width)(u32,to_height)(u32,jump_pic)(u32,ShowEffect)(u8,NotShowPathFindingPoint)
    (u32,AutoGenJumpPoint))

TABLE_ROW(CastleDB,
    (text,Name)(text,DstMap)(text,BasilicaMap)(text,ReliveMap)(u16,ReliveX)(u16,ReliveY)(u16,ReliveR))
// clang-format on

class MapDBMgr : public NamedTable<&MapDB::Id> {
public:
    static MapDBMgr& Instance();
    MapDBMgr();
};

// Names of places and pictures of bosses on the big map.
class MapiconDBMgr : public KeyedTable<&MapiconDB::Id> {
public:
    static MapiconDBMgr& Instance();
    MapiconDBMgr();
    // Every row that was loaded, also those whose id came again.
    const std::vector<MapiconDB*>& GetData() const { return m_all; }
    // The last one of that map.
    MapiconDB* GetByKeyName(std::string_view map) const;
    void OnItemLoadDone(MapiconDB& row) override { m_all.push_back(&row); }
    void Clear() override;

private:
    std::vector<MapiconDB*> m_all;
};

class WorldIconDBMgr : public KeyedTable<&WorldIconDB::Id> {
public:
    static WorldIconDBMgr& Instance();
    WorldIconDBMgr();
};

enum region_type : int32_t {
    region_safe,
    region_stall,
    region_athletics,
    region_relive,
    region_red_name,
    region_born,
    region_jump,
    region_mine,
    region_through,
    region_num
};

// The areas of one kind by their map. All kinds stand in one file.
class RegionTable : public GroupedTable<RegionInfoDB, &RegionInfoDB::KeyName> {
public:
    RegionTable(const char* desName, const char* rows);
    using Base = RegionTable;
};
class SafeRegionConfig : public RegionTable {
public:
    static SafeRegionConfig& Instance();
    SafeRegionConfig();
};
class StallRegionConfig : public RegionTable {
public:
    static StallRegionConfig& Instance();
    StallRegionConfig();
};
class AthleticsRegionConfig : public RegionTable {
public:
    static AthleticsRegionConfig& Instance();
    AthleticsRegionConfig();
};
class ReliveRegionConfig : public RegionTable {
public:
    static ReliveRegionConfig& Instance();
    ReliveRegionConfig();
};
class RedNameRegionConfig : public RegionTable {
public:
    static RedNameRegionConfig& Instance();
    RedNameRegionConfig();
};
class BornRegionConfig : public RegionTable {
public:
    static BornRegionConfig& Instance();
    BornRegionConfig();
};
class DigRegionConfig : public RegionTable {
public:
    static DigRegionConfig& Instance();
    DigRegionConfig();
};
class ThroughRegionConfig : public RegionTable {
public:
    static ThroughRegionConfig& Instance();
    ThroughRegionConfig();
};

// The ways between maps, those back included that a row asks for.
class JumpConfig : public ListTable<JumpDB> {
public:
    static JumpConfig& Instance();
    JumpConfig();
    void OnItemLoadDone(JumpDB& row) override;
};

class CastleDBMgr : public KeyedTable<&CastleDB::Name> {
public:
    static CastleDBMgr& Instance();
    CastleDBMgr();
};
