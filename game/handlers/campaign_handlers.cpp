#include "game/gui/gui_form_manager.h"
#include "game/handlers/family_handlers.h"
#include "game/handlers/shortcuts.h"
#include "game/protocol/handlers.h"
#include "game/stores/call_back_mgr.h"
#include "game/stores/campaign_data.h"

namespace {

using namespace protocol;

void OnRecv_CampaignListAck(CampaignListAck& ack)
{
    if (const Player* const self = Roles().GetPlayerSelf())
        CampaignDataMgr::Instance().OnRecv_CampaignListAck(ack, int(self->m_RoleProperty.Property[role_level]));
}

// Without the window a reminder waits until the player looks.
void OnRecv_CampaignRunNtf(CampaignRunNtf&)
{
    constexpr const char* kReminders = CampaignDataMgr::kReminders;
    if (GUIFormManager::Instance().GetByName("Campaign"))
        CampaignDataMgr::Instance().Refresh();
    else
        CallBackMgr::Instance().AddCallBack(kReminders, {kReminders, {}});
}

} // namespace

void HandleCampaignMessages()
{
    Handlers::On<CampaignListAck>(OnRecv_CampaignListAck);
    Handlers::On<CampaignDetailAck>([](CampaignDetailAck& ack) { CampaignDataMgr::OnRecv_CampaignDetailAck(ack); });
    Handlers::On<CampaignRunNtf>(OnRecv_CampaignRunNtf);
}
