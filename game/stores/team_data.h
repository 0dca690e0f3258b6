// The player's team, as the central server tells of it, and the invitations that he hasn't answered.
//
// Main thread only.
#pragma once

#include "game/base/observer.h"
#include "game/base/ordered_map.h"
#include "game/base/owner.h"
#include "game/protocol/team_messages.h"

#include <cstdint>
#include <string>
#include <vector>

namespace pb::ClientGS {
class ROLE_INFO;
}
namespace protocol {
struct BUFF_INFO;
}

// What was heard last of a member; without news for long it may not be so any more.
struct TeamMemberCache {
    struct Buff {
        uint16_t BuffID = 0;
        int32_t Stack = 0;
        uint32_t BuffLife = 0;
        uint32_t BuffStartTime = 0; // game clock
    };
    int64_t Hp = 0, MaxHp = 0, Mp = 0, MaxMp = 0;
    std::vector<Buff> RoleBuffInfo;
};

struct TeamMemberInfo {
    protocol::TEAM_MEMBER member;
    struct {
        uint16_t x = 0, y = 0;
    } ntf_info; // the tile where he is, as the server counts
    TeamMemberCache member_cache;
    struct {
        std::string family;
    } member_ex_attr;
};

// Whoever shows the team. `joined`: the player has just come into it.
class TeamView : public Observer<TeamView> {
public:
    virtual ~TeamView() = default;
    virtual void UpdateUI_Members(bool joined) = 0;
};

class TeamDataMgr : public OwnedStore<TeamDataMgr, Owner::Role> {
public:
    TeamDataMgr() { initLocalAttrValue(); }

    static constexpr const char* kRequests = "组队请求消息"; // in CallBackMgr

    // ---- Who is in it

    const protocol::TEAM_INFO& GetTeamInfo() const { return m_TeamInfo; } // the player too; guid 0 without a team
    using Members = OrderedMap<uint64_t, TeamMemberInfo>;
    const Members& GetTeamMemberInfos() const { return m_MemberInfoMap; } // the others
    const TeamMemberInfo* GetMemberInfo(uint64_t guid) const { return m_MemberInfoMap.Find(guid); }
    bool IsPlayerInTeam(uint64_t guid) const { return m_MemberInfoMap.Contains(guid); } // false for the player himself
    bool IsPlayerInTeam(const std::string& name) const;
    bool IsInTeam() const { return !m_MemberInfoMap.IsEmpty(); }
    bool IsLeader() const;

    // ---- What the player wants

    // 1 joins whoever invites him, 2 is asked, 3 stays alone.
    int32_t GetRoleTeamStatus() const;
    bool SetRoleTeamStatus(int32_t status);
    bool ShowTeamMsg() const { return m_ShowTeamMsg; }
    void initLocalAttrValue(); // what the scripts say

    // With his own switch off he is asked whether to turn it on; the second one doesn't ask.
    void TeamCatchReq(const std::string& name);
    void TeamCatchReqEx(const std::string& name);
    void TeamKickReq(const std::string& name);
    // Answers an invitation, whether it still waits or not.
    void AcceptTeamInvite(const std::string& inviter, bool accepts);
    void ClearTeam();

    // ---- What the servers say

    void OnRecv_TeamNtf(const protocol::TEAM_INFO& info);
    void OnRecv_TeamLeaveNtf(const protocol::TeamLeaveNtf& ntf);
    void OnRecv_TeamLeaderNtf(uint64_t leader);
    void OnRecv_TeamInviteNtf(const std::string& inviter);
    void OnRecv_TeamMemberNtf(const protocol::TeamMemberNtf& ntf);
    void UpdateMemberExAttr(const pb::ClientGS::ROLE_INFO& role);
    void UpdateMemberLevel(uint64_t guid, uint32_t level); // as it is seen on him: the team isn't told
    void UpdateTeamMemberBuff(uint64_t guid, const protocol::BUFF_INFO& buff, bool remove);

private:
    const protocol::TEAM_MEMBER* FindMember(uint64_t guid) const;
    const protocol::TEAM_MEMBER* FindMember(const std::string& name) const;
    bool MayInvite(const std::string& name) const;
    void Invite(const std::string& name) const;
    void TakeMembers(const protocol::TEAM_INFO& info);
    void RequestMemberExAttr() const;
    void TellOfNewcomers(const protocol::TEAM_INFO& before) const;

    void AskAbout(const std::string& inviter);
    void Answer(const std::string& inviter, bool accepts);

    // Lines for the player, unless the scripts have switched them off.
    void Prompt(uint32_t code) const;
    void TellTeam(const std::string& text) const;
    void TellSystem(const std::string& text) const;

    protocol::TEAM_INFO m_TeamInfo;
    Members m_MemberInfoMap;
    int32_t m_TeamStatus = 2;
    bool m_ShowTeamMsg = true;
};
