// Stalls: what the servers say about them, how the player's own is opened, and what was sold there.
#pragma once

#include "game/base/owner.h"
#include "game/stores/slot_collections.h"

#include <string>
#include <string_view>
#include <vector>

// Once, at start-up.
void HandleStallMessages();

struct OwnStall {
    static inline Owned<Owner::Role, std::string> m_SelfStallName; // used last, or as the server keeps it

    static bool IsSelling();
    static bool IsReady(); // may be filled
    // With these goods and the wishes of GUIDataManager, at most 25 of each. False when there are neither; the player
    // is told.
    static bool Start(std::string_view name, const std::vector<StallItemData>& goods);
    // The same by the name that the player has chosen, which may be one that nobody may use.
    static bool StartAs(const std::string& name, const std::vector<StallItemData>& goods);
    static void Close();
};

// Every sale and purchase since the player came into the world, in ready lines.
class GameStallLog : public OwnedStore<GameStallLog, Owner::Role> {
public:
    void AddStallLog(std::string line) { m_StallLogList.push_back(std::move(line)); }
    const std::vector<std::string>& GetStallLogList() const { return m_StallLogList; }

private:
    std::vector<std::string> m_StallLogList;
};
