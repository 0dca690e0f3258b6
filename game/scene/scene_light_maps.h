// The light maps of a scene whose ground comes in pieces: each is loaded when the first object that uses it comes, and
// freed with the last. What waits for one stays hidden meanwhile; what has none is shown without. Main thread only.
#pragma once

#include "game/scene/map_data.h"

#include "engine/gfx/texture.h"
#include "engine/world/model_renderer.h"

#include <memory>
#include <string>
#include <vector>

class SceneLightMaps {
public:
    // A scene has come. With one piece of ground its light maps come with it, and nothing here is at work.
    void Begin(const std::string& scene, bool hasPieces);
    // Nobody needs them any more.
    void End();

    // Once streaming has settled: what the whole scene shares.
    void LoadFirst();
    // One entry for each renderer; else the object has no light maps.
    void Apply(const std::vector<DynamicSceneObj::LightMap>& maps,
               const std::vector<engine::ModelRenderer*>& renderers);
    void Release(const std::vector<DynamicSceneObj::LightMap>& maps);

private:
    struct Slot {
        int users = 0;
        bool isAsked = false;
        int unanswered = 0;
        std::vector<engine::Ref<engine::ModelRenderer>> hidden; // until both pictures have come
    };
    void Ask(size_t index);
    void Free(size_t index);
    void OnLightmapLoaded(std::string id, std::shared_ptr<engine::Texture> texture);

    std::string m_Scene;
    std::vector<Slot> m_Slots;
};
