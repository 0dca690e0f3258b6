#include "game/windows/social/chat_channels.h"

#include "game/gui/color_utility.h"
#include "game/lua/lua_manager.h"
#include "game/stores/line_colours.h"

#include <fmt/format.h>

namespace {

constexpr ChatChannel kChannels[E_CHAT_COUT] = {
    {"", "", "", 200, 0, ""},
    {"附近", "CHANNEL_Near_NAME", "", 200, 1900340110, "#COLORCOLOR_WHITE#"},
    {"队伍", "CHANNEL_Team_NAME", "!!", 200, 1900340118, "#COLORCOLOR_GREENG#"},
    {"帮会", "CHANNEL_Guild_NAME", "!~", 200, 1900340122, "#COLORCOLOR_YELLOW#"},
    {"地图", "CHANNEL_Map_NAME", "!", 120, 1900340130, "#COLORCOLOR_RED#"},
    {"喇叭", "CHANNEL_Speaker_NAME", "!<", 120, 1900340114, "#COLORSPEAKER_TEXTCOLOR#"},
    {"", "", "", 200, 0, ""},
    {"私聊", "CHANNEL_Private_NAME", "/", 200, 1900340126, "#COLORCOLOR_SKYBLUE#"},
    {"世界", "CHANNEL_AllServer_NAME", "!$", 120, 1900340134, "#COLORCOLOR_YELLOW#"},
    {"阵营", "CHANNEL_Camp_NAME", "!@", 200, 1900340138, "#COLORCOLOR_BROWN#"},
};

const bool s_colours = LineColours::OfNoChannel.Fill([] {
    const ChatChannels::Colours& colours = ChatChannels::window;
    return LineColours{colours.text[E_CHAT_USER].Color(), colours.fill[E_CHAT_USER].Color()};
});

} // namespace

const ChatChannel& ChatChannels::Of(int channel)
{
    return kChannels[channel >= 0 && channel < E_CHAT_COUT ? channel : 0];
}

std::string ChatChannels::Name(int channel)
{
    const ChatChannel& one = Of(channel);
    return *one.name ? LuaManager::Instance().GetLuaGlobal(one.nameGlobal, one.name) : std::string();
}

std::string ChatChannels::Tag(int channel)
{
    const std::string name = Name(channel);
    return name.empty() ? name : fmt::format("{}[{}]", Of(channel).colour, name);
}

std::string ChatChannels::SystemTag()
{
    return "#COLORCOLOR_PINK#" + LuaManager::Instance().GetLuaGlobal("CHANNEL_SYS_NAME", "[系统]");
}

bool ChatChannels::IsThere(int channel)
{
    const ChatDataMgr& chat = ChatDataMgr::Instance();
    return channel == E_CHAT_AS ? chat.ChatWindowShowAS() : channel != E_CHAT_CAMP || chat.ChatWindowShowCamp();
}

int ChatChannels::ChannelOf(std::string_view typed)
{
    if (typed.starts_with('/'))
        return E_CHAT_PRIVATE;
    if (!typed.starts_with('!'))
        return E_CHAT_CURRENT;
    for (int channel = E_CHAT_CURRENT; channel < E_CHAT_COUT; ++channel)
        if (const std::string_view mark = Of(channel).mark; mark.size() == 2 && typed.starts_with(mark))
            return IsThere(channel) ? channel : int(E_CHAT_WORLD);
    return E_CHAT_WORLD;
}

ChatChannels::Colours::Colours()
{
    text.fill(RDColor(0xffffffff));
    fill.fill(RDColor(0));
}

void ChatChannels::InitChannelTextColor(bool isWhiteBack, bool fillsBack)
{
    window.text[E_CHAT_CURRENT] = isWhiteBack ? RDColor(0, 0, 0, 255) : RDColor(255, 255, 255, 255);
    window.text[E_CHAT_TEAM] = isWhiteBack ? RDColor(100, 0, 255, 255) : RDColor(165, 93, 254, 255);
    window.text[E_CHAT_GUILD] = isWhiteBack ? RDColor(130, 60, 0, 255) : RDColor(189, 98, 19, 255);
    window.text[E_CHAT_WORLD] = RDColor(240, 65, 64, 255);
    if (fillsBack) {
        window.fill[E_CHAT_WORLD] = ColorUtility::WORLD_FILLCOLOR;
        window.fill[E_CHAT_SPEAKER] = window.fill[E_CHAT_AS] = ColorUtility::SPEAKER_FILLCOLOR;
    }
}
