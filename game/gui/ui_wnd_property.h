// How one control of a layout looks, where it is and what it says: read from an element of a layout, or taken from a
// live control. Which attributes count depends on the control's kind.
#pragma once

#include "game/gui/gui_types.h"

#include <array>
#include <cstdint>
#include <string>

namespace pugi {
class xml_node;
}

struct UIWndProperty {
    // With what a new control of that kind (ENUM_UITYPE) has.
    explicit UIWndProperty(int type = ENUM_UITYPE_IMAGE);

    // Whether controls of that kind stand in layouts.
    static bool Knows(int type) { return type >= ENUM_UITYPE_IMAGE && type <= ENUM_UITYPE_WND; }

    // Takes over every attribute that its kind has. A missing or malformed one counts as 0 or empty, whatever the
    // constructor gave.
    void Load(const pugi::xml_node& element);

    static constexpr int PARMA_COUNT = 20;

    // ---- All kinds
    int64_t ImageID = 0;
    int32_t PosX = 0, PosY = 0;
    int32_t SizeX = 0, SizeY = 0;
    int32_t UIType;
    std::string UIID;
    std::string UIHint;
    std::string InitScript;
    RDColor Color{0};
    uint32_t AlignType = 0;                       // the control's flags
    std::array<uint32_t, PARMA_COUNT> WndParam{}; // each kind's own switches

    // ---- Those that show a text
    std::string Title;
    RDColor TextColor = DefaultTextColor();

    // ---- Buttons
    std::string LButtonClickScript;

    // ---- Images
    uint32_t Alpha = 255;
    int32_t Param = -1;
    uint32_t FlagType = 1;
    RDColor ImageColor{0xffffffff};

    // ---- Texts, single and rich, and entries
    std::string Str;
    uint32_t MaxNum = 128;
    uint32_t TotalLine = 100;

    // ---- Scroll bars; their length is SizeX
    int32_t PosInWndX = 0, PosInWndY = 0;
    int64_t ImageUp = 1900100104, ImageDown = 1900100108, ImageThumb = 1900100100;
    bool Vertical = false;
    uint32_t Step = 2;

    // ---- Combo boxes, which have the two pictures above too
    uint32_t Length = 150, BackLength = 0; // of the list
    uint32_t CurSelect = 0;
    int64_t ImageListBack = 0, ImageMid = 1900100112, ImageBack = 0;
    std::string ButtonType = "combobox";

    static RDColor DefaultTextColor() { return RDColor(194, 182, 160, 255); }
};
