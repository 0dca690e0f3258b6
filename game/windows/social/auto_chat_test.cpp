#include "game/windows/social/auto_chat.h"

#include "game/session/game_status.h"
#include "game/settings/game_setting_parse.h"
#include "game/stores/chat_data.h"

#include <gtest/gtest.h>

TEST(AutoChat, StrangersAreHeldBackWhenThePlayerWantsThat)
{
    GameStatus::Instance().m_PlayerSelfID = 31;
    GameSettingParse::Instance().ResetRoleSettings();
    const DoorFilled<bool(const std::string&)> friends(AutoChat::IsInFriendList,
                                                       [](const std::string& name) { return name == "小棠"; });
    GameAutoChatSetting& chat = *GameSettingParse::Instance().GetGameAutoChatSetting();
    const auto isHidden = [](const char* sender) {
        ChatDataMgr::Instance().AddChatRecord(
            {.channel = E_CHAT_PRIVATE, .type = ECHATTYPE_PLAYERNAME_RECV, .sender = sender, .text = "在吗"}, true);
        return ChatDataMgr::Instance().GetChatRecords().back()->isHidden;
    };
    EXPECT_FALSE(isHidden("老白"));
    chat.m_NoStrangerChat = true;
    EXPECT_TRUE(isHidden("老白"));
    EXPECT_FALSE(isHidden("小棠"));
    GameStatus::Instance().m_PlayerSelfID = 0;
}
