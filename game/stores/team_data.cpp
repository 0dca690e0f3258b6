#include "game/stores/team_data.h"

#include "common/text.h"
#include "game/base/timer_manager.h"
#include "game/data/buff_life.h"
#include "game/data/language_texts.h"
#include "game/data/quest_tables.h"
#include "game/gui/controls/message_box.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/script_words.h"
#include "game/net/net_module.h"
#include "game/protocol/appearance_messages.h"
#include "game/protocol/servant_messages.h"
#include "game/session/game_status.h"
#include "game/stores/call_back_mgr.h"
#include "game/stores/chat_data.h"
#include "game/stores/friend_data.h"
#include "game/stores/item_owner.h"
#include "game/stores/prompts.h"

#include "ClientGS.pb.h"

#include <algorithm>
#include <utility>

using namespace protocol;

namespace {

constexpr uint32_t kOnlyLeader = 100139;
enum : int32_t { kJoins = 1, kIsAsked, kStaysAlone };

// "玩家 小棠离开了队伍。"
std::string About(const std::string& name, int text)
{
    constexpr int kPlayer = 375;
    return LanguageText(kPlayer) + " " + name + LanguageText(text);
}

template <class Message>
void Send(const Message& message)
{
    if (NetModule* const net = Modules::Net())
        net->Send(message);
}

void SendSwitch(bool on)
{
    constexpr u8 kTeam = 1;
    Send(PlayerSwitch{.id = kTeam, .value = on});
}

uint64_t SelfID()
{
    return GameStatus::Instance().m_PlayerSelfID;
}

bool IsSwitchOn()
{
    return ItemOwner::Player && ItemOwner::Player->GetProperty(role_team_switch) > 0;
}

void Show(bool joined)
{
    TeamView::TellAll([joined](TeamView& view) { view.UpdateUI_Members(joined); });
}

// ---- Invitations

void Respond(const std::string& inviter, bool accepts)
{
    Send(TeamInviteResponse{.inviter_name = inviter, .accepted = accepts});
}

int Waiting()
{
    return CallBackMgr::Instance().GetCallBackCount(TeamDataMgr::kRequests);
}

// The oldest one. False without any.
bool RespondToNext(bool accepts)
{
    const auto request = CallBackMgr::Instance().PopNextCallBack(TeamDataMgr::kRequests);
    if (request)
        Respond(request->_DataFlag, accepts);
    return request.has_value();
}

void DeclineAll()
{
    while (RespondToNext(false))
        ;
}

void TellWhenOver()
{
    if (Waiting() == 0)
        TellScripts(LUA_EVENT_ONTEAMINVITEOVER);
}

} // namespace

// ---- Who is in it

const TEAM_MEMBER* TeamDataMgr::FindMember(uint64_t guid) const
{
    const auto found = std::ranges::find(m_TeamInfo.members, guid, &TEAM_MEMBER::guid);
    return found == m_TeamInfo.members.end() ? nullptr : &*found;
}

const TEAM_MEMBER* TeamDataMgr::FindMember(const std::string& name) const
{
    const auto found = std::ranges::find(m_TeamInfo.members, name, &TEAM_MEMBER::name);
    return found == m_TeamInfo.members.end() ? nullptr : &*found;
}

bool TeamDataMgr::IsPlayerInTeam(const std::string& name) const
{
    return FindMember(name) != nullptr;
}

bool TeamDataMgr::IsLeader() const
{
    return !m_TeamInfo.members.empty() && m_TeamInfo.leader_guid == SelfID();
}

// ---- What the player wants

void TeamDataMgr::initLocalAttrValue()
{
    const LuaManager& scripts = LuaManager::Instance();
    m_TeamStatus = scripts.GetLuaGlobal("AutoTeam", false) ? kJoins : kIsAsked;
    m_ShowTeamMsg = scripts.GetLuaGlobal("ShowTeamMsg", true);
}

