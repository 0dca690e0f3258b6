#include "game/stores/chat_data.h"

#include "game/base/timer_manager.h"
#include "game/gui/color_utility.h"
#include "game/lua/game_base_bridge.h"
#include "game/lua/lua_manager.h"
#include "game/protocol/field_meanings.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/stores/chat_block_list.h"
#include "game/stores/family_data.h"
#include "game/util/values/number_text.h"
#include "game/util/values/utility.h"

#include "common/encoding.h"

#include <fmt/format.h>

#include <algorithm>

// ---- ChatRecord

void ChatRecord::Read()
{
    const protocol::ChatSender said = protocol::ReadSender(sender);
    name = said.name;
    level = said.level;
    VIP = said.vip;
    Gender = said.gender;
    Job = said.job;
    hasDetails = said.parts >= 3;
}

// ---- ChatView

ChatView::ChatView(Order order) : m_order(order)
{
    std::vector<ChatView*>& views = ChatDataMgr::Instance().m_views;
    views.insert(std::ranges::upper_bound(views, order, {}, &ChatView::m_order), this);
}

ChatView::~ChatView()
{
    std::erase(ChatDataMgr::Instance().m_views, this);
}

// ---- Lines

ChatDataMgr::ChatDataMgr()
{
    const auto read = [](const char* name, bool otherwise) {
        return LuaManager::Instance().GetLuaGlobal(name, otherwise);
    };
    m_ChatExContentShowByChannel = read("ChatExContentShowByChannel", false);
    m_ChatWindowShowLevel = read("ChatWindowShowLevel", true);
    m_ChatWindowShowAS = read("ChatWindowShowAllSvrChannel", false);
    m_ChatWindowShowCamp = read("ChatWindowShowCampChannel", false);
}

void ChatDataMgr::AddChatRecord(ChatRecord record, bool isNew)
{
    if (CloudMode::CloudUnRenderImages || (record.channel == E_CHAT_AS && !m_ChatWindowShowAS))
        return;
    if (!GameBaseBridge::PreProcessChatRecord(record.channel, record.type, record.text, record.sender))
        return;
    if (record.type == ECHATTYPE_SYSTEM && GameStatus::Instance().m_IsEnterGame &&
        LuaManager::FunctionExist("mobile_syschat_to_topwnd"))
        LuaManager::CallFunction("mobile_syschat_to_topwnd", record.text, record.sender);
    record.Read();
    record.time = TimerManager::Instance().g_curTime;
    bool isOwn = false;
    if (isNew && !AskScripts(record, isOwn))
        return;
    const bool isLetter = isNew && record.channel == E_CHAT_PRIVATE && record.type == ECHATTYPE_PLAYERNAME_RECV;
    record.isHidden = isLetter && IsUnwanted(record);
    const auto kept = std::make_shared<const ChatRecord>(std::move(record));
    Keep(kept);
    Show(kept, isNew);
    if (isLetter)
        Answer(*kept);
}

// Whose line it is, and what the scripts make of it. False when they drop it.
bool ChatDataMgr::AskScripts(ChatRecord& record, bool& isOwn) const
{
    const std::string self = GetPlayerSelfName();
    if (self.empty())
        return true;
    isOwn = record.name == self;
    if (isOwn)
        record.type = ECHATTYPE_PLAYERNAME_SEND;
    if (LuaCall call("OnReciveChatMessage", LuaCall::Missing::Quiet); call) {
        call.Push(record.sender);
        call.Push(record.text);
        call.Push(isOwn);
        if (call.Run(1)) { // one that fails changes nothing
            record.text = lua::ReadText(call.State(), -1);
            if (record.text.empty())
                return false;
        }
    }
    if (!record.hasDetails)
        return true;
    GameBaseBridge::ChatSender as =
        GameBaseBridge::CustomChatSenderName(record.channel, record.name, record.level, record.VIP, isOwn);
    if (as.isShown && !as.name.empty())
        record.name = std::move(as.name);
    return as.isShown;
}

void ChatDataMgr::AddSystemInfo(std::string_view text, uint32_t textColour, uint32_t fillColour)
{
    if (!text.empty())
        AddChatRecord({.channel = E_CHAT_CURRENT,
                       .type = ECHATTYPE_SYSTEM,
                       .sender = {},
                       .text = std::string(common::Utf16Prefix(text, kMostSystemCharacters)),
                       .TextColor = textColour,
                       .FillColor = fillColour},
                      true);
}

