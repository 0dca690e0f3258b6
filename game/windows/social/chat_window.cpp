#include "game/windows/social/chat_window.h"

#include "game/base/not_built.h"
#include "game/data/language_texts.h"
#include "game/framework/managers.h"
#include "game/gui/app_delegate.h"
#include "game/gui/color_utility.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_events.h"
#include "game/gui/hud.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/gui/ui_utility.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/script_words.h"
#include "game/net/net_module.h"
#include "game/player/game_proc.h"
#include "game/protocol/script_messages.h"
#include "game/roles/role_manager.h"
#include "game/scene/record_manager.h"
#include "game/session/game_status.h"
#include "game/stores/chat_sending.h"
#include "game/stores/game_item_data.h"
#include "game/util/values/number_text.h"
#include "game/util/values/utility.h"
#include "game/windows/social/chat_bubbles.h"
#include "game/windows/social/chat_commands.h"
#include "game/windows/social/chat_window_menu.h"

#include "common/text.h"
#include "engine/core/input.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

// What shows and hides a channel, and what chooses the one that is typed to.
constexpr std::pair<const char*, int> kSwitches[] = {
    {"CurrentChannel", E_CHAT_CURRENT}, {"TeamChannel", E_CHAT_TEAM},       {"FamilyChannel", E_CHAT_GUILD},
    {"WorldChannle", E_CHAT_WORLD},     {"PrivateChannel", E_CHAT_PRIVATE}, {"AllSvrChannel", E_CHAT_AS},
    {"CampChannel", E_CHAT_CAMP},
};
constexpr std::pair<const char*, int> kChoices[] = {
    {"ChannelBar_CurBtn", E_CHAT_CURRENT},     {"ChannelBar_TeamBtn", E_CHAT_TEAM},
    {"ChannelBar_FamilyBtn", E_CHAT_GUILD},    {"ChannelBar_WorldBtn", E_CHAT_WORLD},
    {"ChannelBar_SpeakerBtn", E_CHAT_SPEAKER}, {"ChannelBar_PrivacyBtn", E_CHAT_PRIVATE},
    {"ChannelBar_AllServerBtn", E_CHAT_AS},    {"ChannelBar_CampBtn", E_CHAT_CAMP},
};
constexpr int64_t kHiddenMark = 1930000248;
constexpr int kOneLinkOnly = 298; // a text

enum : uint32_t { Locked, Unlocked }; // the lock button's parameter

HUD_PART(ChatWindow);

static const bool s_isAskedFromElsewhere = ChatSending::StartPrivateChat.Fill([](const std::string& name) {
    if (ChatWindow* chat = ChatWindow::Current(); chat && chat->StartPrivateChat(name))
        chat->MakePagesGiveWay();
}) && ChatSending::LinkItem.Fill([](uint64_t item) {
    if (ChatWindow* chat = ChatWindow::Current())
        chat->AddItemLinkToChatWindow(item);
});

// The scripts keep a button for each partner.
void OfferPartner(const std::string& name)
{
    LuaManager& scripts = LuaManager::Instance();
    scripts.RegisterScript(LuaScriptCallbackTag::ADD_PRIVATECHAT_BTN, "AddPrivateChatBtn", "ChatWindowEX.AddNamaBtn");
    scripts.Call(LuaScriptCallbackTag::ADD_PRIVATECHAT_BTN, name);
}

// Scripts close channels.
bool IsOpen(const ChatRecordPtr& record)
{
    return ChatDataMgr::Instance().IsChannelOpen(record->type == ECHATTYPE_SYSTEM ? int(E_CHAT_SYS) : record->channel);
}

const bool s_hasVoices = RecordManager::PlayLastVoiceChat.Fill([] {
    if (ChatWindow* const chat = ChatWindow::Current())
        chat->Voices().PlayNext(chat->GetNewStyle());
});

