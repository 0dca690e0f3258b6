#include "game/stores/family_data.h"

#include "game/data/language_texts.h"
#include "game/gui/controls/input_box.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/lua/game_base_bridge.h"
#include "game/lua/lua_manager.h"
#include "game/stores/chat_data.h"

#include "engine/core/random.h"

#include "ClientCS.pb.h"

#include <algorithm>
#include <utility>

namespace {

using namespace protocol;

constexpr const char *kMainWindow = "FamilyWnd", *kListWindow = "FamilyListWnd";

bool IsOpen(const char* window)
{
    return GUIFormManager::Instance().GetByName(window) != nullptr;
}

template <class... Values>
void Answer(LuaScriptCallbackTag tag, const Values&... values)
{
    LuaManager::Instance().Call(tag, values...);
}

// What scripts get of a list: a table with a row for each.
template <class List, class Row>
LuaTable TableOf(const List& list, Row row)
{
    LuaTable table = LuaTable::New();
    int key = 0;
    for (const auto& one : list)
        table.Set(++key, row(one));
    return table;
}

// The same for a member, whichever message brought him.
LuaTable MemberRow(const MEMBER_INFO& member)
{
    return LuaTable::Of(std::to_string(member.player_guid), member.player_name, member.level, member.job,
                        std::to_string(member.family_guid), member.title_id, member.kills, member.join_time,
                        member.login_time, member.is_online, member.cur_ctrb, member.totle_ctrb);
}

void AnswerMembers(int32_t first, int32_t count, int32_t total, const LuaTable& members)
{
    using enum LuaScriptCallbackTag;
    for (const LuaScriptCallbackTag tag : {FAMILY_ONLINE, FAMILY_MEMBER, FAMILY_ALL_MEMBER})
        Answer(tag, first, count, total, members);
}

} // namespace

template class Singleton<FamilyDataMgr>;

void FamilyDataMgr::Changed(FamilyPart part)
{
    FamilyView::TellAll([part](FamilyView& view) { view.OnFamilyChanged(part); });
}

// ---- What there is

std::string FamilyDataMgr::GetSelfTitleName() const
{
    return HasFamily() ? GetTitleNameByTitleID(GetSelfTitleID()) : std::string();
}

std::string FamilyDataMgr::GetTitleNameByTitleID(uint32_t title) const
{
    const auto found = title < 256 ? m_FamilyTitles.find(uint8_t(title)) : m_FamilyTitles.end();
    return found == m_FamilyTitles.end() ? std::string() : found->second;
}

const MEMBER_INFO* FamilyDataMgr::GetMemberInfoByName(std::string_view name) const
{
    const auto found = std::ranges::find(m_FamilyMembers, name, &MEMBER_INFO::player_name);
    return found == m_FamilyMembers.end() ? nullptr : &*found;
}

uint64_t FamilyDataMgr::GetFamilyGUIDByName(const std::string& name) const
{
    for (const FamilyRelations* const relations : {&m_FamilyAllys, &m_FamilyEnemies})
        if (const uint64_t* const family = relations->Find(name))
            return *family;
    return 0;
}

// ---- Life

void FamilyDataMgr::InitFamilyData()
{
    FamilyInfoReqSend(eFamilyInfoReq_Notice | eFamilyInfoReq_Message | eFamilyInfoReq_Title | eFamilyInfoReq_Enemy |
                      eFamilyInfoReq_Ally | eFamilyInfoReq_BasicInfo);
}

void FamilyDataMgr::ClearFamilyData()
{
    m_FamilyBasicInfo = {};
    m_FamilyApplierList = {};
    m_TotalMemberNum = 0;
    m_Notice.clear();
    m_FamilyMessage.clear();
    m_FamilyTitles.clear();
    m_FamilyMembers.clear();
    m_FamilyAllys.Clear();
    m_FamilyEnemies.Clear();
}

void FamilyDataMgr::InitMessage(std::string text)
{
    m_FamilyMessage = std::move(text);
    Changed(FamilyPart::Message);
    Answer(LuaScriptCallbackTag::FAMILY_MSG, m_FamilyMessage);
}

void FamilyDataMgr::AddMessage(std::string_view text)
{
    m_FamilyMessage += text;
    m_FamilyMessage += '\n';
    Changed(FamilyPart::Message);
}

void FamilyDataMgr::UpdateNotice(std::string text)
{
    m_Notice = std::move(text);
    Changed(FamilyPart::Notice);
    Answer(LuaScriptCallbackTag::FAMILY_NOTICE, m_Notice);
}

bool FamilyDataMgr::CheckHasFamily(bool showFamilyList)
{
    if (!HasFamily() && showFamilyList) {
        GUIFormManager::Instance().ToggleByName(kListWindow);
        if (IsOpen(kListWindow))
            FamilyInfoReqSend(eFamilyInfoReq_FamilyList, {.req_count = FAMILY_APPLIER_PAGE_SIZE});
    }
    return HasFamily();
}

