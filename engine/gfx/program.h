// Compiled shaders, for the rooms that draw. Everyone else names them through a Material. Main thread only.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Material;

class Program {
public:
    // What the material is drawn with. While its shader isn't there, or when it doesn't compile, it is the one of the
    // name `otherwise`. Needs a surface.
    static Program& Of(const Material& material, std::string_view otherwise = "UI/Default");
    static Program& Named(std::string_view name);

    // Makes it current, with its way of blending and the material's values; their textures take the units from 1 on.
    void Use(const Material* material = nullptr);
    // Where a uniform is, -1 when there is none.
    int Place(std::string_view uniform) const;

    // Where the samplers "u_copies", "u_shadow" and "u_lightMap" look.
    static constexpr int kCopiesUnit = 13, kShadowUnit = 14, kLightMapUnit = 15;

    enum class Blending : uint8_t { Alpha, Add, Multiply, None };
    Blending Blends() const { return m_blending; }

private:
    friend class Shaders;
    struct Uniform {
        std::string name;
        int place;
        unsigned type;
        int unit; // of a texture
    };
    bool Compile(std::string_view name, std::string_view source);
    void Apply(const Material& material);

    std::vector<Uniform> m_uniforms;
    unsigned m_id = 0;
    uint32_t m_surface = 0;
    uint32_t m_values = 0; // version of the material whose values it has
    Blending m_blending = Blending::Alpha;
    bool m_isBroken = false;
};

} // namespace engine
