// Scenes, and the other requests that share the asset requests' ways: the shaders of the start, and files from
// addresses.
#pragma once

#include "game/resources/asset_request.h"

#include "engine/web/request.h"

// Loads the scene as soon as its bundle is there.
class SceneAssetRequest : public AssetRequest {
public:
    enum class LoadSceneMode { Single, Additive };

    SceneAssetRequest(std::string_view path, bool additive);

    LoadSceneMode loadSceneMode;
    std::string sceneName;
    std::string assetBundleName; // empty when the scene is in no bundle
    BundleRequest* bundle = nullptr;

    bool isDone() override;
    void Load() override;
    void Unload() override;

protected:
    bool HasFailedBundle(bool tells);
};

// Only gets the bundle; the caller loads the scene itself: engine::Scenes::Load(request->sceneName, ...).
class SceneAssetAsyncRequest : public SceneAssetRequest {
public:
    using SceneAssetRequest::SceneAssetRequest;
    bool isDone() override;
    float progress() override;
    void Load() override;
};

// The shader bundle, which stays as long as the program runs. Materials know its shaders when it is done.
class ShaderInitRequest : public AssetRequest {
public:
    static constexpr std::string_view kBundleName = "shaders.enc";

    bool isDone() override { return !m_error.empty() || loadState == LoadState::Loaded; }
    float progress() override { return isDone() ? 1 : 0; }
    void Load() override;

private:
    void OnBundle(BundleRequest& bundle);
};

// An address: a texture, a sound, a text or plain bytes, by the kind that is asked for.
class WebAssetRequest : public AssetRequest {
public:
    bool isDone() override;
    float progress() override { return _www ? _www->Progress() : 0; }
    void Load() override;
    void Unload() override;

private:
    void Take(std::string body);

    std::shared_ptr<engine::WebRequest> _www;
};
