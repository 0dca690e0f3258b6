#include "game/windows/social/friend_info_wnd.h"

#include "common/text.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/player/tools.h"
#include "game/stores/chat_sending.h"

FriendInfoWnd::FriendInfoWnd(std::string playerName, RDWndBase* list)
    : GameWindow("FriendInfoWnd", list), m_PlayerName(std::move(playerName))
{
    Build();
    ModifyWndProperty(this, WndPlaced | WndClosesByEsc | WndMovable, {list->GetSizeM().cx, 0});
    OnChildUp("CloseBtn", [this] { CloseM(); });
    if (auto* const portrait = Child<RDWndImage>("Avatar"))
        portrait->SetFitSize(true);
    for (const char* const shown : {"Name", "Sex", "Profession", "FamilyEdit", "TitleEdit", "IsOnlineEdit", "MapEdit",
                                    "TeamEdit", "MoodEdit", "RelationRateEdit"})
        EnableChild(shown, false);
    constexpr struct {
        const char* label;
        int text;
    } kLabels[] = {{"FamilyS", 204}, {"TitleS", 203}, {"IsOnlineS", 202}, {"MapS", 201}, {"TeamS", 200}};
    for (const auto& [label, text] : kLabels)
        if (RDWndBase* const shown = FindChildM(label)) {
            if (auto* const words = dynamic_cast<RDWndStatic*>(shown))
                words->SetText(LanguageText(text));
            else
                shown->SetTextM(LanguageText(text));
        }
    EndWith("ChatBtn", [](const std::string& name) { FriendDataMgr::Instance().ShowFriendChatWnd(name); });
    EndWith("PrivateChatBtn", [](const std::string& name) { ChatSending::StartPrivateChat(name); });
    FriendDataMgr::ReqForFriendDetail(m_PlayerName);
}

// Talk begins where this window was.
template <class Call>
void FriendInfoWnd::EndWith(const char* button, Call call)
{
    OnChildUp(button, [this, call] {
        const std::string name = m_PlayerName;
        if (name.empty())
            return;
        CloseM();
        call(name);
    });
}

void FriendInfoWnd::UpdateUI(const FriendDetailData& detail)
{
    constexpr int kUnknown = 197, kOnline = 198, kAway = 199, kInTeam = 475, kAlone = 476;
    m_PlayerName = detail.name;
    if (auto* const portrait = Child<RDWndImage>("Avatar"))
        portrait->SetImageID(Tools::GetTeamHeaderImageID(detail.avatar, detail.gender));
    SetChildText("Name", detail.name);
    SetChildText("Sex", Tools::GetPlayerGender(detail.gender));
    SetChildText("Profession", Tools::GetPlayerProfession(detail.profession));
    SetChildText("FamilyEdit", detail.family);
    SetChildText("TitleEdit", detail.title);
    SetChildText("IsOnlineEdit", LanguageText(detail.is_online == 1   ? kOnline
                                              : detail.is_online == 0 ? kAway
                                                                      : kUnknown));
    if (detail.map_name.empty())
        return;
    SetChildText("MapEdit", detail.map_name);
    SetChildText("TeamEdit", detail.is_in_team ? common::FillText(LanguageText(kInTeam), {detail.team_members})
                                               : LanguageText(kAlone));
}
