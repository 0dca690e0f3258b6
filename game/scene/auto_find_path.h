// The way to a place on another map: a chain of the jumps between maps, the fewest there are. Main thread only.
//
//     if (route.Find(from, to)) { route.SetTargetPlace(to, npc, x, y); walk to route.GetTop() … on arrival: route.Pop()
//     }
#pragma once

#include "game/base/owner.h"
#include "game/gui/gui_types.h"
#include "game/scene/tile.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

class Map;
struct JumpDB;

class AutoFindPathObject : public Singleton<AutoFindPathObject> {
public:
    // Learns the ways between the maps from the jump table; again after the tables changed.
    void Initialize();

    bool Find(std::string_view fromMap, std::string_view toMap, const Map& current);
    bool IsEmpty() const;
    // A gate has several tiles. The top jump begins at the first one that is open now; false when none is.
    bool ChooseGateTile(const Map& current);
    // Whether the way leaves the current map there.
    bool IsGate(Tile tile, const Map& current) const;
    const JumpDB& GetTop() const;
    void Pop();

    // Where the walk ends, in the tables' coordinates; an NPC of 0 is nobody.
    void SetTargetPlace(std::string map, int32_t npc, RDPoint place);
    const std::string& GetTargetMapName() const { return m_TargetMapName; }
    RDPoint GetTargetPos() const { return m_TargetPos; }
    int32_t GetTargetNPCID() const { return m_TargetNpc; }
    void ClearFindPathData();

private:
    friend class Singleton<AutoFindPathObject>;
    AutoFindPathObject();
    const std::vector<const JumpDB*>& Gates(const JumpDB& jump) const; // all that lead to the same map
    const AtLeaving m_end{Owner::Role, [this] { ClearFindPathData(); }};

    std::string m_TargetMapName;
    RDPoint m_TargetPos{-1, -1};
    int32_t m_TargetNpc = 0;
    std::map<std::string, uint32_t, std::less<>> m_NameToIndex; // in the order in which the table names them
    std::vector<std::map<uint32_t, std::vector<const JumpDB*>>> m_JumpInfo; // from each map, by the map they lead to
    std::vector<JumpDB> m_JumpListResult;                                   // the next one last
};
