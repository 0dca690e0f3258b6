// What the links in texts lead to: an item, a window, a page, a person or a place. Whoever owns a text hands it over
// when a press on it ends:
//
//     text->SetOnLButtonUp([this](EventDataD& data) {
//         GUIPublicApi::OnRichEditDown(static_cast<RDWndRichEdit&>(*data.sender), this);
//     });
//
// Messages and scripts send the player to people and places here too. Places are the tables' own: rows count from the
// top.
#pragma once

#include "game/base/door.h"
#include "game/gui/controls/wnd_rich_edit.h"

#include <cstdint>
#include <string>
#include <string_view>

struct GUIPublicApi {
    // Whether a link was pressed and followed. `dialog` is what a closing link closes.
    static bool OnRichEditDown(RDWndRichEdit& text, RDWndBase* dialog);

    // ---- One kind each

    // The scripts show the item.
    static void OnRichEditItemLinkControl(const RichEditScripData& link);
    // Sends a form or opens a page, for the words that mean it. The scripts hear of every link.
    static void OnRichEditUILinkControl(const RichEditScripData& link);
    // To a place, to a person. The player walks.
    static void OnRichEditLinkControl(const RichEditScripData& link);
    static void OnRichEditNPCLinkControl(const RichEditScripData& link);
    // The server brings him there, for one of his things that do so.
    static void OnRichEditLinkControlAutoMove(const RichEditScripData& link);
    static void OnRichEditNPCLinkControlAutoMove(const RichEditScripData& link);
    static bool IsAutoMoveLink(const RichEditScripData& link) { return link.Get("TRANSFER") == "1"; }
    static std::string GetNPCLinkKeyName(const RichEditScripData& link); // empty for nobody

    static std::string FixUILinkUrl(std::string_view address); // ',' and ':' have a meaning of their own in links

    // ---- Ways, over other maps too

    static void AutoFindPathByNPCID(int npc);
    static void AutoFindPathByNPCKeyName(std::string_view keyName, uint32_t quest);
    static void AutoFindPathByMapPos(std::string_view map, int x, int y);
    // Whether he stands with a person of that row, or with that one.
    static bool CheckNpcInTalkDistance(int templateId, uint64_t npc = 0);
};

// Calls a function of the server's scripts; `fields` are its parameters with "#" between them. False without a name.
bool SubmitScriptForm(std::string_view script, std::string_view function, std::string_view fields);
