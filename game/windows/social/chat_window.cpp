#include "game/windows/social/chat_window.h"

#include "game/base/not_built.h"
#include "game/data/language_texts.h"
#include "game/gui/color_utility.h"
#include "game/gui/hud.h"
#include "game/net/net_module.h"
#include "game/protocol/script_messages.h"
#include "game/script/runtime/game_gui_data_bridge.h"
#include "game/stores/chat_sending.h"
#include "game/util/values/utility.h"

#include "common/text.h"

#include <fmt/format.h>

#include <algorithm>

HUD_PART(ChatWindow);

namespace {

// What shows and hides a channel, and what chooses the one that is typed to.
constexpr std::pair<const char*, int> Switches[] = {
    {"CurrentChannel", E_CHAT_CURRENT}, {"TeamChannel", E_CHAT_TEAM},       {"FamilyChannel", E_CHAT_GUILD},
    {"WorldChannle", E_CHAT_WORLD},     {"PrivateChannel", E_CHAT_PRIVATE}, {"AllSvrChannel", E_CHAT_AS},
    {"CampChannel", E_CHAT_CAMP},
};
constexpr std::pair<const char*, int> Choices[] = {
    {"ChannelBar_CurBtn", E_CHAT_CURRENT},     {"ChannelBar_TeamBtn", E_CHAT_TEAM},
    {"ChannelBar_FamilyBtn", E_CHAT_GUILD},    {"ChannelBar_WorldBtn", E_CHAT_WORLD},
    {"ChannelBar_SpeakerBtn", E_CHAT_SPEAKER}, {"ChannelBar_PrivacyBtn", E_CHAT_PRIVATE},
    {"ChannelBar_AllServerBtn", E_CHAT_AS},    {"ChannelBar_CampBtn", E_CHAT_CAMP},
};
constexpr int64_t HiddenMark = 1930000248;

bool Global(const char* name, bool otherwise)
{
    return LuaManager::Instance().GetLuaGlobal(name, otherwise);
}

} // namespace

ChatWindow::ChatWindow(const std::string& ID, RDWndBase* parent)
    : GameWindow(ID, parent), ChatView(ChatView::Window),
      m_KeepChatWinChannelPrefix(Global("KeepChatWinChannelPrefix", true))
{
    s_current = this;
    m_look.isWhiteBack = Global("ChatWindowWhiteBack", false);
    m_look.fillsBack = Global("ChatContentFillBack", true);
    m_look.forcesWhite = Global("ChatContentColorForceWhite", false);
    m_look.showsChannel = Global("ChatContentShowChannelName", false);
    Build();
    ChatChannels::InitChannelTextColor(m_look.isWhiteBack, m_look.fillsBack);
    PrepareContent();
    PrepareInput();
    PrepareSwitches();
    for (int channel = E_CHAT_CURRENT; channel < E_CHAT_COUT; ++channel)
        ChatDataMgr::Instance().SetChannelOpen(channel, true);
    if (LuaManager::FunctionExist("SetChatWindowChannelParam"))
        LuaManager::CallFunction("SetChatWindowChannelParam");
    ChatSending::Instance().ReadIntervals();
    SetCurSelChannel(E_CHAT_CURRENT, true, false);
    for (const ChatRecordPtr& record : ChatDataMgr::Instance().GetChatRecords())
        AddContent(record, false);
}

// ---- What is read

void ChatWindow::PrepareContent()
{
    m_content = Child<RDWndRichEdit>("ChatContentRE");
    RDWndRichEdit* content = m_content.Get();
    if (!content)
        return;
    const int lines = LuaManager::Instance().GetLuaGlobal("ChatWindowMaxLine", 50);
    content->SetUseDBClickString(true);
    content->SetFlagsM(flg_wndBase_useBkBuffer);
    content->SetMaxLineNum(lines);
    content->SetInputTotalLineNum(lines + 20);
    ChatDataMgr::Instance().SetMaxRecordLimit(lines);
    PrepareChatBox(*content);
    content->SetOffSet(3);
    content->SetOnLButtonUp([this](EventDataD&) { OnContentPressed(); });
    content->SetOnLButtonDbClick([this](EventDataD& data) {
        const std::string& words = static_cast<RDWndRichEdit*>(data.sender)->GetDbClickString();
        if (RDWndEdit* input = words.empty() ? nullptr : m_input.Get()) {
            input->SetTextM(MarkOf(m_CurrenChannel) + words);
            InputEditSetFocus(true);
        }
    });
    if (auto* bar = dynamic_cast<RDWndScrollBarV*>(FindChildM("ChatScroll"))) {
        bar->SetRangeM(0, 100);
        bar->SetStep(5);
        bar->SetWndParam(uint32_t(content->GetGUIID()));
        content->SetWndParam(uint32_t(bar->GetGUIID()));
        bar->SetOnScroll([bar](EventDataD&) { SetRichEditScrollBarPos(nullptr, bar); });
        content->SetOnPosChange([content](EventDataD&) { SetRichEditScrollBarPos(content, nullptr); });
    }
}

