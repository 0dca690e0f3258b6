#include "game/scene/auto_find_path.h"

#include "game/data/map_tables.h"
#include "game/scene/map.h"

#include <algorithm>

AutoFindPathObject::AutoFindPathObject() = default;

void AutoFindPathObject::Initialize()
{
    m_NameToIndex.clear();
    m_JumpInfo.clear();
    ClearFindPathData();
    const auto indexOf = [&](const std::string& map) {
        return m_NameToIndex.try_emplace(map, uint32_t(m_NameToIndex.size())).first->second;
    };
    for (const JumpDB* jump : JumpConfig::Instance().Data()) {
        const uint32_t from = indexOf(jump->from_map), to = indexOf(jump->to_map);
        m_JumpInfo.resize(m_NameToIndex.size());
        m_JumpInfo[from][to].push_back(jump);
    }
}

bool AutoFindPathObject::Find(std::string_view fromMap, std::string_view toMap, const Map& current)
{
    m_JumpListResult.clear();
    const auto from = m_NameToIndex.find(fromMap), to = m_NameToIndex.find(toMap);
    if (from == m_NameToIndex.end() || to == m_NameToIndex.end() || from == to)
        return false;

    // In rings around the start; the first way that is seen has the fewest jumps.
    struct Record {
        int PrevPos;
        uint32_t CurrIdx;
    };
    std::vector<Record> queue{{-1, from->second}};
    std::vector<bool> seen(m_JumpInfo.size());
    seen[from->second] = true;
    for (size_t head = 0; head < queue.size(); ++head)
        for (const auto& [next, jumps] : m_JumpInfo[queue[head].CurrIdx]) {
            if (seen[next])
                continue;
            seen[next] = true;
            queue.push_back({int(head), next});
            if (next != to->second)
                continue;
            for (int at = int(queue.size()) - 1; queue[size_t(at)].PrevPos >= 0; at = queue[size_t(at)].PrevPos)
                m_JumpListResult.push_back(*m_JumpInfo[queue[size_t(queue[size_t(at)].PrevPos)].CurrIdx]
                                                .at(queue[size_t(at)].CurrIdx)
                                                .front());
            if (fromMap == current.MapName)
                ChooseGateTile(current);
            return true;
        }
    return false;
}

const std::vector<const JumpDB*>& AutoFindPathObject::Gates(const JumpDB& jump) const
{
    return m_JumpInfo[m_NameToIndex.at(jump.from_map)].at(m_NameToIndex.at(jump.to_map));
}

bool AutoFindPathObject::IsEmpty() const
{
    return m_JumpListResult.empty();
}

const JumpDB& AutoFindPathObject::GetTop() const
{
    return m_JumpListResult.back();
}

void AutoFindPathObject::Pop()
{
    m_JumpListResult.pop_back();
}

bool AutoFindPathObject::ChooseGateTile(const Map& current)
{
    JumpDB& next = m_JumpListResult.back();
    for (const JumpDB* const gate : Gates(next))
        for (uint32_t x = 0; x <= uint32_t(gate->from_width); ++x)
            for (uint32_t y = 0; y <= uint32_t(gate->from_height); ++y) {
                const ServerTile tile{int32_t(gate->from_left + x), int32_t(gate->from_top + y)};
                if (current.IsForbid(current.ToClient(tile)))
                    continue;
                next = *gate;
                next.from_left = decltype(next.from_left)(tile.x);
                next.from_top = decltype(next.from_top)(tile.y);
                return true;
            }
    return false;
}

bool AutoFindPathObject::IsGate(Tile tile, const Map& current) const
{
    if (IsEmpty() || GetTop().from_map != current.MapName)
        return false;
    const ServerTile at = current.ToServer(tile);
    return std::ranges::any_of(Gates(GetTop()), [at](const JumpDB* gate) {
        const int32_t right = at.x - int32_t(gate->from_left), down = at.y - int32_t(gate->from_top);
        return right >= 0 && right <= int32_t(gate->from_width) && down >= 0 && down <= int32_t(gate->from_height);
    });
}

void AutoFindPathObject::SetTargetPlace(std::string map, int32_t npc, RDPoint place)
{
    m_TargetMapName = std::move(map);
    m_TargetNpc = npc;
    m_TargetPos = place;
}

void AutoFindPathObject::ClearFindPathData()
{
    SetTargetPlace({}, 0, {-1, -1});
    m_JumpListResult.clear();
}
