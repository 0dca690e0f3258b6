// What is kept of the talk, and who sees it.
#include "game/stores/chat_data.h"

#include "game/data/quest_tables.h"
#include "game/lua/lua_manager.h"
#include "game/stores/chat_block_list.h"
#include "game/stores/line_colours.h"
#include "game/stores/prompts.h"

#include <gtest/gtest.h>

namespace {

struct Window : ChatView {
    explicit Window(Order order = ChatView::Window) : ChatView(order) {}
    bool AddContent(const ChatRecordPtr& record, bool) override
    {
        seen += record->name + ":" + record->text + " ";
        return true;
    }
    void ShowOnly(const std::vector<ChatRecordPtr>& records) override
    {
        seen.clear();
        for (const ChatRecordPtr& record : records)
            AddContent(record, false);
    }
    std::string seen;
};

class ChatData : public testing::Test {
protected:
    ChatData() { LuaState::Open(); }
    ~ChatData() override
    {
        Leave(Owner::Role);
        LuaState::Close();
    }
    static std::string Texts(const std::vector<ChatRecordPtr>& records)
    {
        std::string texts;
        for (const ChatRecordPtr& record : records)
            texts += record->text;
        return texts;
    }
    static void Script(const char* text) { ASSERT_TRUE(LuaState::DoString(text, "test")); }