bool ChatWindow::AddContent(const ChatRecordPtr& record, bool)
{
    const ChatDataMgr& chat = ChatDataMgr::Instance();
    const bool isOpen = chat.IsChannelOpen(record->type == ECHATTYPE_SYSTEM ? int(E_CHAT_SYS) : record->channel);
    if (!isOpen || !ChatChannels::IsThere(record->channel) || !chat.GetShowChannel(record->channel) || record->isHidden)
        return true;
    m_pending.push_back(record);
    // Each takes a line at least, so those before would go again.
    while (int(m_pending.size()) > chat.GetMaxRecordLimit())
        m_pending.pop_front();
    return true;
}

void ChatWindow::ShowOnly(const std::vector<ChatRecordPtr>& records)
{
    if (RDWndRichEdit* content = m_content.Get())
        content->Clear();
    m_pending.assign(records.begin(), records.end());
    MarkSwitches();
}

void ChatWindow::WritePending()
{
    RDWndRichEdit* content = m_content.Get();
    if (m_pending.empty() || !content)
        return;
    const bool isAtEnd = content->GetTopPos() >= content->GetMaxTopPos();
    for (const ChatRecordPtr& record : std::exchange(m_pending, {}))
        WriteChatLine(*content, *record, m_look);
    if (isAtEnd) // who reads further up goes on reading
        ScrollToEnd();
    else
        SetRichEditScrollBarPos(content, nullptr);
}

void ChatWindow::ScrollToEnd()
{
    SetRichEditScrollBarPos(m_content.Get(), nullptr, true);
}

void ChatWindow::UpDatedataM()
{
    WritePending();
    GameWindow::UpDatedataM();
}

void ChatWindow::OnContentPressed()
{
    RDWndRichEdit& content = *m_content.Get();
    int type = 0;
    const std::string name = PressedChatName(content, type);
    if (!name.empty())
        StartPrivateChat(name);
    else if (const RichEditRenderItem* piece = content.GetSelectClickItem(); piece && piece->GetCurSelect())
        RDWndRichEdit::OnRichEditDown(content, this);
}

// ---- Which channels are seen

void ChatWindow::PrepareSwitches()
{
    for (const auto& [name, channel] : Switches)
        if (RDWndBase* button = FindChildM(name)) {
            button->SetVisibleM(ChatChannels::IsThere(channel));
            button->SetOnLButtonClick([this, channel = channel](EventDataD&) { ToggleChannel(channel); });
        }
    if (RDWndBase* button = FindChildM("AllChannel"))
        button->SetOnLButtonClick([this](EventDataD&) { ToggleAllChannels(); });
    if (RDWndBase* button = FindChildM("ChatChannelBtn"))
        button->SetOnLButtonClick([this](EventDataD&) { OpenChannelBar(); });
    if (RDWndBase* button = FindChildM("BlockBtn"))
        button->SetOnLButtonClick([](EventDataD&) { NotBuilt("the list of blocked players"); });
}

void ChatWindow::MarkSwitches()
{
    for (const auto& [name, channel] : Switches)
        if (auto* button = dynamic_cast<RDWndButton*>(FindChildM(name)))
            button->SetDrawPostTexture(ChatDataMgr::Instance().GetShowChannel(channel) ? 0 : HiddenMark);
}

void ChatWindow::ToggleChannel(int channel)
{
    ChatDataMgr& chat = ChatDataMgr::Instance();
    chat.SetShowChannel(channel, !chat.GetShowChannel(channel));
    chat.UpdataRecordFromFile();
}

void ChatWindow::ToggleAllChannels()
{
    m_AllChannelClose = !m_AllChannelClose;
    for (const auto& [name, channel] : Switches)
        ChatDataMgr::Instance().SetShowChannel(channel, m_AllChannelClose);
    ChatDataMgr::Instance().UpdataRecordFromFile();
}