const bool s_takesKeys = GameProc::AskChat.Fill([](int key) {
    ChatWindow* const chat = ChatWindow::Current();
    return chat && chat->TakeKey(key);
}) && GameProc::ScrollChat.Fill([](int key) {
    if (ChatWindow* const chat = ChatWindow::Current())
        chat->ScrollContent(key);
});

} // namespace

ChatWindow::ChatWindow(const std::string& ID, RDWndBase* parent)
    : GameWindow(ID, parent), ChatView(ChatView::Window),
      m_KeepChatWinChannelPrefix(ScriptGlobal("KeepChatWinChannelPrefix", true))
{
    s_current = this;
    m_look.isWhiteBack = ScriptGlobal("ChatWindowWhiteBack", false);
    m_look.fillsBack = ScriptGlobal("ChatContentFillBack", true);
    m_look.forcesWhite = ScriptGlobal("ChatContentColorForceWhite", false);
    m_look.showsChannel = ScriptGlobal("ChatContentShowChannelName", false);
    constexpr const char *kClassic = "ChatWindow", *kOther = "ChatWindowEX";
    const bool hasClassic =
        !LuaGUIManager::Instance().GetLayOut(kClassic).empty() || LuaManager::Instance().HasLua(kClassic, true);
    Build(hasClassic ? kClassic : kOther);
    ChatChannels::InitChannelTextColor(m_look.isWhiteBack, m_look.fillsBack);
    PrepareContent();
    PrepareInput();
    PrepareSwitches();
    PrepareLock();
    SetIsESCClose(true);
    for (int channel = E_CHAT_CURRENT; channel < E_CHAT_COUT; ++channel)
        ChatDataMgr::Instance().SetChannelOpen(channel, true);
    if (LuaManager::FunctionExist("SetChatWindowChannelParam"))
        LuaManager::CallFunction("SetChatWindowChannelParam");
    ChatSending::Instance().ReadIntervals();
    SetCurSelChannel(E_CHAT_CURRENT, true, false);
    AddTimer(1, 1000, [this](int) { m_habits.Tick(); });
    WriteAll();
}

void ChatWindow::WriteAll()
{
    for (const ChatRecordPtr& record : ChatDataMgr::Instance().GetChatRecords())
        AddContent(record, false);
}

void ChatWindow::SetNewStyle(bool on)
{
    if (std::exchange(m_look.isNewStyle, on) == on)
        return;
    ShowOnly({});
    WriteAll();
    if (RDWndEdit* input = m_input.Get())
        input->SetTextM(MarkOf(m_CurrenChannel));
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
    m_look.isNewStyle = content->GetUserData(0) != 0;
    if (!m_look.isNewStyle)
        content->SetOffSet(3);
    content->SetOnLButtonDown([this, content](EventDataD&) { m_pressedAt = content->GetTopPos(); });
    content->SetOnLButtonUp([this](EventDataD& data) { OnContentPressed(data.pos); });
    content->SetOnRButtonUp([this](EventDataD& data) { OnNamePressedRight(data.pos); });
    content->SetOnLButtonDbClick([this](EventDataD& data) {
        const std::string& words = static_cast<RDWndRichEdit*>(data.sender)->GetDbClickString();
        if (RDWndEdit* input = words.empty() ? nullptr : m_input.Get()) {
            input->SetTextM(MarkOf(m_CurrenChannel) + words);
            InputEditSetFocus(true);
        }
    });
    content->TakeTouches();
    if (auto* bar = Part<RDWndScrollBarV>("ChatScroll")) {
        bar->SetRangeM(0, 100);
        bar->SetStep(5);
        bar->SetWndParam(uint32_t(content->GetGUIID()));
        content->SetWndParam(uint32_t(bar->GetGUIID()));
        bar->SetOnScroll([bar](EventDataD&) { SetRichEditScrollBarPos(nullptr, bar); });
        content->SetOnPosChange([content](EventDataD&) { SetRichEditScrollBarPos(content, nullptr); });
    }
}

