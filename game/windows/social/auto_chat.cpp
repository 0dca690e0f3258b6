#include "game/windows/social/auto_chat.h"

#include "game/net/network_utility.h"
#include "game/settings/game_setting_parse.h"
#include "game/stores/chat_data.h"
#include "game/stores/chat_sending.h"
#include "game/windows/social/chat_channels.h"

#include <algorithm>

static const bool s_filled = ChatDataMgr::IsUnwanted.Fill([](const ChatRecord& record) {
    const GameAutoChatSetting* const chat = GameSettingParse::Instance().GetGameAutoChatSetting();
    return chat && chat->m_NoStrangerChat && !AutoChat::IsInFriendList(record.name);
}) && ChatDataMgr::Answer.Fill([](const ChatRecord& record) { AutoChat::Instance().AutoReplyProc(record.name); });

int64_t AutoChat::Now()
{
    return NetworkUtility::GetTickCountM();
}

void AutoChat::AutoChatProc()
{
    constexpr int Shortest = 15; // seconds
    GameAutoChatSetting* const chat = GameSettingParse::Instance().GetGameAutoChatSetting();
    if (!chat || !chat->m_AutoChat || chat->m_ChatElapse < 1)
        return;
    chat->m_ChatElapse = std::max(chat->m_ChatElapse, Shortest);
    if ((Now() - m_LastAutoChatTime) / 1000 <= chat->m_ChatElapse)
        return;
    m_LastAutoChatTime = Now();
    const std::pair<bool, const std::string&> lines[] = {{chat->m_UseChatWord1, chat->m_ChatWord1},
                                                         {chat->m_UseChatWord2, chat->m_ChatWord2},
                                                         {chat->m_UseChatWord3, chat->m_ChatWord3}};
    for (int step = 1; step <= 3; ++step) {
        const int next = (m_LastAutoChatIdx + step) % 3;
        const auto& [isOn, text] = lines[next];
        if (!isOn || text.empty())
            continue;
        if (text.starts_with('/')) // private talk has a partner
            return;
        const int channel = text.starts_with('!') ? ChatChannels::ChannelOf(text) : int(E_CHAT_CURRENT);
        const std::string_view mark = ChatChannels::Of(channel).mark;
        if (ChatSending::Instance().Send(text.starts_with(mark) ? text.substr(mark.size()) : text, channel))
            m_LastAutoChatIdx = next;
        return;
    }
}

void AutoChat::AutoReplyProc(const std::string& sender)
{
    constexpr int64_t Between = 15001; // milliseconds
    const GameAutoChatSetting* const chat = GameSettingParse::Instance().GetGameAutoChatSetting();
    if (!chat || Now() - m_LastAutoChatTime < Between)
        return;
    m_LastAutoChatTime = Now();
    if (chat->m_AutoReply && !chat->m_ReplyWord.empty())
        ChatSending::Instance().Send(chat->m_ReplyWord, E_CHAT_PRIVATE, sender);
}
