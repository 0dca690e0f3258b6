// What comes out of a bundle: an object of one of these kinds, shared by all who hold it.
//
//     Asset asset = bundle.Load("1900100100.spriteatlas", AssetKind::Atlas, error);
//     std::shared_ptr<SpriteAtlas> atlas = asset.As<SpriteAtlas>();     // none for another kind
#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace engine {

class AnimationClip;
class AudioClip;
class Font;
class ObjectTemplate;
class SceneAsset;
class SpriteAtlas;
class Texture;

enum class AssetKind : uint8_t { None, Text, Bytes, Texture, Atlas, Font, Shader, Audio, Template, Clip, Scene, Count };

struct TextAsset {
    std::string text;
};
struct BytesAsset {
    std::string bytes;
};
// Registered when it is loaded: materials use it by its name from then on.
struct ShaderFile {
    std::string name;
};

template <class T>
constexpr AssetKind KindOf = AssetKind::None;
template <>
inline constexpr AssetKind KindOf<TextAsset> = AssetKind::Text;
template <>
inline constexpr AssetKind KindOf<BytesAsset> = AssetKind::Bytes;
template <>
inline constexpr AssetKind KindOf<Texture> = AssetKind::Texture;
template <>
inline constexpr AssetKind KindOf<SpriteAtlas> = AssetKind::Atlas;
template <>
inline constexpr AssetKind KindOf<Font> = AssetKind::Font;
template <>
inline constexpr AssetKind KindOf<ShaderFile> = AssetKind::Shader;
template <>
inline constexpr AssetKind KindOf<AudioClip> = AssetKind::Audio;
template <>
inline constexpr AssetKind KindOf<ObjectTemplate> = AssetKind::Template;
template <>
inline constexpr AssetKind KindOf<AnimationClip> = AssetKind::Clip;
template <>
inline constexpr AssetKind KindOf<SceneAsset> = AssetKind::Scene;

struct Asset {
    AssetKind kind = AssetKind::None;
    std::shared_ptr<void> object;

    Asset() = default;
    template <class T>
    Asset(std::shared_ptr<T> object) : kind(KindOf<T>), object(std::move(object))
    {
    }

    explicit operator bool() const { return object != nullptr; }
    template <class T>
    std::shared_ptr<T> As() const
    {
        return kind == KindOf<T> ? std::static_pointer_cast<T>(object) : nullptr;
    }
};

} // namespace engine