int32_t TeamDataMgr::GetRoleTeamStatus() const
{
    return IsSwitchOn() ? m_TeamStatus : int32_t(kStaysAlone);
}

bool TeamDataMgr::SetRoleTeamStatus(int32_t status)
{
    m_TeamStatus = status;
    SendSwitch(status == kJoins || status == kIsAsked);
    if (status == kJoins && RespondToNext(true)) {
        DeclineAll();
        TellWhenOver();
    }
    if (GetRoleTeamStatus() == kStaysAlone && Waiting() > 0) {
        DeclineAll();
        TellWhenOver();
    }
    return true;
}

// Tells him why not.
bool TeamDataMgr::MayInvite(const std::string& name) const
{
    const uint32_t why = name == GameStatus::Instance().m_PlayerSelfName ? 100138
                         : !m_TeamInfo.members.empty() && !IsLeader()    ? kOnlyLeader
                         : FriendDataMgr::Instance().IsInBlaskList(name) ? 100140
                         : FindMember(name)                              ? 100141
                                                                         : 0;
    if (why)
        Prompt(why);
    return why == 0;
}

void TeamDataMgr::Invite(const std::string& name) const
{
    constexpr int kInvited = 380;
    Send(TeamInvite{.invitee_name = name});
    if (m_ShowTeamMsg)
        Prompts::Show(PromptKind::ChatLine, LanguageText(kInvited));
}

void TeamDataMgr::TeamCatchReq(const std::string& name)
{
    constexpr int kTurnOn = 381;
    if (!MayInvite(name))
        return;
    if (IsSwitchOn())
        return Invite(name);
    MessageBox::Ask(LanguageText(kTurnOn),
                    [this, name] {
                        if (name.empty())
                            return;
                        SetRoleTeamStatus(kIsAsked);
                        SendSwitch(true);
                        Send(TeamInvite{.invitee_name = name});
                    },
                    {});
}

void TeamDataMgr::TeamCatchReqEx(const std::string& name)
{
    if (MayInvite(name))
        Invite(name);
}

void TeamDataMgr::TeamKickReq(const std::string& name)
{
    const uint32_t why = m_TeamInfo.members.empty() ? 100142
                         : !IsLeader()              ? kOnlyLeader
                         : !FindMember(name)        ? 100143
                                                    : 0;
    if (why)
        Prompt(why);
    else
        Send(TeamKick{.name = name});
}

void TeamDataMgr::ClearTeam()
{
    m_MemberInfoMap.Clear();
    m_TeamInfo = {};
    Show(false);
}

// ---- The team changes

void TeamDataMgr::OnRecv_TeamNtf(const TEAM_INFO& info)
{
    constexpr int kYouJoined = 388, kTeamOf = 389;
    const TEAM_INFO before = std::exchange(m_TeamInfo, info);
    const bool joined = before.members.empty() && info.members.size() > 1;
    TakeMembers(info);
    RequestMemberExAttr();
    if (joined) {
        TellScripts(LUA_EVENT_ONJOINTEAMEX);
        TellTeam(LanguageText(kYouJoined) + info.leader_name + LanguageText(kTeamOf));
    } else {
        TellOfNewcomers(before);
    }
    if (before.members.empty() && !info.members.empty())
        TellScripts(LUA_EVENT_ONJOINTEAM);
    if (before.guid == 0 && !info.members.empty())
        LuaManager::Instance().Call(LuaScriptCallbackTag::CREATE_TEAM);
    Show(joined);
}

// What is known of those who stay, stays.
void TeamDataMgr::TakeMembers(const TEAM_INFO& info)
{
    const Members before = std::exchange(m_MemberInfoMap, {});
    for (const TEAM_MEMBER& member : info.members) {
        if (member.guid == SelfID())
            continue;
        TeamMemberInfo& now = m_MemberInfoMap.Put(member.guid, {});
        now.member = member;
        now.ntf_info = {member.x, member.y};
        if (const TeamMemberInfo* const known = before.Find(member.guid))
            now.member_cache = known->member_cache;
    }
}

