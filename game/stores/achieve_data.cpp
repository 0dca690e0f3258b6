#include "game/stores/achieve_data.h"

#include "game/data/quest_tables.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/net/net_module.h"

namespace {

// As the scripts know it: what the table says comes behind the first two.
LuaTable RowOf(const protocol::GLORY_STATE& glory, const AchievementDB* row)
{
    if (!row)
        return LuaTable::Of(int(glory.template_id), int(glory.state));
    return LuaTable::Of(int(glory.template_id), int(glory.state), int(row->Type), row->TypeName, row->Name, row->AchDes,
                        row->bindGoldAward, row->GoldAward, row->ExpAward, row->TypeId, row->ItemAward1,
                        int(row->ItemAward1Num), int(row->Bind1), row->ItemAward2, int(row->ItemAward2Num),
                        int(row->Bind2), row->ItemAward3, int(row->ItemAward3Num), int(row->Bind3), row->ItemAward4,
                        int(row->ItemAward4Num), int(row->Bind4));
}

} // namespace

void AchieveDataMgr::AchieveStateQueryReq()
{
    if (NetModule* const net = Modules::Net())
        net->Send(protocol::GloryStateQuery());
}

void AchieveDataMgr::OnRecv_GloryStateAck(const protocol::GloryStateAck& states)
{
    constexpr uint8_t kUnfinished = 1;
    const AchievementDBMgr& table = AchievementDBMgr::Instance();
    if (table.Count() == 0)
        return;
    Forget();
    LuaTable rows = LuaTable::New(int(states.glories.size()));
    int place = 0;
    for (const protocol::GLORY_STATE& glory : states.glories) {
        const AchievementDB* const row = table.Get(glory.template_id);
        rows.Set(++place, RowOf(glory, row));
        if (!row)
            continue;
        for (FinishStatic* const count : {&m_AchieveFinishMap[row->Type], &m_AchieveFinishAllStatic}) {
            ++count->All;
            count->Finish += glory.state != kUnfinished;
        }
        m_AchieveMap[glory.template_id] = glory.state;
    }
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_ONACHIVELIST, rows);
}

uint8_t AchieveDataMgr::StateByAchieveID(int id) const
{
    const auto found = m_AchieveMap.find(id);
    return found == m_AchieveMap.end() ? 0 : found->second;
}

const AchieveDataMgr::FinishStatic* AchieveDataMgr::FinishStaticByAchieveTypeID(int type) const
{
    const auto found = m_AchieveFinishMap.find(type);
    return found == m_AchieveFinishMap.end() ? nullptr : &found->second;
}
