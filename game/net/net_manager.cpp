#include "game/net/net_manager.h"

#include "game/base/not_built.h"

GAME_CLASS(Manager, NetManager)

void NetManager::CloudReport(int, std::string_view, std::string_view)
{
    NotBuilt("reports to the cloud controller");
}

void NetManager::CloudLog(std::string_view)
{
    NotBuilt("reports to the cloud controller");
}

void NetManager::CloudDisconnect()
{
    NotBuilt("the session with the cloud controller");
}
