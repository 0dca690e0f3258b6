// How something is drawn: a shader by its name and the values it works with. Main thread only.
//
// Clipping is no part of it: whatever a material is used for, masks work, and always with the values set last.
#pragma once

#include <glm/vec4.hpp>

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Texture;

class Shaders {
public:
    // One text in GLSL ES 3.0 for both stages, which are told apart by `#ifdef VERTEX` and `#ifdef FRAGMENT`. Materials
    // of that name use it from then on. It is compiled at its first use; one that doesn't compile is told with the
    // driver's words, and the default one takes its place.
    //
    // Without `#ifdef VERTEX` it is a fragment stage for the interface: it reads `_MainTex`, `uv` and `colour` (and, in
    // outlined texts, `glyphUv`, `outlineSize`, `outlineColour`) and writes `result`.
    //     #pragma value _Brightness 1      what a uniform is until a material sets it, else 0; up to four numbers
    //     #pragma blend add                or multiply, none; alpha when nothing is said
    static void Register(std::string_view name, std::string source);
    // All files below the folder, "UI/SpriteGray.glsl" as "UI/SpriteGray". Answers how many.
    static int RegisterFolder(const std::string& folder);
    static bool Has(std::string_view name);
};

class Material : public std::enable_shared_from_this<Material> {
public:
    // A shader that isn't there (yet) is told once; the default one draws until it comes.
    static std::shared_ptr<Material> Create(std::string_view shader);
    // One of its own, with the same shader and values.
    std::shared_ptr<Material> Clone() const;
    // For pictures and texts without wishes.
    static const std::shared_ptr<Material>& Default();

    const std::string& Shader() const { return m_shader; }
    // Values stay where the new shader knows them too.
    void SetShader(std::string_view name);

    // By the name of the shader's uniform, "_Brightness". Names that the shader doesn't know are kept and harm nothing.
    void Set(std::string_view name, float value) { Set(name, glm::vec4(value, 0, 0, 0)); }
    void Set(std::string_view name, const glm::vec4& value);
    void Set(std::string_view name, std::shared_ptr<Texture> texture);
    // The value set last, else the shader's own, else 0.
    glm::vec4 Get(std::string_view name) const;
    // Whether the shader has such a value.
    bool Has(std::string_view name) const;

    // Changes with each value.
    uint32_t Version() const { return m_version; }

    struct Value {
        std::string name;
        glm::vec4 value{0};
        std::shared_ptr<Texture> texture;
    };
    const std::vector<Value>& Values() const { return m_values; }

private:
    Material() = default;
    Value& Slot(std::string_view name);

    std::string m_shader;
    std::vector<Value> m_values;
    uint32_t m_version = 0;
};

} // namespace engine
