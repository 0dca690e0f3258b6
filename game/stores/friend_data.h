// The player's friends and his black list, as the central server tells of them, and his talks with friends: which are
// open, and which wait on the bar of those that are put away.
//
// Both kinds are in one map by their names, in the order in which they came. Main thread only.
#pragma once

#include "game/base/door.h"
#include "game/base/observer.h"
#include "game/base/ordered_map.h"
#include "game/base/owner.h"

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace protocol {
struct FRIEND_DETAIL;
struct FRIEND_INFO;
} // namespace protocol

struct FriendData {
    uint64_t guid = 0;
    std::string name;
    int16_t friendship = 0; // -1 is on the black list
    uint8_t is_online = 0;  // 1, or 0; others count as neither

    bool IsBlackListed() const { return friendship == -1; }
    static FriendData From(const protocol::FRIEND_INFO& info);
};

struct FriendDetailData : FriendData {
    uint16_t avatar = 0;
    std::string family;
    uint32_t grade = 0; // level
    uint8_t profession = 0;
    uint8_t gender = 0;
    std::string map_name; // where he is; the server may not tell
    std::string title;
    bool is_in_team = false;
    uint8_t team_members = 0;

    static FriendDetailData From(const protocol::FRIEND_DETAIL& detail);
};

// Whoever shows friends.
class FriendView : public Observer<FriendView> {
public:
    virtual ~FriendView() = default;
    virtual void UpdateUI() {} // some came or changed
    virtual void FriendDelHandler(const std::string& /*name*/) {}
    virtual void UpdateRecentContact() {}
    virtual void UpdatePlayerInfo(const FriendDetailData&) {}
    virtual void UpdateMinimized() {} // other talks wait on the bar, or other ones blink
};

// A talk with one friend that is open on the screen. One more with the same friend takes its place.
class FriendTalk {
public:
    explicit FriendTalk(std::string friendName);
    virtual ~FriendTalk();
    FriendTalk(const FriendTalk&) = delete;

    virtual void AddChatContent(const std::string& sender, const std::string& text) = 0; // now
    virtual void UpdateUI(const FriendDetailData& detail) = 0;
    virtual void CloseTalk() = 0;

protected:
    void Leave(); // it is no longer open
    const std::string m_FriendName;
};

class FriendDataMgr : public OwnedStore<FriendDataMgr, Owner::Role> {
public:
    // ---- What the player asks for. He is told why not.

    static void ReqForAddFriend(const std::string& name);
    static void ReqForAddBlackList(const std::string& name);
    static void ReqForDelFriend(const std::string& name); // off the black list too
    static void ReqForFriendDetail(const std::string& name);

    // ---- What the server says

    void AddFriendData(const std::vector<FriendData>& friends); // beside those that are known
    enum Change : uint8_t { Added = 1, Removed, Changed };
    void FriendChangeNtf(Change action, const FriendData& data);
    void AddFriendDetailData(const FriendDetailData& detail);
    static void RecvAddFriendReq(const std::string& applicant);
    void OnRecvFriendChatMsg(const std::string& sender, const std::string& text);

    // ---- Friends

    const OrderedMap<std::string, FriendData>& GetFriendDataMap() const { return m_FriendDatas; }
    const FriendData* GetFriendData(const std::string& name) const { return m_FriendDatas.Find(name); }
    const FriendData* GetFriendData(uint64_t guid) const;
    bool IsInFriendList(const std::string& name) const;
    bool IsInBlaskList(const std::string& name) const;
    const std::vector<std::string>& GetRecentContacts() const { return m_RecentContacts; } // the last one is the newest
    void AddToRecentContact(const std::string& name);
    void Forget();

    // ---- Talks with friends

    // Set by the windows' room.
    static inline Door<void(const std::string& name)> CreateFriendChatWnd{"windows of talk with friends"};
    void ShowFriendChatWnd(const std::string& name); // unless it is open
    void FriendChatWndDelete(const std::string& name);
    void MinimizeFriendChatWnd(const std::string& name); // an open one goes to the bar

    void MinimizeWnd(const std::string& name);
    void MiniWndDelete(const std::string& name);
    void TwinklingWnd(const std::string& name);                                  // something new was said there
    const std::vector<std::string>& GetMinimized() const { return m_Minimized; } // in the order they came to the bar
    bool IsTwinkling(const std::string& name) const { return m_Twinklings.contains(name); }

private:
    friend class FriendTalk;
    void Store(const FriendData& data);
    void UpdateFriendData(const FriendData& data);
    void DelFriend(const FriendData& data);

    OrderedMap<std::string, FriendData> m_FriendDatas;
    std::vector<std::string> m_RecentContacts;
    std::map<std::string, FriendTalk*> m_FriendChatWnds;
    std::vector<std::string> m_Minimized;
    std::set<std::string> m_Twinklings;
};
