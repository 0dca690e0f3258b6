// The shaders of the world, under the names that models and the game ask for.
//
// Values that a shader may state for the drawing itself: _Queue (below 2450 solid, then what lies over it, from 3000 on
// what is seen through), _Cull (0 none, 1 front, 2 back), _ZTest (4 nearer or same, 5 behind, 8 always), _ZWrite,
// _Stencil (1 marks the pixels, 2 spares the marked ones), _Copies (drawn that often, told apart by gl_InstanceID).
// Models with an _OccludeColor that isn't clear shine through what hides them.
#include "engine/gfx/material.h"

#include <fmt/format.h>

#include <string>
#include <utility>

namespace engine {
namespace {

constexpr const char* kBody = R"(
#pragma value _StatusColor 1 1 1 1
#pragma value _Color 1 1 1 1
#pragma value _Alpha 1
layout(std140) uniform Scene {
    mat4 u_toScreen;
    mat4 u_toShadow;
    vec4 u_eye;
    vec4 u_fog;       // colour; 1 when it is on
    vec4 u_fogRange;  // where it begins, 1 / its depth
    vec4 u_sky;
    vec4 u_ground;
    vec4 u_shade;     // colour of shadows
    vec4 u_pixels;
};
// The way of the light and whether shadows fall here; its colour and whether bones bend the mesh; where the list of
// copies begins, how often each is drawn, and whether there is a light map.
uniform vec4 u_object[3];
uniform vec4 _StatusColor;
uniform vec4 _Color;
uniform float _Alpha;
uniform float _Emission;

#ifdef VERTEX
layout(location = 0) in vec3 a_position;
layout(location = 1) in vec3 a_normal;
layout(location = 2) in vec2 a_uv;
layout(location = 3) in vec2 a_lightUv;
layout(location = 4) in vec4 a_colour;
layout(location = 5) in vec4 a_bones;
layout(location = 6) in vec4 a_weights;
// Of each copy: its place in the light map, then three rows of its place, or of each bone's.
uniform sampler2D u_copies;
vec4 Copied(int at)
{
    return texelFetch(u_copies, ivec2(at & 1023, at >> 10), 0);
}
out vec2 uv;
out vec4 colour;
out float fog;
#ifdef SHADOWED
out vec3 shadowAt;
out vec2 lightUv;
#endif
#ifdef FACING
out float edge;
#endif
#if defined(HOLE) || defined(HEAVES)
out vec3 at;
#endif
invariant gl_Position;
void main()
{
    int times = int(u_object[2].y);
    int copy = int(Copied(int(u_object[2].x) + gl_InstanceID / times).x);
    vec4 rows[3];
    if (u_object[1].w > 0.0) {
        for (int r = 0; r < 3; ++r)
            rows[r] = Copied(copy + 1 + int(a_bones.x) * 3 + r) * a_weights.x;
        for (int i = 1; i < 4; ++i)
            for (int r = 0; r < 3 && a_weights[i] > 0.0; ++r)
                rows[r] += Copied(copy + 1 + int(a_bones[i]) * 3 + r) * a_weights[i];
    } else {
        for (int r = 0; r < 3; ++r)
            rows[r] = Copied(copy + 1 + r);
    }
    vec4 own = vec4(a_position, 1);
    vec3 place = vec3(dot(rows[0], own), dot(rows[1], own), dot(rows[2], own));
#ifdef HEAVES
    // Rings around a point, coarse enough that their facets show.
    float away = mod(distance(own.xz, _WaveSource.xz), _WaveLength);
    place.y += abs(_WaveHeight * sin((away / _WaveLength + _WaveFrequency * u_eye.w) * 6.2831853));
    at = place;
#endif
    gl_Position = u_toScreen * vec4(place, 1);
    vec3 normal = normalize(vec3(dot(rows[0].xyz, a_normal), dot(rows[1].xyz, a_normal), dot(rows[2].xyz, a_normal)));
    uv = a_uv;
    colour = a_colour * _Color * _StatusColor;
#ifdef AROUND
    float turn = float(gl_InstanceID % times) * 0.7853982;
    gl_Position.xy += vec2(cos(turn), sin(turn)) * vec2(u_pixels.y / u_pixels.x, 1) * _Outline * 2.5 * gl_Position.w;
    colour = vec4(1);
#elif !defined(PLAIN)
    // Soft from the lit side to the shaded one, as paper lanterns light.
    float lit = dot(normal, -u_object[0].xyz) * 0.5 + 0.5;
    lit = lit * lit * 1.15;
    vec3 light = mix(u_ground.rgb, u_sky.rgb, normal.y * 0.5 + 0.5) + u_object[1].rgb * lit;
    light = min(light, mix(vec3(0.85), light, 0.3)); // strong light doesn't wash the colours out
    colour.rgb *= mix(light, vec3(1.15), _Emission);
#endif
#ifdef FACING
    edge = 1.0 - abs(dot(normal, normalize(u_eye.xyz - place)));
#endif
#ifdef HOLE
    at = place;
#endif
#ifdef SHADOWED
    shadowAt = (u_toShadow * vec4(place, 1)).xyz * 0.5 + 0.5;
    vec4 part = Copied(copy);
    lightUv = a_lightUv * part.xy + part.zw;
#endif
    fog = u_fog.a * clamp((distance(u_eye.xyz, place) - u_fogRange.x) * u_fogRange.y, 0.0, 1.0) * (1.0 - _Emission * 0.6);
}
#else
uniform sampler2D _MainTex;
#ifdef SHADOWED
precision highp sampler2DShadow;
uniform sampler2DShadow u_shadow;
uniform sampler2D u_lightMap;
in vec3 shadowAt;
in vec2 lightUv;
#endif
#ifdef FACING
in float edge;
#endif
#if defined(HOLE) || defined(HEAVES)
in vec3 at;
#endif
in vec2 uv;
in vec4 colour;
in float fog;
out vec4 result;
)";

constexpr const char* kEnd = R"(
#endif
)";

