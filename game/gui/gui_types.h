// Stand-in until the base is there.
#pragma once
#include <cmath>
#include <cstdint>
#include <glm/vec4.hpp>
struct RDPoint {
    int32_t x = 0, y = 0;
    friend bool operator==(const RDPoint&, const RDPoint&) = default;
};
struct RDSize {
    int32_t cx = 0, cy = 0;
    friend bool operator==(const RDSize&, const RDSize&) = default;
};
class RDColor {
public:
    RDColor() : RDColor(0u) {}
    explicit RDColor(uint32_t color)
        : m_Color(color), _color(glm::vec4(color >> 16 & 255, color >> 8 & 255, color & 255, color >> 24) / 255.f)
    {
    }
    RDColor(int r, int g, int b, int a)
        : RDColor(uint32_t(a) << 24 | uint32_t(r) << 16 | uint32_t(g) << 8 | uint32_t(b))
    {
    }
    void SetRGBA(int r, int g, int b, int a) { *this = RDColor(r, g, b, a); }
    uint32_t Color() const { return m_Color; }
    const glm::vec4& GetColor() const { return _color; }
    friend bool operator==(const RDColor& a, const RDColor& b) { return a._color == b._color; }

private:
    uint32_t m_Color;
    glm::vec4 _color;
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
