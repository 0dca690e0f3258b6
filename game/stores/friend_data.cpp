#include "game/stores/friend_data.h"

#include "common/text.h"
#include "game/data/language_texts.h"
#include "game/gui/text_tools.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/net/net_module.h"
#include "game/protocol/friend_messages.h"
#include "game/session/game_status.h"
#include "game/stores/chat_data.h"
#include "game/stores/friend_chat_records.h"
#include "game/stores/prompts.h"

#include <algorithm>
#include <utility>

namespace {

template <class Message>
void Send(const Message& message)
{
    if (NetModule* const net = Modules::Net())
        net->Send(message);
}

const std::string& SelfName()
{
    return GameStatus::Instance().m_PlayerSelfName;
}

} // namespace

FriendData FriendData::From(const protocol::FRIEND_INFO& info)
{
    return {info.guid, info.name, info.friendship, info.is_online};
}

FriendDetailData FriendDetailData::From(const protocol::FRIEND_DETAIL& detail)
{
    return {{detail.guid, detail.name, detail.friendship, detail.is_online},
            detail.head,
            detail.family,
            detail.level,
            detail.job,
            detail.gender,
            detail.position,
            detail.title,
            detail.is_in_team != 0,
            detail.members_num};
}

// ---- What the player asks for

void FriendDataMgr::ReqForAddFriend(const std::string& name)
{
    constexpr uint32_t kSelf = 100132;
    constexpr int kKnown = 396;
    if (name == SelfName())
        return Prompts::Show(kSelf);
    if (Instance().IsInFriendList(name))
        return ChatDataMgr::Instance().AddSystemInfo(MultiLanguageManager::Instance().GetText(kKnown));
    Send(protocol::FriendAddReq{.player_name = name});
}

void FriendDataMgr::ReqForAddBlackList(const std::string& name)
{
    constexpr uint32_t kSelf = 100133;
    if (name == SelfName())
        return Prompts::Show(kSelf);
    Send(protocol::FriendDelReq{.applicant_name = name, .move_blacklist = 1});
}

void FriendDataMgr::ReqForDelFriend(const std::string& name)
{
    Send(protocol::FriendDelReq{.applicant_name = name});
}

void FriendDataMgr::ReqForFriendDetail(const std::string& name)
{
    Send(protocol::FriendDetailReq{.player_name = name});
}

// ---- What the server says

// Whoever is known under another name keeps his place.
void FriendDataMgr::Store(const FriendData& data)
{
    if (const FriendData* const known = GetFriendData(data.guid))
        m_FriendDatas.Rename(std::string(known->name), data.name);
    m_FriendDatas.Put(data.name, data);
}

void FriendDataMgr::AddFriendData(const std::vector<FriendData>& friends)
{
    for (const FriendData& data : friends)
        Store(data);
    FriendView::TellAll([](FriendView& view) { view.UpdateUI(); });
}

void FriendDataMgr::FriendChangeNtf(Change action, const FriendData& data)
{
    int event = 0;
    switch (action) {
    case Added:
        AddFriendData({data});
        event = LUA_EVENT_ONADDFRIEND;
        break;
    case Removed:
        DelFriend(data);
        event = LUA_EVENT_ONDELFRIEND;
        break;
    case Changed:
        UpdateFriendData(data);
        event = LUA_EVENT_ONCHANGEFRIEND;
        break;
    default:
        return;
    }
    GameGUIDataBridge::Instance().OnGameLuaEvent(event, data.name, data.is_online, data.friendship);
}

// Nobody talks to who is on the black list. Who is away may have lost his line for a moment: the talk with him stays
// open, and what he wrote stays marked until it is read.
void FriendDataMgr::UpdateFriendData(const FriendData& data)
{
    if (GetFriendData(data.guid))
        Store(data);
    if (data.IsBlackListed()) {
        FriendChatWndDelete(data.name);
        MiniWndDelete(data.name);
    } else if (data.is_online != 1 && !IsTwinkling(data.name)) {
        MiniWndDelete(data.name);
    }
    FriendView::TellAll([](FriendView& view) { view.UpdateUI(); });
}

void FriendDataMgr::DelFriend(const FriendData& data)
{
    m_FriendDatas.Erase(data.name);
    FriendView::TellAll([&](FriendView& view) { view.FriendDelHandler(data.name); });
}

