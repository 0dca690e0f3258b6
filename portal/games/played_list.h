// The played games on a page of their own.
#pragma once

#include "portal/games/played_games_logic.h"

namespace portal {

class PlayedListLogic : public PlayedGamesLogic {
public:
    void onInit() override;
    // Closes with true; whoever opened the page shows the games.
    void goToFirstTab() override { close(true); }
};

} // namespace portal
