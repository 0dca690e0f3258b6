#include "engine/world/copies.h"

#include "engine/gfx/program.h"
#include "engine/gfx/surface.h"

#include <epoxy/gl.h>
#include <glm/matrix.hpp>

#include <algorithm>

namespace engine {
namespace {

constexpr size_t kWidth = 1024; // as the vertex stage counts

void AddRows(std::vector<glm::vec4>& values, const glm::mat4& place)
{
    const glm::mat4 rows = glm::transpose(place);
    values.insert(values.end(), {rows[0], rows[1], rows[2]});
}

} // namespace

void Copies::Clear()
{
    m_values.clear();
    m_list.clear();
}

uint32_t Copies::Add(const ModelRenderer& renderer)
{
    const auto place = uint32_t(m_values.size());
    m_values.push_back(renderer.lightMapPlace);
    if (renderer.IsSkinned()) {
        renderer.ReadBones(m_bones);
        m_values.insert(m_values.end(), m_bones.begin(), m_bones.end());
    } else {
        AddRows(m_values, renderer.Owner().Place().ToWorld());
    }
    return place;
}

uint32_t Copies::Add(const FrozenModel& model)
{
    const auto place = uint32_t(m_values.size());
    m_values.emplace_back(1, 1, 0, 0);
    if (model.bones.empty())
        AddRows(m_values, model.place);
    else
        m_values.insert(m_values.end(), model.bones.begin(), model.bones.end());
    return place;
}

uint32_t Copies::Send()
{
    if (std::exchange(m_surface, Surface::Serial()) != Surface::Serial())
        m_held = {};
    const auto first = uint32_t(m_values.size());
    for (const uint32_t place : m_list)
        m_values.emplace_back(float(place), 0, 0, 0);
    const int rows = int((m_values.size() + kWidth - 1) / kWidth);
    m_values.resize(size_t(rows) * kWidth);

    std::rotate(m_held.begin(), m_held.begin() + 1, m_held.end());
    Held& held = m_held.front();
    glActiveTexture(GL_TEXTURE0 + Program::kCopiesUnit);
    if (held.rows < rows) {
        glDeleteTextures(1, &held.texture);
        glGenTextures(1, &held.texture);
        held.rows = rows + rows / 2;
        glBindTexture(GL_TEXTURE_2D, held.texture);
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA32F, GLsizei(kWidth), held.rows);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    }
    glBindTexture(GL_TEXTURE_2D, held.texture);
    if (rows > 0)
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, GLsizei(kWidth), rows, GL_RGBA, GL_FLOAT, m_values.data());
    glActiveTexture(GL_TEXTURE0);
    return first;
}

} // namespace engine
