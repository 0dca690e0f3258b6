#include "game/scene/auto_find_path.h"

#include "game/scene/map.h"

#include <algorithm>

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
                PushJumpObject(queue[size_t(queue[size_t(at)].PrevPos)].CurrIdx, queue[size_t(at)].CurrIdx, current);
            return true;
        }
    return false;
}

void AutoFindPathObject::PushJumpObject(uint32_t from, uint32_t to, const Map& current)
{
    const std::vector<const JumpDB*>& jumps = m_JumpInfo[from].at(to);
    const JumpDB& first = *jumps.front();
    const bool isChoice = jumps.size() > 1 || first.from_width != 0 || first.from_height != 0;
    if (isChoice && first.from_map == current.MapName)
        for (const JumpDB* jump : jumps)
            for (uint32_t x = 0; x <= uint32_t(jump->from_width); ++x)
                for (uint32_t y = 0; y <= uint32_t(jump->from_height); ++y) {
                    const ServerTile tile{int32_t(jump->from_left + x), int32_t(jump->from_top + y)};
                    if (current.IsForbid(current.ToClient(tile)))
                        continue;
                    JumpDB& pushed = m_JumpListResult.emplace_back(*jump);
                    pushed.from_left = decltype(pushed.from_left)(tile.x);
                    pushed.from_top = decltype(pushed.from_top)(tile.y);
                    return;
                }
    m_JumpListResult.push_back(*jumps.back());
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
