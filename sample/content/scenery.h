// What stands on a map, and the scene that it stands in: models for the bundles, and their places for the map's file.
#pragma once

#include "sample/content/map_source.h"

namespace sample {

void AddScenery(const MapSource& source, MapData& map);

} // namespace sample
