/*
 * Loads scenes from whichever bundle holds them and keeps a record of what each brought. Load
 * starts a routine that waits for the asset, checks that no later replacing load has begun, and
 * then builds the objects through Enter. The records in State are shared by all of it; Unload and
 * RootsOf work from the roots noted there.
 */
#include "engine/assets/scenes.h"

#include "engine/assets/bundle.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/world/scenery.h"

#include <algorithm>

namespace engine {
namespace {

struct LoadedScene {
    std::string name;
    std::vector<Ref<GameObject>> roots;
};

struct State {
    std::vector<LoadedScene> loaded;
    std::string current;
    uint32_t lastSingle = 0; // numbers the loads that replace everything
};

State& The()
{
    // Never deleted, so it can still be used while the program's other statics are destroyed.
    static State* state = new State;
    return *state;
}

// The first bundle that has the entry wins. Null when none has it.
std::shared_ptr<AssetLoad> Find(const std::string& name)
{
    const std::string entry = name + std::string(Scenes::kExtension);
    for (Bundle* bundle : Bundle::All())
        if (bundle->File().Has(entry))
            return bundle->LoadAsync(entry, AssetKind::Scene);
    return nullptr;
}

void Enter(const SceneAsset& scene, bool additive)
{
    State& state = The();
    if (!additive) {
        World::The().ClearScene();
        Scenery::The().Reset();
        state.loaded.clear();
        state.current = scene.Name();
    }
    // Added after the clearing above, which would otherwise drop this record too.
    LoadedScene& loaded = state.loaded.emplace_back();
    loaded.name = scene.Name();
    for (const int root : scene.Tree().roots)
        loaded.roots.emplace_back(scene.Tree().Make(root, nullptr));
}

} // namespace

std::shared_ptr<SceneAsset> SceneAsset::FromFile(std::string name, std::string bytes, std::string& why)
{
    auto made = std::make_shared<SceneAsset>();
    made->m_name = std::move(name);
    return made->m_tree.Read(bytes, why) ? made : nullptr;
}

// The arguments are taken by value because the routine runs on after Load has returned.
Routine Scenes::Run(std::shared_ptr<SceneLoad> load, std::string name, bool additive, uint32_t number)
{
    const std::shared_ptr<AssetLoad> asset = Find(name);
    if (asset)
        co_await Done(asset);
    load->m_progress = 0.9f;
    if (!asset)
        load->error = fmt::format("no loaded bundle holds the scene {}", name);
    else if (!asset->asset)
        load->error = asset->error;
    else if (number != The().lastSingle)
        load->error = fmt::format("another scene was loaded before {} came", name);
    else
        Enter(*asset->asset.As<SceneAsset>(), additive);
    if (!load->error.empty())
        LogError("{}", load->error);
    // Comes last, so whoever sees the load done also sees its final error.
    load->m_isDone = true;
}

std::shared_ptr<SceneLoad> Scenes::Load(std::string_view name, bool additive)
{
    auto load = std::make_shared<SceneLoad>();
    // An additive load takes the present number without raising it. If that is 4 and a replacing
    // load then makes it 5, the additive one is overtaken as well.
    const uint32_t number = additive ? The().lastSingle : ++The().lastSingle;
    World::The().Host().StartRoutine(Run(load, std::string(name), additive, number));
    return load;
}

bool Scenes::IsLoaded(std::string_view name)
{
    return std::ranges::any_of(The().loaded, [&](const LoadedScene& scene) { return scene.name == name; });
}

void Scenes::Unload(std::string_view name)
{
    std::vector<LoadedScene>& loaded = The().loaded;
    const auto found = std::ranges::find(loaded, name, &LoadedScene::name);
    if (found == loaded.end())
        return;
    // A root that was destroyed meanwhile leaves an empty reference, which is skipped.
    for (const Ref<GameObject>& root : found->roots)
        if (root)
            root->Destroy();
    loaded.erase(found);
}

std::vector<GameObject*> Scenes::RootsOf(std::string_view name)
{
    std::vector<GameObject*> roots;
    for (const LoadedScene& scene : The().loaded)
        for (const Ref<GameObject>& root : scene.roots)
            if (scene.name == name && root)
                roots.push_back(root.Get());
    return roots;
}

const std::string& Scenes::Current()
{
    return The().current;
}

} // namespace engine
