// What the chat's windows make of a line.
#include "game/gui/color_utility.h"
#include "game/gui/testing/window_test.h"
#include "game/lua/lua_manager.h"
#include "game/windows/social/chat_bubbles.h"
#include "game/windows/social/chat_commands.h"
#include "game/windows/social/chat_lines.h"
#include "game/windows/social/chat_voices.h"
#include "game/windows/social/speaker_window.h"

#include <fmt/format.h>

namespace {

ChatRecord Line(int channel, std::string sender, std::string text, int type = ECHATTYPE_PLAYERNAME_RECV)
{
    ChatRecord record{.channel = channel, .type = type, .sender = std::move(sender), .text = std::move(text)};
    record.Read();
    return record;
}

class Chat : public WindowTest {
protected:
    Chat() : box(*new RDWndRichEdit("Chat", Desktop(), 0, 0, 600, 400)) { LuaState::Open(); }
    ~Chat() override { LuaState::Close(); }

    RDWndRichEdit& box;
};

TEST_F(Chat, ClassicLinesNameTheirSpeaker)
{
    const struct {
        ChatRecord record;
        const char* shown;
    } cases[] = {
        {Line(E_CHAT_TEAM, "小棠:35:2:1:3", "走吧"), "小棠(Lv35) 走吧\n"},
        {Line(E_CHAT_PRIVATE, "小棠", "在吗"), "<=小棠 在吗\n"},
        {Line(E_CHAT_TEAM, "小棠", "a#TITLE#b#POS<X:1>##UILINK<STR:x,WND:提交表单>#c"), "小棠 abc\n"},
        {Line(E_CHAT_CURRENT, "", "系统", ECHATTYPE_SYSTEM), "系统\n"},
    };
    for (const auto& [record, shown] : cases) {
        box.Clear();
        WriteChatLine(box, record, {});
        EXPECT_EQ(box.GetShowText() + "\n", shown);
    }
    ChatRecord own = Line(E_CHAT_PRIVATE, "阿澈", "在", ECHATTYPE_PLAYERNAME_SEND);
    own.reciver = "小棠";
    box.Clear();
    WriteChatLine(box, own, {});
    EXPECT_EQ(box.GetShowText(), "=>小棠 在");
    box.Clear();
    WriteChatLine(box, own, {.isNewStyle = true, .partnerPrefix = "你对:说"});
    EXPECT_EQ(box.GetShowText(), "你对小棠说:在");
}

TEST_F(Chat, CommandsBeginWithAnAtAndAWord)
{
    for (const auto& [text, isCommand] :
         {std::pair("@", false), {"@ 好", false}, {"@ x", false}, {"@ 好的", true}, {"@好", true}, {"好@", false}})
        EXPECT_EQ(DoChatCommand(text, box), isCommand) << text;
}

TEST_F(Chat, BubblesStandOnTheirSides)
{
    constexpr int kHead = 56, kMargin = 10;
    for (const auto& [slot, value] : {std::pair(3, kHead), {4, kHead}, {8, kMargin}, {9, 6}})
        box.SetUserData(value, slot);
    std::string pressed;
    const auto say = [&](const char* text, int type) {
        box.Clear();
        WriteChatBubble(box, Line(E_CHAT_CURRENT, "小棠:3", text, type),
                        [&](const std::string& name) { pressed = name; });
        Pass(), Pass(), Pass();
        auto* item = static_cast<ChatLineItem*>(box.GetRenderItemList().front().get());
        RDWndRichEdit& line = *item->GetTextBox();
        EXPECT_EQ(item->GetHeight(), line.GetSizeM().cy);
        const RDWndBase* bubble = line.FindChildM("Bubble");
        return bubble ? std::pair(bubble->GetPosM().x, bubble->GetPosM().x + bubble->GetSizeM().cx) : std::pair(0, 0);
    };
    // Two characters, 20 wide each.
    EXPECT_EQ(say("你好", ECHATTYPE_PLAYERNAME_RECV), std::pair(kHead + 10, kHead + 10 + 40 + 2 * kMargin));
    EXPECT_EQ(say("你好", ECHATTYPE_PLAYERNAME_SEND), std::pair(600 - kHead - 10 - 40 - 2 * kMargin, 600 - kHead - 10));
    std::string longText;
    for (int i = 0; i < 60; ++i)
        longText += "灯";
    EXPECT_EQ(say(longText.c_str(), ECHATTYPE_PLAYERNAME_RECV), std::pair(kHead + 10, 570));
    EXPECT_TRUE(PressChatBubble(box, {10, 20}));
    EXPECT_EQ(pressed, "小棠");
    EXPECT_FALSE(PressChatBubble(box, {590, 20}));
}

TEST_F(Chat, VoicesComeOneAfterTheOther)
{
    struct : ChatVoices {
        bool IsPlaying() const override { return isPlaying; }
        void Play(const std::string& file) override
        {
            played += file + " ";
            isPlaying = true;
        }
        bool isPlaying = false;
        std::string played;
    } voices;
    bool& isPlaying = voices.isPlaying;
    const std::string& played = voices.played;
    voices.SetAutoPlay(E_CHAT_TEAM, true);
    const auto hear = [&](const char* file, int channel = E_CHAT_TEAM, int type = ECHATTYPE_PLAYERNAME_RECV) {
        voices.Hear(std::make_shared<const ChatRecord>(
                        Line(channel, "小棠", fmt::format("#VOICE<STR:3,WND:PlayVoice,PARAM:_{}@3>#", file), type)),
                    false);
    };
    hear("other", E_CHAT_GUILD);
    hear("own", E_CHAT_TEAM, ECHATTYPE_PLAYERNAME_SEND);
    hear("../secret");
    EXPECT_EQ(played, "");
    hear("a");
    hear("b");
    hear("c");
    EXPECT_EQ(played, "a ");
    isPlaying = false;
    voices.PlayNext(false);
    isPlaying = false;
    voices.PlayNext(false);
    EXPECT_EQ(played, "a c ");
}

TEST_F(Chat, LoudspeakersCallForAWhile)
{
    EXPECT_EQ(SpeakerWindow::PlainText("a#COLORCOLOR_RED#b#ITEMLINK<STR:竹节剑,ID:5>#c#x"), "ab竹节剑c");
    FontInfo font;
    font.FontUseName = "SIMLI18";
    font.FontWidth = 20;
    FontCfgDataPool::Instance().Add("SIMLI18", font);
    auto* window = new SpeakerWindow("SpeakerWindow", Desktop());
    const DoorFilled<std::string()> name{ChatDataMgr::GetPlayerSelfName, [] { return std::string("阿澈"); }};
    Pass();
    EXPECT_FALSE(window->GetVisibleM());
    ChatDataMgr::Instance().OnSpeaker("小棠:3", "灯灯灯灯灯灯灯灯灯灯灯灯灯灯灯灯");
    Pass();
    EXPECT_TRUE(window->GetVisibleM());
    EXPECT_EQ(window->GetLines().size(), 2u); // 300 wide
    Pass(9000);
    ChatDataMgr::Instance().OnSpeaker("小棠:3", "b");
    Pass(9000);
    EXPECT_TRUE(window->GetVisibleM());
    Pass(2000);
    EXPECT_FALSE(window->GetVisibleM());
    window->SafeDelete();
    Leave(Owner::Role);
    FontCfgDataPool::Instance().Remove("SIMLI18");
}

} // namespace