void FamilyDataMgr::OpenFamilyWindow()
{
    if (Instance().CheckHasFamily(true))
        GUIFormManager::Instance().ToggleByName(kMainWindow);
}

void FamilyDataMgr::CloseFamilyPanel()
{
    GUIFormManager::Instance().CloseByName(kMainWindow);
}

// ---- What the servers say

void FamilyDataMgr::OnRecv_FamilyBaseInfoAck(const FamilyBaseInfoAck& ack)
{
    m_FamilyBasicInfo = {ack.family_guid, ack.name, ack.members_num, ack.create_time, ack.self_title_id};
    Changed(FamilyPart::BasicInfo);
    Answer(LuaScriptCallbackTag::FAMILY_INFO, ack.create_time, ack.family_guid, ack.members_num, ack.name,
           ack.self_title_id);
}

void FamilyDataMgr::OnRecv_FamilyTitlesAck(const FamilyTitlesAck& ack)
{
    using Tag = LuaScriptCallbackTag;
    m_FamilyTitles.clear();
    for (const FAMILY_TITLE& title : ack.titles)
        m_FamilyTitles[title.id] = title.title;
    SetSelfFamilyTitle(GetSelfTitleName());
    Changed(FamilyPart::Titles);
    const LuaTable titles =
        TableOf(ack.titles, [](const FAMILY_TITLE& title) { return LuaTable::Of(title.id, title.title); });
    for (const Tag tag : {Tag::FAMILY_TITLE, Tag::FAMILY_CREATETITLE, Tag::FAMILY_EDITTITLE, Tag::FAMILY_DELETETITLE})
        Answer(tag, titles);
}

// Some servers don't say how many there are when they were asked for a name.
void FamilyDataMgr::SetTotalMemberNum(int32_t total, int32_t shown)
{
    constexpr int kTooMany = 398;
    m_TotalMemberNum = total != 0 ? total : shown;
    if (total == 0 && shown >= int32_t(FAMILY_MEMBER_PAGE_SIZE))
        MessageBox::Tell(LanguageText(kTooMany));
}

void FamilyDataMgr::OnRecv_FamilyMemberAck(const FamilyMembersAck& ack)
{
    m_FamilyMembers = ack.members;
    const int32_t count = int32_t(ack.members.size());
    SetTotalMemberNum(ack.total_num, count);
    Changed(FamilyPart::Members);
    AnswerMembers(ack.first_index, count, ack.total_num, TableOf(ack.members, MemberRow));
}

// The same from newer servers, which also know when somebody left.
void FamilyDataMgr::OnRecv_GetFamilyMemberListAck(const pb::ClientCS::GetFamilyMemberListAck& ack)
{
    m_FamilyMembers.clear();
    LuaTable members = LuaTable::New();
    for (const pb::ClientCS::FAMILY_MEMBER_INFO& member : ack.member_list()) {
        const MEMBER_INFO& info = m_FamilyMembers.emplace_back(MEMBER_INFO{.player_guid = member.guid(),
                                                                           .player_name = member.name(),
                                                                           .level = member.level(),
                                                                           .job = u8(member.job()),
                                                                           .family_guid = member.family_guid(),
                                                                           .title_id = u8(member.title_id()),
                                                                           .cur_ctrb = member.cur_ctrb(),
                                                                           .totle_ctrb = member.totle_ctrb(),
                                                                           .kills = member.kills(),
                                                                           .join_time = member.join_time(),
                                                                           .login_time = member.login_time(),
                                                                           .is_online = member.is_online()});
        LuaTable row = MemberRow(info);
        row.Set(13, member.logout_time());
        members.Set(int(m_FamilyMembers.size()), row);
    }
    const int32_t count = int32_t(m_FamilyMembers.size());
    SetTotalMemberNum(int32_t(ack.total()), count);
    Changed(FamilyPart::Members);
    AnswerMembers(int32_t(ack.start()), count, int32_t(ack.total()), members);
}

// Nobody is friend and foe at once: the newer word counts.
void FamilyDataMgr::SetRelations(const std::vector<FAMILY_INFO>& families, FamilyRelations& own, FamilyRelations& other)
{
    own.Clear();
    for (const FAMILY_INFO& family : families) {
        own.Put(family.name, family.guid);
        other.Erase(family.name);
    }
    Changed(FamilyPart::Relations);
}

void FamilyDataMgr::OnRecv_FamilyAllyAck(const FamilyAllyAck& ack)
{
    SetRelations(ack.ally, m_FamilyAllys, m_FamilyEnemies);
    Answer(LuaScriptCallbackTag::FAMILY_ALLY, ack.total_num, ack.first_index, int32_t(ack.ally.size()),
           TableOf(ack.ally,
                   [](const FAMILY_INFO& family) { return LuaTable::Of(std::to_string(family.guid), family.name); }));
}