void ChatWindow::SetShowChannelText(int channel, bool on)
{
    if (!ChatChannels::IsThere(channel))
        return;
    ChatDataMgr::Instance().SetShowChannel(channel, on);
    m_CurrenChannel = channel;
    ChatDataMgr::Instance().UpdataRecordFromFile();
    if (RDWndEdit* input = m_input.Get()) {
        input->SetTextM(MarkOf(channel));
        InputEditSetFocus(true);
    }
}

void ChatWindow::SetShowAllChannelText(bool on)
{
    for (int channel = 0; channel < E_CHAT_COUT; ++channel)
        ChatDataMgr::Instance().SetShowChannel(channel, on);
    m_CurrenChannel = E_CHAT_USER;
    if (on)
        ChatDataMgr::Instance().UpdataRecordFromFile();
}

// ---- Which one is typed to

void ChatWindow::SetCurSelChannel(int channel, bool writesMark, bool focus)
{
    if (!ChatChannels::IsThere(channel))
        return;
    if (focus)
        InputEditSetFocus(true);
    RDWndEdit* input = m_input.Get();
    if (!input || channel < E_CHAT_CURRENT || channel >= E_CHAT_COUT)
        return;
    const ChatChannel& one = ChatChannels::Of(channel);
    input->SetMaxCharNum(one.limit);
    m_CurrenChannel = channel;
    if (auto* button = dynamic_cast<RDWndButton*>(FindChildM("ChatChannelBtn"))) {
        button->SetImageID(one.image);
        button->SetTextM(ChatChannels::Name(channel));
    }
    if (writesMark)
        input->SetTextM(MarkOf(channel));
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_CHATCHANNELCHANGE, channel, writesMark);
}

void ChatWindow::ChangeToNextChannel(bool keepsFocus)
{
    int channel = m_CurrenChannel;
    do
        channel = channel + 1 < E_CHAT_COUT ? channel + 1 : int(E_CHAT_CURRENT);
    while (ChatChannels::Of(channel).image == 0 || !ChatChannels::IsThere(channel));
    SetCurSelChannel(channel, true, keepsFocus);
}

void ChatWindow::OpenChannelBar()
{
    RDWndBase* button = FindChildM("ChatChannelBtn");
    if (RDWndBase* open = FindChildM("ChannelBar"); open && open->IsLiveM())
        return open->CloseM();
    struct ChannelBar : GameWindow {
        explicit ChannelBar(ChatWindow& chat) : GameWindow("ChannelBar", &chat)
        {
            Build();
            for (const auto& [name, channel] : Choices)
                if (RDWndBase* choice = FindChildM(name)) {
                    choice->SetVisibleM(ChatChannels::IsThere(channel));
                    choice->SetOnLButtonClick([this, &chat, channel = channel](EventDataD&) {
                        chat.SetCurSelChannel(channel, true, true);
                        CloseM();
                    });
                }
        }
    };
    auto* bar = new ChannelBar(*this);
    bar->SetPosM(button->GetPosM().x, button->GetPosM().y - bar->GetSizeM().cy);
}

// ---- Typing

void ChatWindow::PrepareInput()
{
    m_input = Child<RDWndEdit>("ChatInputEdit");
    RDWndEdit* input = m_input.Get();
    if (!input)
        return;
    input->SetRememberStrNum(10);
    const auto enter = [this] {
        if (RDWndEdit* typed = m_input.Get(); typed && DoInputEditEnter(typed->GetTextM(), m_CurrenChannel))
            typed->SetTextM(m_KeepChatWinChannelPrefix ? MarkOf(m_CurrenChannel) : "");
    };
    input->SetOnEnter([enter](EventDataD&) { enter(); });
    input->SetOnStrChange([this](EventDataD&) { OnInputChanged(); });
    if (RDWndBase* button = FindChildM("SendBtn"))
        button->SetOnLButtonClick([enter](EventDataD&) { enter(); });
}

std::string ChatWindow::GetInputText() const
{
    const RDWndEdit* input = m_input.Get();
    return input ? input->GetTextM() : "";
}

void ChatWindow::InputEditSetFocus(bool on)
{
    if (RDWndEdit* input = m_input.Get())
        on ? input->BeginTyping() : input->SetActiveM(false);
}

