/*
 * Turns an entry of a bundle into a step that makes the asset. PrepareAsset reads the entry and
 * picks a function by kind from kAll, which decodes as much as it can on the calling thread. What
 * comes back is a closure that owns everything it needs, to be run later. An empty closure means
 * failure, and the reason goes into the error. Fonts bypass the table, because their bytes are
 * mapped and not read.
 */
#include "engine/assets/loaders.h"

#include "common/json.h"
#include "engine/assets/bundle_file.h"
#include "engine/assets/object_template.h"
#include "engine/assets/scenes.h"
#include "engine/audio/audio_clip.h"
#include "engine/core/device.h"
#include "engine/gfx/font.h"
#include "engine/gfx/material.h"
#include "engine/gfx/sprite_atlas.h"
#include "engine/gfx/texture.h"

#include <fmt/format.h>

#include <array>

namespace engine {
namespace {

// The references point to PrepareAsset's arguments and hold only during that call, so a closure
// that outlives it takes copies of what it needs.
struct Source {
    const BundleFile& bundle;
    const std::string& name;
    std::string bytes;
};
using Prepare = FinishAsset (*)(Source source, std::string& why);

// The name without the ending of its kind.
std::string Plain(const std::string& name)
{
    // "0500001.prefab" gives "0500001". Without a dot rfind gives npos and the whole name stays.
    return name.substr(0, name.rfind('.'));
}

FinishAsset PrepareText(Source source, std::string&)
{
    // The text is moved out when the closure runs, so it can be run only once for its content. The
    // same goes for the other mutable closures here.
    return
        [text = std::move(source.bytes)]() mutable { return std::make_shared<TextAsset>(TextAsset{std::move(text)}); };
}

FinishAsset PrepareBytes(Source source, std::string&)
{
    return [bytes = std::move(source.bytes)]() mutable {
        return std::make_shared<BytesAsset>(BytesAsset{std::move(bytes)});
    };
}

FinishAsset PrepareTexture(Source source, std::string& why)
{
    if (Device::drawsNothing) // only its size is needed
        return [name = source.name, bytes = std::move(source.bytes)] { return Texture::FromFile(name, bytes); };
    std::optional<Picture> picture = Picture::Decode(source.bytes, why);
    if (!picture)
        return {};
    return [name = source.name, picture = std::move(*picture)]() mutable {
        return Texture::Create(name, std::move(picture));
    };
}

// The picture of an atlas is an entry of the same bundle.
FinishAsset PrepareAtlas(Source source, std::string& why)
{
    // With false the parser reports bad text as a discarded value instead of throwing. That is no
    // object, so it ends in the error below.
    const nlohmann::json text = nlohmann::json::parse(source.bytes, nullptr, false);
    const auto named = text.is_object() ? text.find("page") : text.end();
    if (named == text.end() || !named->is_string()) {
        why = "it names no page";
        return {};
    }
    const auto page = named->get<std::string>();
    // The page is read here and not in the closure, which may run when the bundle is gone. If it
    // fails, why already holds the reason.
    std::optional<std::string> bytes = source.bundle.Read(page, why);
    if (bytes && Device::drawsNothing)
        return [name = source.name, text = std::move(source.bytes), page, bytes = std::move(*bytes)] {
            return SpriteAtlas::FromText(name, text,
                                         [&](const std::string&) { return Texture::FromFile(page, bytes); });
        };
    std::optional<Picture> picture = bytes ? Picture::Decode(*bytes, why) : std::nullopt;
    if (!picture)
        return {};
    return [name = source.name, text = std::move(source.bytes), page, picture = std::move(*picture)]() mutable {
        return SpriteAtlas::FromText(name, text,
                                     [&](const std::string&) { return Texture::Create(page, std::move(picture)); });
    };
}

// Fonts stay in the bundle's file.
FinishAsset PrepareFont(const BundleFile& bundle, const std::string& name, std::string& error)
{
    common::MappedFile file = bundle.Map(name, error);
    if (file.Bytes().empty())
        return {};
    // A std::function must be copyable, and a shared pointer is, whatever the mapped file allows.
    const auto held = std::make_shared<common::MappedFile>(std::move(file));
    return [name, held] { return Font::FromFile(name, std::move(*held)); };
}

FinishAsset PrepareShader(Source source, std::string&)
{
    return [name = Plain(source.name), text = std::move(source.bytes)]() mutable {
        Shaders::Register(name, std::move(text));
        return std::make_shared<ShaderFile>(ShaderFile{name});
    };
}

// For types whose FromFile does all the work on any thread; the closure only hands over the
// result.
template <class T>
FinishAsset PrepareWhole(Source source, std::string& why)
{
    std::shared_ptr<T> made = T::FromFile(Plain(source.name), std::move(source.bytes), why);
    if (!made)
        return {};
    return [made] { return made; };
}

// Indexed by AssetKind, so the order must be that of the enum. A null entry is a kind that this
// table doesn't make.
constexpr std::array<Prepare, size_t(AssetKind::Count)> kAll = {
    nullptr,
    PrepareText,
    PrepareBytes,
    PrepareTexture,
    PrepareAtlas,
    nullptr, // PrepareFont
    PrepareShader,
    PrepareWhole<AudioClip>,
    PrepareWhole<ObjectTemplate>,
    PrepareWhole<AnimationClip>,
    PrepareWhole<SceneAsset>,
};

} // namespace

FinishAsset PrepareAsset(const BundleFile& bundle, const std::string& name, AssetKind kind, std::string& error)
{
    if (kind == AssetKind::Font)
        return PrepareFont(bundle, name, error);
    // A kind outside the enum's range is treated like a null entry, and the text in why then
    // stands as the reason.
    const Prepare prepare = kind < AssetKind::Count ? kAll[size_t(kind)] : nullptr;
    std::optional<std::string> bytes = bundle.Read(name, error);
    if (!bytes)
        return {};
    std::string why = "nothing of that kind comes from bundles";
    FinishAsset finish;
    try {
        if (prepare)
            finish = prepare({bundle, name, std::move(*bytes)}, why);
    } catch (const std::exception& failure) { // whoever waits for the asset is told all the same
        why = failure.what();
    }
    if (!finish)
        error = fmt::format("{} of bundle {} can't be used: {}", name, bundle.Path(), why);
    return finish;
}

} // namespace engine
