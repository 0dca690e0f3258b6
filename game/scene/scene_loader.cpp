#include "game/scene/scene_loader.h"

#include "game/base/not_built.h"

void SceneLoader::LoadLevel(const std::string&)
{
    NotBuilt("scenes of maps");
}
