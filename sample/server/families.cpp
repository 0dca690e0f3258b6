// Families: who belongs to which, who wants to, who leads it, and who its friends are. Two families may fight, and any
// may attack the bridge's castle, which the last winner holds.
#include "sample/server/families.h"

#include "sample/server/feature.h"
#include "sample/server/players.h"
#include "sample/server/quests.h"
#include "sample/server/town.h"
#include "sample/server/world_time.h"

#include "game/protocol/chat_messages.h"
#include "game/protocol/dialog_messages.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/global_messages.h"
#include "game/protocol/notice_messages.h"

#include <fmt/format.h>

#include <algorithm>

#include "game/protocol/family_messages.h"
#include "game/protocol/tables.h" // behind all others

namespace protocol {
// clang-format off

RECORD(SampleCastle, (u64,owner)) // a family
// Without members it is no more.
RECORD(SampleFamily, (u64,guid)(str<48>,name)(u32,create_time)(str<4096>,notice)(str<4096>,news)
      (u16,titles_num)(FAMILY_TITLE,titles,titles_num)(u16,members_num)(MEMBER_INFO,members,members_num)
      (u16,appliers_num)(APPLICANTS_INFO,appliers,appliers_num)(u16,allies_num)(u64,allies,allies_num)
      (u16,enemies_num)(u64,enemies,enemies_num))

// clang-format on
} // namespace protocol

