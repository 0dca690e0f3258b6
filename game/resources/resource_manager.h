// Resources by their asset ids: what game code asks for pictures, fonts, models, sounds. Main thread only.
//
//     using engine::Sprite;
//     ResourceManager& resources = ResourceManager::Instance();
//     std::shared_ptr<Sprite> picture = resources.LoadAsset<Sprite>(1900100100); // at once
//     resources.Destroy(picture);                                                // given back
//
//     int64_t id = 1900100100;
//     resources.LoadAssetAsync<Sprite>(id, {this, &Button::OnPicture});     // later
//     void Button::OnPicture(int64_t id, std::shared_ptr<Sprite> picture);  // none when it failed
//     resources.UnLoadAsset<Sprite>(id, {this, &Button::OnPicture});        // not wanted any more
//
// Everything that is handed out goes back through Destroy, once for each time; whoever gets none owes nothing. Objects
// (engine::GameObject) are copies of their own, all else is shared.
#pragma once

#include "game/base/delegate.h"
#include "game/base/singleton.h"
#include "game/resources/bundle_module.h"
#include "game/resources/purchased_check.h"

#include "engine/gfx/sprite_atlas.h"

#include <concepts>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// For each type that can be asked for: its kind, what the bundles have it as, and how it is held.
template <class T>
struct ResourceOf;
template <class T, ResourceKind Kind, engine::AssetKind Asset>
struct SharedResource {
    using Held = std::shared_ptr<T>;
    static constexpr ResourceKind kind = Kind;
    static constexpr engine::AssetKind asset = Asset;
};
template <>
struct ResourceOf<engine::GameObject> {
    using Held = engine::GameObject*;
    static constexpr ResourceKind kind = ResourceKind::Object;
    static constexpr engine::AssetKind asset = engine::AssetKind::Template;
};
template <>
struct ResourceOf<engine::Sprite> : SharedResource<engine::Sprite, ResourceKind::Sprite, engine::AssetKind::Atlas> {};
template <>
struct ResourceOf<engine::AnimationClip>
    : SharedResource<engine::AnimationClip, ResourceKind::Motion, engine::AssetKind::Clip> {};
template <>
struct ResourceOf<engine::ShaderFile>
    : SharedResource<engine::ShaderFile, ResourceKind::Shader, engine::AssetKind::Shader> {};
template <>
struct ResourceOf<engine::AudioClip>
    : SharedResource<engine::AudioClip, ResourceKind::Audio, engine::AssetKind::Audio> {};
template <>
struct ResourceOf<engine::Font> : SharedResource<engine::Font, ResourceKind::Font, engine::AssetKind::Font> {};
template <>
struct ResourceOf<engine::TextAsset> : SharedResource<engine::TextAsset, ResourceKind::Text, engine::AssetKind::Text> {
};
template <>
struct ResourceOf<engine::BytesAsset>
    : SharedResource<engine::BytesAsset, ResourceKind::Text, engine::AssetKind::Bytes> {};
template <>
struct ResourceOf<engine::Texture>
    : SharedResource<engine::Texture, ResourceKind::Texture, engine::AssetKind::Texture> {};

class ResourceManager : public Singleton<ResourceManager> {
public:
    template <class T>
    using Held = typename ResourceOf<T>::Held;
    template <class T, class Key = int64_t>
    using OnResourceLoad = Delegate<void(Key, Held<T>)>;

    static constexpr int MotionCount = 10; // length of a motion's id

    bool ALLOW_DOWN = false; // the player lets the game download while he plays

    // ---- Names

    using Name = std::basic_string<char, std::char_traits<char>, engine::Recycling<char>>;
    // Empty when the id isn't one of that kind.
    static Name GetAssetName(std::string_view assetId, ResourceKind kind);
    // 0 player, 1 NPC, 2 monster, else 5.
    static int GetTypeById(uint32_t assetId);

    // ---- Loading. An id is a number or a text.

    template <class T>
    Held<T> LoadAsset(std::string_view assetId);
    template <class T>
    Held<T> LoadAsset(std::integral auto assetId)
    {
        return LoadAsset<T>(std::string_view(std::to_string(assetId)));
    }

