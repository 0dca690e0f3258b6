// Players, monsters and people come into view and leave it; the hero companion and servants come and go.
#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/data/creature_tables.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/data/prohibited_words.h"
#include "game/handlers/role_handlers.h"
#include "game/handlers/shortcuts.h"
#include "game/net/net_manager.h"
#include "game/platform/cloud_player_data_report.h"
#include "game/platform/sdk_delegate.h"
#include "game/player/hero_companion.h"
#include "game/protocol/appearance_messages.h"
#include "game/protocol/field_meanings.h"
#include "game/protocol/handlers.h"
#include "game/protocol/servant_messages.h"
#include "game/roles/role_data.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/map_regions.h"
#include "game/session/cloud_config.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/settings/item_setting.h"
#include "game/skills/magic_manager.h"
#include "game/stores/chat_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/team_data.h"
#include "game/util/guid_utility.h"

#include <algorithm>
#include <unordered_map>

namespace {

using namespace protocol;

// Gathers what the message says into the record that OnPlayerAppear takes. Some values come from
// fixed fields, others from the custom map, which the caller must have deserialized before.
CRoleProperty RecordOf(const PlayerAppearNtf64& ntf, const CustomMap& custom)
{
    CRoleProperty record;
    record.RoleID = ntf.player_guid;
    record.roleName = ntf.name;
    record.family_name = ntf.family_name;
    record.castle_name = ntf.castle_name;
    record.family_title = ntf.family_title;
    record.alias = ntf.alias;
    record.master_name = custom.GetStr("master_name");
    record.lover_name = custom.GetStr("配偶姓名");
    record.LoverRelation = custom.GetInt("intimacy");
    record.Glory = custom.GetInt("jjc_rongyao");
    record.PosX = ntf.dst_x;
    record.PosY = ntf.dst_y;
    // Keeps the lowest three bits, one of eight directions: 9 becomes 1.
    record.Dir = ntf.dir & 7;
    record.HairStyle = ntf.hair;
    record.HairColor = ntf.hair_color;
    record.Header = ntf.head;
    record.ClothesID = ntf.body;
    record.WingsID = ntf.wings;
    record.WeaponID = record.WeaponItemID = ntf.weapon;
    record.MountItemID = ntf.mount;
    record.WeaponEffect = ntf.weapon_effect;
    record.BodyEffect = ntf.body_effect;
    record.MountEffect = ntf.mount_effect;
    record.MagicWeapID = ntf.amulet;
    record.Level = ntf.level;
    record.Status = ntf.status;
    // The shield has no field of its own in the message; it is looked up among the equipment by
    // its site, and 0 stands for none.
    const auto shield = std::ranges::find(ntf.equips, u16(site_shield), &EQUIP_INFO::site);
    record.ShieldID = shield == ntf.equips.end() ? 0 : shield->id;

    // The sources differ in type and width, so they are widened to i64 here and stored by one
    // loop. The second reserve value is read only if the list is long enough, else it counts as 0.
    const std::pair<role_attr, i64> attributes[] = {
        {role_level, ntf.level},
        {role_job, ntf.job},
        {role_hp, ntf.hp},
        {role_max_hp, ntf.max_hp},
        {role_mp, ntf.mp},
        {role_max_mp, ntf.max_mp},
        {role_move_speed, ntf.move_speed},
        {role_attack_speed, ntf.attack_speed},
        {role_pk, ntf.pk},
        {role_inner_force, ntf.inner_force},
        {role_max_inner_force, ntf.max_inner_force},
        {role_only_show_mp, ntf.reserve_values.size() > 1 ? ntf.reserve_values[1] : 0},
        {role_has_team, ntf.has_team},
        {role_gender, ntf.gender},
        {role_title, ntf.title},
        {role_vip_level, custom.GetInt("__vip_level")},
        {role_camp, custom.GetInt("__camp")},
        {role_fashion_switch, custom.GetInt("__f_s")},
        {role_fashion_weapon_switch, custom.GetInt("__f_w_s")},
    };
    for (const auto& [attribute, value] : attributes)
        record.Property[attribute] = value;
    // Comes last, so that it works on a record whose fields and properties are already filled.
    CRoleProperty::ConvertPropertyByDB(record);
    return record;
}

// Serves the player himself as well as others. OnPlayerAppear makes or updates the role, then the
// rest of the message is laid on it, and scripts hear of it at the end, when the role is complete.
void OnRecv_PlayerAppearNtf(PlayerAppearNtf64& ntf)
{
    constexpr u16 kMoveBuff = 71; // over by the time that it is told
    if (IsForHero() || (CloudMode::CloudUnRenderImages && GUIDUtility::IS_DUMMY_GUID(ntf.player_guid) &&
                        Managers::Scene()->Map.Regions().InSafeZone(ntf.dst_x, ntf.dst_y)))
        return; // who draws nothing needs no companions that are safe
    CustomMap custom;
    // Needed early: the lock states below, the record and the names shown are read from it.
    custom.Deserialize(ntf.custom);
    const bool isSelf = ntf.player_guid == Roles().GetPlayerSelfID();
    GameStatus& status = GameStatus::Instance();
    if (isSelf) {
        status.m_DefendPasswordState = !custom.GetStr("_lock_pwd").empty();
        status.m_DefendLockState = custom.GetInt("set_lock_pwd") == 0;
        status.m_WaitPlayerSelfAppear = false;
    }
    // May be null for someone not seen before. That is why the role is looked up again after
    // OnPlayerAppear, and this pointer isn't used further.
    Player* const known = isSelf ? Roles().GetPlayerSelf() : Roles().GetOtherPlayer(ntf.player_guid, false);
    Roles().OnPlayerAppear(known, RecordOf(ntf, custom), false);
    if (Player* const player = Roles().GetPlayerByGuid(ntf.player_guid)) {
        player->m_CustomData = custom;
        RoleData::ShowCustomNames(*player, custom);
        player->RefreshAvatarList();
        if (isSelf) {
            // Status 1 is dead; other values put him in the idle state. The notes about his last
            // death are cleared below for status 0 alone.
            player->SetCurStatus(ntf.status == 1 ? STATE_DIE : STATE_IDLE);
            static_cast<PlayerSelf*>(player)->OnPlayerAppear();
            static_cast<PlayerSelf*>(player)->m_ReadyToStall = ntf.stall == stall_state_ready;
            SDKDelegate::Instance().UpdateRole();
            if (NetManager* const net = Managers::Net())
                net->CloudLog(fmt::format("ClientGSImpl:Template_OnRecv_PlayerAppearNtf status:{}", ntf.status));
            if (ntf.status == 0) {
                CloudConfig::Instance().died_tick = 0;
                CloudConfig::Instance().killer_name.clear();
            }
            CloudPlayerDataReport::Instance().PlayerAppear();
        }
        // Reads the role's own record, so it has to follow OnPlayerAppear; RecordOf itself fills
        // in MountItemID, not MountID.
        player->OnRideHorseNtf(player->m_RoleProperty.MountID != 0);
        player->SetRunSpeed(ntf.move_speed);
        // A stall that is open, unlike the state of getting ready above, which is noted for the
        // player himself. Banned words are replaced before the name is stored.
        if (ntf.stall == stall_state_ok) {
            player->SetInStallState(true);
            player->StartToStall();
            player->m_StallName = ProhibitWordCfgMgr::Instance().ReplaceBanChatWord(ntf.stall_name);
        }
        for (const BUFF_INFO& buff : ntf.buffs) {
            // Skipped for the player himself; others still get this buff.
            if (isSelf && buff.id == kMoveBuff)
                continue;
            // Added before scripts are told, so that a script that looks at the role's buffs finds
            // it. Buffs of others go to the team data instead of raising the event.
            player->AddBuffState(RoleBuffState::From(buff));
            if (isSelf)
                TellScripts(LUA_EVENT_ONADDBUFF, buff.id);
            else
                TeamDataMgr::Instance().UpdateTeamMemberBuff(ntf.player_guid, buff, false);
        }
        // The first reserve value is inverted: 0 means that the role takes up its tile. An empty
        // list leaves the setting as it was.
        if (!ntf.reserve_values.empty())
            player->SetNeedTakeGrid(ntf.reserve_values[0] == 0);
        if (!isSelf && Roles().m_RoleCanThrough)
            player->SetNeedReleaseGrid(true);
    }
    // Stands outside the block above, so scripts are told even when no role was found for the
    // GUID.
    TellScripts(LUA_EVENT_ONPLAYERAPPEAR, ntf.player_guid);
    // The flag tells whose properties changed: false for the player himself, true for his hero.
    if (isSelf || ntf.player_guid == Roles().GetPlayerHeroGUID())
        RoleData::PropertyChanged(!isSelf);
}

// Which way the player has to go; nothing without him.
std::string_view ArrowTo(::Tile there)
{
    // Clockwise from up, in the order of the direction numbers, so the two must stay in step. The
    // mask below keeps the index inside the eight entries.
    constexpr std::string_view kArrows[] = {"↑", "↗", "→", "↘", "↓", "↙", "←", "↖"};
    const Role* const self = Roles().GetPlayerSelf();
    // The offset runs from the player to the target; swapping the two would turn the arrow round.
    return self ? kArrows[size_t(Direction8::GetDirectionByOffset(there - self->GetCurGridPos())) & 7]
                : std::string_view();
}

// A line for the great ones.
void TellOfMonster(uint16_t id, u16 x, u16 y)
{
    constexpr int kIsAt = 353;
    const MonsterDB* const kind = MonsterDBMgr::Instance().Get(id);
    // Kinds that aren't in the table, or aren't marked for announcing, pass in silence.
    if (!kind || !kind->Announce)
        return;
    // The message counts tiles the server's way, while the player's position is in client tiles.
    // The arrow needs the converted tile, but the line shows the server's numbers.
    const std::string_view arrow = ArrowTo(Managers::Scene()->Map.ToClient({x, y}));
    ChatDataMgr::Instance().AddSystemInfo(
        fmt::format("{}{}({}, {}){}{}", kind->Name, LanguageText(kIsAt), x, y, arrow.empty() ? "" : " ", arrow));
}

// Unlike players and NPCs, monsters told to the hero aren't dropped: they go to OnMonsterAppear
// with the flag set, and just the details below are left out.
void OnRecv_MonsterAppearNtf(MonsterAppearNtf64Mobile& ntf)
{
    CustomMap custom;
    custom.Deserialize(ntf.custom);
    const bool isForHero = IsForHero();
    // Designated initializers must follow the order in which the fields are declared, so a new one
    // can't go just anywhere.
    Roles().OnMonsterAppear({.GuiID = ntf.monster_guid,
                             .MonsterID = ntf.template_id,
                             .Status = ntf.status,
                             .PosX = u16(ntf.dst_x),
                             .PosY = u16(ntf.dst_y),
                             .Dir = u8(ntf.dir & 7),
                             .CurHP = ntf.cur_hp,
                             .MaxHP = ntf.max_hp,
                             .MoveSpeed = ntf.move_speed,
                             .MasterName = ntf.master_name,
                             .Level = ntf.servant_lv,
                             .AttacSpeed = ntf.attack_speed,
                             .Camp = custom.GetInt("__camp")},
                            isForHero);
    // Null for the hero's messages, and also if no such monster came of the call above.
    if (Monster* const monster = isForHero ? nullptr : Roles().GetMonster(ntf.monster_guid, false)) {
        RoleData::ParseCustomData(ntf.custom, ntf.monster_guid, false);
        for (const BUFF_INFO& buff : ntf.buffs)
            monster->AddBuffState(RoleBuffState::From(buff));
        // The list may be short, so each use checks the length for itself.
        const std::vector<i32>& more = ntf.reserve_values;
        if (!more.empty())
            monster->SetNeedTakeGrid(more[0] == 0);
        if (Roles().m_RoleCanThrough)
            monster->SetNeedReleaseGrid(true);
        // The level comes from here when the servant level is 0 and the monster uses a level of
        // its own.
        if (ntf.servant_lv == 0 && more.size() > 1 && monster->m_UseEntityLevel)
            monster->m_MonsterLevel = more[1];
        // One i32 holds half of a 64-bit GUID, so the GUID that begins at entry 2 needs entry 3
        // too.
        if (more.size() > 3)
            monster->m_MasterGuid = GuidAt(more, 2);
    }
    // Outside the block above, so monsters told to the hero are announced as well.
    TellOfMonster(ntf.template_id, u16(ntf.dst_x), u16(ntf.dst_y));
}

void OnRecv_NPCAppearNtf(NPCAppearNtf& ntf)
{
    // The braces fill the fields by position, so the order here must match that of the struct.
    if (!IsForHero())
        Roles().OnNPCAppear({ntf.npc_guid, ntf.name, ntf.template_id, ntf.dst_x, ntf.dst_y, u8(ntf.dir & 7)});
}

// ---- Things on the ground

// A line for those that the player values, with an arrow towards them.
void TellOfItem(const RoleItem& item, u16 x, u16 y)
{
    // Uses find, as operator[] would add an entry for each item that lies about. An entry that is
    // present but off counts as not valued.
    const auto valued = DroppedItems::m_HighLevelItemMap.find(item.m_TemplateID);
    const ItemDB* const kind = item.GetItemDB();
    if (valued == DroppedItems::m_HighLevelItemMap.end() || !valued->second || !kind)
        return;
    constexpr int kAt = 495;
    // Takes the tile from the item itself, so its position must be set before this call. Without a
    // player the arrow is empty and the line ends after the bracket.
    ChatDataMgr::Instance().AddSystemInfo(
        fmt::format("{}{}({},{}){}", kind->Name, LanguageText(kAt), x, y, ArrowTo(item.GetCurGridPos())));
}

// One body for two forms of the message. What only ItemAppearNtf5 carries stands under if
// constexpr, so the other form compiles without those fields.
template <class Ntf>
void OnRecv_ItemAppearNtf(Ntf& ntf)
{
    if (IsForHero())
        return;
    // Logged once per run. The exchange stands after the test for the cloud client, so the one
    // chance isn't used up before that holds.
    if constexpr (std::is_same_v<Ntf, ItemAppearNtf5>)
        if (static bool s_isTold = false; CloudMode::CloudClient && !std::exchange(s_isTold, true))
            Managers::Net()->CloudLog("ClientGSImpl:OnRecv_ItemAppearNtf5");
    // An item told again is reused. The cast gives null when the GUID belongs to a role of another
    // kind, and then the message is dropped.
    auto* const item = dynamic_cast<RoleItem*>(Roles().FindOrAddRole(ntf.item_guid, eRoleType::Item));
    if (!item)
        return;
    const u16 x = u16(ntf.dst_x), y = u16(ntf.dst_y); // some forms have wider ones, which no map has
    item->SetPositionTile(x, y, true, true);
    item->SetServerPos(x, y, false);
    item->m_TemplateID = ntf.template_id;
    item->m_SkillID = ntf.skill_id;
    item->m_ShowItemName = ntf.item_name;
    item->m_IsDropAppear = ntf.is_drop;
    item->m_AppearTick = TimerManager::Instance().g_curTime;
    if constexpr (std::is_same_v<Ntf, ItemAppearNtf5>) {
        // Colour 0 means that none is given.
        if (ntf.item_color)
            item->m_ItemNameColorFromAppearNtf = RDColor(ntf.item_color);
        // Entries 0 and 1 make up the owner's GUID and entry 2 is a time in seconds: 30 ends the
        // protection 30000 ticks after m_AppearTick, which must therefore be set already.
        if (ntf.reserve_values.size() >= 3) {
            item->m_ItemOwnerGUID = GuidAt(ntf.reserve_values, 0);
            item->m_ProtectEndTick = item->m_AppearTick + ntf.reserve_values[2] * 1000;
        }
    }
    // Called once the fields are filled, so that it sees the finished item.
    Roles().ItemAppear(*item);
    TellOfItem(*item, x, y);
}

// ---- What happens at a place, and who leaves

Owned<Owner::Map, std::unordered_map<u64, u64>>
    s_sceneEvents; // the effects that show them; 0 for those that show nothing

// Takes the entry out of the map and ends its effect in one go. An unknown ID gives an empty node,
// and nothing happens.
void EndSceneEvent(u64 id)
{
    if (const auto event = s_sceneEvents.extract(id))
        Managers::Magic()->DestroyMagic(event.mapped());
}

void OnRecv_SceneEventAppearNtf(SceneEventAppearNtf& event)
{
    constexpr i32 kEffect = 1;
    constexpr float kTurn = 45; // degrees from one direction to the next
    CDebug::Log("收到场景事件出现包");
    EndSceneEvent(event.event_guid); // the same may go on with another look
    // Makes an entry with 0, which stays for events of other kinds, so they are remembered too.
    // The reference survives a rehash of the map, though not the erasing of its entry.
    u64& shown = s_sceneEvents[event.event_guid];
    if (event.event_type != kEffect)
        return;
    const ::Map& map = Managers::Scene()->Map;
    // Goes from server tile to client tile to world position; the effect needs the last.
    const glm::vec3 place = map.TileToWorld(map.ToClient({event.dst_x, event.dst_y}));
    // Direction 2 turns the effect by 90 degrees.
    shown = Managers::Magic()->AddMagicToPoint(int32_t(event.resource_id), place, float(event.dir) * kTurn);
}

void OnRecv_ObjDisappearNtf(ObjDisappearNtf& ntf)
{
    // Scene events live in the map above and not among the roles, so they are told apart by the
    // type within the GUID. They end whether or not the message is for the hero.
    if (GUIDUtility::GUID_TYPE_PART(ntf.obj_guid) == E_OBJ_EVENT)
        return EndSceneEvent(ntf.obj_guid);
    Roles().OnObjDisappearNtf(ntf.obj_guid, IsForHero());
}

// ---- The hero companion and servants

// Whatever hero comes next, his things will be told anew.
void ForgetHerosThings()
{
    GUIDataManager::Instance().m_HeroPackageData.ClearData();
    GUIDataManager::Instance().m_HeroEquiment.ClearData();
    GUIDataManager::Instance().m_HeroTitle.clear();
}

void OnRecv_HeroCreateNtf(HeroCreateNtf& ntf)
{
    // Done before the hero is made, so that nothing of an earlier one shows through, and done even
    // if no hero comes of it.
    ForgetHerosThings();
    // A hero needs the player to be there first. Scripts hear of him only when he was really made.
    if (Roles().GetPlayerSelf() && Roles().CreateHero(ntf.dummy_guid))
        TellScripts(LUA_EVENT_ONHEROCREATE, ntf.dummy_guid);
}

void OnRecv_HeroDestroyNtf(HeroDestroyNtf& ntf)
{
    // By the time scripts are told, both the hero and the data about his things are gone, so a
    // handler can't read them any more; it gets just the GUID.
    Roles().DestroyHero(ntf.dummy_guid);
    ForgetHerosThings();
    TellScripts(LUA_EVENT_ONHERODESTROY, ntf.dummy_guid);
}

void OnRecv_DummyStateSwitchAck(DummyStateSwitchAck& ack)
{
    // A refusal and a missing player both end as null, and the state stays as it is.
    if (PlayerSelf* const self = ack.err_code == 0 ? PlayerSelf::Get() : nullptr)
        self->Hero.OnChangeHeroState(ack.state);
}

// Tells the master by name, along with the servant's level; the GUID of the master comes in
// BeServantExtraInfoNtf.
void OnRecv_BeServantNtf(BeServantNtf& ntf)
{
    if (!IsForHero())
        Roles().OnMonsterServant(ntf.servant_guid, ntf.master_name, ntf.servant_level);
}

void OnRecv_BeServantExtraInfoNtf(BeServantExtraInfoNtf& ntf)
{
    if (!IsForHero())
        Roles().OnMonsterServantEx(ntf.servant_guid, ntf.master_guid);
}

} // namespace

