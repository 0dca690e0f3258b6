#include "game/windows/quests/quest_links.h"

#include "game/gui/controls/wnd_rich_edit.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/stores/npc_talks.h"
#include "game/windows/quests/quest_texts.h"

#include <ranges>

void FollowLink(RDWndRichEdit& text, RDWndBase& owner)
{
    const RichEditRenderItem* const link = text.GetSelectClickItem();
    if (!link)
        return;
    const RichEditRecord record = link->GetParam(); // the piece may go
    const int kind = link->GetDataType();
    RDWndRichEdit::OnRichEditDown(text, &owner);
    GameGUIDataBridge& scripts = GameGUIDataBridge::Instance();
    if (record && kind == LINKDATA_TYPENPCLINKCONTROL) {
        if (const std::string person = NpcTalks::PersonOf(*record); !person.empty())
            scripts.OnGameLuaEvent(LUA_EVENT_CLICKTASKNPCLINK, person);
    } else if (record && kind == LINKDATA_TYPELINKCONTROL && !record->Get("MAP").empty()) {
        scripts.OnGameLuaEvent(LUA_EVENT_CLICKTASKMAPLINK, record->Get("MAP"), record->Get("POSX"),
                               record->Get("POSY"));
    }
}

void FollowFirstLink(RDWndRichEdit& text, RDWndBase& owner, uint32_t quest)
{
    const RichEditRenderItem* link = text.AutoGetSelectClickItem();
    if (const std::string next = QuestTexts::NextStop(quest); !next.empty())
        for (const auto& piece : std::views::reverse(text.GetRenderItemList()))
            if (piece->GetParam() && piece->GetParam()->Get("STR") == next)
                link = piece.get();
    if (!link)
        return;
    if (link->GetParam())
        link->GetParam()->Set("QUESTID", std::to_string(quest));
    const int id = link->GetID();
    text.SetBtnClickSelect(id);
    text.SetSelect(id);
    FollowLink(text, owner);
}