bool ChatWindow::AddContent(const ChatRecordPtr& record, bool isNew)
{
    const ChatDataMgr& chat = ChatDataMgr::Instance();
    if (isNew)
        m_voices.Hear(record, m_look.isNewStyle);
    if (isNew && m_look.isNewStyle && record->channel == E_CHAT_PRIVATE && record->type == ECHATTYPE_PLAYERNAME_RECV)
        OfferPartner(record->name);
    const bool isSystem = record->type == ECHATTYPE_SYSTEM;
    const bool isSeen = chat.GetShowChannel(record->channel) || (isSystem && m_CurrenChannel == E_CHAT_SYS);
    if (!IsOpen(record) || !ChatChannels::IsThere(record->channel) || !isSeen || record->isHidden)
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
    m_pending.clear();
    std::ranges::copy_if(records, std::back_inserter(m_pending), IsOpen);
    MarkSwitches();
}

void ChatWindow::WritePending()
{
    RDWndRichEdit* content = m_content.Get();
    if (m_pending.empty() || !content)
        return;
    const bool isAtEnd = content->GetTopPos() >= content->GetMaxTopPos();
    for (const ChatRecordPtr& record : std::exchange(m_pending, {}))
        Write(*record);
    if (isAtEnd) // who reads further up goes on reading
        ScrollToEnd();
    else
        SetRichEditScrollBarPos(content, nullptr);
}