    // An id that can't be one never calls back.
    template <class T>
    void LoadAssetAsync(int64_t assetId, OnResourceLoad<T> call)
    {
        LoadById<T>(assetId, std::to_string(assetId), std::move(call));
    }
    template <class T>
    void LoadAssetAsync(const std::string& assetId, OnResourceLoad<T, std::string> call)
    {
        LoadById<T>(assetId, assetId, std::move(call));
    }
    // By the asset's own name; `key` comes back with the call.
    template <class T, class Key>
    void LoadAssetAsync(std::string_view assetName, Key key, OnResourceLoad<T, Key> call);

    // Withdraws a call that hasn't come yet.
    template <class T>
    void UnLoadAsset(int64_t assetId, const OnResourceLoad<T>& call)
    {
        Withdraw<T>(GetAssetName(std::to_string(assetId), ResourceOf<T>::kind), assetId, call);
    }
    template <class T>
    void UnLoadAsset(const std::string& assetId, const OnResourceLoad<T, std::string>& call)
    {
        Withdraw<T>(GetAssetName(assetId, ResourceOf<T>::kind), assetId, call);
    }
    // Gives one reference back, for those who hold no object.
    template <class T>
    void UnLoadAsset(std::string_view assetId)
    {
        if (AssetRequest* const asset = Find(GetAssetName(assetId, ResourceOf<T>::kind)))
            asset->Release();
    }

    void Destroy(engine::GameObject* object);
    template <class T>
    void Destroy(const std::shared_ptr<T>& object)
    {
        Release(TakeBack(object.get()));
    }

    static bool IsDownLoadingRes();
    // The bundles end: nobody will be answered any more, and nothing can be given back.
    void Forget();

    // ---- Scenes, by ids of ten characters

    // Gets the scene's bundle. `call` learns 1 (additive) or 0 when it is there: then load it with engine::Scenes. 2 is
    // a failure.
    SceneAssetRequest* LoadScene(std::string_view scene, bool additive,
                                 std::function<void(const std::string& scene, int result)> call);
    float SceneProgress(std::string_view scene) const; // 0 to 1: below 1 only while it comes
    void UnLoadScene(std::string_view scene);

    // ---- Motions

    std::string GetMotionId(int actionType, int gender, int action, int job, std::string_view otherStr = {}) const;
    // Which motions stand in for others: "战士男走:战士女走,…".
    void AddChangeMotionId(std::string_view list);
    void AddMotionIdByMotionData(std::string_view motionStr);
    std::string GetLightMapId(std::string_view mapName, int lightIndex, std::string_view type) const;

private:
    // Someone who waits for an asset.
    struct Waiting : engine::Recycled {
        virtual ~Waiting() = default;
        // Counts the reference as unused when there is nothing to hand out.
        virtual void Answer(ResourceManager& manager, AssetRequest* asset, int& unused) = 0;
    };
    template <class T, class Key>
    struct WaitingFor : Waiting {
        Key key;
        OnResourceLoad<T, Key> call;
        WaitingFor(Key key, OnResourceLoad<T, Key> call) : key(std::move(key)), call(std::move(call)) {}
        void Answer(ResourceManager& manager, AssetRequest* asset, int& unused) override
        {
            Held<T> object = asset ? manager.Instantiate<T>(*asset, KeyText(key)) : Held<T>();
            unused += !object;
            call(key, std::move(object));
        }
    };
    struct Pending {
        engine::RecycledList<std::unique_ptr<Waiting>> calls;
        int unused = 0; // references to give back, of those who withdrew or get nothing
    };

    static std::string KeyText(const std::string& key) { return key; }
    static std::string KeyText(std::integral auto key) { return std::to_string(key); }

    template <class T, class Key>
    void LoadById(Key key, const std::string& assetId, OnResourceLoad<T, Key> call)
    {
        if (IsNotPurchased(assetId, ResourceOf<T>::kind))
            call(std::move(key), {});
        else
            LoadAssetAsync<T, Key>(GetAssetName(assetId, ResourceOf<T>::kind), std::move(key), std::move(call));
    }
    template <class T, class Key>
    void Withdraw(std::string_view assetName, const Key& key, const OnResourceLoad<T, Key>& call);

