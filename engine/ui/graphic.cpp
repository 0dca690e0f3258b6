#include "engine/ui/graphic.h"

#include "engine/core/log.h"

namespace engine::ui {

// ---- Graphic

ui::Box& Graphic::Box() const
{
    if (!m_box) // asked before it woke
        const_cast<Graphic*>(this)->m_box = BoxOf(Owner());
    if (!m_box) {
        LogError("{} has no box: make its object with ui::Create", Describe());
        const_cast<Graphic*>(this)->m_box = Owner().Add<ui::Box>();
    }
    return *m_box;
}

void Graphic::SetMaterial(std::shared_ptr<engine::Material> material)
{
    if (material == m_material)
        return;
    m_material = std::move(material);
    LookChanged();
}

void Graphic::MeshChanged()
{
    m_isMeshStale = true;
    LookChanged();
}

void Graphic::LookChanged()
{
    if (m_box)
        m_box->Ask(ui::Box::Meshing);
}

void Graphic::OnWake()
{
    std::vector<Graphic*>& graphics = Box().m_graphics;
    graphics.insert(LiesBelow() ? graphics.begin() : graphics.end(), this);
    m_box->Ask(ui::Box::Ordering);
}

void Graphic::OnEnable()
{
    m_box->Ask(ui::Box::Meshing);
}

void Graphic::OnDisable()
{
    m_box->Ask(ui::Box::Meshing);
}

void Graphic::OnDestroy()
{
    std::erase(m_box->m_graphics, this);
    m_box->Ask(ui::Box::Ordering);
}

void Graphic::FillMesh(engine::Mesh& mesh)
{
    const Rect area = Box().Area();
    mesh.AddQuad(area.min, area.max, {0, 0}, {1, 1}, ToPixel(m_colour));
}

void Graphic::MakeMesh()
{
    m_isMeshStale = false;
    m_mesh.Clear();
    try {
        FillMesh(m_mesh);
        if (TakesEffects())
            for (size_t i = 0; i < Owner().Components().size(); ++i)
                if (auto* effect = dynamic_cast<MeshEffect*>(Owner().Components()[i].get()); effect && effect->IsLive())
                    effect->ChangeMesh(m_mesh);
    } catch (const std::exception& error) {
        LogError("the mesh of {} can't be made: {}", Describe(), error.what());
        m_mesh.Clear();
    }
    m_bounds = {};
    if (!m_mesh.Vertices().empty()) {
        m_bounds = {m_mesh.Vertices()[0].position, m_mesh.Vertices()[0].position};
        for (const Vertex& vertex : m_mesh.Vertices()) {
            m_bounds.min = glm::min(m_bounds.min, vertex.position);
            m_bounds.max = glm::max(m_bounds.max, vertex.position);
        }
    }
}

// ---- Mesh effects

void MeshEffect::EffectChanged()
{
    if (const Box* box = BoxOf(Owner()))
        for (Graphic* graphic : box->Graphics())
            graphic->MeshChanged();
}

namespace {

const std::shared_ptr<Material>& OutlineMaterial()
{
    static const std::shared_ptr<Material> material = Material::Create("UI/TextOutline");
    return material;
}

} // namespace

// An outlined text has its own material, unless the game gave it another one. What the outline doesn't work on wouldn't
// be seen with it.
void Outline::SwapMaterial(const std::shared_ptr<Material>& from, const std::shared_ptr<Material>& to)
{
    if (const Box* box = BoxOf(Owner()))
        for (Graphic* graphic : box->Graphics())
            if (graphic->TakesEffects() && graphic->Material() == from)
                graphic->SetMaterial(to);
}

void Outline::SetColour(const glm::vec4& colour)
{
    if (colour == m_colour)
        return;
    m_colour = colour;
    EffectChanged();
}

void Outline::SetWidth(glm::vec2 width)
{
    width = glm::max(width, 0.f);
    if (width == m_width)
        return;
    m_width = width;
    EffectChanged();
}

void Outline::OnEnable()
{
    SwapMaterial(nullptr, OutlineMaterial());
    MeshEffect::OnEnable();
}

void Outline::OnDisable()
{
    SwapMaterial(OutlineMaterial(), nullptr);
    MeshEffect::OnDisable();
}

// Each triangle spans its character's whole box, so it knows the character's part of the texture by itself.
void Outline::ChangeMesh(engine::Mesh& mesh)
{
    mesh.ReadTriangles(m_vertices);
    std::vector<VertexExtra> extras(m_vertices.size());
    for (size_t first = 0; first + 2 < m_vertices.size(); first += 3) {
        Vertex* corner = &m_vertices[first];
        const Rect place{glm::min(glm::min(corner[0].position, corner[1].position), corner[2].position),
                         glm::max(glm::max(corner[0].position, corner[1].position), corner[2].position)};
        const Rect uv{glm::min(glm::min(corner[0].uv, corner[1].uv), corner[2].uv),
                      glm::max(glm::max(corner[0].uv, corner[1].uv), corner[2].uv)};
        if (place.IsEmpty())
            continue; // nothing to see
        const glm::vec2 uvWidth = uv.Size() / place.Size() * m_width;
        for (int i = 0; i < 3; ++i) {
            const glm::bvec2 isUpper = glm::greaterThan(corner[i].position, place.Centre());
            const glm::bvec2 isUpperUv = glm::greaterThan(corner[i].uv, uv.Centre());
            corner[i].position += glm::mix(-m_width, m_width, isUpper);
            corner[i].uv += glm::mix(-uvWidth, uvWidth, isUpperUv);
            extras[first + size_t(i)] = {uv.min, uv.max, m_width, m_colour};
        }
    }
    mesh.WriteTriangles(m_vertices, std::move(extras));
}

} // namespace engine::ui