constexpr const char* kLit = R"(
void main()
{
    result = texture(_MainTex, uv) * colour;
#ifdef SEEN_THROUGH
    result.a *= _Alpha;
#endif
#ifdef HOLE
    // Opens a round window between the eye and the point behind.
    vec2 here = gl_FragCoord.xy / u_pixels.xy * 2.0 - 1.0;
    vec4 hit = u_toScreen * vec4(_HitPos.xyz, 1);
    float away = length((here - hit.xy / hit.w) * vec2(u_pixels.x / u_pixels.y, 1)) * 2.2;
    if (fract(52.98 * fract(dot(gl_FragCoord.xy, vec2(0.0671, 0.00584)))) > clamp(away - 0.15, 0.18, 1.0))
        discard;
#endif
#ifdef SHADOWED
    if (u_object[2].z > 0.0)
        result.rgb *= texture(u_lightMap, lightUv).rgb * 2.0;
    vec3 shade = mix(u_shade.rgb, vec3(1), texture(u_shadow, min(shadowAt, vec3(1))));
    result.rgb *= mix(vec3(1), shade, u_object[0].w);
#endif
    result.rgb = mix(result.rgb, u_fog.rgb, fog);
}
)";

// Each facet is lit by itself; towards the horizon the sky shows in it.
constexpr const char* kWater = R"(
void main()
{
    vec3 up = normalize(cross(dFdx(at), dFdy(at)));
    up *= sign(up.y);
    vec3 look = normalize(u_eye.xyz - at);
    float mirrors = pow(1.0 - max(dot(up, look), 0.0), 3.0);
    float glint = pow(max(dot(reflect(u_object[0].xyz, up), look), 0.0), 40.0);
    result = colour;
    result.rgb *= 0.82 + 0.5 * dot(up, -u_object[0].xyz);
    result.rgb = mix(result.rgb, u_sky.rgb * vec3(1.2, 1.1, 1.0), mirrors * 0.6) + u_object[1].rgb * glint * 0.5;
    result.a = mix(result.a, 1.0, mirrors);
    vec3 shade = mix(u_shade.rgb, vec3(1), texture(u_shadow, min(shadowAt, vec3(1))));
    result.rgb *= mix(vec3(1), shade, u_object[0].w);
    result.rgb = mix(result.rgb, u_fog.rgb, fog);
}
)";