void ChatDataMgr::AddSystemInfo(std::string_view text)
{
    constexpr size_t kFill = 23;
    AddSystemInfo(text, ColorUtility::COLOR_WHITE.Color(), ColorUtility::COLORTABLE[kFill].Color());
}

void ChatDataMgr::AddRecord(ChatRecord record)
{
    record.Read();
    record.time = TimerManager::Instance().g_curTime;
    const auto kept = std::make_shared<const ChatRecord>(std::move(record));
    Keep(kept);
    Show(kept, true);
}

void ChatDataMgr::OnSpeaker(std::string_view sender, std::string_view text)
{
    AddChatRecord({.channel = E_CHAT_SPEAKER,
                   .type = ECHATTYPE_PLAYERNAME_RECV,
                   .sender = std::string(sender),
                   .text = std::string(text)},
                  true);
}

void ChatDataMgr::OnChat(int channel, std::string_view sender, std::string_view text)
{
    if (ChatBlockListMgr::Instance().IsPlayerInChatBlockList(sender))
        return;
    AddChatRecord({.channel = channel == SVR_CHANNAL_ALL_SERVER ? int(E_CHAT_AS) : channel,
                   .type = ECHATTYPE_PLAYERNAME_RECV,
                   .sender = std::string(sender),
                   .text = std::string(text)},
                  true);
}

// ---- What is kept

void ChatDataMgr::Keep(const ChatRecordPtr& record)
{
    const size_t limit = size_t(std::max(m_MaxRecordLimit, 0));
    m_RecordList.push_back(record);
    while (m_RecordList.size() > limit)
        m_RecordList.pop_front();
    m_RecordListForSave.push_back(record);
    while (m_RecordListForSave.size() > limit) {
        m_RecordListExt.push_back(std::move(m_RecordListForSave.front()));
        m_RecordListForSave.pop_front();
    }
    if (m_RecordListExt.size() > limit)
        TrimKept();
}

// Of each channel, and of the system, the newest stay.
void ChatDataMgr::TrimKept()
{
    const auto groupOf = [](const ChatRecord& record) {
        return record.type == ECHATTYPE_SYSTEM ? int(E_CHAT_COUT) : IsNumbered(record.channel) ? record.channel : -1;
    };
    std::array<int, E_CHAT_COUT + 1> count{};
    for (const ChatRecordPtr& record : m_RecordListExt)
        if (const int group = groupOf(*record); group >= 0)
            ++count[size_t(group)];
    std::erase_if(m_RecordListExt, [&](const ChatRecordPtr& record) {
        const int group = groupOf(*record);
        return group < 0 || (count[size_t(group)] > m_MaxRecordLimit && count[size_t(group)]-- > 0);
    });
}

std::vector<ChatRecordPtr> ChatDataMgr::GetChatLogRecords(int channel) const
{
    std::vector<ChatRecordPtr> records;
    for (const auto* list : {&m_RecordListExt, &m_RecordListForSave})
        for (const ChatRecordPtr& record : *list) {
            const bool isSystem = record->type == ECHATTYPE_SYSTEM;
            if (!record->isHidden && (channel == E_CHAT_SYS ? isSystem : !isSystem && record->channel == channel))
                records.push_back(record);
        }
    const size_t limit = size_t(std::max(m_MaxRecordLimit, 0));
    if (records.size() > limit)
        records.erase(records.begin(), records.end() - ptrdiff_t(limit));
    return records;
}

// ---- The windows

void ChatDataMgr::ShowNothing() const
{
    const std::vector<ChatView*> views = m_views;
    for (ChatView* view : views)
        view->ShowOnly({});
}

void ChatDataMgr::Show(const ChatRecordPtr& record, bool isNew)
{
    if (record->isHidden)
        return;
    const std::vector<ChatView*> views = m_views; // one may close another
    for (ChatView* view : views)
        if (std::ranges::find(m_views, view) != m_views.end() && !view->AddContent(record, isNew))
            break;
    if (!isNew || record->type == ECHATTYPE_SYSTEM)
        return;
    if (record->channel == E_CHAT_GUILD && record->name.empty())
        FamilyDataMgr::Instance().AddMessage(record->text);
    else if (record->channel == E_CHAT_CURRENT && !record->name.empty())
        SetRoleTalkString(record->name, record->text);
}