    // The object for that key, or none. What is handed out is counted.
    template <class T>
    Held<T> Instantiate(AssetRequest& asset, const std::string& assetKey);
    engine::GameObject* HandOutCopy(AssetRequest& asset);
    void HandOut(const std::shared_ptr<void>& object, AssetRequest& asset);
    std::shared_ptr<AssetRequest> TakeBack(const void* object);

    static bool IsNotPurchased(std::string_view assetId, ResourceKind kind);
    static bool DrawsNothing();
    // The reference that came with the request is the caller's.
    AssetRequest* LoadNow(std::string_view assetName, engine::AssetKind kind);
    void Enqueue(std::string_view assetName, engine::AssetKind kind, std::unique_ptr<Waiting> waiting);
    void CallAllCompletedAction(AssetRequest& asset);
    static AssetRequest* Find(std::string_view assetName); // or none
    // One reference; none is none.
    static void Release(const std::shared_ptr<AssetRequest>& asset);

    struct HandedOut {
        std::shared_ptr<AssetRequest> asset;
        int count = 0;
        std::shared_ptr<void> object; // so that its address stays its own
    };

    template <class Key, class Value>
    using Map =
        std::unordered_map<Key, Value, std::hash<Key>, std::equal_to<>, engine::Recycling<std::pair<const Key, Value>>>;

    Map<const AssetRequest*, Pending> m_BundleAssetActionDic;
    std::unordered_map<const void*, HandedOut> m_shared;
    Map<uint32_t, std::shared_ptr<AssetRequest>> m_copies; // where objects come from, by their instance ids
    std::unordered_map<std::string, std::string> m_ChangeMotionIDList;
};

template <class T>
ResourceManager::Held<T> ResourceManager::LoadAsset(std::string_view assetId)
{
    if (IsNotPurchased(assetId, ResourceOf<T>::kind))
        return {};
    AssetRequest* request = LoadNow(GetAssetName(assetId, ResourceOf<T>::kind), ResourceOf<T>::asset);
    if (!request)
        return {};
    Held<T> object = Instantiate<T>(*request, std::string(assetId));
    if (!object)
        request->Release();
    return object;
}

template <class T, class Key>
void ResourceManager::LoadAssetAsync(std::string_view assetName, Key key, OnResourceLoad<T, Key> call)
{
    if (DrawsNothing())
        call(std::move(key), {});
    else if (!assetName.empty())
        Enqueue(assetName, ResourceOf<T>::asset, std::make_unique<WaitingFor<T, Key>>(std::move(key), std::move(call)));
}

template <class T, class Key>
void ResourceManager::Withdraw(std::string_view assetName, const Key& key, const OnResourceLoad<T, Key>& call)
{
    const auto pending = m_BundleAssetActionDic.find(Find(assetName));
    if (pending == m_BundleAssetActionDic.end())
        return;
    for (std::unique_ptr<Waiting>& waiting : pending->second.calls) {
        auto* one = dynamic_cast<WaitingFor<T, Key>*>(waiting.get());
        if (!one || one->key != key || !(one->call == call))
            continue;
        waiting = nullptr;
        ++pending->second.unused;
        return;
    }
}

template <class T>
ResourceManager::Held<T> ResourceManager::Instantiate(AssetRequest& asset, const std::string& assetKey)
{
    if constexpr (std::same_as<T, engine::GameObject>) {
        return HandOutCopy(asset);
    } else {
        std::shared_ptr<T> object;
        if constexpr (std::same_as<T, engine::Sprite>) {
            if (const std::shared_ptr<engine::SpriteAtlas> atlas = asset.asset.As<engine::SpriteAtlas>())
                object = atlas->Find(assetKey);
        } else {
            object = asset.asset.As<T>();
        }
        if (object)
            HandOut(object, asset);
        return object;
    }
}
