#include "game/handlers/family_handlers.h"

#include "game/base/debug.h"
#include "game/data/language_texts.h"
#include "game/data/prohibited_words.h"
#include "game/handlers/shortcuts.h"
#include "game/protocol/family_messages.h"
#include "game/protocol/field_meanings.h"
#include "game/protocol/handlers.h"
#include "game/protocol/tunnel.h"
#include "game/roles/role_data_manager.h"
#include "game/stores/chat_data.h"
#include "game/stores/family_data.h"
#include "game/util/guid_utility.h"

#include "ClientCS.pb.h"

namespace {

using namespace protocol;

FamilyDataMgr& Families()
{
    return FamilyDataMgr::Instance();
}

void OnRecv_FamilyNoticeAck(FamilyNoticeAck& ack)
{
    const std::string notice = BlockText(ack.notice);
    CDebug::Log("OnRecv_FamilyNoticeAck = {0}", notice);
    Families().UpdateNotice(ProhibitWordCfgMgr::Instance().ReplaceBanChatWord(notice));
}

// A line of news in the family's channel, from nobody.
void TellFamily(const std::string& text)
{
    ChatDataMgr::Instance().AddChatRecord({.channel = E_CHAT_GUILD, .type = ECHATTYPE_NONE, .sender = {}, .text = text},
                                          true);
}

void OnRecv_RunningFamilyWarNtf(RunningFamilyWarNtf& ntf)
{
    constexpr int kWars = 417, kCount = 418;
    CDebug::Log("收到RunningFamilyWarNtf: 数量{0}", ntf.families.size());
    Families().OnRecv_FamilyWarNtf(ntf);
    if (ntf.families.empty())
        return;
    const MultiLanguageManager& texts = MultiLanguageManager::Instance();
    TellFamily(texts.GetText(kWars) + std::to_string(ntf.families.size()) + texts.GetText(kCount));
    for (const FAMILY_WAR_INFO& enemy : ntf.families)
        TellFamily(enemy.name);
}

void OnRecv_CastleNtf(CastleNtf& ntf)
{
    CDebug::Log("收到CastleNtf: 数量{0}", ntf.castles.size());
    Families().OnRecv_CastleWarNtf(ntf);
}

void LoseFamily(Player& self)
{
    using enum LuaScriptCallbackTag;
    const bool wasLeader = Families().GetSelfTitleID() == FamilyDataMgr::Leader;
    LuaManager::Instance().Call(wasLeader ? FAMILY_DISMISS : FAMILY_LEAVE);
    Families().ClearFamilyData();
    self.m_RoleProperty.family_title.clear();
    TellScripts(LUA_EVENT_ONLEAVEFAMILY);
}

void OnRecv_PlayerFamilyChangeNtf(PlayerFamilyChangeNtf& ntf)
{
    Player* const player =
        GUIDUtility::IS_PLAYER_GUID(ntf.player_guid) ? Roles().GetPlayerByGuid(ntf.player_guid) : nullptr;
    if (!player)
        return;
    player->m_RoleProperty.family_name = ntf.family_name;
    player->SetCastleName(ntf.castle_name);
    if (!player->IsPlayerSelf())
        return;
    TellScripts(ntf.castle_name.empty() ? LUA_EVENT_ONLOSECASTLE : LUA_EVENT_ONACHIEVECASTLE);
    if (ntf.family_name.empty())
        return LoseFamily(*player);
    TellScripts(LUA_EVENT_ONJOINFAMILY);
    if (!Families().HasFamily()) {
        Families().ClearFamilyData();
        Families().InitFamilyData();
    }
}

const bool s_self = FamilyDataMgr::SetSelfFamilyName.Fill([](const std::string& name) {
    if (Player* const self = Roles().GetPlayerSelf())
        self->m_RoleProperty.family_name = name;
}) && FamilyDataMgr::SetSelfFamilyTitle.Fill([](const std::string& title) {
    if (Player* const self = Roles().GetPlayerSelf())
        self->m_RoleProperty.family_title = title;
});

const bool s_allies =
    RoleDataManager::IsFamilyWarAlly.Fill([](const std::string& family) { return Families().IsFamilyWarAlly(family); });

// Messages that the families' data takes as they are.
template <class Message, class Parameter>
void Pass(void (FamilyDataMgr::*take)(Parameter))
{
    Handlers::On<Message>([take](Message& message) { (Families().*take)(message); });
}

} // namespace

void HandleFamilyMessages()
{
    using Data = FamilyDataMgr;
    Pass<FamilyBaseInfoAck>(&Data::OnRecv_FamilyBaseInfoAck);
    Pass<FamilyTitlesAck>(&Data::OnRecv_FamilyTitlesAck);
    Pass<FamilyMembersAck>(&Data::OnRecv_FamilyMemberAck);
    Pass<FamilyAllyAck>(&Data::OnRecv_FamilyAllyAck);
    Pass<FamilyEnemyAck>(&Data::OnRecv_FamilyEnemyAck);
    Pass<FamilyJoinListAck>(&Data::OnRecv_FamilyApplierAck);
    Pass<FamilyListNtfAck>(&Data::OnRecv_FamilyListNtfAck);
    Pass<CancelFamilyJoinAck>(&Data::OnRecv_CancelFamilyJoinAck);
    Pass<FamilyLeaveNtf>(&Data::OnRecv_FamilyLeaveNtf);
    Pass<FamilyAllyTableNtf>(&Data::OnRecv_FamilyAllyTableNtf);
    Handlers::On<FamilyNoticeAck>(OnRecv_FamilyNoticeAck);
    Handlers::On<FamilyMsgAck>([](FamilyMsgAck& ack) { Families().InitMessage(BlockText(ack.sysmsgs)); });
    Handlers::On<FamilyInfoNtf>([](FamilyInfoNtf& ntf) { Families().OnRecv_FamilyInfoChgNtf(ntf.type); });
    Handlers::On<FamilyInviteVerify>(
        [](FamilyInviteVerify& invitation) { Families().OnRecv_FamilyInviteNtf(invitation.guid, invitation.name); });
    Handlers::On<FamilyAddAllyVerify>(
        [](FamilyAddAllyVerify& request) { Families().OnRecv_FamilyAddAllyVerify(request.family_name); });
    Handlers::On<FamilyNameInputReq>([](FamilyNameInputReq&) { Families().OnRecv_FamilyCreateNtf(); });
    Handlers::On<RunningFamilyWarNtf>(OnRecv_RunningFamilyWarNtf);
    Handlers::On<CastleNtf>(OnRecv_CastleNtf);
    Handlers::On<StartFamilyWarBrd>(
        [](StartFamilyWarBrd& war) { CDebug::Log("{0} 向 {1} 宣战", war.attack, war.defence); });
    Handlers::On<PlayerFamilyChangeNtf>(OnRecv_PlayerFamilyChangeNtf);
    Tunnel::On<pb::ClientCS::GetFamilyMemberListAck>(
        [](const pb::ClientCS::GetFamilyMemberListAck& ack) { Families().OnRecv_GetFamilyMemberListAck(ack); });
}
