// Materials of four grades: a higher refine level needs a better one.
#pragma once

#include <string_view>

struct MaterialGrades {
    int names, tooLow; // texts: the names, lowest grade first, and the two parts of the refusal

    int Find(std::string_view name) const; // -1 for none of them
    // False, and the player is told, for a material that is too plain for the level.
    bool Suffices(std::string_view name, int level) const;
};
