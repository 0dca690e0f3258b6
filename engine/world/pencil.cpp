#include "engine/world/pencil.h"

#include "engine/gfx/program.h"
#include "engine/world/scenery.h"

#include <epoxy/gl.h>
#include <glm/gtc/type_ptr.hpp>

#include <utility>

namespace engine {
namespace {

// Or all of it, beyond the last part.
void DrawPart(const ModelMesh& mesh, uint32_t slot, uint32_t copies)
{
    const ModelMesh::Part whole{0, uint32_t(mesh.Indices().size())};
    const ModelMesh::Part& part = slot < mesh.Parts().size() ? mesh.Parts()[slot] : whole;
    glDrawElementsInstanced(GL_TRIANGLES, GLsizei(part.count), GL_UNSIGNED_INT,
                            reinterpret_cast<const void*>(size_t(part.first) * sizeof(uint32_t)), GLsizei(copies));
}

} // namespace

Pencil::Pencil()
{
    for (int layer = 0; layer < 32; ++layer)
        if (const Light* light = Light::On(layer))
            m_lights[size_t(layer)] = {glm::vec4(light->Owner().Place().Forward(), 0),
                                       glm::vec4(light->colour * light->intensity, 0)};
    glEnable(GL_DEPTH_TEST);
    glFrontFace(GL_CW);
    glColorMask(true, true, true, true);
    glActiveTexture(GL_TEXTURE0);
}

Pencil::~Pencil()
{
    glDisable(GL_CULL_FACE);
    glFrontFace(GL_CCW);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_STENCIL_TEST);
    glDisable(GL_POLYGON_OFFSET_FILL);
    glDepthFunc(GL_LESS);
    glDepthMask(true);
    glBindVertexArray(0);
}

void Pencil::Take(const Material& next)
{
    if (&next == m_material && next.Version() == m_version)
        return;
    m_material = &next;
    m_version = next.Version();
    Program& wanted = Program::Of(next, "Model/StandardModel");
    wanted.Use(&next);
    if (&wanted != m_program) {
        m_program = &wanted;
        m_placeOfObject = m_program->Place("u_object");
    }
    Texture* texture = Texture::White().get();
    for (const Material::Value& value : next.Values())
        if (value.texture && (value.name == "_MainTex" || value.name == "_Albedo"))
            texture = value.texture.get();
    glBindTexture(GL_TEXTURE_2D, texture->Id());
}

void Pencil::SetState(const ModelRenderer::Slot& slot)
{
    if (std::exchange(m_cull, slot.cull) != slot.cull) {
        if (slot.cull == 0)
            glDisable(GL_CULL_FACE);
        else
            glEnable(GL_CULL_FACE);
        glCullFace(slot.cull == 1 ? GL_FRONT : GL_BACK);
    }
    if (std::exchange(m_depthTest, slot.depthTest) != slot.depthTest)
        glDepthFunc(slot.depthTest == 8 ? GL_ALWAYS : slot.depthTest == 5 ? GL_GREATER : GL_LEQUAL);
    if (std::exchange(m_writesDepth, int(slot.writesDepth)) != int(slot.writesDepth))
        glDepthMask(slot.writesDepth);
    if (std::exchange(m_stencil, slot.stencil) != slot.stencil) {
        if (slot.stencil == 0 || slot.stencil == 3)
            glDisable(GL_STENCIL_TEST);
        else
            glEnable(GL_STENCIL_TEST);
        glStencilMask(0xff);
        glStencilFunc(slot.stencil == 1 ? GL_ALWAYS : GL_EQUAL, slot.stencil == 1 ? 1 : 0, 0xff);
        glStencilOp(GL_KEEP, GL_KEEP, slot.stencil == 1 ? GL_REPLACE : slot.stencil == 4 ? GL_INCR : GL_KEEP);
    }
}

void Pencil::Draw(const DrawnItem& item, const Material& look, uint32_t first, uint32_t count)
{
    Take(look);
    SetState(item.how);
    const LayerLight& light = m_lights[size_t(item.layer & 31)];
    glm::vec4 object[3] = {light.way, light.colour, {first, item.how.copies, 0, 0}};
    object[1].w = item.isSkinned;
    if (item.renderer) {
        object[0].w = item.renderer->receivesShadows && Scenery::The().shadows.on;
        const std::vector<LightMap>& maps = Scenery::The().lightMaps;
        if (const auto map = size_t(item.renderer->lightMap); map < maps.size() && maps[map].colour) {
            object[2].z = 1;
            glActiveTexture(GL_TEXTURE0 + Program::kLightMapUnit);
            glBindTexture(GL_TEXTURE_2D, maps[map].colour->Id());
            glActiveTexture(GL_TEXTURE0);
        }
    }
    glUniform4fv(m_placeOfObject, 3, glm::value_ptr(object[0]));
    item.mesh->Bind();
    if (item.IsDrawnTwice()) {
        glColorMask(false, false, false, false);
        DrawPart(*item.mesh, item.slot, item.how.copies * count);
        glColorMask(true, true, true, true);
    }
    DrawPart(*item.mesh, item.slot, item.how.copies * count);
}

} // namespace engine
