#include "game/scene/sea.h"

#include "common/json.h"
#include "engine/core/game_object.h"
#include "engine/core/scene_file.h"
#include "engine/gfx/surface.h"
#include "engine/world/model_renderer.h"
#include "engine/world/scenery.h"

ENGINE_COMPONENT(Sea)

// The waves themselves are made where the mesh is drawn.
void Sea::OnEnable()
{
    engine::ModelRenderer* water = Owner().Get<engine::ModelRenderer>();
    if (!water || !water->FirstMaterial())
        return;
    const std::shared_ptr<engine::Material> own = water->FirstMaterial()->Clone();
    own->Set("_WaveSource", glm::vec4(waveSource1, 0));
    own->Set("_WaveFrequency", waveFrequency);
    own->Set("_WaveHeight", waveHeight);
    own->Set("_WaveLength", waveLength);
    water->SetMaterial(0, own);
}

void Sea::OnFrame()
{
    const engine::ModelRenderer* water = Owner().Get<engine::ModelRenderer>();
    if (water && engine::Scenery::WasSeen(water->Around()))
        engine::Surface::Changed();
}

bool Sea::SetField(std::string_view name, const nlohmann::json& value)
{
    const std::pair<std::string_view, float Sea::*> numbers[] = {
        {"waveFrequency", &Sea::waveFrequency}, {"waveHeight", &Sea::waveHeight}, {"waveLength", &Sea::waveLength}};
    for (const auto& [known, field] : numbers)
        if (name == known) {
            this->*field = value.get<float>();
            return true;
        }
    if (name != "waveSource1")
        return false;
    for (int i = 0; i < 3; ++i)
        waveSource1[i] = value.at(size_t(i)).get<float>();
    return true;
}
