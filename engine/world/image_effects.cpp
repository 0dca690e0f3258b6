#include "engine/world/image_effects.h"

#include "common/json.h"
#include "engine/core/scene_file.h"
#include "engine/gfx/program.h"
#include "engine/gfx/render_target.h"
#include "engine/gfx/surface.h"

#include <epoxy/gl.h>
#include <glm/common.hpp>

#include <utility>

namespace engine {
namespace {

// The shaders know by themselves where the corners are.
void DrawWhole()
{
    static uint32_t s_surface = 0;
    static GLuint s_nothing = 0;
    if (std::exchange(s_surface, Surface::Serial()) != Surface::Serial())
        glGenVertexArrays(1, &s_nothing);
    glBindVertexArray(s_nothing);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glBindVertexArray(0);
}

std::shared_ptr<RenderTarget> Glow(const RenderTarget& picture)
{
    const glm::ivec2 size = glm::max(picture.Size() / 4, 1);
    std::shared_ptr<RenderTarget> from, to;
    Program& program = Program::Named("World/Bright");
    program.Use();
    const int step = program.Place("u_step");
    for (int pass = 0; pass < 2; ++pass) {
        to = RenderTarget::Temporary(size, false);
        to->Bind();
        glBindTexture(GL_TEXTURE_2D, (pass ? *from : picture).AsTexture()->Id());
        glUniform4f(step, pass ? 0 : 1.2f / float(size.x), pass ? 1.2f / float(size.y) : 0, pass ? 0 : 0.72f, 0);
        DrawWhole();
        if (pass == 0)
            from = to;
    }
    return to;
}

} // namespace

ENGINE_COMPONENT(ImageEffects)

void ImageEffects::Apply(const RenderTarget& picture, RenderTarget& target) const
{
    const std::shared_ptr<RenderTarget> glow = bloom > 0 ? Glow(picture) : nullptr;
    target.Bind();
    Program& program = Program::Named("World/Effects");
    program.Use();
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, (glow ? glow->AsTexture() : picture.AsTexture())->Id());
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, picture.AsTexture()->Id());
    glUniform4f(program.Place("u_look"), grey, brightness, contrast, saturation);
    glUniform4f(program.Place("u_detail"), sharpen, bloom, dark / 100, dither);
    const glm::vec2 pixel = 1.f / glm::vec2(picture.Size());
    glUniform4f(program.Place("u_pixel"), pixel.x, pixel.y, smoothsEdges, 0);
    DrawWhole();
}

bool ImageEffects::SetField(std::string_view name, const nlohmann::json& value)
{
    const std::pair<std::string_view, float ImageEffects::*> numbers[] = {
        {"grey", &ImageEffects::grey},         {"brightness", &ImageEffects::brightness},
        {"contrast", &ImageEffects::contrast}, {"saturation", &ImageEffects::saturation},
        {"sharpen", &ImageEffects::sharpen},   {"bloom", &ImageEffects::bloom},
        {"dark", &ImageEffects::dark}};
    for (const auto& [known, field] : numbers)
        if (name == known) {
            this->*field = value.get<float>();
            return true;
        }
    if (name == "dither")
        dither = value.get<bool>();
    else if (name == "smoothsEdges")
        smoothsEdges = value.get<bool>();
    else
        return false;
    return true;
}

} // namespace engine
