/*
 * Keeps shader sources by name, compiles them into GL programs when they are first drawn with, and
 * hands a material's values to them. Materials hold just the shader's name, so a source can be
 * registered or replaced after the material was made. For drawing, a program is looked up by
 * material or name, then used, which sets the blending and applies the material. Version numbers
 * spare the uniforms that a program already has, and the surface's serial tells when a program
 * must be compiled again.
 */
#include "engine/gfx/material.h"

#include "engine/core/log.h"
#include "engine/gfx/program.h"
#include "engine/gfx/surface.h"
#include "engine/gfx/texture.h"

#include "common/file.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <sstream>

namespace engine {
namespace {

constexpr std::string_view kDefaultShader = "UI/Default";

constexpr const char* kDefaultSource = R"(
void main()
{
    result = texture(_MainTex, uv) * colour;
}
)";

// Puts the shape of a mask into the stencil buffer.
constexpr const char* kMaskSource = R"(
void main()
{
    if (texture(_MainTex, uv).a * colour.a < 0.01)
        discard;
    result = vec4(1);
}
)";

// GLSL ES wants the version on the very first line, so nothing, not even a line break, may come
// before it. The fragment stage has no default precision for floats, hence the precision lines.
constexpr const char* kHead = R"(#version 300 es
precision highp float;
precision highp int;
precision highp sampler2D;
)";

// What a source without a vertex stage of its own gets.
constexpr const char* kInterfaceHead = R"(
#ifdef VERTEX
layout(location = 0) in vec2 a_position;
layout(location = 1) in vec2 a_uv;
layout(location = 2) in vec4 a_colour;
layout(location = 3) in vec2 a_uv1;
layout(location = 4) in vec2 a_uv2;
layout(location = 5) in vec2 a_uv3;
layout(location = 6) in vec4 a_tangent;
uniform vec2 u_pixels;
out vec2 uv;
out vec4 colour;
out vec4 glyphUv;
out vec2 outlineSize;
out vec4 outlineColour;
void main()
{
    gl_Position = vec4(a_position / u_pixels * 2.0 - 1.0, 0, 1);
    uv = a_uv;
    colour = a_colour;
    glyphUv = vec4(a_uv1, a_uv2);
    outlineSize = a_uv3;
    outlineColour = a_tangent;
}
#else
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 colour;
in vec4 glyphUv;
in vec2 outlineSize;
in vec4 outlineColour;
out vec4 result;
)";

// Filled by the room that draws the world.
struct OwnUnit {
    std::string_view sampler;
    int unit;
};
// These samplers get fixed texture units and stay out of a program's uniform list, so applying a
// material never rebinds them.
constexpr OwnUnit kOwnUnits[] = {
    {"u_copies", Program::kCopiesUnit}, {"u_shadow", Program::kShadowUnit}, {"u_lightMap", Program::kLightMapUnit}};

// The source outlives the program: after a change of surface the program is built again from it.
struct Shader {
    std::string source;
    Program program;
    std::map<std::string, glm::vec4, std::less<>> values; // its uniforms, and what they are until they are set
};

// Built on first call, so other static objects may register shaders while the program starts.
// Nothing is ever erased, and map nodes don't move, so references to a shader or its program stay
// valid when more are added.
std::map<std::string, Shader, std::less<>>& All()
{
    static std::map<std::string, Shader, std::less<>> all = [] {
        std::map<std::string, Shader, std::less<>> builtIn;
        builtIn[std::string(kDefaultShader)].source = kDefaultSource;
        builtIn["UI/Mask"].source = kMaskSource;
        return builtIn;
    }();
    return all;
}

// Versions are unique among all materials, so a program can tell whose values it has.
uint32_t s_versions = 0;

