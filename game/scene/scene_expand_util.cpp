#include "game/scene/scene_expand_util.h"

#include "game/util/layer_util.h"

#include "engine/core/random.h"
#include "engine/world/collider.h"

namespace {

std::optional<glm::vec3> Below(const glm::vec3& from, float length, int layers)
{
    const std::optional<engine::Rays::Hit> hit = engine::Rays::Cast(from, {0, -1, 0}, length, uint32_t(layers));
    return hit ? std::optional(hit->point) : std::nullopt;
}

} // namespace

bool SceneExpandUtil::RaycastTerrain(glm::vec3& position, float height)
{
    const std::optional<glm::vec3> ground = Below(position, height, LayerUtil::TERRAIN_MASK);
    position = ground.value_or(position);
    return ground.has_value();
}

glm::vec3 SceneExpandUtil::RandomMapPosition(const glm::vec3& min, const glm::vec3& max)
{
    const glm::vec3 from(engine::Random::Float(min.x, max.x), min.y, engine::Random::Float(min.z, max.z));
    return Below(from, max.y, LayerUtil::DEFAULT_MASK).value_or(glm::vec3(from.x, 0, from.z));
}

glm::vec3 SceneExpandUtil::GetMapY(const glm::vec3& from, float range)
{
    const std::optional<glm::vec3> hit = Below(from - glm::vec3(0, range, 0), from.y + range, LayerUtil::DEFAULT_MASK);
    return hit ? glm::vec3(from.x, hit->y, from.z) : from;
}
