// What the player asks of families, and how he answers what they ask of him.
#include "common/text.h"
#include "game/data/language_texts.h"
#include "game/data/prohibited_words.h"
#include "game/framework/modules.h"
#include "game/gui/controls/input_box.h"
#include "game/gui/controls/message_box.h"
#include "game/lua/game_base_bridge.h"
#include "game/net/net_module.h"
#include "game/session/game_status.h"
#include "game/stores/chat_data.h"
#include "game/stores/family_data.h"
#include "game/stores/prompts.h"

#include "ClientCS.pb.h"

#include <algorithm>

using namespace protocol;

namespace {

constexpr int kLongestParting = 255;
constexpr uint32_t kBannedFamily = 100134, kBannedTitle = 100135, kNoFreeTitle = 100136, kAtWar = 100137;

FamilyDataMgr& Families()
{
    return FamilyDataMgr::Instance();
}

void ChatNotice(int text)
{
    ChatDataMgr::Instance().AddSystemInfo(LanguageText(text));
}

// Tells the player when it won't do.
bool IsGoodName(const std::string& name, int empty, uint32_t banned)
{
    constexpr std::string_view kWideBlank = "\u3000"; // as Chinese keyboards type it
    std::string_view rest = common::Trimmed(name);
    while (rest.starts_with(kWideBlank))
        rest = common::Trimmed(rest.substr(kWideBlank.size()));
    if (rest.empty())
        return ChatNotice(empty), false;
    if (ProhibitWordCfgMgr::Instance().IsBanAccountWordRegex(name))
        return Prompts::Show(banned), false;
    return true;
}

bool IsGoodFamilyName(const std::string& name)
{
    constexpr int kEmpty = 414;
    return IsGoodName(name, kEmpty, kBannedFamily);
}

bool IsGoodTitle(const std::string& name)
{
    constexpr int kEmpty = 413;
    return IsGoodName(name, kEmpty, kBannedTitle);
}

// ---- What is typed into boxes

using Box = InputBox;
const bool s_boxes =
    Box::FillRequest(
        eInputBoxType_AllyAdd,
        [](Box&, const std::string& text) { return Families().FamilyAddAllyOrEnemyReq(FamilyDataMgr::Ally, text); }) &&
    Box::FillRequest(
        eInputBoxType_EnemyAdd,
        [](Box&, const std::string& text) { return Families().FamilyAddAllyOrEnemyReq(FamilyDataMgr::Enemy, text); }) &&
    Box::FillRequest(eInputBoxType_MemberAdd,
                     [](Box&, const std::string& text) { return Families().FamilyInviteReqSend(text), true; }) &&
    Box::FillRequest(eInputBoxType_FamilyInputName,
                     [](Box&, const std::string& text) { return Families().FamilyCreateReq(text); }) &&
    Box::FillRequest(eInputBoxType_TitleCreate,
                     [](Box&, const std::string& text) { return Families().FamilyTitleCreateReq(text); }) &&
    Box::FillRequest(eInputBoxType_TitleEdit,
                     [](Box& box, const std::string& text) {
                         return Families().FamilyTitleEditReq(uint8_t(box.GetWndParam()), text);
                     }) &&
    Box::FillRequest(eInputBoxType_FamilyQuit,
                     [](Box&, const std::string& text) { return Families().FamilyQuitReqEx(text), true; }) &&
    // His last words to the family that sent him away. One that he has joined meanwhile would take them for his leave.
    Box::FillRequest(eInputBoxType_BeKick, [](Box&, const std::string& text) {
        return Families().HasFamily() || Families().FamilyQuitReqEx(text);
    });

// ---- Information

// Newer servers have a message of their own for each list of members.
template <class Message>
void SendMemberReq(const FamilyInfoReqParamD& page)
{
    Message request;
    request.set_start(page.start_index);
    request.set_count(page.req_count);
    if constexpr (requires { request.set_title(0); }) {
        request.set_title(page.title_id);
        request.set_info(page.info);
    }
    Modules::Net()->SendProtobufMsg(request);
}

} // namespace

void FamilyDataMgr::FamilyInfoReqSend(uint32_t types, const FamilyInfoReqParamD& page)
{
    constexpr uint64_t kOldServer = 3;
    if (GameStatus::Instance().m_ServerVersion > kOldServer) {
        if (types == eFamilyInfoReq_Allmember)
            return SendMemberReq<pb::ClientCS::GetFamilyAllMemberListReq>(page);
        if (types == eFamilyInfoReq_MemberOL)
            return SendMemberReq<pb::ClientCS::GetFamilyOnlineMemberListReq>(page);
        if (types == eFamilyInfoReq_Member)
            return SendMemberReq<pb::ClientCS::GetFamilyMemberListReq>(page);
    }
    Modules::Net()->Send(GetFamilyInfoReq{types, page.start_index, page.req_count, page.title_id, page.info});
}

// ---- Who joins

void FamilyDataMgr::FamilyApplierAcceptRefuseReq(uint64_t player, bool accepts)
{
    Modules::Net()->Send(FamilyJoinAck{player, accepts});
}

// Those that the player sees now, whoever applies before he answers.
void FamilyDataMgr::FamilyClearApplierListReq()
{
    constexpr int kReally = 397;
    if (m_FamilyApplierList.total_num == 0)
        return;
    MessageBox::Ask(LanguageText(kReally),
                    [this, appliers = m_FamilyApplierList.items] {
                        m_ReqApplierListDelay = true;
                        for (const APPLICANTS_INFO& one : appliers)
                            FamilyApplierAcceptRefuseReq(one.player_guid, false);
                        m_ReqApplierListDelay = false;
                        FamilyInfoReqSend(eFamilyInfoReq_Apply);
                    },
                    {});
}

