// CL and UI: what scripts may know of roles, their own and those around it. Roles are named by their ids as decimal
// text; most members answer whether they know, and put the value where the scripts find it.
#include "game/base/not_built.h"
#include "game/data/creature_tables.h"
#include "game/gui/color_utility.h"
#include "game/player/player_self.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/map_regions.h"
#include "game/script/api/guid_argument.h"
#include "game/script/api/shared_members.h"
#include "game/session/game_status.h"
#include "game/settings/custom_data.h"
#include "game/stores/gui_data_manager.h"

#include <algorithm>

using namespace protocol;

namespace {

RoleManager& Roles()
{
    return *Managers::Role();
}

Player* Self()
{
    return Roles().GetPlayerSelf();
}

// Null for an unknown one. Others than players are an error of the script.
Player* PlayerOf(ScriptGuid guid)
{
    Role* const role = Roles().FindRole(guid);
    if (role && !role->IsPlayer())
        throw ScriptError("the role " + std::to_string(guid) + " is no player");
    return static_cast<Player*>(role);
}

ServerTile ServerTileOf(const Role& role)
{
    return Managers::Scene()->Map.ToServer(role.Tile);
}

// ---- One role's values

bool Base(const Role* role, int which, bool isOwn)
{
    if (!role)
        return false;
    const CRoleProperty& is = role->m_RoleProperty;
    const auto numberOr = [&](role_attr attribute, uint32_t field) {
        return isOwn ? Return(double(is.Property[attribute])) : Return(field);
    };
    switch (which) {
    case 0:
        return Return(std::to_string(is.RoleID));
    case 1:
        return Return(is.roleName);
    case 2:
        return Return(double(is.Property[role_gender]));
    case 3:
        return Return(double(is.Property[role_job]));
    case 4:
        return Return(is.Status);
    case 5:
        return Return(uint16_t(role->Tile.x));
    case 6:
        return Return(uint16_t(ServerTileOf(*role).y));
    case 7:
        return Return(int(role->GetDir()));
    case 8:
        return Return(is.RestHP);
    case 9:
        return Return(is.HelmetID);
    case 10:
        return Return(is.ClothesID);
    case 11:
        return Return(is.WeaponID);
    case 12:
        return Return(is.WeaponItemID);
    case 13:
        return Return(is.WingsID);
    case 14:
        return Return(is.MountID);
    case 15:
        return numberOr(role_hair_color, is.HairColor);
    case 16:
        return numberOr(role_hair, is.HairStyle);
    case 17:
        return numberOr(role_head, is.Header);
    case 18:
        return numberOr(role_level, is.Level);
    case 19:
        return Return(is.family_name);
    case 20:
        return Return(is.family_title);
    case 21:
        return Return(is.alias);
    default:
        return false;
    }
}

template <class Values>
bool Attribute(const Role* role, const Values CRoleProperty::* values, int which)
{
    return role && which >= 0 && size_t(which) < (role->m_RoleProperty.*values).size() &&
           Return(double((role->m_RoleProperty.*values)[size_t(which)]));
}

// 0 before the choice of roles, 1 there, 2 in the world, 3 dead in the world.
int PlayerStatus()
{
    const GameStatus& status = GameStatus::Instance();
    if (!status.m_IsEnterGame)
        return status.m_ShowSelectRole;
    return !Self() ? 0 : Self()->IsAlive() ? 2 : 3;
}

bool ReturnStatus()
{
    return (Self() || !GameStatus::Instance().m_IsEnterGame) && Return(PlayerStatus());
}

bool InSafeZone(ScriptGuid guid)
{
    Role* const role = guid ? Roles().FindRole(guid) : nullptr;
    return role && Role::IsInSafeZone(role->GetServerPos());
}

Role* RoleOf(ScriptGuid guid)
{
    return Roles().FindRole(guid);
}

// As text, since it may be too big for a number.
bool OwnAttribute64(int which)
{
    return Self() && which >= 0 && which < role_attr_ext_max &&
           Return(std::to_string(Self()->m_RoleProperty.Property64[size_t(which)]));
}

const SharedMembers s_values = {
    Same(Member("GetPlayerSelfPropBase", [](int which) { return Base(Self(), which, true); })),
    Same(Member("GetPlayerPropBase", [](ScriptGuid role, int which) { return Base(RoleOf(role), which, false); })),
    Same(Member("GetPlayerSelfProperty32",
                [](int which) { return Attribute(Self(), &CRoleProperty::Property, which); })),
    Same(Member("GetPlayerSelfProperty64", OwnAttribute64)),
    // UI takes any role here.
    {Member("GetPlayerProperty32",
            [](ScriptGuid role, int which) { return Attribute(PlayerOf(role), &CRoleProperty::Property, which); }),
     Member("GetPlayerProperty32",
            [](ScriptGuid role, int which) { return Attribute(RoleOf(role), &CRoleProperty::Property, which); })},
    {Member("GetPlayerProperty64",
            [](ScriptGuid role, int which) { return Attribute(PlayerOf(role), &CRoleProperty::Property64, which); }),
     Member("GetPlayerProperty64",
            [](ScriptGuid role, int which) { return Attribute(RoleOf(role), &CRoleProperty::Property64, which); })},
    Shared<[] { return Self() ? std::optional(std::to_string(Roles().GetPlayerHeroGUID())) : std::nullopt; }>(
        "GetCurHeroGUID"),
    {Member("GetPlayerStatus", PlayerStatus), Member("GetPlayerStatus", ReturnStatus)},
};

// Whose equipment the player looks at.
std::optional<std::string> ViewedPlayer()
{
    const uint64_t player = GUIDataManager::Instance().m_TarRoleGUID;
    return player ? std::optional(std::to_string(player)) : std::nullopt;
}

const ClMembers s_roles = {
    Member("GetKillerName", [] { return PlayerSelf::Get() ? PlayerSelf::Get()->m_KillerName : std::string(); }),
    Member("GetViewEquipTarPlayerGUID", [] { return ViewedPlayer().value_or(""); }),
    Member("RoleInSafeZone", InSafeZone),
};

bool NameHeroes(const RDColor& colour)
{
    Managers::Role()->m_HeroNameColor = colour;
    return true;
}

const UiMembers s_uiRoles = {
    Member("Lua_GetViewEquipTarPlayerGUID",
           [] {
               const auto player = ViewedPlayer();
               return player && Return(*player);
           }),
    Member("Lua_RoleSetDrawAvatar",
           [](ScriptGuid guid, bool isShown) {
               Role* const role = Roles().FindRole(guid);
               if (role)
                   role->m_IsDrawWanted = isShown;
               return role != nullptr;
           }),
    Member("Lua_SetHeroColor", [](TextOrNil text) { return NameHeroes(ColorUtility::GetColor(text)); }),
    Member("Lua_SetHeroColorRGB", [](int r, int g, int b) { return NameHeroes({r, g, b, 255}); }),
};

// ---- Monsters

bool TemplateProperty(std::string_view keyName, int which)
{
    const MonsterDB* const kind = MonsterDBMgr::Instance().GetByKeyName(keyName);
    if (!kind)
        return false;
    switch (which) {
    case 1:
        return Return(kind->Name);
    case 2:
        return Return(kind->Type);
    case 3:
        return Return(kind->Head);
    case 4:
        return Return(kind->Level);
    case 5:
        return Return(double(kind->MultiHPSingleValue));
    case 6:
        return Return(kind->NameColor);
    case 7:
        return Return(double(kind->HP));
    case 8:
        return Return(kind->Model);
    case 9:
        return Return(kind->TimeReborn);
    default:
        return false;
    }
}

std::string MasterName(ScriptGuid guid)
{
    const Monster* const monster = Roles().GetMonster(guid, false);
    const Player* const master = monster && monster->HasMaster() ? Roles().FindMaster(*monster) : nullptr;
    return !monster ? "" : !monster->GetMasterName().empty() ? monster->GetMasterName() : master ? master->name() : "";
}

bool Summary(ScriptGuid guid)
{
    const Monster* const monster = Roles().GetMonster(guid, false);
    const MonsterDB* const kind = monster ? monster->GetMonsterDB() : nullptr;
    return kind && Return(LuaTable::Of(std::to_string(guid), monster->GetMonsterName(), monster->Tile.x,
                                       monster->Tile.z, monster->GetMonsterLevel(), kind->KeyName));
}

// 0 all but the player's own servants, 1 of those that have a master, 2 of those that have none.
int NearMonsters(int count, int which)
{
    if (which < 0 || which > 2 || count == 0 || !Self() || Roles().GetAllMonsters().empty())
        return 0;
    LuaTable rows = LuaTable::New();
    int found = 0;
    for (const Monster* const monster : Roles().GetAllMonsters()) {
        const MonsterDB* const kind = monster->GetMonsterDB();
        const bool fits = which == 0 || monster->HasMaster() == (which == 1);
        if (fits && !monster->IsMyServant())
            rows.Set(++found, LuaTable::Of(monster->GetMonsterName(), monster->Tile.x, ServerTileOf(*monster).y,
                                           std::to_string(monster->DBID), monster->GetMonsterLevel(),
                                           kind ? kind->KeyName : "", double(monster->m_RoleProperty.Property[role_hp]),
                                           double(monster->m_RoleProperty.Property[role_max_hp])));
        if (found >= count)
            break;
    }
    Return(rows);
    return found;
}

const ClMembers s_monsters = {
    Member("GetMonsterTemplateProperty", TemplateProperty),
    Member("GetMonsterMasterName", MasterName),
    Member("GetMonsterEntityPropByGUID", Summary),
    Member("GetNearMonsterListByCount", NearMonsters),
};

// ---- Players around

bool NearPlayers(TextOrNil)
{
    LuaTable rows = LuaTable::New();
    int count = 0;
    for (const Player* const player : Roles().GetNearbyPlayers())
        if (!player->IsPlayerHero())
            rows.Set(++count, LuaTable::Of(player->name(), player->Tile.x, player->Tile.z,
                                           double(player->m_RoleProperty.Property[role_level]),
                                           double(player->m_RoleProperty.Property[role_job]),
                                           player->m_RoleProperty.family_name));
    return Return(rows);
}

// The nearest first; one more than asked for, as scripts know it.
bool NearestPlayers(int most)
{
    std::vector<Player*> players = Self() ? Roles().GetNearbyPlayers() : std::vector<Player*>();
    std::ranges::reverse(players);
    std::ranges::stable_sort(players, {}, [](const Player* player) { return player->Tile.Distance(Self()->Tile); });
    players.resize(std::min(players.size(), size_t(std::max(most, 0)) + 1));
    LuaTable rows = LuaTable::New();
    int count = 0;
    for (const Player* const player : players)
        if (!player->IsPlayerHero())
            rows.Set(++count, LuaTable::Of(player->name(), player->Tile.x, ServerTileOf(*player).y,
                                           double(player->m_RoleProperty.Property[role_level]),
                                           double(player->m_RoleProperty.Property[role_job]),
                                           player->m_RoleProperty.family_name, std::to_string(player->DBID)));
    return Return(rows);
}

const ClMembers s_players = {
    Member("GetNearPlayerList", NearPlayers),
    Member("GetNearPlayerListByCount", NearestPlayers),
};

// ---- Values by name: the server's of any player, the scripts' own of the player's role

PlayerSelfCustomData& Own()
{
    return PlayerSelfCustomData::Own();
}

const ClMembers s_custom = {
    Member("GetPlayerCustomIntData",
           [](ScriptGuid role, std::string_view key) {
               const Player* const player = PlayerOf(role);
               return player ? player->m_CustomData.GetInt(key) : 0;
           }),
    Member("GetPlayerCustomStringData",
           [](ScriptGuid role, std::string_view key) {
               const Player* const player = PlayerOf(role);
               return player ? player->m_CustomData.GetStr(key) : std::string();
           }),
    Member("SetPlayerCustomData", [](std::string_view key, int value) { Own().SetINTData(key, value); }),
    Member("GetPlayerCustomData",
           [](std::string_view key) {
               int32_t value = 0;
               return Own().GetINTData(key, value) && Return(value);
           }),
    Member("SetPlayerCustomDataString", [](std::string_view key, TextOrNil value) { Own().SetStringData(key, value); }),
    Member("GetPlayerCustomDataString",
           [](std::string_view key) {
               std::string value;
               return Own().GetStringData(key, value) && Return(value);
           }),
    Member("SavePlayerCustomData", [] { Own().Save(); }),
};

} // namespace