// Ties each message type to its handler, so it has to run before such messages are dispatched. The
// two forms of the item message are registered one by one, each with its own instance of the
// template.
void HandleAppearanceMessages()
{
    Handlers::On<PlayerAppearNtf64>(OnRecv_PlayerAppearNtf);
    Handlers::On<MonsterAppearNtf64Mobile>(OnRecv_MonsterAppearNtf);
    Handlers::On<NPCAppearNtf>(OnRecv_NPCAppearNtf);
    Handlers::On<ItemAppearNtf3>(OnRecv_ItemAppearNtf<ItemAppearNtf3>);
    Handlers::On<ItemAppearNtf5>(OnRecv_ItemAppearNtf<ItemAppearNtf5>);
    Handlers::On<ObjDisappearNtf>(OnRecv_ObjDisappearNtf);
    Handlers::On<HeroCreateNtf>(OnRecv_HeroCreateNtf);
    Handlers::On<HeroDestroyNtf>(OnRecv_HeroDestroyNtf);
    Handlers::On<DummyStateSwitchAck>(OnRecv_DummyStateSwitchAck);
    Handlers::On<BeServantNtf>(OnRecv_BeServantNtf);
    Handlers::On<BeServantExtraInfoNtf>(OnRecv_BeServantExtraInfoNtf);
    Handlers::On<SceneEventAppearNtf>(OnRecv_SceneEventAppearNtf);
}
