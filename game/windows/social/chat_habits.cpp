#include "game/windows/social/chat_habits.h"

#include "game/settings/auto_chat_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/stores/chat_data.h"
#include "game/stores/chat_sending.h"
#include "game/stores/friend_data.h"
#include "game/windows/social/chat_channels.h"

#include "engine/core/clock.h"

namespace {

const bool s_isFilled =
    ChatDataMgr::IsUnwanted.Fill(ChatHabits::IsUnwanted) && ChatDataMgr::Answer.Fill(ChatHabits::Answer);

GameAutoChatSetting* Settings()
{
    return GameSettingParse::Instance().GetGameAutoChatSetting();
}

} // namespace

void ChatHabits::Tick()
{
    constexpr int kLeastPause = 15;
    GameAutoChatSetting* settings = Settings();
    if (!settings || !settings->m_AutoChat || settings->m_ChatElapse < 1)
        return;
    settings->m_ChatElapse = std::max(settings->m_ChatElapse, kLeastPause);
    const int64_t now = engine::Clock::UtcMilliseconds();
    if ((now - m_LastAutoChatTime) / 1000 <= settings->m_ChatElapse)
        return;
    m_LastAutoChatTime = now;

    const std::pair<bool, const std::string&> words[] = {{settings->m_UseChatWord1, settings->m_ChatWord1},
                                                         {settings->m_UseChatWord2, settings->m_ChatWord2},
                                                         {settings->m_UseChatWord3, settings->m_ChatWord3}};
    constexpr int kCount = int(std::size(words));
    int next = m_LastAutoChatIdx;
    for (int i = 1; i <= kCount; ++i) { // the last one again when no other is there
        next = (m_LastAutoChatIdx + i) % kCount;
        if (words[next].first && !words[next].second.empty())
            break;
    }
    const auto& [isOn, text] = words[next];
    if (!isOn || text.empty() || text.starts_with('/'))
        return;
    const int channel = ChatChannels::ChannelOf(text);
    const std::string_view mark = ChatChannels::Of(channel).mark;
    if (ChatSending::Instance().Send(text.substr(text.starts_with(mark) ? mark.size() : 0), channel))
        m_LastAutoChatIdx = next;
}

bool ChatHabits::IsUnwanted(const ChatRecord& record)
{
    const GameAutoChatSetting* settings = Settings();
    return settings && settings->m_NoStrangerChat && !FriendDataMgr::Instance().IsInFriendList(record.name);
}

void ChatHabits::Answer(const ChatRecord& record)
{
    constexpr int64_t kPause = 15000;
    const GameAutoChatSetting* settings = Settings();
    const int64_t now = engine::Clock::UtcMilliseconds();
    if (!settings || now - m_LastAutoChatTime <= kPause)
        return;
    m_LastAutoChatTime = now;
    if (settings->m_AutoReply && !settings->m_ReplyWord.empty())
        ChatSending::Instance().Send(settings->m_ReplyWord, E_CHAT_PRIVATE, record.name);
}
