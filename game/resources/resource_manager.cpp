#include "game/resources/resource_manager.h"

#include "common/text.h"
#include "game/base/debug.h"
#include "game/index/resource_index.h"
#include "game/resources/scene_request.h"
#include "game/session/cloud_mode.h"

#include "engine/assets/object_template.h"
#include "engine/assets/scenes.h"

#include <array>

namespace {

constexpr std::array<std::string_view, size_t(ResourceKind::Count)> kExtensions = {".prefab", ".anim", ".spriteatlas",
                                                                                   ".shader"};
constexpr std::string_view kShadow = "Shadow.prefab"; // the one template without a number
constexpr size_t kSceneIdLength = 10;

std::string SceneFile(std::string_view scene)
{
    return fmt::format("{}{}", scene, engine::Scenes::kExtension);
}

} // namespace

// ---- Names

ResourceManager::Name ResourceManager::GetAssetName(std::string_view assetId, ResourceKind kind)
{
    if (DrawsNothing())
        return {};
    AssetIdParts parts(assetId);
    if (parts.head == kShadow)
        return Name(kShadow);
    if (kind == ResourceKind::Motion && parts.head.size() != MotionCount)
        return {};
    const bool hasNumber = kind == ResourceKind::Object || kind == ResourceKind::Sprite;
    if (hasNumber && parts.head != PurchasedCheck::Shadow && !parts.Complete(assetId))
        return {};
    Name name(parts.head);
    if (!parts.tail.empty())
        name.append("_").append(parts.tail);
    if (kind == ResourceKind::Sprite)
        name.resize(std::min(name.size(), size_t(BundleUtility::DivIndex(std::string_view(name).substr(0, 5)))));
    name.append(kExtensions[size_t(kind)]);
    return name;
}

int ResourceManager::GetTypeById(uint32_t assetId)
{
    const std::string id = std::to_string(assetId);
    AssetIdParts parts(id);
    if (!parts.Complete(id))
        return 5;
    return parts.head.starts_with("05") ? 1 : parts.head.starts_with("06") ? 2 : parts.head.starts_with("08") ? 0 : 5;
}

bool ResourceManager::IsNotPurchased(std::string_view assetId, ResourceKind kind)
{
    return PurchasedCheck::Instance().IsNotPurchasedResource(assetId, kind);
}

bool ResourceManager::DrawsNothing()
{
    return CloudMode::CloudUnRenderImages;
}

bool ResourceManager::IsDownLoadingRes()
{
    const BundleModule* bundles = Modules::Bundle();
    return bundles && bundles->IsDownLoadingRes();
}

void ResourceManager::Forget()
{
    m_BundleAssetActionDic.clear();
    m_shared.clear();
    m_copies.clear();
}

// ---- Loading

AssetRequest* ResourceManager::LoadNow(std::string_view assetName, engine::AssetKind kind)
{
    BundleModule* bundles = Modules::Bundle();
    AssetRequest* request = assetName.empty() || !bundles ? nullptr : bundles->LoadAsset(assetName, kind);
    if (request && !request->error().empty())
        CDebug::LogError(request->error());
    return request;
}

void ResourceManager::Enqueue(std::string_view assetName, engine::AssetKind kind, std::unique_ptr<Waiting> waiting)
{
    BundleModule* bundles = Modules::Bundle();
    AssetRequest* request = bundles ? bundles->LoadAssetAsync(assetName, kind) : nullptr;
    if (!request) {
        int none = 0;
        waiting->Answer(*this, nullptr, none);
        return;
    }
    const auto [pending, isNew] = m_BundleAssetActionDic.try_emplace(request);
    pending->second.calls.push_back(std::move(waiting));
    if (isNew) // the first one's call serves all
        request->OnCompleted([this](AssetRequest& done) { CallAllCompletedAction(done); });
}

void ResourceManager::CallAllCompletedAction(AssetRequest& asset)
{
    const bool isLoaded = asset.error().empty();
    if (!isLoaded)
        CDebug::LogError("{}: {}", asset.url, asset.error());
    // Calls may add more, and may end the bundles.
    auto pending = m_BundleAssetActionDic.find(&asset);
    for (size_t i = 0; pending != m_BundleAssetActionDic.end() && i < pending->second.calls.size(); ++i) {
        const std::unique_ptr<Waiting> one = std::move(pending->second.calls[i]);
        try {
            if (one)
                one->Answer(*this, isLoaded ? &asset : nullptr, pending->second.unused);
        } catch (const std::exception& error) {
            CDebug::LogException(asset.url + ": ", error);
        }
        pending = m_BundleAssetActionDic.find(&asset);
    }
    if (pending == m_BundleAssetActionDic.end())
        return;
    asset.refCount -= pending->second.unused;
    m_BundleAssetActionDic.erase(pending);
}

AssetRequest* ResourceManager::Find(std::string_view assetName)
{
    const BundleModule* const bundles = Modules::Bundle();
    return bundles && !assetName.empty() ? bundles->GetAssetRequest(assetName) : nullptr;
}

void ResourceManager::Release(const std::shared_ptr<AssetRequest>& asset)
{
    if (asset)
        asset->Release();
}

