// CL: how the player stands among others: titles, achievements and top lists.
#include "game/data/quest_tables.h"
#include "game/net/net_module.h"
#include "game/protocol/dialog_messages.h"
#include "game/script/api/window_arguments.h"
#include "game/stores/achieve_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/rank_data.h"

namespace {

bool AllTitles()
{
    const TitleDBMgr& table = TitleDBMgr::Instance();
    LuaTable titles = LuaTable::New(int(table.Count()));
    int place = 0;
    for (const auto& [id, row] : table.Data())
        titles.Set(++place, LuaTable::Of(int(row->Id), row->Name, row->Tips, int(row->TetelShow), row->TipsSource));
    return table.Count() > 0 && Return(titles);
}

// A title that the table doesn't have leaves its place empty.
bool OwnTitles()
{
    const TitleDBMgr& table = TitleDBMgr::Instance();
    LuaTable titles = LuaTable::New();
    int place = 0;
    for (const int32_t id : GUIDataManager::Instance().m_PlayerTitle) {
        ++place;
        if (const TitleDB* const row = table.Get(uint16_t(id)))
            titles.Set(place, LuaTable::Of(int(row->Id), row->Name, row->Tips, int(row->TetelShow)));
    }
    return table.Count() > 0 && Return(titles);
}

// The function hears of the list when it comes.
bool AskForRanks(int type, TextOrNil key, TextOrNil function)
{
    if (type < 0)
        return false;
    LuaManager::Instance().RegisterScript(LuaScriptCallbackTag::RANK_RANKLIST, key, function);
    RankDataMgr::SendRankReq(type);
    return true;
}

const ClMembers s_members = {
    Member("GetTitleList", AllTitles),
    Member("GetMyTitleList", OwnTitles),
    Member("GetGloryList", [] { AchieveDataMgr::AchieveStateQueryReq(); }),
    Member("GetGloryAward", [](int id) { Modules::Net()->Send(protocol::GloryAwardGet{.id = uint16_t(id)}); }),
    Member("GetRankList", AskForRanks),
};

} // namespace
