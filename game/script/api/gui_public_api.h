// What the links in texts lead to: an item, a window, a page, a person or a place. Whoever owns a text hands it over
// when a press on it ends:
//
//     text->SetOnLButtonUp([this](EventDataD& data) {
//         GUIPublicApi::OnRichEditDown(static_cast<RDWndRichEdit&>(*data.sender), this);
//     });
#pragma once

#include "game/base/door.h"
#include "game/gui/controls/wnd_rich_edit.h"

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
    // They don't go there but let the server bring them.
    static bool IsAutoMoveLink(const RichEditScripData& link) { return link.Get("TRANSFER") == "1"; }

    static std::string FixUILinkUrl(std::string_view address); // ',' and ':' have a meaning of their own in links

    // Set by the rooms that know their way.
    static inline Door<void(const RichEditScripData& link)> GoToPlace{"going to a place that a text names"};
    static inline Door<void(const RichEditScripData& link)> GoToPerson{"going to a person that a text names"};
    static inline Door<bool()> IsAutoQuestRunning{"whether quests are followed by themselves"};
    static inline Door<void(const std::string& param)> OpenAchievements{"the achievements, by a link"};
    static inline Door<void(const std::string& ID, const std::string& address, const std::string& param)> OpenWebWindow{
        "web pages in windows"};
};

// Calls a function of the server's scripts; `fields` are its parameters with "#" between them. False without a name.
bool SubmitScriptForm(std::string_view script, std::string_view function, std::string_view fields);
