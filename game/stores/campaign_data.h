// Campaigns: what the game server runs at certain hours, for roles of certain levels. Main thread only.
#pragma once

#include "game/base/observer.h"
#include "game/base/owner.h"
#include "game/protocol/room_messages.h"

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

struct CampaignInfoEx {
    protocol::CAMPAIGN_INFO _Info;
    uint32_t _StartTime = 0; // the minute of the day
    bool _CanJoin = false;   // now
};

// Whoever shows them.
class CampaignView : public Observer<CampaignView> {
public:
    virtual ~CampaignView() = default;
    virtual void UpdateUI() = 0;
    virtual void UpdateUI_Campaign(const protocol::CampaignDetailAck& detail) = 0;
};

class CampaignDataMgr : public OwnedStore<CampaignDataMgr, Owner::Role> {
public:
    static constexpr const char* kReminders = "新活动提醒"; // in CallBackMgr: one has begun

    // Each by the hour; of those that begin together the last one named stands first.
    using Campaigns = std::vector<CampaignInfoEx>;
    Campaigns m_CampaignRunningList;
    Campaigns m_CampaignWillList; // in the next five minutes
    Campaigns m_CampaignWaitList; // later, or they should have begun
    Campaigns m_CampaignOverList;
    uint32_t m_SvrTime = 0; // seconds since 1970; 0 until the list has come

    void Refresh(); // forgets them and asks anew

    static void SendCampaignListReq();
    static void SendCampaignDetailReq(uint32_t campaign);
    static void SendCampaignJoinNtf(uint32_t campaign);

    // `level` is the player's.
    void OnRecv_CampaignListAck(protocol::CampaignListAck& ack, int level);
    static void OnRecv_CampaignDetailAck(const protocol::CampaignDetailAck& ack);

    static bool IsForLevel(const protocol::CAMPAIGN_INFO& campaign, int level);
    // The minute of the day of "19:30", "19:30:00" and "2024-05-01 19:30:00".
    static std::optional<uint32_t> CvtTimeStrToTime(std::string_view text);

private:
    void Sort(protocol::CAMPAIGN_INFO& campaign, uint32_t now, int level);
};
