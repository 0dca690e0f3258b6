#include "game/settings/auto_chat_setting.h"

#include "game/settings/setting_pool.h"

constinit GameAutoChatConfigDataPool GameAutoChatConfigDataPool::s_Instance;

const RecordType& GameAutoChatSetting::Layout()
{
    using Self = GameAutoChatSetting;
    static const RecordType type =
        RecordType::Of<Self>("GameAutoChatSetting", {{"AutoChatSetting/m_AutoChat", &Self::m_AutoChat},
                                                     {"AutoChatSetting/m_ChatElapse", &Self::m_ChatElapse},
                                                     {"AutoChatSetting/m_PlaySnd", &Self::m_PlaySnd},
                                                     {"AutoChatSetting/m_NoStrangerChat", &Self::m_NoStrangerChat},
                                                     {"AutoChatSetting/m_UseChatWord1", &Self::m_UseChatWord1},
                                                     {"AutoChatSetting/m_UseChatWord2", &Self::m_UseChatWord2},
                                                     {"AutoChatSetting/m_UseChatWord3", &Self::m_UseChatWord3},
                                                     {"AutoChatSetting/m_AutoReply", &Self::m_AutoReply},
                                                     {"AutoChatSetting/m_ChatWord1", &Self::m_ChatWord1},
                                                     {"AutoChatSetting/m_ChatWord2", &Self::m_ChatWord2},
                                                     {"AutoChatSetting/m_ChatWord3", &Self::m_ChatWord3},
                                                     {"AutoChatSetting/m_ReplyWord", &Self::m_ReplyWord}})
            .InDataRows();
    return type;
}

GameAutoChatSetting* GameAutoChatConfigDataPool::Load()
{
    if (!ChooseRole())
        return nullptr;
    GameAutoChatSetting record;
    ReadFile(record);
    return Keep(std::move(record));
}