void ReadValues(Shader& shader)
{
    std::istringstream lines(shader.source);
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string first, second, name;
        glm::vec4 value(0);
        words >> first >> second >> name;
        if (first == "uniform") {
            name = name.substr(0, name.find_first_of(";[ "));
            shader.values.try_emplace(name, glm::vec4(0));
        } else if (first == "#pragma" && second == "value" && words >> value.x) {
            for (int i = 1; i < 4 && words >> value[i]; ++i) {
            }
            shader.values[name] = value;
        }
    }
}

} // namespace

void Shaders::Register(std::string_view name, std::string source)
{
    Shader& shader = All()[std::string(name)];
    // A program's id means something only in the surface it was made for. In another one the same
    // number could belong to a different program, so it is deleted only when the serials match.
    if (shader.program.m_id && Surface::Current() && shader.program.m_surface == Surface::Serial())
        glDeleteProgram(shader.program.m_id);
    // Starts from nothing, so that neither the old program nor values that only the old source
    // declared remain.
    shader = Shader();
    shader.source = std::move(source);
    ReadValues(shader);
    Surface::Changed();
}

int Shaders::RegisterFolder(const std::string& folder)
{
    int count = 0;
    std::error_code error;
    // With the error code, a folder that can't be opened gives an empty loop instead of an
    // exception, and the warning follows below.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, error)) {
        if (entry.path().extension() != ".glsl")
            continue;
        std::optional<std::string> source = common::ReadFile(entry.path().string());
        if (!source)
            continue;
        Register(std::filesystem::relative(entry.path(), folder).replace_extension().generic_string(),
                 std::move(*source));
        ++count;
    }
    if (error)
        LogWarning("shaders: the folder {} can't be read: {}", folder, error.message());
    return count;
}

// Says only that a source is registered. One that fails to compile counts too.
bool Shaders::Has(std::string_view name)
{
    return All().contains(name);
}

std::shared_ptr<Material> Material::Create(std::string_view shader)
{
    std::shared_ptr<Material> material(new Material());
    material->SetShader(shader);
    return material;
}

std::shared_ptr<Material> Material::Clone() const
{
    std::shared_ptr<Material> copy = Create(m_shader);
    // The copy got a version of its own in Create, so the values can be put in directly. Textures
    // are shared, not copied.
    copy->m_values = m_values;
    return copy;
}

const std::shared_ptr<Material>& Material::Default()
{
    static const std::shared_ptr<Material> material = Create(kDefaultShader);
    return material;
}

void Material::SetShader(std::string_view name)
{
    m_shader = name;
    Surface::Changed();
    m_version = ++s_versions;
}

// Finds the entry or adds an empty one, and marks the material as changed before the caller writes
// to it. The reference points into the vector, so it is good only until another name is added.
Material::Value& Material::Slot(std::string_view name)
{
    m_version = ++s_versions;
    Surface::Changed();
    for (Value& value : m_values)
        if (value.name == name)
            return value;
    return m_values.emplace_back(Value{std::string(name)});
}

void Material::Set(std::string_view name, const glm::vec4& value)
{
    // Setting the same value again costs no new version and no redraw. Only a known entry counts:
    // a first 0 is still stored, since it may have to override a shader's default of 1.
    for (const Value& known : m_values)
        if (known.name == name && known.value == value)
            return;
    Slot(name).value = value;
}

void Material::Set(std::string_view name, std::shared_ptr<Texture> texture)
{
    Slot(name).texture = std::move(texture);
}

glm::vec4 Material::Get(std::string_view name) const
{
    for (const Value& value : m_values)
        if (value.name == name)
            return value.value;
    if (const auto shader = All().find(m_shader); shader != All().end())
        if (const auto value = shader->second.values.find(name); value != shader->second.values.end())
            return value->second;
    return glm::vec4(0);
}

// Asks the shader alone, so a value set under a name it doesn't declare answers false, though Get
// returns it. Declared samplers count as well.
bool Material::Has(std::string_view name) const
{
    const auto shader = All().find(m_shader);
    return shader != All().end() && shader->second.values.contains(name);
}

