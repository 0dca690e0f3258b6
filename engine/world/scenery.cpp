#include "engine/world/scenery.h"

#include "common/json.h"
#include "engine/core/scene_file.h"
#include "engine/world/world_painter.h"

#include <algorithm>

namespace engine {
namespace {

std::vector<Light*>& Lights()
{
    static auto* all = new std::vector<Light*>;
    return *all;
}

} // namespace

ENGINE_COMPONENT(Light)
ENGINE_COMPONENT(SceneryLook)

const std::vector<Light*>& Light::All()
{
    return Lights();
}

const Light* Light::On(int layer)
{
    const Light* strongest = nullptr;
    for (const Light* light : Lights())
        if (light->layers >> (layer & 31) & 1 && (!strongest || light->intensity > strongest->intensity))
            strongest = light;
    return strongest;
}

void Light::OnEnable()
{
    Lights().push_back(this);
    Surface::Changed();
}

void Light::OnDisable()
{
    std::erase(Lights(), this);
    Surface::Changed();
}

bool Light::SetField(std::string_view name, const nlohmann::json& value)
{
    if (name == "colour")
        for (int i = 0; i < 3; ++i)
            colour[i] = value.at(size_t(i)).get<float>();
    else if (name == "intensity")
        intensity = value.get<float>();
    else if (name == "layers")
        layers = value.get<uint32_t>();
    else
        return false;
    return true;
}

void SceneryLook::OnWake()
{
    Scenery& scenery = Scenery::The();
    scenery.sky = m_sky;
    scenery.ground = m_ground;
    scenery.fog = {m_hasFog, m_fog, m_fogRange.x, m_fogRange.y};
    scenery.lightMaps.assign(m_lightMaps, {});
}

bool SceneryLook::SetField(std::string_view name, const nlohmann::json& value)
{
    constexpr size_t kMostLightMaps = 1000;
    const auto read = [&](glm::vec3& into) {
        for (int i = 0; i < 3; ++i)
            into[i] = value.at(size_t(i)).get<float>();
        return true;
    };
    if (name == "fog")
        return m_hasFog = read(m_fog);
    if (name == "sky")
        return read(m_sky);
    if (name == "ground")
        return read(m_ground);
    if (name == "fogRange")
        m_fogRange = {value.at(0).get<float>(), value.at(1).get<float>()};
    else if (name == "lightMaps")
        m_lightMaps = std::min(value.get<size_t>(), kMostLightMaps);
    else
        return false;
    return true;
}

Scenery& Scenery::The()
{
    static auto* scenery = new Scenery;
    return *scenery;
}

void Scenery::Reset()
{
    *this = Scenery();
    Surface::Changed();
}

void Scenery::Draw(const std::shared_ptr<const FrozenModel>& model, const std::shared_ptr<Material>& material,
                   int layer)
{
    if (model && model->mesh && material)
        WorldPainter::Add(model, material, layer);
}

bool Scenery::WasSeen(const Sphere& sphere)
{
    return WorldPainter::WasSeen(sphere);
}

} // namespace engine
