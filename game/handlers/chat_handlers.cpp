#include "game/handlers/chat_handlers.h"

#include "game/framework/managers.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/lua/game_base_bridge.h"
#include "game/protocol/chat_messages.h"
#include "game/protocol/dialog_messages.h"
#include "game/protocol/game_codes.h"
#include "game/protocol/handlers.h"
#include "game/protocol/notice_messages.h"
#include "game/roles/role_manager.h"
#include "game/session/game_status.h"
#include "game/settings/basic_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/stores/ann_play_data_mgr.h"
#include "game/stores/announcements.h"
#include "game/stores/chat_data.h"
#include "game/stores/friend_data.h"

#include <algorithm>

namespace {

using namespace protocol;

void OnRecv_PrivateChatNtf(PrivateChatNtf& ntf)
{
    enum : u8 { FromFriend = 5, Whisper };
    if (ntf.type == Whisper)
        ChatDataMgr::Instance().OnChat(E_CHAT_PRIVATE, ntf.chat_message.role_name, ntf.chat_message.message);
    else if (ntf.type == FromFriend)
        FriendDataMgr::Instance().OnRecvFriendChatMsg(
            ntf.chat_message.role_name.substr(0, ntf.chat_message.role_name.find(':')), ntf.chat_message.message);
}

template <class Message>
void OnRecv_Chat(Message& chat)
{
    ChatDataMgr::Instance().OnChat(chat.type, chat.chat_message.role_name, chat.chat_message.message);
}

bool WantsSystemLines()
{
    const GameBasicSetting* const settings = GameSettingParse::Instance().GetGameBasicSetting();
    return !settings || settings->m_BasicSettingData[SHOWSYSINFO];
}

// Of both servers. Whoever isn't in the world yet misses them.
template <class Message>
void OnRecv_SysMsg(Message& message)
{
    if (!GUIFormManager::Instance().GetByName("GameMainInterface"))
        return;
    if (message.msg_type == eMsgType_SysInfo)
        Announcements::AddLine(message.msg);
    else if (message.msg_type == eMsgType_PlayerNotice && WantsSystemLines())
        ChatDataMgr::Instance().AddSystemInfo(message.msg);
}

} // namespace

void HandleChatMessages()
{
    Handlers::On<PrivateChatNtf>(OnRecv_PrivateChatNtf);
    Handlers::On<RelationChatAck>(OnRecv_Chat<RelationChatAck>);
    Handlers::On<RelationChatNtf>(OnRecv_Chat<RelationChatNtf>);
    Handlers::On<SpeakerMsgNtf>(
        [](SpeakerMsgNtf& speaker) { ChatDataMgr::Instance().OnSpeaker(speaker.sender, speaker.msg); });
    Handlers::On<RoleTalkNtf>([](RoleTalkNtf& ntf) {
        if (Role* const role = Managers::Role()->FindRole(ntf.role_guid))
            role->SetRoleTalkString(ntf.msg);
    });
    Handlers::On<CSSysMsgNtf>(OnRecv_SysMsg<CSSysMsgNtf>);
    Handlers::On<SysMsgNtf>(OnRecv_SysMsg<SysMsgNtf>);
    Handlers::On<TopMsgNtf>([](TopMsgNtf& ntf) {
        Announcements::RunOnTop(
            {.text = ntf.msg, .passes = ntf.count, .foreground = ntf.foreground, .background = ntf.background});
    });
    Handlers::On<ScrollMsgNtf>([](ScrollMsgNtf& ntf) {
        Announcements::RunAcross({.text = ntf.msg,
                                  .passes = u8(ntf.count),
                                  .speed = std::max<int>(ntf.speed, Announcement().speed),
                                  .foreground = ntf.foreground,
                                  .background = ntf.background});
    });
    Handlers::On<BottomMsgNtf>([](BottomMsgNtf& ntf) {
        const GUIFormManager::ColorMap& colours = GUIFormManager::Instance().GetColorMap();
        const auto text = colours.find(ntf.foreground), fill = colours.find(ntf.background);
        if (text != colours.end() && fill != colours.end())
            ChatDataMgr::Instance().AddSystemInfo(ntf.msg, text->second.Color(), fill->second.Color());
        else
            ChatDataMgr::Instance().AddSystemInfo(ntf.msg);
    });
    Handlers::On<PopDlgMsgNtf>([](PopDlgMsgNtf& ntf) { MessageBox::Tell(ntf.msg); });
    Handlers::On<BoardMsgNtf>([](BoardMsgNtf& ntf) {
        if (GameBaseBridge::IsEnableAnnouncementShow())
            AnnPlayDataMgr::Instance().AddActAnnString(ntf.title, ntf.msg, int32_t(ntf.timeout));
    });
    Handlers::On<CenterMsgNtf>([](CenterMsgNtf& ntf) { Announcements::Rise(ntf.msg); });
    ChatDataMgr::GetPlayerSelfName.Fill([] { return GameStatus::Instance().m_PlayerSelfName; });
}
