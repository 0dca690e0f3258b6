#include "game/stores/rank_data.h"

#include "game/base/timer_manager.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_module.h"

const RankDataMgr::List* RankDataMgr::GetRank(int type)
{
    const auto found = m_RankMap.find(type);
    if (found != m_RankMap.end() && TimerManager::Instance().g_curTime - found->second.arrived <= found->second.lasts)
        return &found->second.rank;
    if (type >= 0 && type <= kLastType) {
        m_CurSortType = type;
        SendRankReq(type);
    }
    return nullptr;
}

void RankDataMgr::SendRankReq(int type)
{
    if (NetModule* const net = Modules::Net())
        net->Send(protocol::ToplistReq{.type = uint8_t(type)});
}

void RankDataMgr::SetLevelRank(const protocol::ToplistAck& list)
{
    m_RankMap[list.type] = {TimerManager::Instance().g_curTime, list.time, list.info};
    RankView::TellAll([&](RankView& view) { view.OnList(list.type, list.type == m_CurSortType); });

    int place = 0;
    LuaTable rows = LuaTable::New(int(list.info.size()));
    for (const protocol::TOPLIST_INFO& one : list.info) {
        ++place;
        rows.Set(place, LuaTable::Of(place, one.player_name, int(one.job), int(one.gender), one.level, one.ext1,
                                     one.ext2, one.ext3));
    }
    LuaManager::Instance().SetLuaRet(rows);
    LuaManager::Instance().Call(LuaScriptCallbackTag::RANK_RANKLIST, int(list.type), int(list.info.size()), list.time,
                                rows);
}
