// What scripts and servers say about a player's name and what stands around it. All of it belongs to one stay in view.
#pragma once

#include "game/gui/color_utility.h"

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Beside the name, on the left (0) or on the right (1), from the name outwards. Lower layers are drawn first.
struct NameSide {
    struct Text {
        std::string text;
        int offsetX = 0, offsetY = 0;
        RDColor color;
        int layer = 0;
    } text;
    struct Image {
        int64_t image = 0;
        int offsetX = 0, offsetY = 0, layer = 0;
    } image;
    struct Magic : Image { // pictures one after the other
        uint32_t interval = 1, startTime = 0, frameCount = 0;
        int64_t CurrentImage(uint32_t now);
    } magic;

    bool IsEmpty() const { return text.text.empty() && !image.image && !magic.image; }
};

// A part of a further line.
struct PlayerCustomName {
    std::string text;
    int64_t image = 0;
    int width = 0, offsetY = 0;
};

struct PlayerNames {
    std::string m_FilterName;     // what stood in brackets behind the name
    std::string m_CastleNameShow; // "(甲,乙)"
    std::string m_TextNearName;
    RDColor m_NearNameColor = ColorUtility::COLOR_WHITE_CONST;
    bool m_IsForceNameColor = false;
    RDColor m_ForceNameColor = ColorUtility::COLOR_WHITE_CONST;
    std::array<NameSide, 2> m_NameSides;
    std::vector<std::vector<PlayerCustomName>> m_CustomLines;
    std::vector<RDColor> m_PlayerTitleColor; // that his name goes through
    size_t m_CurTitleColorIdx = 0;
    uint32_t m_LastColorChangeTick = 0; // game clock

    // In place of the VIP badge.
    struct EventImage {
        int64_t current = 0, first = 0, last = 0;
        uint32_t timer = 0, interval = 0; // milliseconds
        float scaleX = 1, scaleY = 1;
    } m_EventImage;

    RDColor m_PlayerNameColor = ColorUtility::COLOR_WHITE_CONST;   // as it is seen
    RDColor m_PlayerNameExColor = ColorUtility::COLOR_WHITE_CONST; // of the lines around it
    RDColor m_FamilyWarColor = ColorUtility::COLOR_WHITE_CONST;
    uint32_t m_LastUpdataFamilyWarColorTick = 0;

    // Lines of text, in which "#IMAGE…#" is a picture.
    void UpdatePlayerCustomNames(std::string_view lines);
    void SetCastleName(std::string_view castles); // separated by "&"
    void SetEventImageParam(int64_t first, int64_t last, uint32_t interval, float scaleX, float scaleY, uint32_t now);
};