void TeamDataMgr::TellOfNewcomers(const TEAM_INFO& before) const
{
    constexpr int kJoined = 387;
    const std::vector<TEAM_MEMBER> members = m_TeamInfo.members; // scripts may do anything
    if (members.size() <= before.members.size())
        return;
    for (const TEAM_MEMBER& member : members) {
        const auto known = std::ranges::find(before.members, member.guid, &TEAM_MEMBER::guid);
        if (member.guid == SelfID() || known != before.members.end())
            continue;
        TellScripts(LUA_EVENT_ONJOINTEAMEX);
        TellTeam(About(member.name, kJoined));
    }
}

void TeamDataMgr::OnRecv_TeamLeaveNtf(const TeamLeaveNtf& ntf)
{
    enum : u8 { kOnHisOwn, kSentAway };
    constexpr uint32_t kSomebodyLeft = 100051, kYouAreOut = 100053, kYouWereSentAway = 100054;
    constexpr int kWasSentAway = 386, kLeft = 385;
    if (ntf.type == kOnHisOwn)
        Prompt(kSomebodyLeft);
    if (ntf.player_guid == 0 || ntf.player_guid == SelfID()) {
        ClearTeam();
        Prompt(ntf.type == kSentAway ? kYouWereSentAway : kYouAreOut);
        return TellScripts(LUA_EVENT_ONLEAVETEAM);
    }
    const TEAM_MEMBER* const leaver = FindMember(ntf.player_guid);
    if (const std::string& name = ntf.player_guid == m_TeamInfo.leader_guid ? m_TeamInfo.leader_name
                                  : leaver                                  ? leaver->name
                                                                            : std::string();
        !name.empty())
        TellSystem(About(name, ntf.type == kSentAway ? kWasSentAway : kLeft));
    std::erase_if(m_TeamInfo.members, [&](const TEAM_MEMBER& member) { return member.guid == ntf.player_guid; });
    SetCounts(m_TeamInfo);
    m_MemberInfoMap.Erase(ntf.player_guid);
    Show(false);
    TellScripts(LUA_EVENT_ONLEAVETEAMEX);
}

void TeamDataMgr::OnRecv_TeamLeaderNtf(uint64_t leader)
{
    constexpr int kYouHandOver = 384, kToYou = 383, kTo = 382;
    const std::string before = m_TeamInfo.leader_name;
    const TEAM_MEMBER* const next = FindMember(leader);
    const std::string now = next ? next->name : std::string();
    TellTeam(m_TeamInfo.leader_guid == SelfID() ? LanguageText(kYouHandOver) + now
             : leader == SelfID()               ? About(before, kToYou)
                                                : About(before, kTo) + now);
    m_TeamInfo.leader_guid = leader;
    if (next)
        m_TeamInfo.leader_name = now;
    TellScripts(LUA_EVENT_TRANSFERLEADERTEAM);
    Show(false);
}

// ---- News of members

void TeamDataMgr::OnRecv_TeamMemberNtf(const TeamMemberNtf& ntf)
{
    if (TeamMemberInfo* const info = m_MemberInfoMap.Find(ntf.member_guid))
        info->ntf_info = {ntf.x, ntf.y};
}

void TeamDataMgr::RequestMemberExAttr() const
{
    constexpr uint32_t kTeam = 1;
    NetModule* const net = Modules::Net();
    if (m_MemberInfoMap.IsEmpty() || !net)
        return;
    pb::ClientGS::BatchRoleInfoReq request;
    request.set_tag(kTeam);
    for (const auto& [guid, info] : m_MemberInfoMap)
        request.add_guid_list(guid);
    net->SendProtobufMsg(request);
}

