// CL: families and campaigns. Most members ask a server; the script's function is called with its answer.
#include "game/data/language_texts.h"
#include "game/data/prohibited_words.h"
#include "game/framework/modules.h"
#include "game/gui/controls/message_box.h"
#include "game/lua/lua_manager.h"
#include "game/lua/script_api.h"
#include "game/net/net_module.h"
#include "game/script/api/guid_argument.h"
#include "game/session/game_status.h"
#include "game/stores/campaign_data.h"
#include "game/stores/family_data.h"

#include <algorithm>

namespace {

using namespace protocol;
using enum LuaScriptCallbackTag;

FamilyDataMgr& Families()
{
    return FamilyDataMgr::Instance();
}

// The function gets the answer, whatever else came of the call.
void Await(LuaScriptCallbackTag answer, TextOrNil key, TextOrNil function)
{
    LuaManager::Instance().RegisterScript(answer, key, function);
}

template <class Message>
bool Send(const Message& message)
{
    Modules::Net()->Send(message);
    return true;
}

// ---- Information

struct Information {
    eFamilyInfoReqType type;
    LuaScriptCallbackTag answer;
};
constexpr Information kInformation[] = {
    {eFamilyInfoReq_Notice, FAMILY_NOTICE},        {eFamilyInfoReq_Message, FAMILY_MSG},
    {eFamilyInfoReq_Title, FAMILY_TITLE},          {eFamilyInfoReq_Member, FAMILY_MEMBER},
    {eFamilyInfoReq_Enemy, FAMILY_ENEMY},          {eFamilyInfoReq_Ally, FAMILY_ALLY},
    {eFamilyInfoReq_Apply, FAMILY_JOIN},           {eFamilyInfoReq_BasicInfo, FAMILY_INFO},
    {eFamilyInfoReq_FamilyList, FAMILY_APPLY},     {eFamilyInfoReq_MemberOL, FAMILY_ONLINE},
    {eFamilyInfoReq_Allmember, FAMILY_ALL_MEMBER},
};

bool FamilyInfoRequest(uint32_t type, TextOrNil key, TextOrNil function)
{
    const auto found = std::ranges::find(kInformation, type, &Information::type);
    if (found == std::end(kInformation))
        return false;
    Await(found->answer, key, function);
    FamilyInfoReqParamD page;
    if (type != eFamilyInfoReq_Notice)
        page = {.req_count = 100, .info = GameStatus::Instance().m_PlayerSelfName};
    Families().FamilyInfoReqSend(type, page);
    return true;
}

// A page of a list, and of members those with a title.
template <eFamilyInfoReqType Type, LuaScriptCallbackTag AnswerTag>
bool GetPage(uint32_t start, uint32_t count, TextOrNil key, TextOrNil function)
{
    Await(AnswerTag, key, function);
    Families().FamilyInfoReqSend(Type, {.start_index = start, .req_count = count});
    return true;
}
template <eFamilyInfoReqType Type, LuaScriptCallbackTag AnswerTag>
bool GetMembers(uint32_t start, uint32_t count, uint32_t title, TextOrNil key, TextOrNil function)
{
    Await(AnswerTag, key, function);
    Families().FamilyInfoReqSend(Type, {.start_index = start, .req_count = count, .title_id = title});
    return true;
}

std::string GetFamilyGUIDByName(TextOrNil name)
{
    if (Families().HasFamily() && Families().GetBasicInfo().name == name)
        return std::to_string(Families().GetBasicInfo().family_guid);
    const auto& list = Families().GetFamilyList().items;
    const auto found = std::ranges::find(list, std::string_view(name), &FAMILY_APPLY_INFO::name);
    return found == list.end() ? std::string() : std::to_string(found->guid);
}

const ClMembers s_information = {
    Member("FamilyInfoRequest", FamilyInfoRequest),
    Member("GetFamilyList", GetPage<eFamilyInfoReq_FamilyList, FAMILY_APPLY>),
    Member("GetApplyPlayerList", GetPage<eFamilyInfoReq_Apply, FAMILY_JOIN>),
    Member("GetFamilyAllMenberList", GetPage<eFamilyInfoReq_Allmember, FAMILY_ALL_MEMBER>),
    Member("GetFamilyMenberList", GetMembers<eFamilyInfoReq_Member, FAMILY_MEMBER>),
    Member("GetFamilyOnlineMenberList", GetMembers<eFamilyInfoReq_MemberOL, FAMILY_ONLINE>),
    Member("GetFamilyGUIDByName", GetFamilyGUIDByName),
};

// ---- Joining and leaving

bool FamilyQuitRequest(TextOrNil words, TextOrNil key, TextOrNil function)
{
    Send(FamilyLeaveOrLastMsgReq{ProhibitWordCfgMgr::Instance().ReplaceBanChatWord(words)});
    Await(FAMILY_LEAVE, key, function);
    return true;
}

bool FamilyDismiss(TextOrNil key, TextOrNil function)
{
    constexpr int kNotLeader = MultiLanguageManager::U8TEXT + 345;
    if (Families().GetSelfTitleID() != FamilyDataMgr::Leader)
        return MessageBox::Tell(MultiLanguageManager::Instance().GetText(kNotLeader)), false;
    Send(FamilyDestroyReq());
    Await(FAMILY_DISMISS, key, function);
    return true;
}

const ClMembers s_joining = {
    Member("FamilyJoinRequest", [](ScriptGuid family) { return Send(FamilyJoinReq{family}); }),
    Member("FamilyCancelJoinReq",
           [](ScriptGuid family, TextOrNil key, TextOrNil function) {
               Send(CancelFamilyJoinReq{family});
               Await(FAMILY_JOIN_CANCEL, key, function);
               return true;
           }),
    Member("FamilyJoinDenyOrAccept",
           [](int accepts, TextOrNil player) {
               return !player.empty() && Send(FamilyJoinAck{ScriptGuid::Read(player), u8(accepts)});
           }),
    Member("FamilyInvite", [](TextOrNil name) { return Send(FamilyInviteReq{std::string(name)}); }),
    Member("FamilyKick", [](ScriptGuid player) { return Send(FamilyExpellReq{player}); }),
    Member("FamilyQuitRequest", FamilyQuitRequest),
    Member("FamilyDismiss", FamilyDismiss),
};

// ---- What its managers do

const ClMembers s_managing = {
    Member("FamilyNoticeConfirm",
           [](TextOrNil notice, TextOrNil key, TextOrNil function) {
               Families().FamilyNoticeEditReq(std::string(notice));
               Await(FAMILY_NOTICE, key, function);
               return true;
           }),
    Member("FamilyEntitle",
           [](int title, ScriptGuid player) { return Families().FamilyTitleAwardReq(player, uint8_t(title)), true; }),
    Member("FamilyCreateTitle",
           [](TextOrNil name, TextOrNil key, TextOrNil function) {
               Await(FAMILY_CREATETITLE, key, function);
               return Families().FamilyTitleCreateReq(std::string(name));
           }),
    Member("FamilyEditTitle",
           [](int title, TextOrNil name, TextOrNil key, TextOrNil function) {
               Await(FAMILY_EDITTITLE, key, function);
               return Families().FamilyTitleEditReq(uint8_t(title), std::string(name));
           }),
    Member("FamilyDeleteTitle",
           [](int title, TextOrNil key, TextOrNil function) {
               Await(FAMILY_DELETETITLE, key, function);
               return Families().FamilyTitleDelReq(uint8_t(title)), true;
           }),
    Member("FamilyRepealTitle",
           [](ScriptGuid player, TextOrNil key, TextOrNil function) {
               Await(FAMILY_REPEALTITLE, key, function);
               return Families().FamilyTitleRepealReq(player), true;
           }),
    Member("SendFamilyAllianceReq",
           [](TextOrNil family) { Families().FamilyAddAllyOrEnemyReq(FamilyDataMgr::Ally, std::string(family)); }),
    Member("FamilyAddAlly",
           [](TextOrNil family, int accepts) { Send(FamilyAddAllyAck{std::string(family), u8(accepts)}); }),
    Member("FamilyOpenWarehouse", [] {}), // scripts have one of their own
};

// ---- Campaigns

const ClMembers s_campaigns = {
    Member("CampaignJoin", [](uint32_t campaign) { CampaignDataMgr::SendCampaignJoinNtf(campaign); }),
    Member("GetCampaignDetail",
           [](uint32_t campaign, TextOrNil key, TextOrNil function) {
               CampaignDataMgr::SendCampaignDetailReq(campaign);
               Await(CAMPAIGN_DETAIL, key, function);
           }),
};

} // namespace
