// What was said, in every channel, and which channels the player hears and sees.
//
// Lines come from the servers, from the game itself and from the player. The scripts may change or drop each; then it
// is kept, and handed to the windows, which show it while they live:
//
//     class ChatWindow : public RDWndBase, private ChatView { ... };
//
// A line never changes once it is here, so all lists and windows share it. Main thread only.
#pragma once

#include "game/base/door.h"
#include "game/base/owner.h"

#include <array>
#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

enum E_CUR_CHANNEL : int {
    E_CHAT_USER,
    E_CHAT_CURRENT, // who is near; system lines too
    E_CHAT_TEAM,
    E_CHAT_GUILD,
    E_CHAT_WORLD, // the map
    E_CHAT_SPEAKER,
    E_CHAT_P2P,
    E_CHAT_PRIVATE,
    E_CHAT_AS, // all servers
    E_CHAT_CAMP,
    E_CHAT_COUT,
    E_CHAT_SYS = 20, // system lines, as a choice of what is seen
};

enum eChatContentType : int {
    ECHATTYPE_NONE, // nobody said it
    ECHATTYPE_PLAYERNAME_SEND,
    ECHATTYPE_PLAYERNAME_RECV,
    ECHATTYPE_SYSTEM,
};

struct ChatRecord {
    int channel = E_CHAT_USER;
    int type = ECHATTYPE_NONE;
    std::string sender;       // as it came: the name, then perhaps level, VIP, gender and job behind colons
    std::string text;         // with its codes
    std::string reciver = {}; // of the player's own private lines
    uint32_t TextColor = 0, FillColor = 0; // of system lines

    // Out of the sender, by Read.
    std::string name = {};
    int level = 0, VIP = 0, Gender = 1, Job = 1;
    bool hasDetails = false; // at least level and VIP

    uint32_t time = 0;     // of its arrival, by the game's clock
    bool isHidden = false; // kept, and shown nowhere

    void Read();
};
using ChatRecordPtr = std::shared_ptr<const ChatRecord>;

// Whoever shows lines. They are asked in their order; one that answers false keeps the line from those behind it.
class ChatView {
public:
    enum Order { Window, Collapsed, Speaker, Family };
    explicit ChatView(Order order);
    virtual ~ChatView();
    ChatView(const ChatView&) = delete;

    virtual bool AddContent(const ChatRecordPtr& record, bool isNew) = 0;
    // Another choice of channels: shows exactly these.
    virtual void ShowOnly(const std::vector<ChatRecordPtr>&) {}

private:
    friend class ChatDataMgr;
    const Order m_order;
};

// What one role has heard, and which channels it chose to see.
struct ChatOfRole {
    using Flags = std::array<bool, E_CHAT_COUT>;
    static constexpr Flags kAll = [] {
        Flags all;
        all.fill(true);
        return all;
    }();

    std::deque<ChatRecordPtr> m_RecordList; // the newest
    // The newest again, and behind them the newest of each channel.
    std::deque<ChatRecordPtr> m_RecordListForSave, m_RecordListExt;
    std::map<std::string, std::string> m_MarkedChatList;
    Flags m_ShowChannelFlag = kAll, m_OldShowChannelFlag = kAll;
    bool m_ShowSystemChannel = false;
};

class ChatDataMgr : public Singleton<ChatDataMgr>, private Owned<Owner::Role, ChatOfRole> {
public:
    static constexpr int SVR_CHANNAL_ALL_SERVER = 12; // how the servers call E_CHAT_AS
    static constexpr size_t kMostSystemCharacters = 254;

    ChatDataMgr(); // reads the switches of the scripts

    // ---- Lines

    // New ones go through the scripts. Those that they drop are nowhere.
    void AddChatRecord(ChatRecord record, bool isNew);
    void AddSystemInfo(std::string_view text, uint32_t textColour, uint32_t fillColour);
    void AddSystemInfo(std::string_view text); // in the usual colours
    // What the player has sent himself. The windows show it too.
    void AddRecord(ChatRecord record);

    // From the servers. Blocked players are silent, but for the loudspeaker.
    void OnSpeaker(std::string_view sender, std::string_view text);
    void OnChat(int channel, std::string_view sender, std::string_view text);

    // Set by the rooms that know: the player's name (empty without a role), whether a private line is to be hidden, and
    // what answers it, what a family hears, and bubbles over heads.
    static inline Door<std::string()> GetPlayerSelfName{"the player's name in the chat"};
    static inline Door<bool(const ChatRecord&)> IsUnwanted{"whether private talk is wanted"};
    static inline Door<void(const ChatRecord&)> Answer{"answers to private talk on their own"};
    static inline Door<void(const std::string& name, const std::string& text)> SetRoleTalkString{"bubbles of speech"};

    // ---- What was said, oldest first

    const std::deque<ChatRecordPtr>& GetChatRecords() const { return m_RecordList; }
    std::vector<ChatRecordPtr> GetChatLogRecords(int channel) const; // E_CHAT_SYS: system lines
    int GetMaxRecordLimit() const { return m_MaxRecordLimit; }
    void SetMaxRecordLimit(int lines) { m_MaxRecordLimit = lines; }
    void ClearData() { m_RecordList.clear(); }
    void ClearRecord() { m_RecordListForSave.clear(); }

    // ---- Channels

    // Whether a window takes its lines at all.
    void SetChannelOpen(int channel, bool on);
    bool IsChannelOpen(int channel) const;
    // Whether they are seen. Ask the windows to follow afterwards.
    void SetShowChannel(int channel, bool on);
    bool GetShowChannel(int channel) const;
    void SetShowAllChannel(bool on);
    bool IsAllShown() const;
    void UpdataRecordFromFile();
    // In the small window that is left when the chat is put away.
    void SetShowChatHideWindowChannel(int channel, bool on);
    bool GetShowChatHideWindowChannel(int channel) const;

    bool ChatWindowShowAS() const { return m_ChatWindowShowAS; }
    bool ChatWindowShowCamp() const { return m_ChatWindowShowCamp; }
    bool ChatWindowShowLevel() const { return m_ChatWindowShowLevel; }
    bool ChatExContentShowByChannel() const { return m_ChatExContentShowByChannel; }

    // ---- What is added to texts

    // The next text that has `words` gets `mark` in front of them, once.
    void SaveMarkedChatString(std::string words, std::string mark);
    void ParseMarkedString(std::string& text);
    // The badge of a VIP level from 1 to 99, and the picture of its digit 0.
    void SetVipImageData(int level, bool withNum, int64_t vipImageID, int64_t vipNumImageID);
    std::string GetVipImageByLevel(int level) const;

private:
    friend class ChatView;
    static bool IsNumbered(int channel) { return channel >= 0 && channel < E_CHAT_COUT; }
    bool AskScripts(ChatRecord& record, bool& isOwn) const;
    void Keep(const ChatRecordPtr& record);
    void TrimKept();
    void Show(const ChatRecordPtr& record, bool isNew);
    void ShowNothing() const;

    std::vector<ChatView*> m_views;
    const AtLeaving m_end{Owner::Role, [this] { ShowNothing(); }};
    int m_MaxRecordLimit = 100;

    Flags m_IsOpen = kAll, m_ShowChatHideWindowChannelFlag = kAll;
    bool m_IsSystemOpen = true;
    bool m_ChatExContentShowByChannel, m_ChatWindowShowLevel, m_ChatWindowShowAS, m_ChatWindowShowCamp;

    struct VipIcon {
        bool withNumber;
        int64_t picture, firstDigit;
    };
    std::map<int, VipIcon> m_ChatWindowVipIconMap;
};