std::string ChatWindow::MarkOf(int channel) const
{
    if (!ChatChannels::IsThere(channel))
        return {};
    const std::string mark = ChatChannels::Of(channel).mark;
    return channel == E_CHAT_PRIVATE && !m_LastReceiverString.empty() ? mark + m_LastReceiverString + " " : mark;
}

void ChatWindow::OnInputChanged()
{
    const std::string text = GetInputText();
    if (m_itemLink && text.find("&" + m_itemLink->name + "&") == text.npos)
        m_itemLink.reset(); // its name was changed
    if (const int channel = ChatChannels::ChannelOf(common::Trimmed(text)); channel != m_CurrenChannel)
        SetCurSelChannel(channel, false, false);
}

bool ChatWindow::DoInputEditEnter(std::string_view text, int channel)
{
    constexpr int OneLinkOnly = 298;
    text.remove_prefix(std::min(text.find_first_not_of(" \t"), text.size()));
    if (!ChatChannels::IsThere(channel) || text.empty())
        return false;
    if (m_itemLink)
        if (const size_t first = text.find(m_itemLink->name);
            first != text.npos && text.find(m_itemLink->name, first + m_itemLink->name.size()) != text.npos) {
            ChatDataMgr::Instance().AddSystemInfo(MultiLanguageManager::Instance().GetText(OneLinkOnly));
            return false;
        }
    m_LastReceiverString.clear();
    if (!SendCommand(text))
        SendChatReq(text, channel);
    if (!m_KeepChatWinChannelPrefix)
        SetCurSelChannel(E_CHAT_CURRENT, false, false);
    return true;
}

// "@@…" is for the scripts, "@…" for the game master's server.
bool ChatWindow::SendCommand(std::string_view text)
{
    const bool isShortTalk = text.find(' ') != text.npos && text.size() < 4;
    if (!text.starts_with('@') || text.size() < 2 || isShortTalk)
        return false;
    if (text.starts_with("@@") && text.size() > 2 && Global("UseClientCommand", false) &&
        LuaManager::CallFunctionAndReturn<bool>("ClientCommandHandler", std::string(common::Trimmed(text))))
        return true;
    const size_t blank = text.find(' ');
    protocol::GMCommandReq command;
    command.cmd = text.substr(1, blank == text.npos ? blank : blank - 1);
    command.param = blank == text.npos ? "" : text.substr(blank + 1);
    Modules::Net()->Send(command);
    return true;
}

// Without the mark that chose the channel.
bool ChatWindow::SendChatReq(std::string_view text, int channel)
{
    if (channel == E_CHAT_PRIVATE) {
        if (!text.starts_with('/'))
            return true;
        const std::string_view name = text.substr(1, text.find(' ') - 1);
        m_LastReceiverString = name;
        text.remove_prefix(std::min(name.size() + 2, text.size()));
    } else if (const std::string_view mark = ChatChannels::Of(channel).mark; text.starts_with(mark)) {
        text.remove_prefix(mark.size());
    }
    if (text.empty() && channel != E_CHAT_PRIVATE)
        return true;
    const std::string message = text.empty() ? " " : WithLinks(std::string(text));
    m_itemLink.reset();
    return ChatSending::Instance().Send(message, channel, m_LastReceiverString);
}

// ---- Links to items

void ChatWindow::AddItemLink(const std::string& name, uint64_t owner, uint64_t itemGUID, int itemID)
{
    constexpr int OneLinkOnly = 298;
    if (m_itemLink)
        return ChatDataMgr::Instance().AddSystemInfo(MultiLanguageManager::Instance().GetText(OneLinkOnly));
    m_itemLink = {name, fmt::format("#ITEMLINK<STR:{},OWERGUID:{},ITEMGUID:{},ID:{}>#", name, owner, itemGUID, itemID)};
    if (RDWndEdit* input = m_input.Get())
        input->SetTextM(input->GetTextM() + "&" + name + "&");
}

std::string ChatWindow::WithLinks(const std::string& text) const
{
    return m_itemLink ? Utility::Replace_all(text, "&" + m_itemLink->name + "&", m_itemLink->code) : text;
}

void ChatWindow::StartPrivateChat(const std::string& name)
{
    RDWndEdit* input = m_input.Get();
    if (name.empty() || name == ChatDataMgr::GetPlayerSelfName() || !input)
        return;
    input->SetTextM("/" + name + " ");
    InputEditSetFocus(true);
}
