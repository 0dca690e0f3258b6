#pragma once

#include <string>

namespace sample {

// A quarter of a minute of lanterns that drift down the river, as an AVI film without sound.
const std::string& FilmOfLanterns();

} // namespace sample