void ChatDataMgr::UpdataRecordFromFile()
{
    if (!m_ShowSystemChannel && m_ShowChannelFlag == m_OldShowChannelFlag)
        return;
    m_OldShowChannelFlag = m_ShowChannelFlag;
    const bool isAll = IsAllShown();
    std::vector<ChatRecordPtr> shown;
    const auto take = [&](const ChatRecordPtr& record, bool takesAll) {
        const bool isSystem = record->type == ECHATTYPE_SYSTEM;
        const bool isSeen = GetShowChannel(record->channel) ? !isSystem || takesAll : isSystem && m_ShowSystemChannel;
        if (isSeen && !record->isHidden)
            shown.push_back(record);
    };
    if (!isAll)
        for (const ChatRecordPtr& record : m_RecordListExt)
            take(record, false);
    for (const ChatRecordPtr& record : m_RecordListForSave)
        take(record, isAll);
    const size_t limit = size_t(std::max(m_MaxRecordLimit, 0));
    if (shown.size() > limit)
        shown.erase(shown.begin(), shown.end() - ptrdiff_t(limit));
    const std::vector<ChatView*> views = m_views;
    for (ChatView* view : views)
        if (std::ranges::find(m_views, view) != m_views.end() &&
            (view->m_order != ChatView::Collapsed || m_ChatExContentShowByChannel))
            view->ShowOnly(shown);
}

// ---- Channels

void ChatDataMgr::SetChannelOpen(int channel, bool on)
{
    if (channel == E_CHAT_SYS)
        m_IsSystemOpen = on;
    else if (IsNumbered(channel))
        m_IsOpen[size_t(channel)] = on;
}

bool ChatDataMgr::IsChannelOpen(int channel) const
{
    return channel == E_CHAT_SYS ? m_IsSystemOpen : IsNumbered(channel) && m_IsOpen[size_t(channel)];
}

void ChatDataMgr::SetShowChannel(int channel, bool on)
{
    if (IsNumbered(channel))
        m_ShowChannelFlag[size_t(channel)] = on;
    m_ShowSystemChannel = channel == E_CHAT_SYS && on;
}

bool ChatDataMgr::GetShowChannel(int channel) const
{
    return IsNumbered(channel) && m_ShowChannelFlag[size_t(channel)];
}

void ChatDataMgr::SetShowAllChannel(bool on)
{
    m_ShowChannelFlag.fill(true);
    m_ShowSystemChannel = on;
}

bool ChatDataMgr::IsAllShown() const
{
    return std::ranges::count(m_ShowChannelFlag, false) == 0;
}

void ChatDataMgr::SetShowChatHideWindowChannel(int channel, bool on)
{
    if (IsNumbered(channel))
        m_ShowChatHideWindowChannelFlag[size_t(channel)] = on;
}

bool ChatDataMgr::GetShowChatHideWindowChannel(int channel) const
{
    return IsNumbered(channel) && m_ShowChatHideWindowChannelFlag[size_t(channel)];
}

// ---- What is added to texts

void ChatDataMgr::SaveMarkedChatString(std::string words, std::string mark)
{
    if (!words.empty())
        m_MarkedChatList[std::move(words)] = std::move(mark);
}

void ChatDataMgr::ParseMarkedString(std::string& text)
{
    constexpr size_t kMostCharacters = 255;
    constexpr std::string_view kWhite = "#COLORCOLOR_WHITE# ";
    for (const auto& [words, mark] : std::exchange(m_MarkedChatList, {})) {
        bool isFound = false;
        for (size_t at = text.find(words); at != text.npos;) {
            std::string marked = text;
            marked.insert(at, mark).insert(at + mark.size() + words.size(), kWhite);
            if (common::Utf16Length(marked) > kMostCharacters) {
                isFound = true;
                break;
            }
            text = std::move(marked);
            isFound = true;
            at = text.find(words, at + mark.size() + words.size() + kWhite.size());
        }
        if (!isFound)
            m_MarkedChatList[words] = mark; // waits for a text that has them
    }
}

void ChatDataMgr::SetVipImageData(int level, bool withNum, int64_t vipImageID, int64_t vipNumImageID)
{
    if (level >= 1 && level <= 99)
        m_ChatWindowVipIconMap[level] = {withNum, vipImageID, vipNumImageID};
}

std::string ChatDataMgr::GetVipImageByLevel(int level) const
{
    const auto found = m_ChatWindowVipIconMap.find(level);
    if (found == m_ChatWindowVipIconMap.end())
        return {};
    const VipIcon& icon = found->second;
    std::string badge = fmt::format("#IMAGE<ID={}>#", icon.picture);
    if (icon.withNumber)
        for (const char digit : std::to_string(level))
            badge += fmt::format("#IMAGE<ID={}>#", icon.firstDigit + (digit - '0'));
    return badge;
}
