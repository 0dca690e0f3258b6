// What a person sees: objects by their path, where they are on the screen and what they say.
#pragma once

#include <glm/vec2.hpp>

#include <optional>
#include <string>
#include <string_view>

namespace engine {
class GameObject;
}

namespace player {

// The first active object with that path of names. The path may begin anywhere in the tree.
engine::GameObject* FindVisible(std::string_view path);

// In pixels from the lower left corner.
std::optional<glm::vec2> MiddleOf(std::string_view path);

// Whether a text at the object or below it has that in it.
bool Shows(std::string_view path, std::string_view text);
// All texts at the object and below, for the message of a failed check.
std::string TextsOf(std::string_view path);

} // namespace player
