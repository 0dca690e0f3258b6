#include "game/windows/quests/quest_links.h"

#include "game/gui/controls/wnd_rich_edit.h"
#include "game/script/runtime/game_gui_data_bridge.h"

void FollowFirstLink(RDWndRichEdit& text, RDWndBase& owner, uint32_t quest)
{
    const RichEditRenderItem* const link = text.AutoGetSelectClickItem();
    if (!link)
        return;
    const RichEditRecord record = link->GetParam(); // the piece may go
    const int kind = link->GetDataType();
    if (record)
        record->Set("QUESTID", std::to_string(quest));
    const int id = link->GetID();
    text.SetBtnClickSelect(id);
    text.SetSelect(id);
    RDWndRichEdit::OnRichEditDown(text, &owner);
    GameGUIDataBridge& scripts = GameGUIDataBridge::Instance();
    if (record && kind == LINKDATA_TYPENPCLINKCONTROL && !record->Get("NPCKEYNAME").empty())
        scripts.OnGameLuaEvent(LUA_EVENT_CLICKTASKNPCLINK, record->Get("NPCKEYNAME"));
    else if (record && kind == LINKDATA_TYPELINKCONTROL && !record->Get("MAP").empty())
        scripts.OnGameLuaEvent(LUA_EVENT_CLICKTASKMAPLINK, record->Get("MAP"));
}