Program& Program::Of(const Material& material, std::string_view otherwise)
{
    const auto found = All().find(material.Shader());
    if (found == All().end()) {
        static std::map<std::string, bool, std::less<>> told;
        // The exchange answers false only the first time a name comes by, so each missing shader
        // is told once and not at every draw.
        if (!std::exchange(told[material.Shader()], true))
            LogWarning("there is no shader \"{}\" (yet): \"{}\" draws in its place", material.Shader(), otherwise);
        return Named(otherwise);
    }
    Program& program = Named(material.Shader());
    return program.m_isBroken ? Named(otherwise) : program;
}

Program& Program::Named(std::string_view name)
{
    const auto found = All().find(name);
    // Ends after one step, as the default shader is in the map from the start.
    if (found == All().end())
        return Named(kDefaultShader);
    Shader& shader = found->second;
    Program& program = shader.program;
    // Compiles once for each surface. The serial is noted before compiling, so a broken shader
    // isn't tried again at every draw but only after a new surface or a new source.
    if (program.m_surface != Surface::Serial()) {
        program = Program();
        program.m_surface = Surface::Serial();
        program.m_isBroken = !program.Compile(name, shader.source);
    }
    return program;
}

bool Program::Compile(std::string_view name, std::string_view source)
{
    // A plain search through the text. When a source names several, the last in this list wins:
    // none over multiply, multiply over add.
    for (const auto& [word, blending] :
         {std::pair("#pragma blend add", Blending::Add), std::pair("#pragma blend multiply", Blending::Multiply),
          std::pair("#pragma blend none", Blending::None)})
        if (source.find(word) != std::string_view::npos)
            m_blending = blending;

    const bool isWhole = source.find("#ifdef VERTEX") != std::string_view::npos;
    m_id = glCreateProgram();
    for (const GLenum stage : {GL_VERTEX_SHADER, GL_FRAGMENT_SHADER}) {
        const char* stageName = stage == GL_VERTEX_SHADER ? "VERTEX" : "FRAGMENT";
        std::string text = fmt::format("{}#define {}\n", kHead, stageName);
        // The interface head leaves its #else branch open, and the source goes into it, closed by
        // the #endif below. So the vertex stage skips the source and uses the head's own main. The
        // #line makes the driver count lines from the start of the source.
        if (!isWhole)
            text += kInterfaceHead;
        text += fmt::format("#line 1\n{}\n{}", source, isWhole ? "" : "#endif\n");
        const unsigned shader = glCreateShader(stage);
        const char* start = text.c_str();
        glShaderSource(shader, 1, &start, nullptr);
        glCompileShader(shader);
        GLint isCompiled = 0;
        glGetShaderiv(shader, GL_COMPILE_STATUS, &isCompiled);
        if (!isCompiled) {
            char words[1000] = {};
            glGetShaderInfoLog(shader, sizeof words, nullptr, words);
            LogError("shader \"{}\" doesn't compile, a default one draws in its place: {}", name, words);
        }
        glAttachShader(m_id, shader);
        glDeleteShader(shader); // lives on with the program
        if (!isCompiled) {
            glDeleteProgram(std::exchange(m_id, 0));
            return false;
        }
    }
    glLinkProgram(m_id);
    GLint isLinked = 0;
    glGetProgramiv(m_id, GL_LINK_STATUS, &isLinked);
    if (!isLinked) {
        char words[1000] = {};
        glGetProgramInfoLog(m_id, sizeof words, nullptr, words);
        LogError("shader \"{}\" doesn't link, a default one draws in its place: {}", name, words);
        glDeleteProgram(std::exchange(m_id, 0));
        return false;
    }

    GLint count = 0;
    glGetProgramiv(m_id, GL_ACTIVE_UNIFORMS, &count);
    int unit = 1;
    // glUniform1i below writes to the program in use, so it must be this one.
    glUseProgram(m_id);
    for (GLint i = 0; i < count; ++i) {
        char uniform[200] = {};
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(m_id, GLuint(i), sizeof uniform, nullptr, &size, &type, uniform);
        const int place = glGetUniformLocation(m_id, uniform);
        std::string_view plain = uniform;
        // GL reports an array as "name[0]". The location was asked for with the full name, the
        // list keeps the plain one.
        plain = plain.substr(0, plain.find('['));
        if (const auto own = std::ranges::find(kOwnUnits, plain, &OwnUnit::sampler); own != std::end(kOwnUnits)) {
            glUniform1i(place, own->unit);
            continue;
        }
        // _MainTex gets no number, because samplers start at unit 0. Others count from 1 in the
        // order the driver lists them: with _MainTex, _Mask and _Noise, the last two may get 1 and
        // 2.
        const bool isExtraTexture = type == GL_SAMPLER_2D && plain != "_MainTex";
        m_uniforms.push_back({std::string(plain), place, type, isExtraTexture ? unit : 0});
        if (isExtraTexture)
            glUniform1i(place, unit++);
    }
    return true;
}

