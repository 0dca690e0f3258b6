// Campaigns: their window, whose list the scripts draw, and the one that shows the player what he would miss when he
// leaves.
#pragma once

#include "game/gui/controls/game_window.h"
#include "game/gui/controls/wnd_list_box.h"
#include "game/stores/campaign_data.h"

#include <map>
#include <string>

// What both say of one campaign.
class CampaignDialog : public GameWindow, protected CampaignView {
protected:
    explicit CampaignDialog(const std::string& ID);
    void ShowDetails(const protocol::CampaignDetailAck& detail) const;
    void OnDestroy() override;
};

class Campaign : public CampaignDialog {
public:
    explicit Campaign(const std::string& ID);

private:
    void UpdateUI() override;
    void UpdateUI_Campaign(const protocol::CampaignDetailAck& detail) override { ShowDetails(detail); }
    void ShowPage(int page);
};

class CampaignLeft : public CampaignDialog {
public:
    explicit CampaignLeft(const std::string& ID);
    void SetQuiteType(bool quits); // the game, or only to the choice of roles

private:
    static constexpr int kMostButtons = 9;

    void UpdateUI() override;
    void UpdateUI_Campaign(const protocol::CampaignDetailAck& detail) override;
    void AddRows(const CampaignDataMgr::Campaigns& campaigns, int level);
    void UpdateJoinBtns() const;
    void Select(int row) const;
    void Join(int button) const;
    uint32_t CampaignAt(int row) const; // that can be joined now; 0 for none
    void Leave();

    RefTo<RDWndListBox> m_pCampaignLeftLB;
    std::map<std::string, uint32_t, std::less<>> m_CanJoinCampaignByName; // 0: not now
    bool m_IsQuiteGame = false;
};
