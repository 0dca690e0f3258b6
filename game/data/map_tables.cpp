#include "game/util/tables/row_fields.h"

#include "game/data/map_tables.h"

TABLE_INSTANCE(MapDBMgr, "db/map.xml", "地图表")
TABLE_INSTANCE(MapiconDBMgr, "db/mapicon.xml", "小地图图标")
TABLE_INSTANCE(WorldIconDBMgr, "db/world_icon.xml", "大地图图标")

RegionTable::RegionTable(const char* desName, const char* rows) : GroupedTable("db/region_info.xml", desName, rows) {}
TABLE_INSTANCE(SafeRegionConfig, "安全区", "regions/safe_region/region")
TABLE_INSTANCE(StallRegionConfig, "摆摊区", "regions/stall_region/region")
TABLE_INSTANCE(AthleticsRegionConfig, "攻城区", "regions/athletics_region/region")
TABLE_INSTANCE(ReliveRegionConfig, "复活区", "regions/relive_region/region")
TABLE_INSTANCE(RedNameRegionConfig, "红名区", "regions/redname_region/region")
TABLE_INSTANCE(BornRegionConfig, "出生区", "regions/born_region/region")
TABLE_INSTANCE(DigRegionConfig, "矿区", "regions/mine_region/region")
TABLE_INSTANCE(ThroughRegionConfig, "穿透区", "regions/through_region/region")
TABLE_INSTANCE(JumpConfig, "db/jump.xml", "跳转表", "regions/jump_region/jump")
TABLE_INSTANCE(CastleDBMgr, "db/castle.xml", "城堡表")

MapiconDB* MapiconDBMgr::GetByKeyName(std::string_view map) const
{
    const auto last =
        std::find_if(m_all.rbegin(), m_all.rend(), [&](const MapiconDB* row) { return row->KeyName == map; });
    return last == m_all.rend() ? nullptr : *last;
}

void MapiconDBMgr::Clear()
{
    KeyedTable::Clear();
    m_all.clear();
}

void JumpConfig::OnItemLoadDone(JumpDB& row)
{
    if (row.AutoGenJumpPoint != 1)
        return;
    JumpDB back = row;
    std::swap(back.from_map, back.to_map);
    std::swap(back.from_left, back.to_left);
    std::swap(back.from_top, back.to_top);
    std::swap(back.from_width, back.to_width);
    std::swap(back.from_height, back.to_height);
    back.AutoGenJumpPoint = 0;
    Add(std::move(back));
}
