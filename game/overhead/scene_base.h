// What is drawn over the figures of the scene: names, bars, talk, numbers. Whoever shows something owns its items and
// hangs them on a layer; an item that goes leaves its place by itself. Nothing here is an object of the engine: all
// items go straight into one list of triangles, below the windows. Main thread only.
//
//     SceneName name;
//     Overhead::The().Layer(OverheadLayer::Name).Add(name);
//     name.SetPos(head);                                     // where the main camera sees that point
//     name.WTextOut(0, -20, "阿澈", ColorUtility::COLOR_WHITE, kNameText);
//
// Lengths are units of the windows, x to the right and y down, from the parent's point.
#pragma once

#include "game/gui/gui_types.h"

#include "engine/gfx/camera.h"
#include "engine/gfx/draw_list.h"
#include "engine/ui/box.h"

#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

// What items are drawn onto.
struct SceneSheet {
    engine::DrawList list;
    engine::Rect view; // units, y up
    float pixelsPerUnit = 1;

    using Place = engine::ui::Affine;
    // Nothing for what can't be seen. The mesh lies within the bounds.
    void Draw(const engine::Mesh& mesh, const engine::Rect& bounds, engine::Texture* texture,
              engine::Material* material, const Place& place, float alpha, bool isCrisp);
};

class SceneBase {
public:
    SceneBase() = default;
    SceneBase(const SceneBase&) = delete;
    SceneBase& operator=(const SceneBase&) = delete;
    virtual ~SceneBase();

    // ---- Who hangs where: later ones lie above

    void Add(SceneBase& child);
    void Remove(SceneBase& child);
    SceneBase* Parent() const { return m_parent; }
    std::span<SceneBase* const> Children() const { return m_children; }
    // Draws the first one behind the second.
    void CheckIndex(SceneBase& behind, SceneBase& before);

    // ---- Where it is

    void SetPos(const glm::vec3& worldPoint);
    RDPoint Position() const { return m_position; }
    virtual RDPoint GetPos() const { return m_position; }
    void SetOffset(int x, int y) { Set(m_offset, {x, y}); }
    RDPoint Offset() const { return m_offset; }
    void SetSize(int width, int height) { Set(m_size, {width, height}); }
    RDSize GetSize() const { return m_size; }
    // The point of its area that lies on the place: 0 to 1 from the lower left.
    void SetPivot(float x, float y) { Set(m_pivot, {x, y}); }
    glm::vec2 Pivot() const { return m_pivot; }
    void SetScale(float x, float y) { Set(m_scale, {x, y}); }
    void SetAngle(float degrees) { Set(m_angle, degrees); } // clockwise
    void SetAlpha(float alpha) { Set(m_alpha, alpha); }     // of all that hangs on it
    void SetVisibleM(bool visible) { Set(m_visible, visible); }
    bool GetVisibleM() const { return m_visible; }
    // Where words lie on each other its own are read, before those of who stands nearer.
    void SetAhead(bool isAhead) { Set(m_isAhead, isAhead); }

    void Draw(SceneSheet& sheet, const SceneSheet::Place& parent, float alpha);

protected:
    // `place` has its own point as origin, y up.
    virtual void DrawOwn(SceneSheet&, const SceneSheet::Place&, float /*alpha*/) {}
    virtual bool IsShown() const { return m_visible; }
    // The lower left corner of its area, from its point.
    glm::vec2 Corner() const { return -m_pivot * glm::vec2(m_size.cx, m_size.cy); }

    // Stores a value that is seen.
    template <class Value>
    bool Set(Value& mine, const Value& value)
    {
        if (mine == value)
            return false;
        mine = value;
        Changed();
        return true;
    }
    static void Changed();
    // The place of all its words, from its point; none for most.
    virtual RDRect Words() const { return {}; }

private:
    friend class Overhead;

    SceneBase* m_parent = nullptr;
    engine::RecycledList<SceneBase*> m_children;
    RDPoint m_position, m_offset;
    RDSize m_size;
    glm::vec2 m_pivot{0.5f}, m_scale{1};
    float m_angle = 0, m_alpha = 1;
    bool m_visible = true, m_isAhead = false;
    bool m_givesWay = false; // others' words lie there
    float m_shown = 1;       // it comes and goes gently
};

// From back to front.
enum class OverheadLayer { Mark, Head, Name, NpcName, Talk, Stall, Hurt };

class Overhead {
public:
    static Overhead& The();

    SceneBase& Layer(OverheadLayer layer) { return m_layers[size_t(layer)]; }

    static inline bool ShowRender = true; // else roles show nothing over their heads

    // Once a frame, before the items are placed: how the camera sees the world.
    void TakeView(const engine::Camera& camera);
    // In units. What lies behind the camera is far outside.
    RDPoint ToUI(const glm::vec3& worldPoint) const;

    // Begins to be drawn, by the camera of the scene's windows.
    void Open();
    // Writes what is seen; all of it only when something changed.
    SceneSheet& Arrange(glm::ivec2 pixels, float pixelsPerUnit);

private:
    friend class SceneBase;
    void MarkEqualBars();
    void MakeRoomForNames();

    std::array<SceneBase, 7> m_layers;
    engine::FrameParts::Part m_part;
    SceneSheet m_sheet;
    bool m_isStale = true;
    uint32_t m_glyphs = 0; // their version in the list
    glm::ivec2 m_pixels{0};

    glm::mat4 m_toClip{1};
    glm::vec2 m_toUnits{1};
    std::vector<uint64_t> m_bars;  // scratch
    std::vector<uint64_t> m_taken; // cells of the screen with words, the same
};