    ChatDataMgr chat;
    DoorFilled<std::string()> name{ChatDataMgr::GetPlayerSelfName, [] { return std::string("阿澈"); }};
    DoorFilled<bool(const ChatRecord&)> stranger{ChatDataMgr::IsUnwanted,
                                                 [](const ChatRecord& record) { return record.name == "夜渡人"; }};
};

TEST_F(ChatData, KeepsTheNewestOfEachChannel)
{
    chat.SetMaxRecordLimit(2);
    for (const char* text : {"a", "b", "c", "d", "e"})
        chat.OnChat(E_CHAT_WORLD, "小棠", text);
    EXPECT_EQ(chat.GetChatRecords().size(), 2u);
    EXPECT_EQ(Texts(chat.GetChatLogRecords(E_CHAT_WORLD)), "de");
    chat.OnChat(E_CHAT_TEAM, "小棠", "t");
    for (const char* text : {"f", "g", "h"})
        chat.OnChat(E_CHAT_WORLD, "小棠", text);
    EXPECT_EQ(Texts(chat.GetChatLogRecords(E_CHAT_TEAM)), "t");
}

TEST_F(ChatData, ReadsTheSenderOnce)
{
    chat.OnChat(E_CHAT_WORLD, "小棠:45:3:2:x", "a");
    const ChatRecord& record = *chat.GetChatRecords().back();
    EXPECT_EQ(record.name, "小棠");
    EXPECT_EQ(record.level, 45);
    EXPECT_EQ(record.VIP, 3);
    EXPECT_EQ(record.Gender, 2);
    EXPECT_EQ(record.Job, 0); // no number
    chat.OnChat(E_CHAT_WORLD, "阿澈", "b");
    EXPECT_EQ(chat.GetChatRecords().back()->type, ECHATTYPE_PLAYERNAME_SEND);
}

TEST_F(ChatData, BlockedPlayersAreSilentButForTheLoudspeaker)
{
    ChatBlockListMgr::Instance().AddBlockPlayer("老白");
    chat.OnChat(E_CHAT_WORLD, "老白:3", "a");
    chat.OnSpeaker("老白:3", "b");
    ChatBlockListMgr::Instance().DelBlockPlayer("老白");
    EXPECT_EQ(chat.GetChatRecords().size(), 1u);
}

TEST_F(ChatData, ScriptsChangeAndDropLines)
{
    const struct {
        const char *script, *kept;
    } cases[] = {
        {"", "小棠a"},
        {"function OnReciveChatMessage(sender, text, own) return text .. '!' end", "小棠a!"},
        {"function OnReciveChatMessage() return '' end", ""},
        {"function OnReciveChatMessage() error('no') end", "小棠a"},
        {"OnReciveChatMessage = nil; function PreProcessChatRecord() return false end", ""},
        {"PreProcessChatRecord = nil; function GetCustomChatSenderName() return {true, '某人'} end", "某人a"},
        {"function GetCustomChatSenderName() return {false} end", ""},
    };
    for (const auto& one : cases) {
        Script(one.script);
        chat.ClearData();
        chat.OnChat(E_CHAT_WORLD, "小棠:1:2", "a");
        const auto& records = chat.GetChatRecords();
        EXPECT_EQ(records.empty() ? "" : records.back()->name + records.back()->text, one.kept) << one.script;
    }
}

TEST_F(ChatData, StrangersStayHiddenWhateverIsShown)
{
    chat.OnChat(E_CHAT_PRIVATE, "夜渡人", "a");
    chat.OnChat(E_CHAT_PRIVATE, "小棠", "b");
    EXPECT_EQ(Texts(chat.GetChatLogRecords(E_CHAT_PRIVATE)), "b");
}

TEST_F(ChatData, MarksWordsOnce)
{
    chat.SaveMarkedChatString("小棠", "#COLORCOLOR_YELLOW#");
    std::string text = "hi", named = "嗨小棠";
    chat.ParseMarkedString(text);
    EXPECT_EQ(text, "hi");
    chat.ParseMarkedString(named);
    EXPECT_EQ(named, "嗨#COLORCOLOR_YELLOW#小棠#COLORCOLOR_WHITE# ");
    chat.ParseMarkedString(text = "小棠");
    EXPECT_EQ(text, "小棠");
}

TEST_F(ChatData, VipBadgesCountInDigits)
{
    chat.SetVipImageData(12, true, 500, 10);
    chat.SetVipImageData(100, true, 500, 10);
    EXPECT_EQ(chat.GetVipImageByLevel(12), "#IMAGE<ID=500>##IMAGE<ID=11>##IMAGE<ID=12>#");
    EXPECT_EQ(chat.GetVipImageByLevel(100), "");
}

// Windows register with the one there is.
TEST(ChatViews, FollowTheChoiceOfChannels)
{
    ChatDataMgr& chat = ChatDataMgr::Instance();
    const DoorFilled<std::string()> name{ChatDataMgr::GetPlayerSelfName, [] { return std::string("阿澈"); }};
    {
        Window window;
        chat.OnChat(E_CHAT_WORLD, "小棠", "a");
        chat.OnChat(E_CHAT_TEAM, "小棠", "b");
        chat.AddSystemInfo("s");
        EXPECT_EQ(window.seen, "小棠:a 小棠:b :s ");
        chat.SetShowChannel(E_CHAT_WORLD, false);
        chat.UpdataRecordFromFile();
        EXPECT_EQ(window.seen, "小棠:b ");
        chat.SetShowChannel(E_CHAT_WORLD, true);
        chat.UpdataRecordFromFile();
        EXPECT_EQ(window.seen, "小棠:a 小棠:b :s ");
        Leave(Owner::Role);
        EXPECT_EQ(window.seen, "");
    }
    chat.OnChat(E_CHAT_WORLD, "小棠", "c"); // nobody looks
    Leave(Owner::Role);
}

TEST(ChatViews, PromptsMayHaveTheColoursOfNoChannel)
{
    const DoorFilled<LineColours()> colours{LineColours::OfNoChannel, [] { return LineColours{0xff112233, 0x44}; }};
    ChatDataMgr& chat = ChatDataMgr::Instance();
    Prompts::Show(PromptKind::ChannelLine, "a");
    EXPECT_EQ(chat.GetChatRecords().back()->TextColor, 0xff112233u);
    EXPECT_EQ(chat.GetChatRecords().back()->FillColor, 0x44u);
    Prompts::Show(PromptKind::ChatLine, "b");
    EXPECT_NE(chat.GetChatRecords().back()->TextColor, 0xff112233u);
    Leave(Owner::Role);
}

} // namespace