constexpr const char* kOneColour = R"(
void main()
{
    result = _OutlineColor;
}
)";

constexpr const char* kHidden = R"(
void main()
{
    result = _OccludeColor;
}
)";

constexpr const char* kRim = R"(
void main()
{
    result = vec4(_RimColor.rgb * pow(edge, 2.0) * _AllPower, _AlphaPower);
}
)";

constexpr const char* kGlow = R"(
void main()
{
    result = vec4(texture(_MainTex, uv).rgb * _Color.rgb * (_Emission * 2.0 + pow(1.0 - edge, 2.0) * _Emission), 1.0);
}
)";

// Small pictures: round and soft when they have none of their own. `Shape` answers how much of a place is seen, from -1
// to 1 on both sides.
constexpr const char* kSprite = R"(
#pragma value _Queue 3100
#pragma value _ZWrite 0
#pragma value _Cull 0
#pragma blend add
layout(std140) uniform Scene {
    mat4 u_toScreen;
};
#ifdef VERTEX
layout(location = 0) in vec3 a_position;
layout(location = 2) in vec2 a_uv;
layout(location = 4) in vec4 a_colour;
out vec2 uv;
out vec4 colour;
void main()
{
    gl_Position = u_toScreen * vec4(a_position, 1);
    uv = a_uv;
    colour = a_colour;
}
#else
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 colour;
out vec4 result;
float Shape(vec2 at);
void main()
{
    result = texture(_MainTex, uv) * colour;
    result.a *= clamp(Shape(uv * 2.0 - 1.0), 0.0, 1.0);
}
#endif
)";

constexpr std::pair<const char*, const char*> kSpriteShapes[] = {
    {"World/Soft", "float soft = max(1.0 - length(at), 0.0); return soft * soft;"},
    {"World/Spark", "float soft = max(1.0 - abs(at.x), 0.0) * max(1.0 - abs(at.y), 0.0); return soft * soft * 2.0;"},
    {"World/Ring", "float away = length(at), line = max(1.0 - abs(away - 0.82) * 7.0, 0.0);"
                   "return line * line + smoothstep(0.3, 0.8, away) * smoothstep(0.9, 0.8, away) * 0.35;"},
    // A crescent, bright at its edge and thin towards its ends.
    {"World/Slash", "float away = length(at), along = 1.0 - abs(atan(at.x, at.y)) / 1.9;"
                    "float inner = 0.92 - 0.42 * max(along, 0.0);"
                    "return along <= 0.0 ? 0.0 : smoothstep(inner, 0.92, away) * smoothstep(0.99, 0.92, away)"
                    " * sqrt(along) * 1.4;"},
    {"World/Petal", "at *= vec2(1.9, 1.05); float thin = 1.0 - at.y * at.y;"
                    "return smoothstep(0.0, 0.2, thin * 0.9 - abs(at.x)) * (0.75 + 0.25 * at.x);"},
    {"World/Heart", "at *= 1.25; at.y += 0.15; float x = abs(at.x), y = at.y - 0.62 * sqrt(x);"
                    "return smoothstep(1.0, 0.9, sqrt(x * x + y * y * 1.2));"},
    // A star of four rays around a bright middle.
    {"World/Star", "vec2 far = abs(at); float soft = max(1.0 - length(at), 0.0);"
                   "return soft * (soft * soft + 0.05 / (far.x + 0.05) * (1.0 - far.y) + 0.05 / (far.y + 0.05) *"
                   " (1.0 - far.x));"},
};

