#pragma once

namespace portal {

// Tells what the small marks behind a game's name mean.
void showTagGuide();

} // namespace portal