void TeamDataMgr::UpdateMemberExAttr(const pb::ClientGS::ROLE_INFO& role)
{
    TeamMemberInfo* const info = m_MemberInfoMap.Find(role.guid());
    if (!info)
        return;
    TeamMemberCache& cache = info->member_cache;
    cache.Hp = role.cur_hp();
    cache.MaxHp = role.max_hp();
    cache.Mp = role.cur_mp();
    cache.MaxMp = role.max_mp();
    info->member_ex_attr.family = role.family();
}

void TeamDataMgr::UpdateMemberLevel(uint64_t guid, uint32_t level)
{
    if (TeamMemberInfo* const info = m_MemberInfoMap.Find(guid))
        info->member.level = level;
}

void TeamDataMgr::UpdateTeamMemberBuff(uint64_t guid, const BUFF_INFO& buff, bool remove)
{
    TeamMemberInfo* const info = m_MemberInfoMap.Find(guid);
    if (!info)
        return;
    auto& buffs = info->member_cache.RoleBuffInfo;
    const auto known = std::ranges::find(buffs, buff.id, &TeamMemberCache::Buff::BuffID);
    const TeamMemberCache::Buff now{buff.id, buff.stack, BuffSeconds(buff.id, buff.life),
                                    TimerManager::Instance().g_curTime};
    if (known == buffs.end() && !remove)
        buffs.push_back(now);
    else if (known != buffs.end() && remove)
        buffs.erase(known);
    else if (known != buffs.end())
        *known = now;
}

// ---- Invitations

void TeamDataMgr::OnRecv_TeamInviteNtf(const std::string& inviter)
{
    constexpr int kMost = 5;
    CallBackMgr& requests = CallBackMgr::Instance();
    if (requests.Has(kRequests, inviter))
        return;
    requests.AddCallBack(kRequests, {inviter, [this, inviter] { AskAbout(inviter); }});
    if (Waiting() > kMost)
        RespondToNext(false);
    if (GetRoleTeamStatus() != kJoins)
        return TellScripts(LUA_EVENT_ONTEAMINVITE, inviter);
    RespondToNext(true);
    DeclineAll();
    TellWhenOver();
}

void TeamDataMgr::AskAbout(const std::string& inviter)
{
    constexpr int kInvites = 497;
    MessageBox::Ask(
        common::FillText(LanguageText(kInvites), {inviter}), [this, inviter] { Answer(inviter, true); },
        [this, inviter] { Answer(inviter, false); });
}

// The player's own answer to the question.
void TeamDataMgr::Answer(const std::string& inviter, bool accepts)
{
    constexpr int kIsIn = 390, kYou = 391, kRefused = 392;
    Respond(inviter, accepts);
    if (!accepts)
        TellSystem(LanguageText(kYou) + inviter + LanguageText(kRefused));
    else if (m_TeamInfo.guid != 0)
        TellSystem(LanguageText(kIsIn));
    while (CallBackMgr::Instance().PopNextCallBack(kRequests, inviter))
        ;
    if (accepts)
        DeclineAll();
    TellWhenOver();
}

void TeamDataMgr::AcceptTeamInvite(const std::string& inviter, bool accepts)
{
    Respond(inviter, accepts);
    CallBackMgr& requests = CallBackMgr::Instance();
    if (!requests.PopNextCallBack(kRequests, inviter))
        requests.PopNextCallBack(kRequests);
}

// ---- Lines for the player

void TeamDataMgr::Prompt(uint32_t code) const
{
    if (m_ShowTeamMsg)
        Prompts::Show(code);
}

void TeamDataMgr::TellTeam(const std::string& text) const
{
    if (m_ShowTeamMsg)
        ChatDataMgr::Instance().AddChatRecord({.channel = E_CHAT_TEAM, .sender = {}, .text = text}, true);
}

void TeamDataMgr::TellSystem(const std::string& text) const
{
    if (m_ShowTeamMsg)
        ChatDataMgr::Instance().AddSystemInfo(text);
}
