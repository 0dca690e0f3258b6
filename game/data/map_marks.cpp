#include "game/data/map_marks.h"

#include "game/base/debug.h"
#include "game/data/creature_tables.h"
#include "game/data/map_tables.h"

#include <algorithm>
#include <set>
#include <tuple>

void RegionDataMgr::Load()
{
    m_Regions.clear();
    struct Kind {
        region_type type;
        const char* name;
        const RegionTable& table;
    };
    const Kind kinds[] = {
        {region_safe, "region_safe", SafeRegionConfig::Instance()},
        {region_stall, "region_stall", StallRegionConfig::Instance()},
        {region_athletics, "region_athletics", AthleticsRegionConfig::Instance()},
        {region_relive, "region_relive", ReliveRegionConfig::Instance()},
        {region_red_name, "region_red_name", RedNameRegionConfig::Instance()},
        {region_born, "region_born", BornRegionConfig::Instance()},
        {region_mine, "region_mine", DigRegionConfig::Instance()},
    };
    for (const auto& [type, name, table] : kinds) {
        std::set<std::tuple<uint32_t, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t, int, uint32_t, uint32_t,
                            std::string_view>>
            seen;
        for (const RegionInfoDB* row : table.Data())
            if (seen.emplace(row->left, row->top, row->width, row->height, row->left2, row->top2, row->type,
                             row->oval_a, row->oval_b, row->KeyName)
                    .second)
                m_Regions.push_back({type, row->KeyName, row, nullptr});
            else
                CDebug::LogError(
                    "[region_info.xml数据重复] type:{},KeyName:{},left:{},top:{},top2:{},width:{},height:{},", name,
                    row->KeyName, row->left, row->top, row->top2, row->width, row->height);
    }
    std::set<std::tuple<std::string_view, uint32_t, uint32_t, uint32_t, uint32_t>> jumps;
    for (const JumpDB* jump : JumpConfig::Instance().Data())
        if (jumps.emplace(jump->from_map, jump->from_left, jump->from_top, jump->from_width, jump->from_height).second)
            m_Regions.push_back({region_jump, jump->from_map, nullptr, jump});
}

void MonsterNPCDataMgr::Load()
{
    m_MonsNPCAreas.clear();
    std::set<std::tuple<std::string_view, uint16_t, uint16_t>> taken;
    for (const NpcGenDB* row : NpcGenDBMgr::Instance().Data())
        if (taken.emplace(row->map_name, row->x, row->y).second)
            m_MonsNPCAreas.push_back(row);
        else
            DebugView::LogError(fmt::format("npc_gen有重复项：{}_{}_1_1_{}", row->x, row->y, row->map_name));
}

const NpcGenDB* MonsterNPCDataMgr::GetMonsNPCArea(std::string_view keyName, std::string_view map) const
{
    const auto found = std::ranges::find_if(
        m_MonsNPCAreas, [&](const NpcGenDB* row) { return row->KeyName == keyName && row->map_name == map; });
    return found == m_MonsNPCAreas.end() ? nullptr : *found;
}