void ChatWindow::Write(const ChatRecord& record)
{
    if (!m_look.isNewStyle || record.type == ECHATTYPE_SYSTEM || record.name.empty())
        return WriteChatLine(*m_content.Get(), record, m_look);
    ChatRecord said = record;
    const Player* const self = Managers::Role() ? Managers::Role()->GetPlayerSelf() : nullptr;
    if (self && said.type == ECHATTYPE_PLAYERNAME_SEND) { // what he whispered has only his name
        said.level = int(self->m_RoleProperty.Property[protocol::role_level]);
        said.VIP = int(self->m_RoleProperty.Property[protocol::role_dyn_att51]);
        said.Gender = self->Gender();
        said.Job = self->Job();
    }
    WriteChatBubble(*m_content.Get(), said, ShowPlayerInfo);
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

void ChatWindow::DrawPostM()
{
    FollowMouse();
    GameWindow::DrawPostM();
}

// A name begins a private talk; other links lead where they say.
void ChatWindow::PressLink(RDWndRichEdit& text)
{
    int type = 0;
    const std::string name = PressedChatName(text, type);
    if (!name.empty())
        StartPrivateChat(name);
    else if (const RichEditRenderItem* piece = text.GetSelectClickItem(); piece && piece->GetCurSelect())
        RDWndRichEdit::OnRichEditDown(text, this);
}

void ChatWindow::OnContentPressed(RDPoint point)
{
    RDWndRichEdit& content = *m_content.Get();
    if (content.GetTopPos() != m_pressedAt)
        return; // it was dragged
    RDWndRichEdit* line = m_look.isNewStyle ? PressChatBubble(content, point) : nullptr;
    if (line)
        m_SelectedChatLine = line;
    PressLink(line ? *line : content);
}

void ChatWindow::OnNamePressedRight(RDPoint point)
{
    RDWndRichEdit& content = *m_content.Get();
    const RDWndRichEdit* const line = m_look.isNewStyle ? PressChatBubble(content, point) : nullptr;
    int type = 0;
    const std::string name = PressedChatName(line ? *line : content, type);
    if (type != ECHATTYPE_PLAYERNAME_RECV || name.empty() || name == ChatDataMgr::GetPlayerSelfName())
        return;
    auto* menu = static_cast<ChatWindowMenu*>(m_pMenu.Get());
    if (!menu)
        m_pMenu = menu = new ChatWindowMenu("ChatWindowMenu", UIManager::The().GetDeskTopM());
    menu->SetSelRoleName(name);
    menu->ShowPopupMenu(true);
}

// A mouse only has to point at a linked item. No message tells of it while nothing is pressed.
void ChatWindow::FollowMouse()
{
    const glm::vec2 before = std::exchange(m_mouse, engine::Input::PointerPosition());
    RDWndRichEdit* const content = m_content.Get();
    if (!engine::Input::Touches().empty())
        ShowPointed(nullptr); // a press opens a tip of its own, which stays
    else if (before != m_mouse && content && GetVisibleM()) {
        const glm::vec2 at = UIUtility::GetLocalPosition(m_mouse);
        const RDPoint point = content->ChangeScreenToClientM(int(at.x), int(at.y));
        const bool isInside = content->PtInWindowM(point.x, point.y);
        if (isInside)
            content->MouseMoveM(0, point);
        const RichEditRenderItem* const piece = isInside ? content->GetSelectItem() : nullptr;
        const bool isLink = piece && piece->GetDataType() == LINKDATA_TYPEITEMLINK;
        ShowPointed(isLink ? piece->GetParam() : nullptr);
    }
}

void ChatWindow::ShowPointed(const std::shared_ptr<RichEditScripData>& link)
{
    const auto number = [&](const char* name) {
        return link ? common::WholeNumber<uint64_t>(link->Get(name)).value_or(0) : 0;
    };
    const uint64_t item = number("ITEMGUID");
    if (std::exchange(m_pointedItem, item) == item)
        return;
    constexpr int kUnseen = -10000;
    if (!m_tipOwner)
        m_tipOwner = new RDWndItemCtrl("PointedItem", this, 0, 0xffffffff, kUnseen, kUnseen, 1, 1);
    RDWndItemCtrl& cell = *m_tipOwner.Get();
    cell.m_RenderTip = false;
    if (RDWndBase* const tips = cell.HasTips() ? UIManager::The().GetDeskTopM()->FindChildM("GUITipPanel") : nullptr)
        tips->CloseM();
    if (item == 0)
        return cell.CloseM(); // with it goes what it still waits for
    if (cell.SetItemInfoByID(item, number("OWERGUID"), int(number("ID"))))
        cell.m_bTipsShowInTop = cell.m_RenderTip = true;
    else
        GameItemData::Instance().SetTipsItem(cell); // as soon as the server has told of it
}

void ChatWindow::OnDestroy()
{
    if (RDWndBase* menu = m_pMenu.Get())
        menu->CloseM();
    GameWindow::OnDestroy();
}

void ChatWindow::ShowPrivatePage(const std::string& partner)
{
    m_PrivateChatOpponent = partner;
    std::vector<ChatRecordPtr> records = ChatDataMgr::Instance().GetChatLogRecords(E_CHAT_PRIVATE);
    std::erase_if(records, [&](const ChatRecordPtr& record) {
        return (record->type == ECHATTYPE_PLAYERNAME_SEND ? record->reciver : record->name) != partner;
    });
    ShowOnly(records);
}

// ---- Which channels are seen

void ChatWindow::PrepareSwitches()
{
    PlaceSwitches();
    for (const auto& [name, channel] : kSwitches)
        if (RDWndBase* button = FindChildM(name)) {
            button->SetVisibleM(ChatChannels::IsThere(channel));
            button->SetOnLButtonClick([this, channel = channel](EventDataD&) { ToggleChannel(channel); });
        }
    OnChildClick("AllChannel", [this] { ToggleAllChannels(); });
    OnChildClick("ChatChannelBtn", [this] { OpenChannelBar(); });
    OnChildClick("BlockBtn", [] { ChatBlockListWnd::OnChatBlockBtn(); });
}

// Some editions want them in a column at the right, wherever the layout has them.
void ChatWindow::PlaceSwitches()
{
    constexpr int kAbsent = -1000000, kFromRight = 402;
    const int offset = LuaManager::Instance().GetLuaGlobal("ChatChannelXOffset", kAbsent);
    if (offset == kAbsent)
        return;
    const int x = int(AppDelegate::GetVisibleSize().x) + offset - kFromRight;
    const auto place = [&](const char* name) {
        if (RDWndBase* const button = FindChildM(name))
            button->SetPosM(x, button->GetPosM().y);
    };
    place("AllChannel");
    for (const auto& [name, channel] : kSwitches)
        place(name);
}

// Scripts ask the button whether it is locked; nothing here does.
void ChatWindow::PrepareLock()
{
    if (RDWndBase* button = FindChildM("ChatLock")) {
        button->SetWndParam(Locked);
        ChatLockBtn_ChangeState();
        button->SetOnLButtonClick([this](EventDataD&) { ChatLockBtn_ChangeState(); });
    }
}

void ChatWindow::ChatLockBtn_ChangeState()
{
    struct Look {
        const char *imageProperty, *hintProperty, *hint;
        int64_t image;
    };
    constexpr Look kLooks[] = {
        {"chatlock_imageid_lock", "chatlock_hint_lock", "解锁聊天窗口   (Alt+~)", 1903600005},
        {"chatlock_imageid_unlock", "chatlock_hint_unlock", "锁定聊天窗口   (Alt+~)", 1903600001},
    };
    RDWndBase* button = FindChildM("ChatLock");
    if (!button)
        return;
    const uint32_t state = button->GetWndParam() == Unlocked ? Locked : Unlocked;
    const Look& look = kLooks[state];
    const std::string image = button->GetWndProperty(look.imageProperty),
                      hint = button->GetWndProperty(look.hintProperty);
    button->SetWndParam(state);
    button->SetImageID(image.empty() ? look.image : NumberOr(image, int64_t(0)));
    button->SetHint(hint.empty() ? look.hint : hint);
}

void ChatWindow::MarkSwitches()
{
    for (const auto& [name, channel] : kSwitches)
        if (auto* button = Part<RDWndButton>(name))
            button->SetDrawPostTexture(ChatDataMgr::Instance().GetShowChannel(channel) ? 0 : kHiddenMark);
}

void ChatWindow::ToggleChannel(int channel)
{
    ChatDataMgr& chat = ChatDataMgr::Instance();
    const bool isShown = !chat.GetShowChannel(channel);
    chat.SetShowChannel(channel, isShown);
    chat.UpdataRecordFromFile();
    chat.AddSystemInfo((isShown ? "看得见了：" : "不再显示：") + ChatChannels::Name(channel));
}

void ChatWindow::ToggleAllChannels()
{
    m_AllChannelClose = !m_AllChannelClose;
    for (const auto& [name, channel] : kSwitches)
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
    if (RDWndEdit* input = m_look.isNewStyle ? nullptr : m_input.Get()) {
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
    if (auto* button = Part<RDWndButton>("ChatChannelBtn")) {
        button->SetImageID(one.image);
        button->SetTextM(ChatChannels::Name(channel));
    }
    if (writesMark)
        input->SetTextM(MarkOf(channel));
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_CHATCHANNELCHANGE, channel, writesMark);
}

void ChatWindow::SetCurrentChannel(int channel)
{
    if (ChatChannels::IsThere(channel))
        m_CurrenChannel = channel;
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
    if (RDWndBase* open = FindChildM("ChannelBar"); open && open->IsLiveM()) {
        open->CloseM();
        return InputEditSetFocus(true);
    }
    struct ChannelBar : GameWindow {
        explicit ChannelBar(ChatWindow& chat) : GameWindow("ChannelBar", &chat)
        {
            Build();
            for (const auto& [name, channel] : kChoices)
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
    if (const RDWndBase* button = FindChildM("ChatChannelBtn"))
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
    OnChildClick("SendBtn", [enter] { enter(); });
}

std::string ChatWindow::GetInputText() const
{
    const RDWndEdit* input = m_input.Get();
    return input ? input->GetTextM() : "";
}

// More than the mark of a channel, or the name behind it.
bool ChatWindow::HasWords() const
{
    const std::string text(common::Trimmed(GetInputText()));
    const std::string_view mark = m_look.isNewStyle ? "" : ChatChannels::Of(m_CurrenChannel).mark;
    return mark == "/" ? text.find(' ') != text.npos : text.size() > mark.size();
}

void ChatWindow::GoOnTyping(const std::string& text)
{
    Unfold();
    if (RDWndEdit* input = m_input.Get())
        input->SetTextM(text);
}

void ChatWindow::InputEditSetFocus(bool on)
{
    if (RDWndEdit* input = m_input.Get())
        input->SetActiveM(on);
}

bool ChatWindow::InputEditGetFocus() const
{
    const RDWndEdit* input = m_input.Get();
    return input && UIManager::The().GetActiveEditWnd() == input;
}

bool ChatWindow::TakeKey(int key)
{
    namespace Key = engine::Key;
    constexpr int kSlash = '/';
    const bool isEnter = key == Key::Return || key == Key::KeypadEnter;
    if (InputEditGetFocus()) {
        if (isEnter && GetInputText().empty())
            InputEditSetFocus(false);
        return false;
    }
    if (UIManager::The().GetActiveEditWnd() || UIManager::The().GetHoldingDialog() ||
        !(isEnter || key == Key::Space || key == kSlash))
        return false;
    const bool isSeen = GetVisibleM();
    Unfold();
    if (key == kSlash)
        SetCurSelChannel(E_CHAT_PRIVATE, true, true);
    return !isEnter || !isSeen || !HasWords(); // what was seen waiting there is sent
}

// To type in it, or its last lines in its place.
void ChatWindow::Unfold(bool on)
{
    SetVisibleM(on);
    if (RDWndBase* small = GetParentM() ? GetParentM()->FindChildM("ChatWindowEXHide") : nullptr)
        small->SetVisibleM(!on);
    InputEditSetFocus(on);
}

void ChatWindow::ScrollContent(int key)
{
    if (RDWndRichEdit* content = m_content.Get())
        content->PostMessageM(KEYDOWN, uint32_t(key), 0, 0, 0);
}

std::string ChatWindow::MarkOf(int channel) const
{
    if (m_look.isNewStyle || !ChatChannels::IsThere(channel))
        return {};
    const std::string mark = ChatChannels::Of(channel).mark;
    return channel == E_CHAT_PRIVATE && !m_LastReceiverString.empty() ? mark + m_LastReceiverString + " " : mark;
}

void ChatWindow::OnInputChanged()
{
    const std::string text = GetInputText();
    if (m_itemLink && text.find("&" + m_itemLink->name + "&") == text.npos)
        m_itemLink.reset(); // its name was changed
    if (const int channel = ChatChannels::ChannelOf(common::Trimmed(text));
        !m_look.isNewStyle && channel != m_CurrenChannel)
        SetCurSelChannel(channel, false, false);
}

bool ChatWindow::DoInputEditEnter(std::string_view text, int channel)
{
    if (!ChatChannels::IsThere(channel))
        return false;
    if (RDWndEdit* input = text.empty() && !m_look.isNewStyle ? m_input.Get() : nullptr)
        input->SetTextM(MarkOf(channel));
    text.remove_prefix(std::min(text.find_first_not_of(" \t"), text.size()));
    if (text.empty()) {
        InputEditSetFocus(false);
        return false;
    }
    if (m_itemLink)
        if (const size_t first = text.find(m_itemLink->name);
            first != text.npos && text.find(m_itemLink->name, first + m_itemLink->name.size()) != text.npos) {
            ChatDataMgr::Instance().AddSystemInfo(MultiLanguageManager::Instance().GetText(kOneLinkOnly));
            return false;
        }
    m_LastReceiverString.clear();
    if (!DoChatCommand(text, *this) && !SendChatReq(text, channel))
        return false; // it waits there to be sent a little later
    if (!m_KeepChatWinChannelPrefix)
        SetCurSelChannel(E_CHAT_CURRENT, false, false);
    InputEditSetFocus(false);
    return true;
}

// Without the mark that chose the channel.
bool ChatWindow::SendChatReq(std::string_view text, int channel)
{
    std::string partner = m_PrivateChatOpponent;
    if (m_look.isNewStyle) {
        // as typed
    } else if (channel == E_CHAT_PRIVATE) {
        if (!text.starts_with('/'))
            return true;
        const std::string_view name = text.substr(1, text.find(' ') - 1);
        m_LastReceiverString = partner = name;
        text.remove_prefix(std::min(name.size() + 2, text.size()));
    } else if (const std::string_view mark = ChatChannels::Of(channel).mark; text.starts_with(mark)) {
        text.remove_prefix(mark.size());
    }
    if (text.empty() && channel != E_CHAT_PRIVATE)
        return true;
    if (!ChatSending::Instance().Send(text.empty() ? " " : WithLinks(std::string(text)), channel, partner))
        return false;
    m_itemLink.reset();
    return true;
}

// ---- Links to items

void ChatWindow::AddItemLinkToChatWindow(uint64_t guid)
{
    if (m_itemLink)
        return ChatDataMgr::Instance().AddSystemInfo(MultiLanguageManager::Instance().GetText(kOneLinkOnly));
    const auto* const item = GameItemData::Instance().GetItemInfoByID(guid);
    if (!item)
        return;
    std::string name = item->name; // perhaps behind a code for its colour
    if (const size_t code = name.find('#'), end = code == name.npos ? code : name.find('#', code + 1); end != name.npos)
        name.erase(0, end + 1);
    m_itemLink = {name, fmt::format("#ITEMLINK<STR:{},OWERGUID:{},ITEMGUID:{},ID:{}>#", name,
                                    GameStatus::Instance().m_PlayerSelfID, guid, item->id)};
    if (RDWndEdit* input = m_input.Get())
        input->SetTextM(input->GetTextM() + "&" + name + "&");
    Unfold(); // whoever shows a thing has a word to say about it
}

std::string ChatWindow::WithLinks(const std::string& text) const
{
    return m_itemLink ? Utility::Replace_all(text, "&" + m_itemLink->name + "&", m_itemLink->code) : text;
}

bool ChatWindow::StartPrivateChat(const std::string& name)
{
    RDWndEdit* input = m_input.Get();
    if (name.empty() || name == ChatDataMgr::GetPlayerSelfName() || !input)
        return false;
    m_PrivateChatOpponent = name;
    if (m_look.isNewStyle)
        SetCurSelChannel(E_CHAT_PRIVATE, false, false);
    else
        input->SetTextM("/" + name + " ");
    Unfold(); // whoever talks to somebody sees what he types
    return true;
}

void ChatWindow::MakePagesGiveWay()
{
    constexpr std::string_view kHoldGoods[] = {"ItemExchange", "GameStall"}; // closing them calls the trade off
    const int left = GetPosInScreenM().x;
    int begin = left, end = left;
    ForEachChild([&](const RDWndBase& part) {
        begin = std::min(begin, left + part.GetPosM().x);
        end = std::max(end, left + part.GetPosM().x + part.GetSizeM().cx);
    });
    std::vector<WndRef> pages;
    UIManager::The().GetDeskTopM()->ForEachChild([&](RDWndBase& page) {
        const int x = page.GetPosM().x;
        if (page.GetIsESCClose() && page.GetVisibleM() && x < end && begin < x + page.GetSizeM().cx)
            pages.emplace_back(&page);
    });
    for (const WndRef& ref : pages) {
        RDWndBase* const page = ref.Get();
        if (page && end + page->GetSizeM().cx <= GetDeviceWidth())
            page->SetPosM(end, page->GetPosM().y);
        else if (page && std::ranges::find(kHoldGoods, page->GetIDM()) == std::end(kHoldGoods))
            page->CloseM();
    }
}
