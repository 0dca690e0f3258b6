// Which codes a rich text may have, by where it comes from. A player's text must not run, open, send or paint over
// anything.
#pragma once

#include <string>

// What is left of a text that another player wrote: its words, links to items, spoken messages of plain files, and if
// wanted colours, faces and several lines.
struct PlayerCodes {
    bool colours = false;
    bool faces = false;
    bool lines = false;
};
void FilterPlayerText(std::string& text, PlayerCodes kept);

// Kinds of codes as bits of masks.
enum RichEditLinkType : int {
    RichLink_Select = 0x1,
    RichLink_Color = 0x2,
    RichLink_ImageID = 0x4, // by its number alone
    RichLink_Image = 0x8,
    RichLink_Offset = 0x10,
    RichLink_Link = 0x20,
    RichLink_ItemLink = 0x40,
    RichLink_UILink = 0x80,
    RichLink_FontDistance = 0x100,
};
// `allowed` lets kinds pass that `filter` would keep back; -1 lets all of them pass, 0 none.
bool CanAddLinkType(int allowed, int filter, int type);
void RichEditLinkFilter(std::string& text, int allowed, int filter);
