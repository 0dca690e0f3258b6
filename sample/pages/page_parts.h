// Texts and buttons of the pages, in pixels from their parent's upper left corner.
#pragma once

#include "engine/core/routine.h"
#include "engine/ui/box.h"
#include "engine/ui/text.h"

#include <functional>
#include <string_view>

namespace sample {

// Once the game has started the page has the screen for itself: the choice of servers goes, and the scene behind it.
engine::Routine TakeScreen();
// For pages that look and light by themselves: the game's own camera and its light on roles rest.
void BringOwnCamera();

engine::ui::Box& AddBox(std::string_view name, engine::ui::Box& parent, glm::vec2 corner, glm::vec2 size);
// Shows the picture behind what is in the box, as soon as it is there.
void AddFrame(engine::ui::Box& box, int64_t picture);
engine::ui::Text* AddText(engine::ui::Box& box, std::string_view text, const char* font);
void AddButton(std::string_view name, engine::ui::Box& parent, glm::vec2 corner, glm::vec2 size, std::string_view text,
               std::function<void()> press);

} // namespace sample
