#include "game/stores/campaign_data.h"

#include "common/text.h"
#include "game/base/debug.h"
#include "game/framework/modules.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/net/net_module.h"

#include <algorithm>
#include <tuple>

using namespace protocol;

namespace {

// Soon is the client's own.
enum Status : u8 { Soon, Waiting, Running, Over };

void TellScripts(std::vector<CAMPAIGN_INFO>& campaigns)
{
    const auto minute = [](const std::string& time) {
        return CampaignDataMgr::CvtTimeStrToTime(time).value_or(0); // unreadable ones too
    };
    std::ranges::stable_sort(campaigns, {}, [&](const CAMPAIGN_INFO& one) {
        return std::tuple(one.status == Running ? u8(Soon) : one.status, minute(one.begin), minute(one.end), one.id);
    });
    LuaTable list = LuaTable::New(int(campaigns.size()));
    int key = 0;
    for (const CAMPAIGN_INFO& one : campaigns)
        list.Set(++key, LuaTable::Of(one.id, one.name, one.begin, one.end, one.minlevel, one.maxlevel, one.count,
                                     one.max_count, one.status));
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_CAMPAIGNLIST, list);
}

} // namespace

void CampaignDataMgr::Refresh()
{
    Forget();
    SendCampaignListReq();
}

void CampaignDataMgr::SendCampaignListReq()
{
    Modules::Net()->Send(CampaignListReq());
}

void CampaignDataMgr::SendCampaignDetailReq(uint32_t campaign)
{
    Modules::Net()->Send(CampaignDetailReq{campaign});
}

void CampaignDataMgr::SendCampaignJoinNtf(uint32_t campaign)
{
    Modules::Net()->Send(CampaignJoinNtf{campaign});
}

std::optional<uint32_t> CampaignDataMgr::CvtTimeStrToTime(std::string_view text)
{
    if (const size_t date = text.find(' '); date != text.npos)
        text.remove_prefix(date + 1);
    const size_t colon = std::min(text.find(':'), text.size());
    std::string_view minute = text.substr(std::min(colon + 1, text.size()));
    minute = minute.substr(0, minute.rfind(':')); // without seconds
    const auto hours = common::WholeNumber<uint32_t>(text.substr(0, colon));
    const auto minutes = common::WholeNumber<uint32_t>(minute);
    if (!hours || !minutes)
        return std::nullopt;
    return *hours * 60 + *minutes;
}

bool CampaignDataMgr::IsForLevel(const CAMPAIGN_INFO& campaign, int level)
{
    return int32_t(campaign.minlevel) <= level && level <= int32_t(campaign.maxlevel);
}

void CampaignDataMgr::Sort(CAMPAIGN_INFO& campaign, uint32_t now, int level)
{
    constexpr uint32_t kSoon = 5; // minutes
    const std::optional<uint32_t> start = CvtTimeStrToTime(campaign.begin);
    if (!start)
        return CDebug::LogError("campaign {0} begins at \"{1}\", which is no time", campaign.id, campaign.begin);
    if (campaign.status == Waiting && *start >= now && *start <= now + kSoon)
        campaign.status = Soon;
    else if (campaign.status == Soon)
        return; // no server says so
    Campaigns* const lists[] = {&m_CampaignWillList, &m_CampaignWaitList, &m_CampaignRunningList, &m_CampaignOverList};
    if (campaign.status > Over)
        return;
    const bool isOpen = campaign.status == Soon || campaign.status == Running;
    const bool hasEntries = campaign.max_count == 0 || campaign.count < campaign.max_count;
    Campaigns& list = *lists[campaign.status];
    list.insert(std::ranges::lower_bound(list, *start, {}, &CampaignInfoEx::_StartTime),
                {campaign, *start, isOpen && hasEntries && IsForLevel(campaign, level)});
}

void CampaignDataMgr::OnRecv_CampaignListAck(CampaignListAck& ack, int level)
{
    Forget();
    m_SvrTime = ack.svr_time;
    constexpr uint32_t kServersZone = 8 * 60, kDay = 24 * 60; // minutes; wherever the device is
    const uint32_t now = (m_SvrTime / 60 + kServersZone) % kDay;
    for (CAMPAIGN_INFO& campaign : ack.campaigns)
        Sort(campaign, now, level);
    CampaignView::TellAll([](CampaignView& view) { view.UpdateUI(); });
    TellScripts(ack.campaigns);
}

void CampaignDataMgr::OnRecv_CampaignDetailAck(const CampaignDetailAck& ack)
{
    CampaignView::TellAll([&](CampaignView& view) { view.UpdateUI_Campaign(ack); });
    LuaManager::Instance().Call(LuaScriptCallbackTag::CAMPAIGN_DETAIL, ack.id, ack.npc, ack.desc, ack.award);
}
