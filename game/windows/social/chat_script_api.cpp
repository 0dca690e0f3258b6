// GUI, UI and CL: the chat, for scripts.
#include "game/data/chat_faces.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/ui_manager.h"
#include "game/lua/lua_manager.h"
#include "game/lua/script_api.h"
#include "game/stores/chat_block_list.h"
#include "game/util/values/number_text.h"
#include "game/windows/social/chat_window.h"
#include "game/windows/social/chat_window_ex_hide.h"
#include "game/windows/social/chat_window_menu.h"

namespace {

ChatWindow* TheWindow()
{
    return ChatWindow::Current();
}

template <std::array<RDColor, E_CHAT_COUT> ChatChannels::Colours::* Table,
          ChatChannels::Colours& Colours = ChatChannels::window>
bool TrySetColour(int channel, int r, int g, int b, int a)
{
    const bool isThere = channel >= 0 && channel < E_CHAT_COUT;
    if (isThere)
        (Colours.*Table)[size_t(channel)].SetRGBA(r, g, b, a);
    return isThere;
}
template <std::array<RDColor, E_CHAT_COUT> ChatChannels::Colours::* Table>
void SetColour(int channel, int r, int g, int b, int a)
{
    TrySetColour<Table>(channel, r, g, b, a);
}

template <ChatChannels::Colours& Colours>
void SetPrivateColours(uint32_t own, uint32_t ownFill, uint32_t other, uint32_t otherFill)
{
    Colours.ownPrivate = own;
    Colours.ownPrivateFill = ownFill;
    Colours.otherPrivate = other;
    Colours.otherPrivateFill = otherFill;
}

// {how many, {sender, text}, ...}
int ReturnRecords(int channel)
{
    const std::vector<ChatRecordPtr> records = ChatDataMgr::Instance().GetChatLogRecords(channel);
    if (records.empty())
        return 0;
    LuaTable table = LuaTable::Of(int(records.size()));
    int place = 1;
    for (const ChatRecordPtr& record : records)
        table.Set(++place, LuaTable::Of(record->sender, record->text));
    LuaManager::Instance().SetLuaRet(table);
    return int(records.size());
}

void ChooseCollapsed(int box, bool on)
{
    constexpr int kChannels[] = {E_CHAT_WORLD, E_CHAT_TEAM, E_CHAT_GUILD, E_CHAT_CURRENT, E_CHAT_PRIVATE, E_CHAT_AS};
    if (box >= 1 && box <= int(std::size(kChannels)))
        ChatDataMgr::Instance().SetShowChatHideWindowChannel(kChannels[box - 1], on);
}

bool SetVipIcon(int level, bool withNumber, std::string_view images)
{
    const size_t comma = images.find(',');
    const std::string_view digits = comma == images.npos ? std::string_view() : images.substr(comma + 1);
    ChatDataMgr::Instance().SetVipImageData(level, withNumber, NumberOr(images.substr(0, comma), int64_t(0)),
                                            NumberOr(digits.substr(0, digits.find(',')), int64_t(0)));
    return true;
}

// CL's "Ex" functions write the chat window's colours as well, UI's those of the collapsed one.
const ClMembers s_colours = {
    Member("InitChannelFillBackColor", SetColour<&ChatChannels::Colours::fill>),
    Member("InitChannelExFillBackColor", SetColour<&ChatChannels::Colours::fill>),
    Member("InitChannelTextColor", SetColour<&ChatChannels::Colours::text>),
    Member("InitChannelExTextColor", SetColour<&ChatChannels::Colours::text>),
    Member("InitChannelTextGrowColor", [](int, int, int, int, int) {}), // nothing is drawn with it
    Member("InitChannelTextGrow", [](int, bool) {}),
    Member("InitChannelExTextGrow", [](int, bool) {}),
    Member("InitPrivateChannelColor", SetPrivateColours<ChatChannels::window>),
    Member("InitPrivateChannelExColor", SetPrivateColours<ChatChannels::collapsed>),
};

const UiMembers s_uiColours = {
    Member("Lua_InitChannelFillBackColor", TrySetColour<&ChatChannels::Colours::fill>),
    Member("Lua_InitChannelExFillBackColor", TrySetColour<&ChatChannels::Colours::fill, ChatChannels::collapsed>),
    Member("Lua_InitChannelTextColor", TrySetColour<&ChatChannels::Colours::text>),
    Member("Lua_InitChannelExTextColor", TrySetColour<&ChatChannels::Colours::text, ChatChannels::collapsed>),
};

const UiMembers s_records = {
    Member("Lua_GetChannelChatRecord", [](int channel) { return ReturnRecords(channel), true; }),
};

void ChooseChannel(int handle, int channel)
{
    auto* const chat = dynamic_cast<ChatWindow*>(UIManager::The().GetWndHandle(handle));
    if (chat && ((channel >= 0 && channel < E_CHAT_COUT) || channel == E_CHAT_SYS))
        chat->SetCurrentChannel(channel);
}

const ScriptMembers<ScriptApi::GUI> s_window = {Member("ChatWindowSetCurChannel", ChooseChannel)};

const ClMembers s_channels = {
    Member("SetChatChannelOpenClose",
           [](int channel, bool on) { ChatDataMgr::Instance().SetChannelOpen(channel, on); }),
    Member("SetShowChannelText",
           [](int channel, bool on) {
               if (ChatWindow* chat = TheWindow())
                   chat->SetShowChannelText(channel, on);
           }),
    Member("GetShowChannelText", [](int channel) { return ChatDataMgr::Instance().GetShowChannel(channel); }),
    Member("SetShowAllChannelText",
           [](bool on) {
               if (ChatWindow* chat = TheWindow())
                   chat->SetShowAllChannelText(on);
           }),
    Member("OnChatWindowShowChange", ChooseCollapsed),
    Member("GetChannelChatRecord", ReturnRecords),
    Member("ClearChatRecord",
           [] {
               ChatDataMgr::Instance().ClearData();
               ChatDataMgr::Instance().ClearRecord();
           }),
};

template <auto Method>
ScriptMember OfCollapsed(const char* name)
{
    return Member(name, [](int handle, std::string words) {
        RDWndBase* window = UIManager::The().GetWndHandle(handle);
        auto* collapsed = dynamic_cast<ChatWindowEXHide*>(window);
        if (window && !collapsed)
            throw ScriptError("the window " + window->GetIDM() + " is no collapsed chat");
        if (collapsed)
            (collapsed->*Method)(std::move(words));
    });
}

const ClMembers s_looks = {
    Member("SetChatWindowIsWhite",
           [](bool on) {
               if (ChatWindow* chat = TheWindow())
                   chat->SetBackWhiteColor(on);
           }),
    Member("SetChatWindowNewStyle",
           [](bool on) {
               if (ChatWindow* chat = TheWindow())
                   chat->SetNewStyle(on);
           }),
    Member("GetChatWindowSelectedChatLine",
           [] {
               const ChatWindow* chat = TheWindow();
               return chat ? chat->GetSelectedChatLine() : 0;
           }),
    Member("ChatWindowShowPrivatePage",
           [](int button, const std::string& partner) {
               if (ChatWindow* chat = TheWindow(); chat && UIManager::The().GetWndHandle(button))
                   chat->ShowPrivatePage(partner);
           }),
    Member("SetChatWindowAutoVoiceChat",
           [](bool on, int channel) {
               if (ChatWindow* chat = TheWindow())
                   chat->Voices().SetAutoPlay(channel, on);
           }),
    OfCollapsed<&ChatWindowEXHide::SetPrivateChatSenderPrefix>("SetPrivateChatSenderPrefix"),
    OfCollapsed<&ChatWindowEXHide::SetPrivateChatSenderSuffix>("SetPrivateChatSenderSuffix"),
};

const ClMembers s_talk = {
    Member("ChatWindowSendMessage",
           [](std::string_view text, int channel) {
               if (ChatWindow* chat = TheWindow())
                   chat->DoInputEditEnter(text, channel);
           }),
    Member("AddItemLinkToChatWindow",
           [](std::string_view guid) {
               if (ChatWindow* chat = TheWindow())
                   chat->AddItemLinkToChatWindow(NumberOr(guid, uint64_t(0)));
           }),
    Member("ChatWindowSaveMarkString",
           [](std::string words, std::string mark) {
               if (TheWindow())
                   ChatDataMgr::Instance().SaveMarkedChatString(std::move(words), std::move(mark));
           }),
    Member("SetChatWindowVipIcon", SetVipIcon),
    Member("ReloadChatWindowMessage", [] {}),
    Member("OnChatBlockBtn", [] { ChatBlockListWnd::OnChatBlockBtn(); }),
    Member("AddChatBlock", [](std::string_view name) { ChatBlockListMgr::Instance().AddBlockPlayer(name); }),
    Member("DelChatBlock", [](std::string_view name) { ChatBlockListMgr::Instance().DelBlockPlayer(name); }),
    Member("SetEnableUseChatFace", [](bool on) { ChatFaceData::Instance().SetUseChatFace(on); }),
    Member("GetEnableUseChatFace", [] { return ChatFaceData::Instance().EnableUseChatFace(); }),
    Member("SetMaxFaceCount", [](int count) { ChatFaceData::Instance().SetMaxChatFaceCount(count); }),
};

} // namespace
