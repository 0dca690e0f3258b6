#include "game/util/tables/row_fields.h"

#include "game/data/map_tables.h"

TABLE_INSTANCE(MapDBMgr)
TABLE_INSTANCE(MapiconDBMgr)
TABLE_INSTANCE(WorldIconDBMgr)
TABLE_INSTANCE(SafeRegionConfig)
TABLE_INSTANCE(StallRegionConfig)
TABLE_INSTANCE(AthleticsRegionConfig)
TABLE_INSTANCE(ReliveRegionConfig)
TABLE_INSTANCE(RedNameRegionConfig)
TABLE_INSTANCE(BornRegionConfig)
TABLE_INSTANCE(DigRegionConfig)
TABLE_INSTANCE(ThroughRegionConfig)
TABLE_INSTANCE(JumpConfig)
TABLE_INSTANCE(CastleDBMgr)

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
