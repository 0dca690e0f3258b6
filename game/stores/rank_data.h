// The servers' top lists: of levels, and of beauty. Each is good for a time that the server says; until then nobody
// asks for it again.
#pragma once

#include "game/base/observer.h"
#include "game/base/owner.h"
#include "game/protocol/ranking_messages.h"

#include <cstdint>
#include <map>
#include <vector>

class RankView : public Observer<RankView> {
public:
    virtual ~RankView() = default;
    // A list has come; `isAwaited` when it is the one that was asked for last.
    virtual void OnList(int type, bool isAwaited) = 0;
};

class RankDataMgr : public OwnedStore<RankDataMgr, Owner::Role> {
public:
    using List = std::vector<protocol::TOPLIST_INFO>; // the first is the best

    static constexpr int kLastType = 13;

    // None when there isn't a good one. It is asked for then, and told when it has come.
    const List* GetRank(int type);
    static void SendRankReq(int type);
    void SetLevelRank(const protocol::ToplistAck& list);

private:
    struct SRank {
        uint32_t arrived, lasts; // game clock, milliseconds
        List rank;
    };
    std::map<int, SRank> m_RankMap;
    int m_CurSortType = -1;
};