void FamilyDataMgr::OnRecv_FamilyEnemyAck(const FamilyEnemyAck& ack)
{
    SetRelations(ack.enemy, m_FamilyEnemies, m_FamilyAllys);
    Answer(LuaScriptCallbackTag::FAMILY_ENEMY, ack.total_num, ack.first_index, int32_t(ack.enemy.size()),
           TableOf(ack.enemy,
                   [](const FAMILY_INFO& family) { return LuaTable::Of(std::to_string(family.guid), family.name); }));
}

void FamilyDataMgr::OnRecv_FamilyApplierAck(FamilyJoinListAck& ack)
{
    const LuaTable appliers = TableOf(ack.info, [](const APPLICANTS_INFO& one) {
        return LuaTable::Of(std::to_string(one.player_guid), one.player_name, one.level, one.job);
    });
    m_FamilyApplierList = {ack.total_num, ack.first_index, std::move(ack.info)};
    Changed(FamilyPart::Appliers);
    Answer(LuaScriptCallbackTag::FAMILY_JOIN, ack.total_num, ack.first_index, int(m_FamilyApplierList.items.size()),
           appliers);
}

// No family stands at the top for good, so each page is shuffled.
void FamilyDataMgr::OnRecv_FamilyListNtfAck(FamilyListNtfAck& ack)
{
    const bool isEmpty = ack.familys.empty();
    if (isEmpty && ack.total_num > 0 && ack.first_index == 0) // there is a list
        return FamilyInfoReqSend(eFamilyInfoReq_FamilyList, {.req_count = FAMILY_APPLIER_PAGE_SIZE});
    std::ranges::shuffle(ack.familys, engine::Random::Source());
    const LuaTable families = TableOf(ack.familys, [](const FAMILY_APPLY_INFO& family) {
        return LuaTable::Of(family.name, family.leader_name, family.members_num, family.is_applied,
                            std::to_string(family.guid));
    });
    const int count = int(ack.familys.size());
    if (!isEmpty)
        m_FamilyList = {ack.total_num, ack.first_index, std::move(ack.familys)};
    if (!IsOpen(kListWindow) && GameBaseBridge::MobileIsShowFamilyList())
        GUIFormManager::Instance().ShowByName(kListWindow);
    Changed(FamilyPart::List);
    Answer(LuaScriptCallbackTag::FAMILY_APPLY, ack.total_num, ack.first_index, count, families);
}

void FamilyDataMgr::OnRecv_CancelFamilyJoinAck(const CancelFamilyJoinAck& ack)
{
    Answer(LuaScriptCallbackTag::FAMILY_JOIN_CANCEL, ack.guid, ack.errcode);
}

// Friends and foes count for names and fights, the rest only for who looks at it.
void FamilyDataMgr::OnRecv_FamilyInfoChgNtf(uint32_t changes)
{
    if (changes & eFamilyInfoChg_Enemy)
        FamilyInfoReqSend(eFamilyInfoReq_Enemy);
    if (changes & eFamilyInfoChg_Ally)
        FamilyInfoReqSend(eFamilyInfoReq_Ally);
    if (!IsOpen(kMainWindow))
        return;
    if (changes & eFamilyInfoChg_Notice)
        FamilyInfoReqSend(eFamilyInfoReq_Notice);
    if (changes & eFamilyInfoChg_Title)
        FamilyInfoReqSend(eFamilyInfoReq_Title);
    if (changes & eFamilyInfoChg_Member)
        Changed(FamilyPart::MemberNews);
    if (changes & eFamilyInfoChg_Apply && !m_ReqApplierListDelay)
        FamilyInfoReqSend(eFamilyInfoReq_Apply);
}

void FamilyDataMgr::OnRecv_FamilyLeaveNtf(const FamilyLeaveNtf& ntf)
{
    constexpr int kLongest = 255, kParting = 404, kLeft = 401, kBecauseOf = 402, kEnd = 403;
    ClearFamilyData();
    SetSelfFamilyName("");
    CloseFamilyPanel();
    if (ntf.kicker_name.empty() || !LuaManager::Instance().GetLuaGlobal("ShowPartingWordsInputBox", true))
        return;
    InputBox::Open(eInputBoxType_BeKick, kLongest, LanguageText(kParting))
        .SetInputBoxText(LanguageText(kLeft) + ntf.family_name + LanguageText(kBecauseOf) + ntf.kicker_name +
                         LanguageText(kEnd));
}

void FamilyDataMgr::OnRecv_FamilyWarNtf(const RunningFamilyWarNtf& ntf)
{
    SetFamilyWars(ntf.families);
    if (IsFamilyWarRunning())
        FamilyInfoReqSend(eFamilyInfoReq_Enemy);
}