int Program::Place(std::string_view uniform) const
{
    for (const Uniform& known : m_uniforms)
        if (known.name == uniform)
            return known.place;
    // GL ignores writes to location -1, so callers needn't check for a uniform that the driver
    // dropped as unused.
    return -1;
}

void Program::Use(const Material* material)
{
    glUseProgram(m_id);
    // Alpha has its own factors below: half transparent over a target alpha of 0.5 gives 0.5 + 0.5
    // * 0.5 = 0.75, where the colour's factors would give 0.5. Add and multiply leave the target's
    // alpha as it is.
    if (m_blending == Blending::None)
        glDisable(GL_BLEND);
    else
        glEnable(GL_BLEND);
    // The target's own alpha stays right, so that it can be shown as a picture.
    if (m_blending == Blending::Alpha)
        glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    else if (m_blending == Blending::Add)
        glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
    else if (m_blending == Blending::Multiply)
        glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE);
    if (material)
        Apply(*material);
}

void Program::Apply(const Material& material)
{
    // Uniforms stay in the program between draws, so they are sent only when another material or a
    // changed one comes. Texture units are shared by all programs, so textures are bound every
    // time.
    const bool isNew = std::exchange(m_values, material.Version()) != material.Version();
    for (const Uniform& uniform : m_uniforms) {
        if (uniform.unit) {
            const auto& values = material.Values();
            const auto set = std::ranges::find(values, uniform.name, &Material::Value::name);
            Texture& texture = set != values.end() && set->texture ? *set->texture : *Texture::White();
            const unsigned id = texture.Id(); // before the unit is chosen: it may upload
            glActiveTexture(GL_TEXTURE0 + GLenum(uniform.unit));
            glBindTexture(GL_TEXTURE_2D, id);
            glActiveTexture(GL_TEXTURE0);
            continue;
        }
        // Names without the underscore, such as u_pixels, are no material values and are left to
        // the drawing code.
        if (!isNew || !uniform.name.starts_with('_'))
            continue;
        const glm::vec4 value = material.Get(uniform.name);
        switch (uniform.type) {
        case GL_FLOAT:
            glUniform1f(uniform.place, value.x);
            break;
        case GL_FLOAT_VEC2:
            glUniform2f(uniform.place, value.x, value.y);
            break;
        case GL_FLOAT_VEC3:
            glUniform3f(uniform.place, value.x, value.y, value.z);
            break;
        case GL_FLOAT_VEC4:
            glUniform4f(uniform.place, value.x, value.y, value.z, value.w);
            break;
        case GL_INT:
        case GL_BOOL:
            // Cuts off the fraction, so 2.7 becomes 2, and 0.5 is false for a bool.
            glUniform1i(uniform.place, int(value.x));
            break;
        default:
            break;
        }
    }
}

} // namespace engine