void FriendDataMgr::AddFriendDetailData(const FriendDetailData& detail)
{
    if (const auto talk = m_FriendChatWnds.find(detail.name); talk != m_FriendChatWnds.end())
        talk->second->UpdateUI(detail);
    FriendView::TellAll([&](FriendView& view) { view.UpdatePlayerInfo(detail); });
}

void FriendDataMgr::RecvAddFriendReq(const std::string& applicant)
{
    constexpr int kAsks = 498;
    Prompts::AddSysMsg(common::FillText(MultiLanguageManager::Instance().GetText(kAsks), {applicant}));
}

void FriendDataMgr::OnRecvFriendChatMsg(const std::string& sender, const std::string& text)
{
    FriendChatRecordMgr::Instance().AddRecord({sender, SelfName(), text, uint64_t(GetCurTime())});
    if (const auto talk = m_FriendChatWnds.find(sender); talk != m_FriendChatWnds.end())
        talk->second->AddChatContent(sender, text);
    else
        TwinklingWnd(sender);
    AddToRecentContact(sender.substr(0, sender.find(':')));
}

// ---- Friends

const FriendData* FriendDataMgr::GetFriendData(uint64_t guid) const
{
    const auto found =
        std::ranges::find_if(m_FriendDatas, [&](const auto& entry) { return entry.second.guid == guid; });
    return found == m_FriendDatas.end() ? nullptr : &found->second;
}

bool FriendDataMgr::IsInFriendList(const std::string& name) const
{
    const FriendData* const data = GetFriendData(name);
    return data && !data->IsBlackListed();
}

bool FriendDataMgr::IsInBlaskList(const std::string& name) const
{
    const FriendData* const data = GetFriendData(name);
    return data && data->IsBlackListed();
}

void FriendDataMgr::AddToRecentContact(const std::string& name)
{
    const std::string own = name; // it may be the list's
    std::erase(m_RecentContacts, own);
    m_RecentContacts.push_back(own);
    FriendView::TellAll([](FriendView& view) { view.UpdateRecentContact(); });
}

void FriendDataMgr::Forget()
{
    while (!m_FriendChatWnds.empty())
        FriendChatWndDelete(std::string(m_FriendChatWnds.begin()->first));
    OwnedStore::Forget();
    FriendView::TellAll([](FriendView& view) {
        view.UpdateUI();
        view.UpdateMinimized();
    });
}

// ---- Talks with friends

FriendTalk::FriendTalk(std::string friendName) : m_FriendName(std::move(friendName))
{
    FriendDataMgr& friends = FriendDataMgr::Instance();
    friends.FriendChatWndDelete(m_FriendName);
    friends.m_FriendChatWnds[m_FriendName] = this;
}

FriendTalk::~FriendTalk()
{
    Leave();
}

void FriendTalk::Leave()
{
    auto& open = FriendDataMgr::Instance().m_FriendChatWnds;
    if (const auto own = open.find(m_FriendName); own != open.end() && own->second == this)
        open.erase(own);
}

void FriendDataMgr::ShowFriendChatWnd(const std::string& name)
{
    if (!m_FriendChatWnds.contains(name))
        CreateFriendChatWnd(name);
}

void FriendDataMgr::FriendChatWndDelete(const std::string& name)
{
    if (const auto talk = m_FriendChatWnds.extract(name))
        talk.mapped()->CloseTalk();
}

void FriendDataMgr::MinimizeFriendChatWnd(const std::string& name)
{
    const std::string own = name; // the window's, which ends
    if (!m_FriendChatWnds.contains(own))
        return;
    FriendChatWndDelete(own);
    MinimizeWnd(own);
}

void FriendDataMgr::MinimizeWnd(const std::string& name)
{
    if (std::ranges::find(m_Minimized, name) == m_Minimized.end())
        m_Minimized.push_back(name);
    FriendView::TellAll([](FriendView& view) { view.UpdateMinimized(); });
}

void FriendDataMgr::MiniWndDelete(const std::string& name)
{
    m_Twinklings.erase(name);
    if (std::erase(m_Minimized, name) > 0)
        FriendView::TellAll([](FriendView& view) { view.UpdateMinimized(); });
}

void FriendDataMgr::TwinklingWnd(const std::string& name)
{
    m_Twinklings.insert(name);
    MinimizeWnd(name);
}
