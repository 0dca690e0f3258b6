#include "portal/games/played_list.h"

#include "portal/app/home/main_tabs.h"
#include "portal/login/user_data.h"

namespace portal {

void PlayedListLogic::onInit()
{
    PlayedGamesLogic::onInit();
    connect(this, &PlayedGamesLogic::cloudWanted, this, showCloudHang);
}

} // namespace portal
