// Places, sizes and colours of windows: whole design units, x to the right and y down.
#pragma once

#include <glm/geometric.hpp>
#include <glm/vec4.hpp>

#include <cmath>
#include <cstdint>

struct RDPoint {
    int32_t x = 0, y = 0;

    float DistanceTo(RDPoint to) const { return std::sqrt(float((x - to.x) * (x - to.x) + (y - to.y) * (y - to.y))); }
    // The angle from the x axis, 0 to a full turn.
    float RadPOX() const
    {
        const float angle = std::atan2(float(y), float(x));
        return angle < 0 ? angle + 6.2831855f : angle;
    }
    friend RDPoint operator+(RDPoint a, RDPoint b) { return {a.x + b.x, a.y + b.y}; }
    friend RDPoint operator-(RDPoint a, RDPoint b) { return {a.x - b.x, a.y - b.y}; }
    friend bool operator==(const RDPoint&, const RDPoint&) = default;
};

struct RDSize {
    int32_t cx = 0, cy = 0;

    bool PointInSize(int x, int y) const { return x >= 0 && x < cx && y >= 0 && y < cy; }
    friend bool operator==(const RDSize&, const RDSize&) = default;
};

// A colour as the pictures take it and as files and scripts write it: alpha, red, green, blue, eight bits each.
class RDColor {
public:
    RDColor() = default;
    explicit RDColor(uint32_t color)
        : m_Color(color), _color(glm::vec4(color >> 16 & 255, color >> 8 & 255, color & 255, color >> 24) / 255.f)
    {
    }
    RDColor(int r, int g, int b, int a)
        : RDColor(uint32_t(a) << 24 | uint32_t(r) << 16 | uint32_t(g) << 8 | uint32_t(b))
    {
    }

    uint32_t Color() const { return m_Color; }
    const glm::vec4& GetColor() const { return _color; }
    void SetRGBA(int r, int g, int b, int a) { *this = RDColor(r, g, b, a); }
    // Cuts to whole steps, so half is 127.
    void SetColor(float r, float g, float b, float a)
    {
        const glm::vec4 colour(r, g, b, a);
        if (RDColor same = *this; same._color = colour, same == *this)
            return;
        *this = RDColor(int(r * 255), int(g * 255), int(b * 255), int(a * 255));
        _color = colour;
    }
    friend bool operator==(const RDColor& a, const RDColor& b)
    {
        const glm::vec4 away = a._color - b._color;
        return glm::dot(away, away) < 1e-10f;
    }

private:
    uint32_t m_Color = 0;
    glm::vec4 _color{0};
};

enum ENUM_UITYPE : int {
    ENUM_UITYPE_CLASS = -1,
    ENUM_UITYPE_SELPOINT,
    ENUM_UITYPE_IMAGE,
    ENUM_UITYPE_BUTTON,
    ENUM_UITYPE_CHECKBOX,
    ENUM_UITYPE_EDIT,
    ENUM_UITYPE_COMBOBOX,
    ENUM_UITYPE_LIST,
    ENUM_UITYPE_RADIO,
    ENUM_UITYPE_STATIC,
    ENUM_UITYPE_HSCROLLBAR,
    ENUM_UITYPE_VSCROLLBAR,
    ENUM_UITYPE_TREECONTROL,
    ENUM_UITYPE_RICHEIDT,
    ENUM_UITYPE_ITEMCTRL,
    ENUM_UITYPE_WND,
    ENUM_UITYPE_DRAGLIST,
    ENUM_UITYPE_COUNT
};