constexpr const char* kGrid = R"(
void main()
{
    vec2 line = abs(fract(uv) - 0.5);
    result = vec4(colour.rgb, max(line.x, line.y) > 0.47 ? 0.8 : 0.0);
}
)";

// Only depth counts.
constexpr const char* kShadow = R"(
void main()
{
    result = vec4(1);
}
)";

// One triangle over the whole picture, without any mesh.
constexpr const char* kWholePicture = R"(
#pragma blend none
#ifdef VERTEX
out vec2 uv;
void main()
{
    uv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
    gl_Position = vec4(uv * 2.0 - 1.0, 0, 1);
}
#else
uniform sampler2D _MainTex;
in vec2 uv;
out vec4 result;
)";

constexpr const char* kEffects = R"(
uniform sampler2D _Glow;
uniform vec4 u_look;   // grey, brightness, contrast, saturation
uniform vec4 u_detail; // sharpen, bloom, dark, dither
uniform vec4 u_pixel;  // size of one; whether edges are smoothed

float Luma(vec3 colour) { return dot(colour, vec3(0.299, 0.587, 0.114)); }

void main()
{
    vec3 colour = texture(_MainTex, uv).rgb;
    if (u_pixel.z > 0.0 || u_detail.x > 0.0) {
        vec3 left = texture(_MainTex, uv - vec2(u_pixel.x, 0)).rgb, right = texture(_MainTex, uv + vec2(u_pixel.x, 0)).rgb;
        vec3 below = texture(_MainTex, uv - vec2(0, u_pixel.y)).rgb, above = texture(_MainTex, uv + vec2(0, u_pixel.y)).rgb;
        vec3 around = (left + right + below + above) * 0.25;
        if (u_pixel.z > 0.0) {
            // Along the edge the neighbours are alike, so they may mix.
            vec2 slope = vec2(Luma(above) - Luma(below), Luma(left) - Luma(right));
            float steep = length(slope);
            if (steep > 0.06) {
                vec2 along = slope / steep * u_pixel.xy;
                colour = (colour * 2.0 + texture(_MainTex, uv + along * 0.75).rgb
                          + texture(_MainTex, uv - along * 0.75).rgb) * 0.25;
            }
        }
        colour += (colour - around) * u_detail.x;
    }
    colour += texture(_Glow, uv).rgb * u_detail.y;
    colour = mix(colour, vec3(Luma(colour)), u_look.x);
    colour = mix(vec3(Luma(colour)), colour, u_look.w);
    colour = ((colour - 0.5) * u_look.z + 0.5) * u_look.y;
    float rim = length(uv - 0.5) * 1.4142;
    colour *= 1.0 - u_detail.z * clamp(0.35 + rim * 0.9, 0.0, 1.0);
    if (u_detail.w > 0.0)
        colour += (fract(52.98 * fract(dot(gl_FragCoord.xy, vec2(0.0671, 0.00584)))) - 0.5) / 64.0;
    result = vec4(colour, 1);
}
)";

// What is bright, small and blurred.
constexpr const char* kBright = R"(
uniform vec4 u_step; // of the blur; the least brightness
void main()
{
    vec3 sum = vec3(0);
    for (int i = -4; i <= 4; ++i) {
        float weight = exp(-float(i * i) / 8.0) / 4.9;
        sum += max(texture(_MainTex, uv + u_step.xy * float(i)).rgb - u_step.z, 0.0) * weight;
    }
    result = vec4(sum, 1);
}
)";

void Add(const char* name, const char* before, const char* main)
{
    Shaders::Register(name, std::string(before) + kBody + main + kEnd);
}

