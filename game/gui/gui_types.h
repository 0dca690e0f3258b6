// Places, sizes, rectangles and colours of windows: whole design units, x to the right and y down.
#pragma once

#include <glm/geometric.hpp>
#include <glm/vec4.hpp>

#include <cmath>
#include <cstdint>

struct RDPoint {
    int32_t x = 0, y = 0;

    int32_t drawY() const { return -y; } // as the engine counts it, upwards
    void Clear() { *this = {}; }
    float DistanceTo(RDPoint to) const
    {
        const int64_t dx = int64_t(x) - to.x, dy = int64_t(y) - to.y;
        return std::sqrt(float(dx * dx + dy * dy));
    }
    // The angle from the x axis in radians, from 0 to less than a full turn.
    float RadPOX() const
    {
        constexpr float kFullTurn = 6.2831855f;
        const float angle = std::atan2(float(y), float(x));
        return angle < 0 ? angle + kFullTurn : angle;
    }
    friend RDPoint operator+(RDPoint a, RDPoint b) { return {a.x + b.x, a.y + b.y}; }
    friend RDPoint operator-(RDPoint a, RDPoint b) { return {a.x - b.x, a.y - b.y}; }
    friend bool operator==(const RDPoint&, const RDPoint&) = default;
};

struct RDSize {
    int32_t cx = 0, cy = 0;

    void Clear() { *this = {}; }
    bool PointInSize(int x, int y) const { return x >= 0 && x < cx && y >= 0 && y < cy; }
    bool PointInSize(RDPoint point) const { return PointInSize(point.x, point.y); }
    friend bool operator==(const RDSize&, const RDSize&) = default;
};

// One whose right lies left of its left holds no point.
struct RDRect {
    int32_t top = 0, left = 0, bottom = 0, right = 0;

    RDRect() = default;
    RDRect(int left, int top, int right, int bottom) : top(top), left(left), bottom(bottom), right(right) {}

    void Clear() { *this = {}; }
    int32_t GetWidth() const { return right - left; }
    int32_t GetHeight() const { return bottom - top; }
    RDPoint GetCenter() const { return {(left + right) / 2, (top + bottom) / 2}; }
    // With its edges.
    bool PtInRect(int x, int y) const { return x >= left && x <= right && y >= top && y <= bottom; }
    bool PtInRect(RDPoint point) const { return PtInRect(point.x, point.y); }
    // Without them.
    bool PtInRectMin(int x, int y) const { return x > left && x < right && y > top && y < bottom; }
    bool PtInRectMin(RDPoint point) const { return PtInRectMin(point.x, point.y); }
    friend bool operator==(const RDRect&, const RDRect&) = default;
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
    // 0 to 1. The eight bits are cut, so half is 127.
    void SetColor(float r, float g, float b, float a)
    {
        const glm::vec4 colour(r, g, b, a);
        if (IsSame(colour))
            return;
        *this = RDColor(int(r * 255), int(g * 255), int(b * 255), int(a * 255));
        _color = colour;
    }
    // Differences too small to be seen don't count.
    friend bool operator==(const RDColor& a, const RDColor& b) { return a.IsSame(b._color); }

private:
    bool IsSame(const glm::vec4& colour) const
    {
        const glm::vec4 away = _color - colour;
        return glm::dot(away, away) < 1e-10f;
    }

    uint32_t m_Color = 0;
    glm::vec4 _color{0};
};

// The kinds of controls that layouts name.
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
