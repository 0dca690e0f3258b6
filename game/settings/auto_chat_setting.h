// Chat lines that go out by themselves, for each role.
#pragma once

#include "game/settings/settings_group.h"

class RecordType;

struct GameAutoChatSetting {
    bool m_AutoChat = false;
    int32_t m_ChatElapse = 15; // seconds between two lines
    bool m_PlaySnd = false;
    bool m_NoStrangerChat = false;
    bool m_UseChatWord1 = false, m_UseChatWord2 = false, m_UseChatWord3 = false;
    bool m_AutoReply = false;
    std::string m_ChatWord1, m_ChatWord2, m_ChatWord3;
    std::string m_ReplyWord = "不好意思，我在忙。稍后再说。";
    static const RecordType& Layout();
};

class GameAutoChatConfigDataPool : public SettingsGroup<GameAutoChatSetting> {
public:
    static GameAutoChatConfigDataPool& Instance() { return s_Instance; }

private:
    constexpr GameAutoChatConfigDataPool() : SettingsGroup("GameChatSetting.xml", "聊天设置", Whose::Role) {}
    GameAutoChatSetting* Load() override;

    static GameAutoChatConfigDataPool s_Instance;
};