[[maybe_unused]] const bool s_registered = [] {
    constexpr const char* kSolid = "#pragma blend none\n";
    constexpr const char* kThrough = "#define SEEN_THROUGH\n#pragma value _Queue 3000\n#pragma value _OccludeColor 0\n";
    constexpr const char* kGround = "#define SHADOWED\n#pragma blend none\n";
    for (const char* name :
         {"Model/StandardModel", "Model/rjStandardModel", "Model/rjPlayer", "Model/rjPlayerParts", "Model/rjMonster"}) {
        Add(name, "#pragma blend none\n#pragma value _OccludeColor 0\n#pragma value _IsMonster 0\n", kLit);
        Add((std::string(name) + "-transparent").c_str(), kThrough, kLit);
    }
    Add("Role/Role", kSolid, kLit);
    Add("Role/RoleAdd", "#pragma blend add\n#pragma value _Queue 3000\n#pragma value _ZWrite 0\n", kLit);
    Add("Scene/rjSceneObj", kGround, kLit);
    Add("Scene/rjSceneObj-occlude", "#define SHADOWED\n#define HOLE\nuniform vec4 _HitPos;\n#pragma blend none\n",
        kLit);
    Add("Scene/rjTerrain", kGround, kLit);
    Add("Scene/rjGroundCover", "#define SHADOWED\n#pragma value _Queue 2010\n#pragma value _ZWrite 0\n", kLit);
    Add("Scene/rjWater",
        "#define SHADOWED\n#define HEAVES\n#pragma value _Queue 2900\n#pragma value _ZWrite 0\n"
        "#pragma value _WaveSource 2 0 2 0\n#pragma value _WaveFrequency 0.05\n#pragma value _WaveHeight 0.2\n"
        "#pragma value _WaveLength 1\nuniform vec4 _WaveSource;\nuniform float _WaveFrequency;\n"
        "uniform float _WaveHeight;\nuniform float _WaveLength;\n",
        kWater);

    Add("Game/OutlinePrepare",
        "#define PLAIN\n#pragma value _Queue 2460\n#pragma value _Stencil 1\n#pragma value _ZTest 8\n"
        "#pragma value _ZWrite 0\n#pragma value _OutlineColor 0\nuniform vec4 _OutlineColor;\n",
        kOneColour);
    Add("Game/Outline",
        "#define AROUND\n#pragma value _Queue 2470\n#pragma value _Stencil 2\n#pragma value _Copies 8\n"
        "#pragma value _Outline 0.003\n#pragma value _OutlineColor 1 1 1 1\nuniform vec4 _OutlineColor;\n"
        "uniform float _Outline;\n",
        kOneColour);
    Add("Game/Hidden", "#define PLAIN\n#pragma value _OccludeColor 0\nuniform vec4 _OccludeColor;\n", kHidden);
    Add("Rim",
        "#define FACING\n#pragma blend add\n#pragma value _Queue 2450\n#pragma value _ZWrite 0\n"
        "#pragma value _AllPower 1\n#pragma value _AlphaPower 1\n#pragma value _RimColor 1 0.86 0.7 1\n"
        "uniform float _AllPower;\nuniform float _AlphaPower;\nuniform vec4 _RimColor;\n",
        kRim);
    Add("Effect/Add_CenterGlow",
        "#define FACING\n#pragma blend add\n#pragma value _Queue 2450\n#pragma value _ZWrite 0\n"
        "#pragma value _Color 1 0.9 0.75 1\n",
        kGlow);
    Add("Game/CastShadow", "#define PLAIN\n#pragma blend none\n", kShadow);
    Add("Game/Grid", "#define PLAIN\n#pragma value _Queue 3000\n#pragma value _ZWrite 0\n#pragma value _Cull 0\n",
        kGrid);
    Add("UI/Unlit/Detail", "#define PLAIN\n#define SEEN_THROUGH\n#pragma value _Queue 3000\n#pragma value _Cull 0\n",
        kLit);
    for (const auto& [name, shape] : kSpriteShapes)
        Shaders::Register(name,
                          fmt::format("{}#ifdef FRAGMENT\nfloat Shape(vec2 at)\n{{\n{}\n}}\n#endif\n", kSprite, shape));
    Shaders::Register("World/Effects", std::string(kWholePicture) + kEffects + kEnd);
    Shaders::Register("World/Bright", std::string(kWholePicture) + kBright + kEnd);
    return true;
}();

} // namespace
} // namespace engine