void FamilyDataMgr::FamilyInviteReqSend(const std::string& player)
{
    constexpr int kNoFamily = 416, kNoRight = 415;
    if (!HasFamily())
        ChatNotice(kNoFamily);
    else if (!IsManager())
        ChatNotice(kNoRight);
    else
        Modules::Net()->Send(FamilyInviteReq{player});
}

void FamilyDataMgr::OnRecv_FamilyInviteNtf(uint64_t family, const std::string& name)
{
    constexpr int kInvites = 405;
    const auto answer = [family](bool accepts) {
        return [=] { Modules::Net()->Send(FamilyInviteAck{family, accepts}); };
    };
    MessageBox::Ask(name + LanguageText(kInvites), answer(true), answer(false));
}

// ---- Friends and foes

bool FamilyDataMgr::FamilyAddAllyOrEnemyReq(Relation relation, const std::string& family)
{
    if (!IsGoodFamilyName(family))
        return false;
    Modules::Net()->Send(FamilyAddAllyEnemyReq{relation, family});
    return true;
}

void FamilyDataMgr::FamilyDeleteAllyEnemyReq(const std::string& family)
{
    Modules::Net()->Send(protocol::FamilyDeleteAllyEnemyReq{GetFamilyGUIDByName(family)});
}

void FamilyDataMgr::OnRecv_FamilyAddAllyVerify(const std::string& family)
{
    constexpr int kAsks = 407;
    if (GameBaseBridge::FamilyAddAllyVerify(family)) // the scripts ask the player
        return;
    const auto answer = [family](bool accepts) {
        return [=] { Modules::Net()->Send(FamilyAddAllyAck{family, accepts}); };
    };
    MessageBox::Ask(family + LanguageText(kAsks), answer(true), answer(false));
}

void FamilyDataMgr::FamilyNoticeEditReq(const std::string& notice)
{
    protocol::FamilyNoticeEditReq request;
    request.notice = notice;
    request.notice_len = i32(notice.size());
    Modules::Net()->Send(request);
}

// ---- A new family

void FamilyDataMgr::OnRecv_FamilyCreateNtf()
{
    constexpr int kLongest = 20, kName = 406;
    InputBox::Open(eInputBoxType_FamilyInputName, kLongest, LanguageText(kName));
}

bool FamilyDataMgr::FamilyCreateReq(const std::string& name)
{
    if (!IsGoodFamilyName(name))
        return false;
    Modules::Net()->Send(FamilyNameInputAck{name});
    return true;
}

// ---- Titles

int FamilyDataMgr::GetAvailableTitleID(bool isEdit) const
{
    for (int title = isEdit ? int(None) : int(FirstFree); title < TitleCount; ++title)
        if (!m_FamilyTitles.contains(uint8_t(title)))
            return title;
    return -1;
}

// True also when there is no room for it: asking again wouldn't help.
bool FamilyDataMgr::FamilyTitleCreateReq(const std::string& name)
{
    if (!IsGoodTitle(name))
        return false;
    const int title = GetAvailableTitleID(false);
    if (title == -1)
        Prompts::Show(kNoFreeTitle);
    else
        Modules::Net()->Send(FamilyTitleModifyReq{u8(title), name});
    return true;
}

bool FamilyDataMgr::FamilyTitleEditReq(uint8_t title, const std::string& name)
{
    if (!IsGoodTitle(name))
        return false;
    Modules::Net()->Send(FamilyTitleModifyReq{title, name});
    return true;
}

void FamilyDataMgr::FamilyTitleDelReq(uint8_t title)
{
    Modules::Net()->Send(FamilyTitleModifyReq{title, ""});
}

void FamilyDataMgr::FamilyTitleAwardReq(uint64_t player, uint8_t title)
{
    Modules::Net()->Send(protocol::FamilyTitleAwardReq{player, title});
}

// ---- Who goes

void FamilyDataMgr::FamilyMemberDelReq(uint64_t player)
{
    Modules::Net()->Send(FamilyExpellReq{player});
}

void FamilyDataMgr::FamilyQuitReq()
{
    constexpr int kReally = 412;
    MessageBox::Ask(LanguageText(kReally),
                    [] { InputBox::Open(eInputBoxType_FamilyQuit, kLongestParting, "临别赠言:"); }, {});
}

bool FamilyDataMgr::FamilyQuitReqEx(const std::string& words)
{
    constexpr int kBanned = 411;
    if (ProhibitWordCfgMgr::Instance().IsBanChatWord(words))
        return ChatNotice(kBanned), false;
    Modules::Net()->Send(FamilyLeaveOrLastMsgReq{words});
    CloseFamilyPanel();
    return true;
}

void FamilyDataMgr::FamilyDismissReq()
{
    constexpr int kNotLeader = 410, kNotAlone = 409, kReally = 408;
    if (GetSelfTitleID() != Leader)
        return MessageBox::Tell(LanguageText(kNotLeader));
    if (m_FamilyBasicInfo.members_num >= 2)
        return MessageBox::Tell(LanguageText(kNotAlone));
    if (IsFamilyWarRunning() || IsAnyCastleWarRunning())
        return Prompts::Show(kAtWar);
    MessageBox::Ask(LanguageText(kReally),
                    [] {
                        Modules::Net()->Send(FamilyDestroyReq());
                        CloseFamilyPanel();
                    },
                    {});
}
