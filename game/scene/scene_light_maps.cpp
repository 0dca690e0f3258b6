#include "game/scene/scene_light_maps.h"

#include "common/text.h"
#include "game/resources/resource_manager.h"

#include "engine/world/scenery.h"

using engine::LightMap;
using engine::ModelRenderer;
using engine::Scenery;

namespace {

constexpr const char* kKinds[] = {"light", "dir"};

// The number in ".../lightmap-3_comp_light".
size_t IndexOf(std::string_view id)
{
    const size_t from = id.find('-') + 1, to = id.find('_', from);
    return common::WholeNumber<size_t>(id.substr(from, to - from)).value_or(~size_t(0));
}

std::shared_ptr<engine::Texture>& PictureOf(LightMap& map, std::string_view id)
{
    return id.ends_with(kKinds[1]) ? map.direction : map.colour;
}

} // namespace

void SceneLightMaps::Begin(const std::string& scene, bool hasPieces)
{
    m_Scene = scene;
    m_Slots.assign(hasPieces ? Scenery::The().lightMaps.size() : 0, {});
}

void SceneLightMaps::End()
{
    for (size_t i = 0; i < m_Slots.size(); ++i)
        Free(i);
    m_Slots.clear();
}

void SceneLightMaps::LoadFirst()
{
    if (!m_Slots.empty() && !m_Slots[0].isAsked)
        Ask(0);
}

void SceneLightMaps::Ask(size_t index)
{
    m_Slots[index].isAsked = true;
    ResourceManager& resources = ResourceManager::Instance();
    for (const char* kind : kKinds)
        if (const std::string id = resources.GetLightMapId(m_Scene, int(index), kind); !id.empty()) {
            ++m_Slots[index].unanswered;
            resources.LoadAssetAsync<engine::Texture>(id, {this, &SceneLightMaps::OnLightmapLoaded});
        }
}

void SceneLightMaps::Free(size_t index)
{
    Slot& slot = m_Slots[index];
    std::vector<LightMap>& table = Scenery::The().lightMaps;
    ResourceManager& resources = ResourceManager::Instance();
    for (const char* kind : kKinds) {
        const std::string id = slot.isAsked ? resources.GetLightMapId(m_Scene, int(index), kind) : std::string();
        if (id.empty())
            continue;
        std::shared_ptr<engine::Texture> none, &picture = index < table.size() ? PictureOf(table[index], id) : none;
        if (picture)
            resources.Destroy(std::exchange(picture, nullptr));
        else
            resources.UnLoadAsset<engine::Texture>(id, {this, &SceneLightMaps::OnLightmapLoaded});
    }
    slot = {};
}

void SceneLightMaps::OnLightmapLoaded(std::string id, std::shared_ptr<engine::Texture> texture)
{
    const size_t index = IndexOf(id);
    std::vector<LightMap>& table = Scenery::The().lightMaps;
    if (index >= m_Slots.size() || index >= table.size())
        return ResourceManager::Instance().Destroy(texture);
    PictureOf(table[index], id) = std::move(texture);
    Slot& slot = m_Slots[index];
    if (--slot.unanswered > 0)
        return;
    for (const engine::Ref<ModelRenderer>& renderer : std::exchange(slot.hidden, {}))
        if (renderer)
            renderer->SetEnabled(true);
}

void SceneLightMaps::Apply(const std::vector<DynamicSceneObj::LightMap>& maps,
                           const std::vector<ModelRenderer*>& renderers)
{
    if (maps.size() != renderers.size())
        return;
    for (size_t i = 0; i < maps.size(); ++i) {
        renderers[i]->lightMap = maps[i].index;
        renderers[i]->lightMapPlace = maps[i].offset;
        if (maps[i].index < 0 || size_t(maps[i].index) >= m_Slots.size())
            continue;
        const size_t index = size_t(maps[i].index);
        if (!m_Slots[index].isAsked)
            Ask(index);
        Slot& slot = m_Slots[index];
        ++slot.users;
        if (slot.unanswered > 0) {
            renderers[i]->SetEnabled(false);
            slot.hidden.emplace_back(renderers[i]);
        }
    }
}

void SceneLightMaps::Release(const std::vector<DynamicSceneObj::LightMap>& maps)
{
    for (const DynamicSceneObj::LightMap& map : maps)
        if (const size_t index = size_t(map.index); map.index >= 0 && index < m_Slots.size() &&
                                                    m_Slots[index].users > 0 && --m_Slots[index].users == 0 &&
                                                    index != 0)
            Free(index);
}
