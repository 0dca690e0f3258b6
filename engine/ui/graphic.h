// What is drawn in a box. A graphic whose looks changed makes its mesh anew once, before the next drawing; moving,
// fading and hiding it costs no mesh. Main thread only.
#pragma once

#include "engine/core/behaviour.h"
#include "engine/gfx/material.h"
#include "engine/gfx/mesh.h"
#include "engine/gfx/rect.h"
#include "engine/ui/box.h"

#include <glm/vec4.hpp>

#include <memory>

namespace engine::ui {

// Derive from it, or from Image, and fill the mesh. A box may have several; the one added last lies above.
class Graphic : public Component {
public:
    // 0 to 1 for red, green, blue and alpha.
    const glm::vec4& Colour() const { return m_colour; }
    void SetColour(const glm::vec4& colour) { Set(m_colour, colour); }

    // None is the default one. Values set on a material are seen at the next drawing, within masks too.
    const std::shared_ptr<engine::Material>& Material() const { return m_material; }
    void SetMaterial(std::shared_ptr<engine::Material> material);

    // Whether presses on its rectangle are for it (and what handles them above it), or go through to what lies below.
    bool isPointerTarget = true;

    ui::Box& Box() const;

    // Ask for a new mesh before the next drawing.
    void MeshChanged();
    // The texture or the material is another one.
    void LookChanged();

    // The mesh as it was drawn last.
    const engine::Mesh& DrawnMesh() const { return m_mesh; }

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

protected:
    // Local space: the pivot is (0, 0), y up. The mesh is empty. At first one quad over the area in the colour.
    virtual void FillMesh(engine::Mesh& mesh);
    // None is white.
    virtual engine::Texture* ShownTexture() { return nullptr; }
    // Corners go to whole pixels, as for texts.
    virtual bool IsCrisp() const { return false; }
    // Whether the mesh still fits a canvas with that many pixels for each unit.
    virtual bool IsMadeFor(float /*pixelsPerUnit*/) const { return true; }
    // Whether the mesh effects of the object work on it.
    virtual bool TakesEffects() const { return true; }
    // Lies below the graphics that were added earlier.
    virtual bool LiesBelow() const { return false; }

    // Stores a value that the mesh depends on.
    template <class Value>
    void Set(Value& mine, const Value& value)
    {
        if (mine == value)
            return;
        mine = value;
        MeshChanged();
    }

private:
    friend class Canvas;
    friend class Outline;
    void MakeMesh();

    glm::vec4 m_colour{1};
    std::shared_ptr<engine::Material> m_material;
    ui::Box* m_box = nullptr;
    engine::Mesh m_mesh;
    Rect m_bounds; // of the mesh
    bool m_isMeshStale = true;
};

// Changes the meshes of the graphics on the same object, each time they are made. Several work in the order of adding.
class MeshEffect : public Component {
public:
    virtual void ChangeMesh(engine::Mesh& mesh) = 0;

    // The effect works differently now.
    void EffectChanged();

    void OnEnable() override { EffectChanged(); }
    void OnDisable() override { EffectChanged(); }
};

// Grows each character by the width and draws a line around it, through the material "UI/TextOutline".
class Outline : public MeshEffect {
public:
    explicit Outline(glm::vec2 width = glm::vec2(1)) : m_width(width) {}

    const glm::vec4& Colour() const { return m_colour; }
    void SetColour(const glm::vec4& colour);
    // In units.
    glm::vec2 Width() const { return m_width; }
    void SetWidth(glm::vec2 width);
    void SetWidth(float width) { SetWidth(glm::vec2(width)); }

    void ChangeMesh(engine::Mesh& mesh) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void SwapMaterial(const std::shared_ptr<engine::Material>& from, const std::shared_ptr<engine::Material>& to);

    glm::vec4 m_colour{0, 0, 0, 1};
    glm::vec2 m_width;
    std::vector<Vertex> m_vertices; // scratch
};

} // namespace engine::ui
