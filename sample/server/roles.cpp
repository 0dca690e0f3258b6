// The roles of an account, and their way into the world and out of it.
#include "game/protocol/error_codes.h"
#include "game/protocol/game_codes.h"
#include "game/protocol/login_messages.h"
#include "game/protocol/session_messages.h"
#include "sample/server/accounts.h"
#include "sample/server/feature.h"
#include "sample/server/players.h"

#include "ClientDB.pb.h"
#include "ClientGS.pb.h"

#include <algorithm>

namespace sample {
namespace {

using namespace protocol;

// Null when the account has no such role.
ROLE_BRIEF_INFO* FindRole(Client& client, u64 guid)
{
    for (ROLE_BRIEF_INFO& role : client.OfAccount<SampleAccount>().roles)
        if (role.guid == guid)
            return &role;
    return nullptr;
}

void OnList(Client& client, const GetRoleListReq&)
{
    const SampleAccount& account = client.OfAccount<SampleAccount>();
    GetRoleListAck ack;
    ack.rolelist = account.roles;
    ack.last_role = account.last_role;
    client.Send(ack);
}

// The same with the time of deletion, for lists of those that can come back.
void OnDetailedList(Client& client, const pb::ClientDB::GetRoleListReq& request)
{
    const SampleAccount& account = client.OfAccount<SampleAccount>();
    pb::ClientDB::GetRoleListAck ack;
    ack.set_client_use(request.client_use());
    ack.set_last_role(account.last_role);
    for (const ROLE_BRIEF_INFO& role : account.roles) {
        pb::ClientDB::ROLE_BRIEF_INFO& info = *ack.add_roles();
        info.set_guid(role.guid);
        info.set_name(role.name);
        info.set_level(role.level);
        info.set_status(role.status);
        info.set_job(role.job);
        info.set_gender(role.gender);
    }
    client.Send(ack);
}

void OnCreate(Client& client, const CreateRoleReq& create)
{
    CreateRoleAck ack;
    client.Server().Kept().ForEach<SampleAccount>([&](const std::string&, const SampleAccount& account) {
        for (const ROLE_BRIEF_INFO& other : account.roles)
            if (other.name == create.createrole.name)
                SetFault(ack, ERR_ROLENAMEEXIST);
    });
    if (client.OfAccount<SampleAccount>().roles.size() >= Accounts::kMostRoles)
        SetFault(ack, ERR_CREATEMAXROLE);
    const auto& [job, gender] = std::tie(create.createrole.job, create.createrole.gender);
    if (!Players::IsName(create.createrole.name) || job == job_nullptr || job >= job_max || gender == gender_null ||
        gender > gender_female)
        SetFault(ack, ERR_ILLEGALITY);
    ack.newrole = create.createrole;
    if (!ack.errcode) {
        ack.newrole.guid = 0;
        ack.newrole.level = 1;
        ack.newrole = Accounts::AddRole(client.Server().Kept(), client.session->account, ack.newrole);
        client.OfAccount<SampleAccount>().last_role = ack.newrole.guid; // the one that he sees next
    }
    client.Send(ack);
}

void OnDelete(Client& client, const DeleteRoleReq& remove)
{
    DeleteRoleAck ack;
    ack.guid = remove.guid;
    if (ROLE_BRIEF_INFO* const role = FindRole(client, remove.guid))
        role->status = 2;
    else
        SetFault(ack, ERR_NOROLEINLIST);
    client.Send(ack);
}

void OnRecover(Client& client, const RecoverRoleReq& recover)
{
    RecoverRoleAck ack;
    if (ROLE_BRIEF_INFO* const role = FindRole(client, recover.guid)) {
        role->status = 0;
        ack.recoverrole = *role;
    } else {
        SetFault(ack, ERR_NOROLEINLIST);
    }
    client.Send(ack);
}

void OnEnter(Client& client, const EnterGSReqEx& enter)
{
    EnterGSAck ack;
    ack.roleguid = enter.roleguid;
    const ROLE_BRIEF_INFO* const role = FindRole(client, enter.roleguid);
    if (!role || role->status == 2)
        SetFault(ack, ERR_NOROLEINLIST);
    client.Send(ack);
    if (ack.errcode)
        return;
    client.OfAccount<SampleAccount>().last_role = enter.roleguid;
    client.LeaveWorld(); // with the role that he may have there
    client.EnterWorld(enter.roleguid);
}

// A client that lost its line hears anew what it may have missed.
void OnRefresh(Client& client, const ReloginRefreshReq&)
{
    client.EnterWorld(client.session->role);
}

void OnExit(Client& client, const ExitGSReq& exit)
{
    client.LeaveWorld();
    client.session->role = 0;
    ExitGSAck ack;
    ack.exittype = exit.exittype;
    client.Send(ack);
}

// Who these are, for lists of teams and the like.
void OnBatchInfo(Client& client, const pb::ClientGS::BatchRoleInfoReq& request)
{
    pb::ClientGS::BatchRoleInfoAck reply;
    reply.set_tag(request.tag());
    reply.set_param(request.param());
    for (const u64 guid : request.guid_list())
        if (Players::Known(client.Server(), guid))
            Players::Describe(client.Server(), guid, *reply.add_role_list());
    client.Send(reply);
}

const Enter s_roles{{
    .loggedIn = {On(OnList), On(OnDetailedList), On(OnCreate), On(OnDelete), On(OnRecover), On(OnEnter),
                 On(OnBatchInfo)},
    .inWorld = {On(OnExit), On(OnRefresh)},
}};

} // namespace
} // namespace sample
