#include "game/resources/scene_request.h"

#include "game/base/debug.h"
#include "game/resources/bundle_module.h"
#include "game/resources/shader_asset.h"
#include "game/util/files/path_utility.h"

#include "engine/assets/scenes.h"
#include "engine/audio/audio_clip.h"
#include "engine/gfx/texture.h"

#include <stdexcept>

SceneAssetRequest::SceneAssetRequest(std::string_view path, bool additive)
    : loadSceneMode(additive ? LoadSceneMode::Additive : LoadSceneMode::Single),
      sceneName(PathUtility::GetFileNameWithoutExtension(path))
{
    url = path;
    std::string name;
    BundleModule::GetAssetBundleName(url, assetBundleName, name);
}

bool SceneAssetRequest::HasFailedBundle(bool tells)
{
    const BundleRequest* failed = bundle->error().empty() ? bundle->FailedDependency() : bundle;
    if (!failed)
        return false;
    m_error = failed->error();
    if (tells)
        CDebug::Log((failed == bundle ? "本地BundleAset下载出错: " : "本地BundleAset依赖下载出错: ") + m_error);
    return true;
}

void SceneAssetRequest::Load()
{
    if (!assetBundleName.empty())
        bundle = Modules::Bundle()->LoadBundle(assetBundleName);
    if (!assetBundleName.empty() && !bundle) {
        m_error = "assetBundle == null";
        return;
    }
    if (bundle && !bundle->assetBundle()) {
        CDebug::Log("本地BundleAset还在下载中: " + url);
        loadState = LoadState::LoadAssetBundle;
        return;
    }
    engine::Scenes::Load(sceneName, loadSceneMode == LoadSceneMode::Additive);
    loadState = LoadState::Loaded;
}

bool SceneAssetRequest::isDone()
{
    if (!m_error.empty() || !bundle || loadState == LoadState::Loaded || HasFailedBundle(true))
        return true;
    if (loadState != LoadState::LoadAssetBundle || !bundle->IsDoneWithDependencies())
        return false;
    if (HasFailedBundle(true))
        return true;
    if (!bundle->assetBundle()) {
        m_error = "assetBundle == null";
        CDebug::Log("本地BundleAsset出错: " + m_error);
        return true;
    }
    CDebug::Log("本地BundleAsset下载完成: " + url);
    engine::Scenes::Load(sceneName, loadSceneMode == LoadSceneMode::Additive);
    loadState = LoadState::Loaded;
    return true;
}

void SceneAssetRequest::Unload()
{
    if (bundle)
        bundle->Release();
    if (loadSceneMode == LoadSceneMode::Additive && engine::Scenes::IsLoaded(sceneName))
        engine::Scenes::Unload(sceneName);
    bundle = nullptr;
}

void SceneAssetAsyncRequest::Load()
{
    loadState = assetBundleName.empty() ? LoadState::LoadAsset : LoadState::LoadAssetBundle;
    if (!assetBundleName.empty())
        bundle = Modules::Bundle()->LoadBundleAsync(assetBundleName);
}

bool SceneAssetAsyncRequest::isDone()
{
    switch (loadState) {
    case LoadState::LoadAssetBundle:
        if (m_error.empty() && !bundle)
            m_error = "assetBundle == null";
        if (!m_error.empty() || HasFailedBundle(false))
            return true;
        if (!bundle->IsDoneWithDependencies())
            return false;
        if (HasFailedBundle(false))
            return true;
        [[fallthrough]];
    case LoadState::LoadAsset:
        loadState = LoadState::Loaded;
        return true;
    case LoadState::Loaded:
        return true;
    case LoadState::Unload:
        return false;
    default:
        throw std::out_of_range("a scene can't be in this state: " + url);
    }
}

float SceneAssetAsyncRequest::progress()
{
    if (!bundle)
        return 1;
    float sum = bundle->progress();
    for (BundleRequest* dependency : bundle->dependencies)
        sum += dependency->progress();
    return sum / float(bundle->dependencies.size() + 1);
}

void ShaderInitRequest::Load()
{
    BundleRequest* bundle = Modules::Bundle()->LoadBundle(kBundleName, true, true, IDXCOUNT);
    loadState = LoadState::LoadAssetBundle;
    if (!bundle) {
        m_error = "the shader bundle can't be loaded";
        return;
    }
    bundle->ClearCompleted();
    bundle->OnCompleted([weak = weak_from_this()](AssetRequest& done) {
        if (const std::shared_ptr<AssetRequest> self = weak.lock())
            static_cast<ShaderInitRequest&>(*self).OnBundle(static_cast<BundleRequest&>(done));
    });
}

void ShaderInitRequest::OnBundle(BundleRequest& bundle)
{
    if (!bundle.error().empty()) {
        m_error = bundle.error();
        bundle.Release();
        CDebug::LogError("shaders loadbundle error: {0}", m_error);
        return;
    }
    ShaderAsset::Instance().Init(*bundle.assetBundle());
    loadState = LoadState::Loaded;
}

void WebAssetRequest::Load()
{
    engine::WebOptions options;
    options.address = url;
    _www = engine::WebRequest::Start(std::move(options));
    loadState = LoadState::LoadAsset;
}

bool WebAssetRequest::isDone()
{
    if (loadState != LoadState::LoadAsset)
        return loadState != LoadState::Init;
    if (!_www->IsDone())
        return false;
    m_error = _www->Error();
    if (m_error.empty())
        Take(_www->TakeBody());
    loadState = LoadState::Loaded;
    return true;
}

void WebAssetRequest::Take(std::string body)
{
    if (assetType == engine::AssetKind::Texture) {
        if (std::optional<engine::Picture> picture = engine::Picture::Decode(body, m_error))
            asset = engine::Texture::Create(url, std::move(*picture));
    } else if (assetType == engine::AssetKind::Audio) {
        asset = engine::AudioClip::FromFile(url, body, m_error);
    } else if (assetType == engine::AssetKind::Text) {
        text = std::move(body);
    } else {
        bytes = std::move(body);
    }
    if (!m_error.empty())
        m_error = fmt::format("{}: {}", engine::PublicAddress(url), m_error);
}

void WebAssetRequest::Unload()
{
    if (_www)
        _www->Abort();
    _www = nullptr;
    asset = {};
    text.clear();
    bytes.clear();
}