namespace sample {
namespace {

using namespace protocol;

enum Title : u8 { None, Leader, Deputy, Member };
// Bits, for requests and for news alike.
enum Part : u32 {
    Notice = 1,
    Message = 2,
    Titles = 4,
    Members = 8,
    Enemies = 16,
    Allies = 32,
    Appliers = 64,
    Basics = 128,
    List = 256,
    Online = 512,
    AllMembers = 2048
};

constexpr int kWarLasts = 120'000; // milliseconds

struct Wars {
    struct War {
        u64 attacker, defender;
        int64_t endsAt;
    };
    std::vector<War> feuds;
    std::vector<u64> besiegers; // of the castle
    int64_t siegeEndsAt = 0;    // 0: there is none
};

struct Visit {
    int64_t tellsAt = 0;     // the others of his family
    u64 role = 0;            // whose visit it is, also when his line was cut meanwhile
    u64 invitedBy = 0;       // a family
    u64 inviter = 0;         // who asked for it
    u64 expelledFrom = 0;    // which still hears his parting words
    std::string allyRequest; // the family that asked last
};

u64& CastleOwner(GameServer& server)
{
    return server.Kept().Of<SampleCastle>("苇桥").owner;
}

// ---- Families

// The first one that fits.
template <class Test>
SampleFamily* FindFamily(GameServer& server, Test test)
{
    SampleFamily* found = nullptr;
    server.Kept().ForEach<SampleFamily>([&](const std::string&, SampleFamily& family) {
        if (!found && !family.members.empty() && test(family))
            found = &family;
    });
    return found;
}

SampleFamily* FamilyNamed(GameServer& server, const std::string& name)
{
    return FindFamily(server, [&](const SampleFamily& family) { return family.name == name; });
}

SampleFamily* FamilyWith(GameServer& server, u64 guid)
{
    return FindFamily(server, [&](const SampleFamily& family) { return family.guid == guid; });
}

MEMBER_INFO* Find(SampleFamily& family, u64 role)
{
    const auto found = std::ranges::find(family.members, role, &MEMBER_INFO::player_guid);
    return found == family.members.end() ? nullptr : &*found;
}

SampleFamily* FamilyOf(GameServer& server, u64 role)
{
    return FindFamily(server, [&](SampleFamily& family) { return Find(family, role) != nullptr; });
}

SampleFamily* FamilyOf(Client& client)
{
    return FamilyOf(client.Server(), client.session->role);
}

MEMBER_INFO& LeaderOf(SampleFamily& family)
{
    const auto leader = std::ranges::find(family.members, Leader, &MEMBER_INFO::title_id);
    return leader == family.members.end() ? family.members.front() : *leader;
}

// Of members and appliers: they go on growing.
template <class Item>
void BringLevels(GameServer& server, std::vector<Item>& items)
{
    for (Item& item : items)
        if (const ROLE_BRIEF_INFO* const role = Players::Known(server, item.player_guid))
            item.level = u32(role->level);
}

// The client's family, when he may do what those with such a title do. Tells him otherwise.
SampleFamily* Managed(Client& client, Title atLeast = Deputy)
{
    SampleFamily* const family = FamilyOf(client);
    const MEMBER_INFO* const member = family ? Find(*family, client.session->role) : nullptr;
    if (member && member->title_id != None && member->title_id <= atLeast)
        return family;
    client.Refuse(family ? ERR_FAMILY_NO_ENOUGH_TITLE : ERR_FAMILY_NO_FAMILY);
    return nullptr;
}

// ---- What clients are told

void ShowFamily(Client& client)
{
    const SampleFamily* const family = FamilyOf(client);
    PlayerFamilyChangeNtf ntf;
    ntf.player_guid = client.session->role;
    ntf.family_name = family ? family->name : "";
    if (!family)
        client.Get<Visitor>().look.family_title.clear();
    if (family && family->guid == CastleOwner(client.Server()))
        ntf.castle_name = "苇桥";
    client.Get<Visitor>().look.family_name = ntf.family_name;
    client.Get<Visitor>().look.castle_name = ntf.castle_name;
    client.Server().SendAll(ntf);
}

template <class Call>
void ForMembers(GameServer& server, const SampleFamily& family, Call call)
{
    for (const MEMBER_INFO& member : family.members)
        if (Client* const client = Players::Find(server, member.player_guid))
            call(*client);
}

void Changed(GameServer& server, const SampleFamily& family, u32 parts)
{
    ForMembers(server, family, [&](Client& client) { client.Send(FamilyInfoNtf{parts}); });
}

void AddNews(GameServer& server, SampleFamily& family, const std::string& line)
{
    constexpr size_t kMost = 3000;
    family.news += line + "\n";
    while (family.news.size() > kMost)
        family.news.erase(0, family.news.find('\n') + 1);
    RelationChatNtf ntf;
    ntf.type = 3;
    ntf.chat_message.message = line;
    ForMembers(server, family, [&](Client& client) { client.Send(ntf); });
}

void SendBasics(Client& client)
{
    SampleFamily* const family = FamilyOf(client);
    if (!family)
        return client.Refuse(ERR_FAMILY_NO_FAMILY);
    client.Send(FamilyBaseInfoAck{family->guid, family->name, u32(family->members.size()), family->create_time,
                                  Find(*family, client.session->role)->title_id});
}

void SendTitles(Client& client)
{
    FamilyTitlesAck ack;
    if (SampleFamily* const family = FamilyOf(client)) {
        ack.titles = family->titles;
        const auto own =
            std::ranges::find(ack.titles, Find(*family, client.session->role)->title_id, &FAMILY_TITLE::id);
        client.Get<Visitor>().look.family_title = own == ack.titles.end() ? "" : own->title; // for whoever looks at him
    }
    client.Send(ack);
}

// Cuts the page out, and answers how many there are.
template <class Item>
i32 TakePage(std::vector<Item>& items, u32 start, u32 count)
{
    constexpr size_t kUsual = 50;
    const i32 total = i32(items.size());
    items.erase(items.begin(), items.begin() + ptrdiff_t(std::min<size_t>(start, items.size())));
    if (const size_t most = count ? count : kUsual; items.size() > most)
        items.resize(most);
    return total;
}

std::vector<MEMBER_INFO> MembersOf(Client& client, u32 title, const std::string& name, bool isOnline)
{
    std::vector<MEMBER_INFO> members;
    if (const SampleFamily* const family = FamilyOf(client))
        members = family->members;
    GameServer& server = client.Server();
    BringLevels(server, members);
    for (MEMBER_INFO& member : members) // who only strolls about never goes
        member.is_online = Players::Find(server, member.player_guid) || !Players::Known(server, member.player_guid);
    std::erase_if(members, [&](const MEMBER_INFO& member) {
        return (title && member.title_id != title) || member.player_name.find(name) == member.player_name.npos ||
               (isOnline && !member.is_online);
    });
    return members;
}

void SendMembers(Client& client, const GetFamilyInfoReq& request, bool isOnline)
{
    FamilyMembersAck ack;
    ack.members = MembersOf(client, request.req_group, request.info, isOnline);
    ack.total_num = TakePage(ack.members, request.start_index, request.req_count);
    ack.first_index = i32(request.start_index);
    client.Send(ack);
}

template <class Ack>
void SendRelations(Client& client, const std::vector<u64>& guids, std::vector<FAMILY_INFO> Ack::* families)
{
    Ack ack;
    for (const u64 guid : guids)
        if (const SampleFamily* const other = FamilyWith(client.Server(), guid))
            (ack.*families).push_back({guid, other->name});
    ack.total_num = i32((ack.*families).size());
    client.Send(ack);
}

void SendList(Client& client, const GetFamilyInfoReq& request)
{
    FamilyListNtfAck ack;
    client.Server().Kept().ForEach<SampleFamily>([&](const std::string&, SampleFamily& family) {
        if (!family.members.empty())
            ack.familys.push_back(
                {family.guid, family.name, LeaderOf(family).player_name, u32(family.members.size()), "",
                 std::ranges::count(family.appliers, client.session->role, &APPLICANTS_INFO::player_guid) > 0});
    });
    ack.total_num = TakePage(ack.familys, request.start_index, request.req_count);
    ack.first_index = i32(request.start_index);
    client.Send(ack);
}

void OnInfo(Client& client, const GetFamilyInfoReq& request)
{
    const SampleFamily* const family = FamilyOf(client);
    const auto wants = [&](Part part) { return (request.reqType & part) != 0; };
    if (wants(List))
        SendList(client, request);
    if (wants(Basics))
        SendBasics(client);
    if (!family)
        return;
    if (wants(Notice))
        client.Send(FamilyNoticeAck{i32(family->notice.size()), family->notice});
    if (wants(Message))
        client.Send(FamilyMsgAck{i32(family->news.size()), family->news});
    if (wants(Titles))
        SendTitles(client);
    if (wants(Enemies))
        SendRelations(client, family->enemies, &FamilyEnemyAck::enemy);
    if (wants(Allies))
        SendRelations(client, family->allies, &FamilyAllyAck::ally);
    if (wants(Members) || wants(AllMembers) || wants(Online))
        SendMembers(client, request, wants(Online));
    if (wants(Appliers)) {
        FamilyJoinListAck ack;
        ack.info = family->appliers;
        BringLevels(client.Server(), ack.info);
        ack.total_num = TakePage(ack.info, request.start_index, request.req_count);
        ack.first_index = i32(request.start_index);
        client.Send(ack);
    }
}

// ---- Who comes

MEMBER_INFO MemberOf(const APPLICANTS_INFO& one, u64 family, Title title)
{
    return {.player_guid = one.player_guid,
            .player_name = one.player_name,
            .level = one.level,
            .job = one.job,
            .family_guid = family,
            .title_id = title,
            .join_time = UnixTime(),
            .login_time = UnixTime()};
}

APPLICANTS_INFO ApplicantOf(Client& client)
{
    const ROLE_BRIEF_INFO* const role = Players::Of(client);
    return role ? APPLICANTS_INFO{role->guid, role->name, u32(role->level), u8(role->job)} : APPLICANTS_INFO();
}

void Join(GameServer& server, SampleFamily& family, const APPLICANTS_INFO& one)
{
    server.Kept().ForEach<SampleFamily>([&](const std::string&, SampleFamily& other) {
        if (std::erase_if(other.appliers, [&](const auto& applier) { return applier.player_guid == one.player_guid; }))
            Changed(server, other, Appliers);
    });
    family.members.push_back(MemberOf(one, family.guid, Member));
    AddNews(server, family, one.player_name + "加入了家族。");
    Changed(server, family, Members | Appliers | Basics);
    if (Client* const client = Players::Find(server, one.player_guid)) {
        ShowFamily(*client);
        Players::Tell(*client, fmt::format("你加入了{}。", family.name));
    }
}

void OnApply(Client& client, const FamilyJoinReq& request)
{
    SampleFamily* const family = FamilyWith(client.Server(), request.guid);
    if (!family || FamilyOf(client))
        return client.Refuse(family ? ERR_FAMILY_HAS_JOINED : ERR_FAMILY_NOT_EXSIT);
    const APPLICANTS_INFO one = ApplicantOf(client);
    Quests::Learned(client, Quests::Family);
    if (!Players::Known(client.Server(), LeaderOf(*family).player_guid)) // who only strolls about welcomes everybody
        return Join(client.Server(), *family, one);
    if (std::ranges::count(family->appliers, one.player_guid, &APPLICANTS_INFO::player_guid) == 0)
        family->appliers.push_back(one);
    Changed(client.Server(), *family, Appliers);
    Players::Tell(client, fmt::format("申请已经交给{}，等族长答复。", family->name));
}

void OnCancel(Client& client, const CancelFamilyJoinReq& request)
{
    SampleFamily* const family = FamilyWith(client.Server(), request.guid);
    const size_t taken =
        family ? std::erase_if(family->appliers,
                               [&](const APPLICANTS_INFO& one) { return one.player_guid == client.session->role; })
               : 0;
    client.Send(CancelFamilyJoinAck{request.guid, u32(taken ? ERR_OK : ERR_FAMILY_NO_JOIN_REQUEST)});
}

void OnAnswer(Client& client, const FamilyJoinAck& answer)
{
    SampleFamily* const family = Managed(client);
    if (!family)
        return;
    const auto found = std::ranges::find(family->appliers, answer.guid, &APPLICANTS_INFO::player_guid);
    if (found == family->appliers.end())
        return client.Refuse(ERR_FAMILY_NO_JOIN_REQUEST);
    const APPLICANTS_INFO one = *found;
    family->appliers.erase(found);
    if (!answer.is_allow) {
        if (Client* const applier = Players::Find(client.Server(), one.player_guid))
            Players::Tell(*applier, fmt::format("{}没有收下你。", family->name));
        return Changed(client.Server(), *family, Appliers);
    }
    if (FamilyOf(client.Server(), one.player_guid))
        return client.Refuse(ERR_FAMILY_IN_FAMILY);
    Join(client.Server(), *family, one);
}

constexpr const char* kDeclined = "{}谢绝了家族的邀请。";

void OnInvite(Client& client, const FamilyInviteReq& request)
{
    const SampleFamily* const family = Managed(client);
    Client* const guest = family ? Players::Find(client.Server(), request.name) : nullptr;
    if (!family)
        return;
    if (!guest && Stroller(client, request.name))
        return Players::Tell(client, fmt::format(kDeclined, request.name));
    if (!guest || FamilyOf(*guest))
        return client.Refuse(guest ? ERR_FAMILY_IN_FAMILY : ERR_FAMILY_OFFLINE);
    guest->Get<Visit>().invitedBy = family->guid;
    guest->Get<Visit>().inviter = client.session->role;
    guest->Send(FamilyInviteVerify{family->guid, family->name});
}

void OnInvited(Client& client, const FamilyInviteAck& answer)
{
    GameServer& server = client.Server();
    const bool isInvited = std::exchange(client.Get<Visit>().invitedBy, 0) == answer.guid;
    SampleFamily* const family = isInvited ? FamilyWith(server, answer.guid) : nullptr;
    if (!answer.result) {
        if (Client* const inviter = family ? Players::Find(server, client.Get<Visit>().inviter) : nullptr)
            Players::Tell(*inviter, fmt::format(kDeclined, Players::NameOf(client)));
        return;
    }
    if (!family || FamilyOf(client))
        return client.Refuse(family ? ERR_FAMILY_HAS_JOINED : ERR_FAMILY_NOT_EXSIT);
    Join(server, *family, ApplicantOf(client));
    Quests::Learned(client, Quests::Family);
}

// Without members yet.
SampleFamily& Establish(GameServer& server, const std::string& name)
{
    u64 last = 5000;
    server.Kept().ForEach<SampleFamily>(
        [&](const std::string&, const SampleFamily& family) { last = std::max(last, family.guid); });
    SampleFamily& family = server.Kept().Of<SampleFamily>(std::to_string(last + 1));
    family.guid = last + 1;
    family.name = name;
    family.create_time = UnixTime();
    family.titles = {{Leader, "族长"}, {Deputy, "副族长"}, {Member, "族人"}};
    return family;
}

void OnFound(Client& client, const FamilyNameInputAck& request)
{
    GameServer& server = client.Server();
    if (FamilyOf(client))
        return client.Refuse(ERR_FAMILY_HAS_JOINED);
    if (!Players::IsName(request.family_name) || FamilyNamed(server, request.family_name)) {
        client.Refuse(ERR_FAMILY_NAME_EXSIT);
        return client.Send(FamilyNameInputReq()); // another try
    }
    SampleFamily& family = Establish(server, request.family_name);
    family.members = {MemberOf(ApplicantOf(client), family.guid, Leader)};
    AddNews(server, family, family.name + "立起来了。");
    ShowFamily(client);
    SendBasics(client);
    SendList(client, {}); // he has it before his eyes
    Quests::Learned(client, Quests::Family);
}

// ---- Who goes

void Go(GameServer& server, SampleFamily& family, u64 role, const std::string& expeller)
{
    std::erase_if(family.members, [&](const MEMBER_INFO& member) { return member.player_guid == role; });
    Changed(server, family, Members | Basics);
    Client* const client = Players::Find(server, role);
    if (!client)
        return;
    client->Get<Visit>().expelledFrom = expeller.empty() ? 0 : family.guid;
    client->Send(FamilyLeaveNtf{expeller, family.name});
    ShowFamily(*client);
}

void OnLeave(Client& client, const FamilyLeaveOrLastMsgReq& request)
{
    GameServer& server = client.Server();
    SampleFamily* const family = FamilyOf(client);
    const std::string name = Players::NameOf(client);
    if (!family) {
        if (SampleFamily* const last = FamilyWith(server, std::exchange(client.Get<Visit>().expelledFrom, 0)))
            AddNews(server, *last, name + "：" + request.byebye);
        return;
    }
    if (Find(*family, client.session->role)->title_id == Leader)
        return client.Refuse(ERR_FAMILY_LEADER_CANT_LEAVE);
    AddNews(server, *family, name + "离开了家族：" + request.byebye);
    Go(server, *family, client.session->role, "");
}

void OnExpel(Client& client, const FamilyExpellReq& request)
{
    SampleFamily* const family = Managed(client);
    const MEMBER_INFO* const member = family ? Find(*family, request.player_guid) : nullptr;
    if (!family)
        return;
    if (!member || member->title_id == Leader)
        return client.Refuse(member ? ERR_FAMILY_NO_ENOUGH_TITLE : ERR_FAMILY_NOT_MEMBER);
    AddNews(client.Server(), *family, member->player_name + "被请出了家族。");
    Go(client.Server(), *family, request.player_guid, Players::NameOf(client));
}

bool IsAtWar(GameServer& server, u64 family)
{
    const Wars& wars = server.Get<Wars>();
    return wars.siegeEndsAt != 0 || std::ranges::any_of(wars.feuds, [&](const Wars::War& war) {
               return war.attacker == family || war.defender == family;
           });
}

void OnDissolve(Client& client, const FamilyDestroyReq&)
{
    SampleFamily* const family = Managed(client, Leader);
    if (!family)
        return;
    if (family->members.size() > 1 || IsAtWar(client.Server(), family->guid))
        return client.Refuse(ERR_FAMILY_NOT_EMPTY);
    Go(client.Server(), *family, client.session->role, "");
}

// ---- Notice and titles

void OnNotice(Client& client, const FamilyNoticeEditReq& request)
{
    if (SampleFamily* const family = Managed(client, Leader)) {
        family->notice = request.notice;
        Changed(client.Server(), *family, Notice);
    }
}

void OnTitle(Client& client, const FamilyTitleModifyReq& request)
{
    SampleFamily* const family = Managed(client);
    if (!family || request.id == None)
        return;
    const auto same = std::ranges::find(family->titles, request.id, &FAMILY_TITLE::id);
    if (!request.title.empty() && std::ranges::count(family->titles, request.title, &FAMILY_TITLE::title) > 0)
        return client.Refuse(ERR_FAMILY_SAME_TITLE);
    if (request.title.empty()) {
        if (same == family->titles.end() || request.id <= Member)
            return client.Refuse(ERR_FAMILY_TITLE_NOT_EXSIT);
        family->titles.erase(same);
        for (MEMBER_INFO& member : family->members)
            member.title_id = member.title_id == request.id ? u8(Member) : member.title_id;
    } else if (same != family->titles.end()) {
        same->title = request.title;
    } else {
        family->titles.push_back({request.id, request.title});
    }
    ForMembers(client.Server(), *family, SendTitles);
}

// Whoever gives the lead away helps with it from then on.
void OnAward(Client& client, const FamilyTitleAwardReq& request)
{
    SampleFamily* const family =
        Managed(client, request.title_id == Leader || request.title_id == Deputy ? Leader : Deputy);
    MEMBER_INFO* const member = family ? Find(*family, request.guid) : nullptr;
    if (!family)
        return;
    const bool isThere =
        request.title_id == None || std::ranges::count(family->titles, request.title_id, &FAMILY_TITLE::id) > 0;
    if (!member || !isThere || member->title_id == Leader)
        return client.Refuse(!member    ? ERR_FAMILY_NOT_MEMBER
                             : !isThere ? ERR_FAMILY_TITLE_NOT_EXSIT
                                        : ERR_FAMILY_NO_ENOUGH_TITLE);
    if (request.title_id == Leader)
        Find(*family, client.session->role)->title_id = Deputy;
    member->title_id = request.title_id;
    for (const u64 role : {request.guid, client.session->role})
        if (Client* const one = Players::Find(client.Server(), role)) {
            SendBasics(*one);
            SendTitles(*one);
        }
    Changed(client.Server(), *family, Members);
}

// ---- Friends and foes

// To everybody: whoever watches a castle's war must know.
void TellAlliance(GameServer& server, SampleFamily& one, SampleFamily& other, bool isFormed)
{
    const char* const what = isFormed ? "结为同盟。" : "不再是同盟。";
    AddNews(server, one, "与" + other.name + what);
    AddNews(server, other, "与" + one.name + what);
    FamilyAllyTableNtf ntf;
    ntf.table = {{one.name, other.name}};
    ntf.type = isFormed ? 1 : 2;
    ntf.count = 1;
    server.SendAll(ntf);
    Changed(server, one, Allies);
    Changed(server, other, Allies);
}

bool Has(const std::vector<u64>& families, u64 guid)
{
    return std::ranges::count(families, guid) > 0;
}

void OnRelation(Client& client, const FamilyAddAllyEnemyReq& request)
{
    enum { Ally = 1, Enemy };
    GameServer& server = client.Server();
    SampleFamily* const family = Managed(client);
    SampleFamily* const other = family ? FamilyNamed(server, request.family_name) : nullptr;
    if (!family)
        return;
    const bool isAlly = other && Has(family->allies, other->guid), isEnemy = other && Has(family->enemies, other->guid);
    if (const i32 fault = !other            ? ERR_FAMILY_NOT_EXSIT
                          : other == family ? ERR_FAMILY_SELF
                          : isAlly          ? (request.type == Ally ? ERR_FAMILY_HAS_ALLY : ERR_FAMILY_ENEMY_WITH_ALLY)
                          : isEnemy         ? (request.type == Ally ? ERR_FAMILY_ALLY_WITH_ENEMY : ERR_FAMILY_HAS_ENEMY)
                                            : 0)
        return client.Refuse(fault);
    if (request.type == Enemy) {
        family->enemies.push_back(other->guid);
        return Changed(server, *family, Enemies);
    }
    Client* const asked = Players::Find(server, LeaderOf(*other).player_guid);
    if (!asked)
        return client.Refuse(ERR_FAMILY_LEADER_OFFLINE);
    asked->Get<Visit>().allyRequest = family->name;
    asked->Send(FamilyAddAllyVerify{family->name});
}

void OnAlly(Client& client, const FamilyAddAllyAck& answer)
{
    GameServer& server = client.Server();
    const bool isAsked = std::exchange(client.Get<Visit>().allyRequest, "") == answer.family_name;
    SampleFamily* const family = isAsked ? Managed(client, Leader) : nullptr;
    SampleFamily* const other = family ? FamilyNamed(server, answer.family_name) : nullptr;
    if (!other || other == family || Has(family->allies, other->guid))
        return;
    if (!answer.result)
        return AddNews(server, *other, family->name + "谢绝了结盟。");
    family->allies.push_back(other->guid);
    other->allies.push_back(family->guid);
    TellAlliance(server, *family, *other, true);
}

void OnNoRelation(Client& client, const FamilyDeleteAllyEnemyReq& request)
{
    SampleFamily* const family = Managed(client);
    if (!family)
        return;
    if (std::erase(family->enemies, request.family_guid))
        return Changed(client.Server(), *family, Enemies);
    SampleFamily* const other = FamilyWith(client.Server(), request.family_guid);
    if (!std::erase(family->allies, request.family_guid) || !other)
        return client.Refuse(ERR_FAMILY_NO_RELATION);
    std::erase(other->allies, family->guid);
    TellAlliance(client.Server(), *family, *other, false);
}

// ---- Wars

std::string NameOf(GameServer& server, u64 guid)
{
    const SampleFamily* const family = FamilyWith(server, guid);
    return family ? family->name : "";
}

void TellFeuds(Client& client)
{
    const SampleFamily* const family = FamilyOf(client);
    RunningFamilyWarNtf ntf;
    for (const Wars::War& war : client.Server().Get<Wars>().feuds)
        if (family && (war.attacker == family->guid || war.defender == family->guid))
            ntf.families.push_back(
                {NameOf(client.Server(), war.attacker == family->guid ? war.defender : war.attacker)});
    client.Send(ntf);
}

CastleNtf Castle(GameServer& server)
{
    const Wars& wars = server.Get<Wars>();
    CASTLE_INFO castle;
    castle.name = "苇桥";
    castle.dst_map = Town::kName;
    castle.is_start = wars.siegeEndsAt != 0;
    castle.own_family = NameOf(server, CastleOwner(server));
    for (const u64 family : wars.besiegers)
        castle.attack_families += (castle.attack_families.empty() ? "" : "&") + NameOf(server, family);
    CastleNtf ntf;
    ntf.castles = {castle};
    return ntf;
}

void TellAll(GameServer& server, const std::string& text)
{
    SysMsgNtf ntf;
    ntf.msg_type = 11;
    ntf.msg = text;
    server.SendAll(ntf);
}

void BeginFeud(Client& client, const std::string& name)
{
    GameServer& server = client.Server();
    const SampleFamily* const family = Managed(client);
    const SampleFamily* const other = family ? FamilyNamed(server, name) : nullptr;
    if (!family)
        return;
    if (!other || other == family)
        return client.Refuse(other ? ERR_FAMILY_SELF : ERR_FAMILY_NOT_EXSIT);
    server.Get<Wars>().feuds.push_back({family->guid, other->guid, Now() + kWarLasts});
    server.SendAll(StartFamilyWarBrd{family->name, other->name});
    for (const SampleFamily* const side : {family, other})
        ForMembers(server, *side, TellFeuds);
}

void BeginSiege(Client& client)
{
    GameServer& server = client.Server();
    Wars& wars = server.Get<Wars>();
    const SampleFamily* const family = Managed(client);
    if (!family)
        return;
    if (family->guid == CastleOwner(server))
        return Players::Tell(client, "苇桥是你们自己的。");
    if (Has(wars.besiegers, family->guid))
        return Players::Tell(client, "你们已经在攻打苇桥了。");
    if (!FamilyWith(server, CastleOwner(server))) { // nobody holds it
        CastleOwner(server) = family->guid;
        ForMembers(server, *family, ShowFamily);
        return TellAll(server, family->name + "占下了苇桥。");
    }
    wars.besiegers.push_back(family->guid);
    wars.siegeEndsAt = Now() + kWarLasts;
    TellAll(server, family->name + "攻打苇桥。");
    server.SendAll(Castle(server));
}

void OnLives(GameServer& server)
{
    Wars& wars = server.Get<Wars>();
    if (wars.siegeEndsAt && Now() > wars.siegeEndsAt) {
        wars.siegeEndsAt = 0;
        wars.besiegers.clear();
        server.SendAll(Castle(server));
    }
    if (std::erase_if(wars.feuds, [](const Wars::War& war) { return Now() > war.endsAt; }))
        for (const auto& client : server.Clients())
            if (client->IsInWorld())
                TellFeuds(*client);
    for (const auto& client : server.Clients()) {
        if (!client->IsInWorld() || client->Get<Visit>().tellsAt == 0 || Now() < client->Get<Visit>().tellsAt)
            continue;
        client->Get<Visit>().tellsAt = 0;
        // He may have none any more, and the news of it was lost with his line.
        ShowFamily(*client);
        if (FamilyOf(*client)) { // his title stands on the sheet of his role
            SendBasics(*client);
            SendTitles(*client);
        }
        FamilyAllyTableNtf alliances;
        server.Kept().ForEach<SampleFamily>([&](const std::string&, const SampleFamily& family) {
            for (const u64 ally : family.allies)
                if (family.guid < ally)
                    alliances.table.push_back({family.name, NameOf(server, ally)});
        });
        alliances.type = 1;
        client->Send(alliances);
        client->Send(Castle(server));
        TellFeuds(*client);
    }
}

void OnEnters(Client& client)
{
    constexpr int kUntilHeSees = 800; // milliseconds
    Visit& visit = client.Get<Visit>();
    if (visit.role != client.session->role)
        visit = {.role = client.session->role};
    visit.tellsAt = Now() + kUntilHeSees;
}

std::string TextOf(const std::vector<PARAM_INFO>& values)
{
    return values.empty() || values[0].value.size() < 2
               ? ""
               : std::string(values[0].value.begin() + 2, values[0].value.end());
}

const Enter s_families{{
    .inWorld = {On(OnInfo), On(OnApply), On(OnCancel), On(OnAnswer), On(OnInvite), On(OnInvited), On(OnFound),
                On(OnLeave), On(OnExpel), On(OnDissolve), On(OnNotice), On(OnTitle), On(OnAward), On(OnRelation),
                On(OnAlly), On(OnNoRelation)},
    .enters = OnEnters,
    .lives = OnLives,
}};

} // namespace

std::string Families::NameFor(GameServer& server, u64 role)
{
    const SampleFamily* const family = FamilyOf(server, role);
    return family ? family->name : "";
}

bool Families::AreTogether(Client& one, Client& other)
{
    const SampleFamily* const family = FamilyOf(one);
    return family && family == FamilyOf(other);
}

void Families::Enlist(GameServer& server, const PlayerAppearNtf64& stroller)
{
    if (stroller.family_name.empty())
        return;
    SampleFamily* family = FamilyNamed(server, stroller.family_name);
    const bool isNew = !family;
    if (isNew)
        family = &Establish(server, stroller.family_name);
    else if (Players::Known(server, LeaderOf(*family).player_guid) || Find(*family, stroller.player_guid))
        return;
    const APPLICANTS_INFO one{stroller.player_guid, stroller.name, u32(stroller.level), stroller.job};
    family->members.push_back(MemberOf(one, family->guid, isNew ? Leader : Member));
}

bool Families::Answer(Client& client, const std::string& script, const std::string& function,
                      const std::vector<PARAM_INFO>& values)
{
    const auto ask = [&](const char* form) {
        ShowFormNtf ntf;
        ntf.form_name = form;
        client.Send(ntf);
    };
    if (script == "行会战申请表单")
        BeginFeud(client, TextOf(values));
    else if (script == "攻城战申请表单")
        BeginSiege(client);
    else if (script != "行会")
        return false;
    else if (function == "found")
        client.Send(FamilyNameInputReq());
    else if ((function == "feud" || function == "siege") && Managed(client))
        ask(function == "feud" ? "行会战申请表单" : "攻城战申请表单");
    return true;
}

} // namespace sample