// ---- Handing out

engine::GameObject* ResourceManager::HandOutCopy(AssetRequest& asset)
{
    const std::shared_ptr<engine::ObjectTemplate> original = asset.asset.As<engine::ObjectTemplate>();
    engine::GameObject* copy = original ? original->Make() : nullptr;
    if (copy)
        m_copies[copy->InstanceId()] = asset.shared_from_this();
    return copy;
}

void ResourceManager::HandOut(const std::shared_ptr<void>& object, AssetRequest& asset)
{
    HandedOut& record = m_shared[object.get()];
    if (record.count++ > 0)
        return;
    record.asset = asset.shared_from_this();
    record.object = object;
}

std::shared_ptr<AssetRequest> ResourceManager::TakeBack(const void* object)
{
    const auto record = m_shared.find(object);
    if (record == m_shared.end())
        return nullptr;
    std::shared_ptr<AssetRequest> asset = record->second.asset;
    if (--record->second.count == 0)
        m_shared.erase(record);
    return asset;
}

void ResourceManager::Destroy(engine::GameObject* object)
{
    if (!object)
        return;
    std::shared_ptr<AssetRequest> asset;
    if (const auto record = m_copies.find(object->InstanceId()); record != m_copies.end()) {
        asset = std::move(record->second);
        m_copies.erase(record);
    }
    object->DestroyNow();
    Release(asset);
}

// ---- Scenes

SceneAssetRequest* ResourceManager::LoadScene(std::string_view scene, bool additive,
                                              std::function<void(const std::string&, int)> call)
{
    BundleModule* bundles = Modules::Bundle();
    if (scene.size() != kSceneIdLength || !bundles) {
        CDebug::LogError("LoadScene id {} is error", scene);
        return nullptr;
    }
    SceneAssetRequest* request = bundles->LoadSceneAsync(SceneFile(scene), additive);
    request->OnCompleted([scene = std::string(scene), additive, call = std::move(call)](AssetRequest& done) {
        if (!done.error().empty())
            CDebug::LogError(done.error());
        if (call)
            call(scene, !done.error().empty() ? 2 : additive ? 1 : 0);
    });
    return request;
}

float ResourceManager::SceneProgress(std::string_view scene) const
{
    const BundleModule* const bundles = Modules::Bundle();
    SceneAssetRequest* const request = bundles ? bundles->GetSceneRequest(SceneFile(scene)) : nullptr;
    return request && request->error().empty() ? request->progress() : 1;
}

void ResourceManager::UnLoadScene(std::string_view scene)
{
    BundleModule* bundles = Modules::Bundle();
    if (scene.size() != kSceneIdLength || !bundles) {
        CDebug::LogError("UnLoadScene id {} is error", scene);
        return;
    }
    SceneAssetRequest* request = bundles->GetSceneRequest(SceneFile(scene));
    if (!request)
        return;
    request->ClearCompleted();
    bundles->UnloadScene(request);
}

// ---- Motions

std::string ResourceManager::GetMotionId(int actionType, int gender, int action, int job,
                                         std::string_view otherStr) const
{
    std::string id = AssetInfoDataPool::Instance().GetMotionId(actionType, gender, action, job, otherStr);
    const auto other = m_ChangeMotionIDList.find(id);
    return other == m_ChangeMotionIDList.end() ? id : other->second;
}

std::string ResourceManager::GetLightMapId(std::string_view mapName, int lightIndex, std::string_view type) const
{
    return AssetInfoDataPool::Instance().GetLightMapId(mapName, lightIndex, type);
}

void ResourceManager::AddChangeMotionId(std::string_view list)
{
    m_ChangeMotionIDList.clear();
    if (!list.empty())
        for (const std::string_view entry : common::Split(list, ','))
            AddMotionIdByMotionData(entry);
}

void ResourceManager::AddMotionIdByMotionData(std::string_view motionStr)
{
    constexpr int kBody = 0; // the avatar's part
    constexpr int kStand[] = {0}, kWalk[] = {1, 106}, kRun[] = {2, 107};
    const auto read = [&](std::string_view words) {
        const auto has = [&](std::string_view word) { return words.find(word) != words.npos; };
        const int job = has("战士") ? 1 : has("法师") ? 2 : has("术士") ? 3 : 0;
        const int gender = has("男") ? 1 : has("女") ? 2 : 0;
        std::vector<std::string> ids;
        for (const int action : has("走")   ? std::span<const int>(kWalk)
                                : has("跑") ? std::span<const int>(kRun)
                                            : kStand)
            ids.push_back(AssetInfoDataPool::Instance().GetMotionId(kBody, gender, action, job));
        return ids;
    };
    const std::vector<std::string_view> descriptions = common::Split(motionStr, ':');
    if (descriptions.size() < 2)
        return;
    const std::vector<std::string> from = read(descriptions[0]), to = read(descriptions[1]);
    for (size_t i = 0; i < std::min(from.size(), to.size()); ++i)
        if (!from[i].empty())
            m_ChangeMotionIDList.try_emplace(from[i], to[i]); // the first stays
}
