#include "game/windows/social/friend_chat_wnd.h"

#include "game/data/language_texts.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/text_tools.h"
#include "game/gui/ui_manager.h"
#include "game/net/net_module.h"
#include "game/player/tools.h"
#include "game/protocol/chat_messages.h"
#include "game/session/game_status.h"
#include "game/stores/chat_sending.h"
#include "game/stores/friend_chat_records.h"
#include "game/stores/prompts.h"
#include "game/windows/social/chat_lines.h"

#include <fmt/format.h>

namespace {

constexpr const char* kInput = "FriendChatWndInputEdit";
constexpr const char* kContent = "ContentRE";

const std::string& SelfName()
{
    return GameStatus::Instance().m_PlayerSelfName;
}

const bool s_opens = FriendDataMgr::CreateFriendChatWnd.Fill([](const std::string& name) { new FriendChatWnd(name); });

void PrepareLines(RDWndRichEdit* lines)
{
    if (!lines)
        return;
    lines->AddFlagsM(flg_wndBase_useBkBuffer);
    PrepareChatBox(*lines);
    lines->SetOnPosChange([lines](EventDataD&) { SetRichEditScrollBarPos(lines, nullptr); });
}

// Who wrote and when, and below it what.
void WriteLine(RDWndRichEdit* lines, const std::string& sender, const std::string& time, const std::string& text)
{
    // The names have it the other way round: what the friend writes has the colour called SELF.
    const RDColor FRIEND_CHAT_SELF_HEADER_CLR(255, 156, 0, 255), FRIEND_CHAT_OTHER_HEADER_CLR(59, 187, 240, 255),
        FRIEND_CHAT_BODY_CLR(255, 255, 255, 255);
    if (!lines || SelfName().empty())
        return;
    const RDColor before = lines->GetCurColor();
    lines->SetCurColor(sender != SelfName() ? FRIEND_CHAT_SELF_HEADER_CLR : FRIEND_CHAT_OTHER_HEADER_CLR);
    lines->AppendString(sender + " " + time);
    lines->ChangeLine(true);
    lines->SetCurColor(FRIEND_CHAT_BODY_CLR);
    WriteChatText(*lines, text, false);
    lines->ChangeLine(true);
    lines->SetCurColor(before);
    SetRichEditScrollBarPos(lines, nullptr, true);
}

void WriteRecords(RDWndRichEdit* lines, const std::string& friendName)
{
    for (const FriendChatRecord& record : FriendChatRecordMgr::Instance().GetRecords(SelfName(), friendName))
        WriteLine(lines, record.sender, GetTimeStr(int64_t(record.time)), record.text);
}

} // namespace

FriendChatWnd::FriendChatWnd(const std::string& friendName)
    : GameWindow("FriendChatWnd_" + friendName), FriendTalk(friendName)
{
    constexpr int kRemembered = 10, kLongest = 255;
    Build("FriendChatWnd");
    ModifyWndProperty(this, WndPlaced | WndMovable, {100, 40});
    AddFlagsM(flg_wndBase_autoTop);
    OnChildUp("MinBtn", [this] { FriendDataMgr::Instance().MinimizeFriendChatWnd(m_FriendName); });
    for (const char* const close : {"CloseBtn", "ChatCloseBtn"})
        OnChildUp(close, [this] { CloseM(); });
    OnChildUp("ChatSendBtn", [this] { SendChatMessage(); });
    OnChildUp("ChatRecordBtn", [this] { ChatRecordBtn_OnLButtonUp(); });
    for (const char* const shown : {"AvatarImg", "NameEdit", "ProfessionEdit", "GradeEdit"})
        EnableChild(shown, false);
    if (auto* const portrait = Child<RDWndImage>("AvatarImg"))
        portrait->SetFitSize(true);
    PrepareLines(Child<RDWndRichEdit>(kContent));
    if (auto* const input = Child<RDWndEdit>(kInput)) {
        input->SetRememberStrNum(kRemembered);
        input->SetMaxCharNum(kLongest);
        input->SetOnEnter([this](EventDataD&) { SendChatMessage(); });
        input->SetActiveM(true);
    }
    SetChildText("NameEdit", m_FriendName);
    FriendDataMgr::ReqForFriendDetail(m_FriendName);
    WriteRecords(Child<RDWndRichEdit>(kContent), m_FriendName);
}

void FriendChatWnd::CloseM()
{
    Leave();
    GameWindow::CloseM();
}

// What was sent is shown and kept, as it was sent.
void FriendChatWnd::SendChatMessage()
{
    constexpr uint32_t kBlackListed = 100146, kAway = 100147;
    constexpr uint8_t kToFriend = 5;
    FriendDataMgr& friends = FriendDataMgr::Instance();
    if (const FriendData* const data = friends.GetFriendData(m_FriendName)) {
        if (data->IsBlackListed())
            return Prompts::Show(kBlackListed);
        if (data->is_online != 1)
            return Prompts::Show(kAway);
    }
    auto* const input = Child<RDWndEdit>(kInput);
    NetModule* const net = Modules::Net();
    const std::string text = input ? ChatSending::CutForWire(input->GetTextM()) : std::string();
    if (text.empty() || !net || SelfName().empty())
        return;
    protocol::PrivateChatNtf message;
    message.type = kToFriend;
    message.chat_message = {m_FriendName, text};
    if (!net->Send(message))
        return;
    input->SetTextM("");
    AddChatContent(SelfName(), text);
    FriendChatRecordMgr::Instance().AddRecord({SelfName(), m_FriendName, text, uint64_t(GetCurTime())});
    friends.AddToRecentContact(m_FriendName);
}

void FriendChatWnd::AddChatContent(const std::string& sender, const std::string& text)
{
    WriteLine(Child<RDWndRichEdit>(kContent), sender, GetCurTimeStr(), text);
}

void FriendChatWnd::UpdateUI(const FriendDetailData& detail)
{
    constexpr int kLevel = 477;
    if (auto* const portrait = Child<RDWndImage>("AvatarImg"))
        portrait->SetImageID(Tools::GetTeamHeaderImageID(detail.avatar, detail.gender));
    SetChildText("NameEdit", detail.name);
    SetChildText("ProfessionEdit", Tools::GetPlayerProfession(detail.profession));
    SetChildText("GradeEdit", fmt::format("{}{}", detail.grade, MultiLanguageManager::Instance().GetText(kLevel)));
}

void FriendChatWnd::ChatRecordBtn_OnLButtonUp()
{
    if (RDWndBase* const open = m_pChatRecordWnd.Get(); open && open->IsLiveM())
        open->CloseM();
    else
        m_pChatRecordWnd = new FriendChatRecordWnd(*this, m_FriendName);
}

FriendChatRecordWnd::FriendChatRecordWnd(RDWndBase& talk, const std::string& friendName)
    : GameWindow("FriendChatRecordWnd", &talk)
{
    Build();
    SetPosM(330, 0);
    SetSizeM(195, 318);
    auto* const lines = Child<RDWndRichEdit>("FriendChatRecordRE");
    PrepareLines(lines);
    WriteRecords(lines, friendName);
}
