// What a role is worth: its class gives something at each level, its things the rest. And how things wear out in
// fights.
#include "game/data/growth_tables.h"
#include "game/data/item_tables.h"
#include "game/protocol/combat_messages.h"
#include "game/protocol/game_codes.h"
#include "game/protocol/role_messages.h"
#include "game/protocol/skill_messages.h"
#include "game/util/guid_utility.h"
#include "sample/server/things.h"
#include "sample/server/town.h"

namespace sample {
namespace {

using namespace protocol;

using Numbers = std::map<int, int64_t>;

template <class Row>
void Add(Numbers& numbers, const Row& row)
{
    numbers[role_max_phy_atk] += row.MaxPhyAtk;
    numbers[role_min_phy_atk] += row.MinPhyAtk;
    numbers[role_max_mag_atk] += row.MaxMagAtk;
    numbers[role_min_mag_atk] += row.MinMagAtk;
    numbers[role_max_tao_atk] += row.MaxTaoAtk;
    numbers[role_min_tao_atk] += row.MinTaoAtk;
    numbers[role_max_phy_def] += row.MaxPhyDef;
    numbers[role_min_phy_def] += row.MinPhyDef;
    numbers[role_max_mag_def] += row.MaxMagDef;
    numbers[role_min_mag_def] += row.MinMagDef;
}

template <class Table>
void AddLevel(Numbers& numbers, const Table& table, const PlayerAppearNtf64& look)
{
    const auto* const row = table.Get(uint32_t(look.level), uint8_t(look.job));
    if (!row)
        return;
    Add(numbers, *row);
    numbers[role_max_brawn] = row->Brawn;
    numbers[role_max_equip_weight] = row->EquipWeight;
    numbers[role_hit] = row->Hit;
    numbers[role_miss] = row->Miss;
    numbers[role_hp_rec] = row->HPRec;
    numbers[role_mp_rec] = row->MPRec;
    numbers[role_poison_rec] = row->Poison;
}

// What the others see of it.
void ShowClothes(Client& client, const std::vector<ITEM_INFO_64>& worn)
{
    PlayerAppearNtf64& look = client.Get<Visitor>().look;
    RoleAppNtf2 change;
    for (const ITEM_INFO_64& thing : worn) {
        if (thing.site == site_weapon)
            change.weapon = thing.id;
        else if (thing.site == site_armor)
            change.body = thing.id;
    }
    if (look.player_guid == 0 || (change.weapon == look.weapon && change.body == look.body))
        return;
    change.player_guid = look.player_guid;
    change.hair = look.hair;
    change.mount = look.mount;
    look.weapon = change.weapon;
    look.body = change.body;
    TellHere(client, change);
}

// A blow wears the weapon, and a little what is worn besides.
template <Declared T>
void OnSpell(Client& client, const T&)
{
    constexpr int kBlow = 120, kOther = 5;
    Belongings::WearOut(client, site_weapon, kBlow);
    Belongings::WearOut(client, site_armor, kOther);
}

const Enter s_numbers{{.inWorld = {On(OnSpell<SpellGrid>), On(OnSpell<SpellTarget>)}}};

} // namespace

void TellNumbers(Client& client)
{
    const u64 role = client.session->role;
    const PlayerAppearNtf64& look = client.Get<Visitor>().look;
    const std::vector<ITEM_INFO_64> worn = Belongings::Worn(client.Server().Kept(), role);
    Numbers numbers;
    if (GUIDUtility::IS_DUMMY_GUID(role))
        AddLevel(numbers, HeroDBMgr::Instance(), look);
    else
        AddLevel(numbers, RoleDBMgr::Instance(), look);
    for (const ITEM_INFO_64& thing : worn)
        if (const ItemDB* const row = ItemDBMgr::Instance().Get(thing.id)) {
            Add(numbers, *row);
            numbers[role_equip_weight] += row->SelfWeight;
        }
    TellAttributes(client, numbers);
    ShowClothes(client, worn);
}

} // namespace sample
