#include "game/stores/chat_sending.h"

#include "game/base/timer_manager.h"
#include "game/data/chat_faces.h"
#include "game/gui/controls/rich_text_markup.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_module.h"
#include "game/protocol/chat_messages.h"
#include "game/stores/chat_data.h"
#include "game/stores/prompts.h"

#include "common/encoding.h"

std::string ChatSending::CutForWire(std::string_view text)
{
    if (text.size() <= kMostBytes)
        return std::string(text);
    size_t end = common::Utf8Prefix(text, kMostBytes).size();
    for (size_t at = text.find('#'); at < end; at = text.find('#', at)) {
        const std::string_view rest = text.substr(at);
        const bool isCode = GUIStringParse::KindOf(rest) != RichCode::None;
        const size_t length = isCode ? GUIStringParse::InnerText(rest).size() + 2 : 1;
        if (at + length > end)
            end = at;
        at += length;
    }
    return std::string(text.substr(0, end));
}

void ChatSending::ReadIntervals()
{
    const auto read = [](const char* name, int least) {
        const int value = std::max(LuaManager::Instance().GetLuaGlobal(name, least), least);
        return uint32_t(value < 1000 ? value * 1000 : value);
    };
    m_common.length = read("CommonChatBreakTime", 1);
    m_world.length = read("WorldChatBreakTime", 10);
    m_allServers.length = read("AllSvrChatBreakTime", 10);
}

bool ChatSending::MaySpeak(int channel)
{
    constexpr uint32_t kTooFast = 100150;
    Pause& pause = channel == E_CHAT_WORLD ? m_world : channel == E_CHAT_AS ? m_allServers : m_common;
    const uint32_t now = TimerManager::Instance().g_curTime;
    if (pause.last != 0 && now - pause.last <= pause.length) {
        Prompts::Show(kTooFast);
        return false;
    }
    pause.last = now;
    return true;
}

bool ChatSending::Send(std::string text, int channel, const std::string& partner)
{
    if (!MaySpeak(channel))
        return false;
    ChatDataMgr& chat = ChatDataMgr::Instance();
    chat.ParseMarkedString(text);
    text = CutForWire(ChatFaceData::Instance().ParseChatReqData(text));
    NetModule* net = Modules::Net();
    if (!net)
        return false;
    if (channel == E_CHAT_SPEAKER) {
        protocol::SpeakerMsgReq request;
        request.msg = text;
        return net->Send(request);
    }
    if (channel != E_CHAT_PRIVATE) {
        protocol::RelationChatReq request;
        request.type = uint8_t(channel == E_CHAT_AS ? ChatDataMgr::SVR_CHANNAL_ALL_SERVER : channel);
        request.message = text;
        return net->Send(request);
    }
    if (partner.empty())
        return true;
    constexpr uint8_t kWhisper = 6;
    protocol::PrivateChatNtf request;
    request.type = kWhisper;
    request.chat_message.role_name = partner;
    request.chat_message.message = text;
    if (!net->Send(request))
        return false;
    chat.AddRecord({.channel = E_CHAT_PRIVATE,
                    .type = ECHATTYPE_PLAYERNAME_SEND,
                    .sender = ChatDataMgr::GetPlayerSelfName(),
                    .text = text,
                    .reciver = partner});
    return true;
}
