// What roles own. The client only asks; where a thing lies, what joins what and what is used up is decided here.
#include "sample/server/accounts.h"
#include "sample/server/feature.h"
#include "sample/server/growth.h"
#include "sample/server/loot.h"
#include "sample/server/players.h"
#include "sample/server/things.h"
#include "sample/server/town.h"

#include "game/data/item_tables.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/game_codes.h"
#include "game/protocol/global_messages.h"
#include "game/protocol/item_messages.h"
#include "game/protocol/role_messages.h"
#include "game/protocol/session_messages.h"
#include "game/util/guid_utility.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <span>
#include <vector>

#include "game/protocol/tables.h"

namespace protocol {
RECORD(SampleThings, (u8, hasGifts)(i64, gold)(i64, deposit)(u16, num)(ITEM_INFO_64, list, num))
RECORD(SampleThingNumbers, (u64, last))
RECORD(SamplePurse, (u8, isFilled)(i64, ingots)(i64, boundIngots)(i64, points)(i64, boundGold))
} // namespace protocol

namespace sample {
namespace {

using namespace protocol;

constexpr u64 kFirstNumber = 1'000'001; // the clients take those up to a million for something else
constexpr int kInPack = 10;             // that many come out of a pack

struct Container {
    int first, size;
    role_attr says;
    bool Has(int site) const { return site >= first && site < first + size; }
};
constexpr Container kHerosBag{site_bag_0, 40, role_bag_size_0}; // lies in the larger one
constexpr Container kBag{site_bag_0, 80, role_bag_size_0}, kWarehouse{site_warehouse, 40, role_warehouse_size},
    kLargeWarehouse{site_warehouse_adv, 60, role_warehouse_adv_size};

// What a new role finds with itself: the thing's number, how many, and where. The old weapon won't last long; it is
// the role's own kind.
constexpr int kOldWeapon = site_bag_0;
constexpr struct {
    u16 id, amount, site;
} kGifts[] = {
    {101, 1, site_weapon},
    {111, 1, site_armor},
    {102, 1, site_bag_0},
    {1113, 1, site_bag_0 + 1},
    {114, 1, site_bag_0 + 2},
    {112, 1, site_bag_0 + 3},
    {116, 1, site_bag_0 + 4},
    {116, 1, site_bag_0 + 5},
    {115, 1, site_bag_0 + 6},
    {201, 15, site_bag_0 + 8},
    {202, 20, site_bag_0 + 9},
    {203, 3, site_bag_0 + 10},
    {204, 2, site_bag_0 + 11},
    {104, 1, site_bag_0 + 12},
    {304, 1, site_bag_0 + 19},
    {305, 5, site_bag_0 + 20},
    {201, 4, site_bag_0 + 21},
    {401, 1, site_bag_0 + 24},
    {305, 30, site_warehouse},
    {103, 1, site_warehouse + 1},
    {301, 99, site_warehouse + 2},
    {117, 1, site_warehouse_adv},
    {118, 1, site_warehouse_adv + 1},
};
constexpr int kHerosGifts = 2; // the first ones, and to drink
constexpr u16 kPotions[] = {201, 202};

bool IsWorn(int site)
{
    return !kBag.Has(site) && !kWarehouse.Has(site) && !kLargeWarehouse.Has(site);
}

u16 OldWeaponOf(Client& client, u16 usual)
{
    constexpr u16 kStaff = 103, kBow = 107, kCarvedSword = 108;
    const ROLE_BRIEF_INFO* const role = Players::Of(client);
    const int job = role ? int(role->job) : 0;
    return job == job_mage ? kStaff : job == job_archer ? kBow : job == job_tao ? kCarvedSword : usual;
}

// What people have thrown away, by what it is on the map.
struct Ground {
    std::map<uint64_t, ITEM_INFO_64> things;
};

// The places for a kind of equipment. Some kinds are worn on both sides.
std::pair<int, int> SitesOf(int subType)
{
    if (subType <= equip_jewelry)
        return {subType + (subType > equip_wrist) + (subType > equip_ring),
                subType == equip_wrist || subType == equip_ring};
    return {site_glasses + subType - equip_glasses + (subType > equip_bracelet), subType == equip_bracelet};
}

class Things {
public:
    explicit Things(Client& client) : m_client(client), m_kept(client.OfRole<SampleThings>()) {}
    // To see what would come of it. Nobody hears of that.
    Things(Client& client, SampleThings& trial) : m_client(client), m_kept(trial), m_isTrial(true) {}

    SampleThings& Kept() { return m_kept; }

    ITEM_INFO_64* Find(u64 guid)
    {
        return FindIf([&](const ITEM_INFO_64& thing) { return thing.guid == guid; });
    }
    ITEM_INFO_64* At(int site)
    {
        return FindIf([&](const ITEM_INFO_64& thing) { return thing.site == site; });
    }
    const Container& Bag() const { return GUIDUtility::IS_DUMMY_GUID(m_client.session->role) ? kHerosBag : kBag; }
    int FreeSite() { return FreeSite(Bag()); }
    int FreeSite(const Container& container)
    {
        for (int site = container.first; site < container.first + container.size; ++site)
            if (!At(site))
                return site;
        return site_nullptr;
    }

    // A new one; the client hears of it.
    void Add(u16 id, u16 amount, int site)
    {
        if (ItemDBMgr::Instance().Get(id))
            Add(Make(id, amount), site);
    }
    ITEM_INFO_64 Make(u16 id, int amount)
    {
        ITEM_INFO_64 thing;
        thing.guid = NewNumber();
        thing.id = id;
        thing.amount = u16(amount);
        if (const ItemDB* const row = ItemDBMgr::Instance().Get(id)) {
            thing.name = row->Name;
            thing.max_durability = row->Durability;
            thing.durability = row->Durability;
            thing.use_count = row->UseCount;
            thing.life = row->TimeLimit;
        }
        return thing;
    }
    void Add(ITEM_INFO_64 thing, int site)
    {
        thing.site = u16(site);
        thing.role = m_client.session->role;
        Tell(ItemAddAck64{thing});
        m_kept.list.push_back(std::move(thing));
    }

    // How many of a kind the bag can take.
    int RoomFor(u16 id)
    {
        const ItemDB* const row = ItemDBMgr::Instance().Get(id);
        int room = 0;
        for (int site = kBag.first; row && site < kBag.first + kBag.size; ++site) {
            const ITEM_INFO_64* const thing = At(site);
            room += !thing                                ? std::max<int>(row->Stack, 1)
                    : !thing->is_bound && thing->id == id ? row->Stack - thing->amount
                                                          : 0;
        }
        return room;
    }
    // Onto the stacks of its kind first, then into free cells.
    void Store(u16 id, int amount)
    {
        const ItemDB* const row = ItemDBMgr::Instance().Get(id);
        const int most = row ? std::max<int>(row->Stack, 1) : 0;
        for (size_t i = 0; i < m_kept.list.size() && amount > 0; ++i)
            if (ITEM_INFO_64& stack = m_kept.list[i];
                stack.id == id && !stack.is_bound && kBag.Has(stack.site) && stack.amount < most) {
                const int joins = std::min(most - stack.amount, amount);
                SetAmount(stack, stack.amount + joins);
                amount -= joins;
            }
        while (amount > 0 && most > 0) {
            const int site = FreeSite();
            if (site == site_nullptr)
                break;
            Add(id, u16(std::min(amount, most)), site);
            amount -= std::min(amount, most);
        }
    }

    // As many as fit; the last one is destroyed.
    void Take(ITEM_INFO_64& thing, int amount)
    {
        if (amount < thing.amount)
            return SetAmount(thing, thing.amount - amount);
        Tell(ItemDestroyAck{thing.guid});
        m_kept.list.erase(m_kept.list.begin() + (&thing - m_kept.list.data()));
    }
    // False when there weren't as many in the bag.
    bool TakeKind(u16 kind, int amount)
    {
        while (amount > 0) {
            ITEM_INFO_64* const thing =
                FindIf([&](const ITEM_INFO_64& one) { return one.id == kind && kBag.Has(one.site); });
            if (!thing)
                return false;
            const int taken = std::min<int>(thing->amount, amount);
            Take(*thing, taken);
            amount -= taken;
        }
        return true;
    }
    void SetAmount(ITEM_INFO_64& thing, int amount)
    {
        thing.amount = u16(amount);
        Tell(ItemAttrNtf{thing.guid, item_att_amount, amount});
    }
    void SetSite(ITEM_INFO_64& thing, int site)
    {
        thing.site = u16(site);
        Tell(ItemAttrNtf{thing.guid, item_att_pos, site});
    }

    // Joins the stack that lies there, or changes places with it. Answers why not.
    i32 Move(ITEM_INFO_64& thing, int site)
    {
        if (const i32 fault = MayLie(thing, site))
            return fault;
        ITEM_INFO_64* const other = At(site);
        if (!other || other == &thing) {
            SetSite(thing, site);
        } else if (const int room = RoomOn(*other, thing); room > 0) {
            const int joins = std::min<int>(room, thing.amount);
            if (thing.is_bound && !other->is_bound) {
                other->is_bound = 1;
                Tell(ItemBind{other->guid});
            }
            SetAmount(*other, other->amount + joins);
            Take(thing, joins);
        } else if (MayLie(*other, thing.site)) {
            return ERR_ITEM_SWAP;
        } else {
            SetSite(*other, thing.site);
            SetSite(thing, site);
        }
        return ERR_OK;
    }

    // Stacks first, then by kind, from the first cell on.
    void Arrange(const Container& container)
    {
        for (int site = container.first; site < container.first + container.size; ++site)
            for (int behind = site + 1; behind < container.first + container.size; ++behind) {
                ITEM_INFO_64 *const thing = At(site), *const next = At(behind);
                if (thing && next && thing->is_bound == next->is_bound && RoomOn(*thing, *next) > 0)
                    Move(*next, site);
            }
        std::vector<u64> order;
        for (const ITEM_INFO_64& thing : m_kept.list)
            if (container.Has(thing.site))
                order.push_back(thing.guid);
        std::ranges::stable_sort(order, {}, [&](u64 guid) { return std::pair(Find(guid)->id, -Find(guid)->amount); });
        for (size_t i = 0; i < order.size(); ++i)
            if (ITEM_INFO_64& thing = *Find(order[i]); thing.site != container.first + int(i))
                SetSite(thing, container.first + int(i));
    }

    // With whatever else depends on his things.
    void TellWeight()
    {
        Growth::Refresh(m_client);
        TellAttributes(m_client, {{role_weight, Weight()}});
    }
    i64 Weight() const
    {
        i64 weight = 0;
        for (const ITEM_INFO_64& thing : m_kept.list)
            if (const ItemDB* const row = kBag.Has(thing.site) ? ItemDBMgr::Instance().Get(thing.id) : nullptr)
                weight += i64(row->SelfWeight) * thing.amount;
        return weight;
    }
    void TellGold()
    {
        const SamplePurse& purse = m_client.OfRole<SamplePurse>();
        RoleAttrExtNtf ntf;
        ntf.player_guid = m_client.session->role;
        ntf.attr_name = {role_gold, role_gold_deposit, role_ingot, role_bind_ingot, role_integral, role_bind_gold};
        ntf.attr_value = {m_kept.gold, m_kept.deposit, purse.ingots, purse.boundIngots, purse.points, purse.boundGold};
        m_client.Send(ntf);
    }
    i64& Money(role_attr_ext kind)
    {
        SamplePurse& purse = m_client.OfRole<SamplePurse>();
        return kind == role_ingot        ? purse.ingots
               : kind == role_bind_ingot ? purse.boundIngots
               : kind == role_integral   ? purse.points
               : kind == role_bind_gold  ? purse.boundGold
                                         : m_kept.gold;
    }
    u64 NewNumber()
    {
        u64& last = m_client.Server().Kept().Of<SampleThingNumbers>("").last;
        return last = std::max(last + 1, kFirstNumber);
    }
    template <class Test>
    ITEM_INFO_64* FindIf(Test test)
    {
        const auto found = std::ranges::find_if(m_kept.list, test);
        return found == m_kept.list.end() ? nullptr : &*found;
    }

private:
    template <Declared T>
    void Tell(const T& message)
    {
        if (!m_isTrial)
            m_client.Send(message);
    }

    static int RoomOn(const ITEM_INFO_64& stack, const ITEM_INFO_64& thing)
    {
        const ItemDB* const row = stack.id == thing.id ? ItemDBMgr::Instance().Get(stack.id) : nullptr;
        return row ? row->Stack - stack.amount : 0;
    }

    i32 MayLie(const ITEM_INFO_64& thing, int site)
    {
        const ItemDB* const row = ItemDBMgr::Instance().Get(thing.id);
        if (kBag.Has(site))
            return ERR_OK;
        if (kWarehouse.Has(site) || kLargeWarehouse.Has(site))
            return row && row->Storable ? ERR_OK : ERR_ITEM_SITE;
        if (!row || row->Type != item_type_equip)
            return ERR_ITEM_CANT_EQUIP;
        const PlayerAppearNtf64& look = m_client.Get<Visitor>().look;
        if (row->Level > look.level)
            return ERR_ITEM_EQUIP_LEVEL;
        if (row->Job != job_nullptr && row->Job != look.job)
            return ERR_ITEM_EQUIP_JOB;
        const auto [first, further] = SitesOf(row->SubType);
        return site >= first && site <= first + further ? ERR_OK : ERR_ITEM_EQUIP_NOT_SUIT_SITE;
    }

    Client& m_client;
    SampleThings& m_kept;
    const bool m_isTrial = false;
};

void Answer(Client& client, i32 fault, u64 guid)
{
    if (fault)
        client.Refuse(fault, guid);
    else
        Things(client).TellWeight();
}

void OnMove(Client& client, const ItemMove& request)
{
    Things things(client);
    ITEM_INFO_64* const thing = things.Find(request.item_guid);
    Answer(client, thing ? things.Move(*thing, request.dest_site) : ERR_ITEM_NOT_EXIST, request.item_guid);
}

void OnSplit(Client& client, const ItemSplit& request)
{
    Things things(client);
    ITEM_INFO_64* const thing = things.Find(request.item_guid);
    if (!thing || request.item_amount == 0 || request.item_amount >= thing->amount)
        return Answer(client, ERR_ITEM_SPLIT, request.item_guid);
    const int site = things.FreeSite(kWarehouse.Has(thing->site) ? kWarehouse : things.Bag());
    if (site == site_nullptr)
        return client.Refuse(ERR_ITEM_SPACE_FULL);
    ITEM_INFO_64 part = *thing; // bound when the stack is
    part.guid = things.NewNumber();
    part.amount = request.item_amount;
    things.SetAmount(*thing, thing->amount - request.item_amount);
    things.Add(std::move(part), site);
}

void OnArrange(Client& client, const ItemArrange& request)
{
    Things things(client);
    const Container kinds[] = {things.Bag(), kWarehouse, kLargeWarehouse};
    if (request.type < std::size(kinds))
        things.Arrange(kinds[request.type]);
}

// Equipment is put on, a pack is opened, anything else is used up.
void OnApply(Client& client, const ItemApply& request)
{
    Things things(client);
    ITEM_INFO_64* const thing = things.Find(request.item_guid);
    const ItemDB* const row = thing ? ItemDBMgr::Instance().Get(thing->id) : nullptr;
    if (!row)
        return Answer(client, ERR_ITEM_NOT_EXIST, request.item_guid);
    if (row->Type == item_type_equip)
        return Answer(client, things.Move(*thing, SitesOf(row->SubType).first), request.item_guid);
    if (row->Type == item_type_bundle) {
        const int site = things.FreeSite();
        if (site == site_nullptr)
            return client.Refuse(ERR_ITEM_SPACE_FULL);
        u16 content = 0;
        for (const auto& [id, other] : ItemDBMgr::Instance().Data())
            if (other->BundleDstId == thing->id)
                content = id;
        things.Take(*thing, 1);
        things.Add(content, kInPack, site);
    } else if (row->Type == item_type_consumable) {
        if (client.Get<Visitor>().look.status != 0)
            return Answer(client, ERR_USESTATEWRONG, request.item_guid);
        if (row->SubType == kLeadsHome && GUIDUtility::IS_DUMMY_GUID(client.session->role)) // it stays with him
            return Answer(client, ERR_ITEM_APPLY, request.item_guid);
        OnDrink(client, *row);
        things.Take(*thing, 1);
    } else {
        return Answer(client, ERR_ITEM_APPLY, request.item_guid);
    }
    things.TellWeight();
}

void OnDrop(Client& client, const ItemDrop& request)
{
    Things things(client);
    ITEM_INFO_64* const thing = things.Find(request.item_guid);
    const ItemDB* const row = thing ? ItemDBMgr::Instance().Get(thing->id) : nullptr;
    if (!row || !kBag.Has(thing->site))
        return Answer(client, ERR_ITEM_DROP_NOT_BAG_SITE, request.item_guid);
    if (!row->Dropable)
        return Answer(client, ERR_ITEM_DROP_ITEM, request.item_guid);
    client.Server().Get<Ground>().things[Loot::Leave(client, thing->guid, thing->id)] = *thing;
    things.Take(*thing, thing->amount);
    things.TellWeight();
}

void OnPickUp(Client& client, const ItemPickUp&)
{
    Things things(client);
    auto& ground = client.Server().Get<Ground>().things;
    const int site = things.FreeSite();
    // The client doesn't say what it wants: who carries too much means the coins below. What was thrown away comes back
    // whole, with all that is special about it: it needs a cell of its own.
    const Loot loot = Loot::Take(client, [&](u16 kind, u64 guid) {
        const ItemDB* const row = ItemDBMgr::Instance().Get(kind);
        if (row && things.Weight() + row->SelfWeight >= Growth::MostWeight(client))
            return false;
        return ground.contains(guid) ? site != site_nullptr : things.RoomFor(kind) > 0;
    });
    if (loot.kind == Loot::kCoins)
        return Belongings::GiveGold(client, loot.amount);
    if (const auto thrown = ground.find(loot.guid); thrown != ground.end()) {
        thrown->second.guid = loot.guid; // by it the client knows what it has picked up
        things.Add(std::move(thrown->second), site);
        ground.erase(thrown);
    } else if (loot.kind) {
        things.Store(loot.kind, loot.amount);
    } else { // the client won't ask for it again
        return Answer(client, ERR_ITEM_PICKUP, client.session->role);
    }
    things.TellWeight();
}

// What lies in the warehouses is told only to those who look.
void OnLook(Client& client, const ItemSeg& request)
{
    for (const ITEM_INFO_64& thing : client.OfRole<SampleThings>().list)
        if (thing.site >= request.begin_site && thing.site < request.end_site)
            client.Send(ItemAddAck64{thing});
}

// Somebody else's thing, of which a client knows the number only.
void OnTip(Client& client, const ItemTip& request)
{
    client.Server().Kept().ForEach<SampleThings>([&](const std::string&, const SampleThings& things) {
        for (const ITEM_INFO_64& thing : things.list)
            if (thing.guid == request.item_guid && thing.role == request.owner_guid)
                client.Send(ItemTipNtf64{thing});
    });
}

void MoveGold(Client& client, i64 intoWarehouse)
{
    Things things(client);
    SampleThings& kept = things.Kept();
    if (kept.gold < intoWarehouse || kept.deposit < -intoWarehouse)
        return Answer(client, ERR_DEPOSIT_NOT_ENOUGH_GOLD, 0);
    kept.gold -= intoWarehouse;
    kept.deposit += intoWarehouse;
    things.TellGold();
}

void OnDeposit(Client& client, const GoldDeposit& request)
{
    MoveGold(client, std::max<i64>(request.gold, 0));
}

void OnTake(Client& client, const GoldTake& request)
{
    MoveGold(client, -std::max<i64>(request.gold, 0));
}

void OnEnter(Client& client)
{
    if (ItemDBMgr::Instance().Count() == 0)
        return; // this world has no things
    GlobalNtf switches;
    // The warehouse's keeper doesn't stand in the town, and what quests add to a full bag nails nobody to the ground.
    for (const char* const name : {"RemoteOpenWarehouse", "CanRunWhenOverWeight"}) {
        switches.int_data.emplace_back();
        switches.int_data.back().name = name;
        switches.int_data.back().value = 1;
    }
    client.Send(switches);
    Belongings::Tell(client);
}

const Enter s_items{{
    .inWorld = {On(OnMove), On(OnSplit), On(OnArrange), On(OnApply), On(OnDrop), On(OnPickUp), On(OnLook), On(OnTip),
                On(OnDeposit), On(OnTake)},
    .enters = OnEnter,
}};

} // namespace

void Belongings::Tell(Client& client)
{
    Things things(client);
    TellAttributes(client, {{kBag.says, 40},
                            {role_bag_size_1, things.Bag().size - 40},
                            {kWarehouse.says, kWarehouse.size},
                            {kLargeWarehouse.says, kLargeWarehouse.size}});
    for (const ITEM_INFO_64& thing : things.Kept().list)
        if (kBag.Has(thing.site) || IsWorn(thing.site))
            client.Send(ItemAddAck64{thing});
    if (!things.Kept().hasGifts) {
        things.Kept().hasGifts = 1;
        const bool isHero = GUIDUtility::IS_DUMMY_GUID(client.session->role);
        things.Kept().gold = isHero ? 0 : 1280;
        for (const auto& gift : std::span(kGifts).first(isHero ? kHerosGifts : std::size(kGifts)))
            if (gift.site != kOldWeapon) {
                things.Add(gift.id, gift.amount, gift.site);
            } else if (ITEM_INFO_64 old = things.Make(OldWeaponOf(client, gift.id), 1); !old.name.empty()) {
                old.durability = old.max_durability / 10;
                things.Add(std::move(old), gift.site);
            }
        for (int i = 0; isHero && i < int(std::size(kPotions)); ++i)
            things.Add(kPotions[i], 10, site_bag_0 + i);
    }
    if (SamplePurse& purse = client.OfRole<SamplePurse>();
        !purse.isFilled && !GUIDUtility::IS_DUMMY_GUID(client.session->role)) // a companion has no money of his own
        purse = {.isFilled = 1, .ingots = 500, .boundIngots = 60, .points = 120, .boundGold = 300};
    things.TellGold();
    things.TellWeight();
}

std::vector<ITEM_INFO_64> Belongings::Worn(KeptRecords& kept, u64 role)
{
    std::vector<ITEM_INFO_64> worn = kept.Of<SampleThings>(std::to_string(role)).list;
    std::erase_if(worn,
                  [](const ITEM_INFO_64& thing) { return thing.site >= site_bag_0 && thing.site < site_glasses; });
    return worn;
}

void Belongings::WearOut(Client& client, int site)
{
    ITEM_INFO_64* const thing = Things(client).At(site);
    if (!thing || thing->durability == 0)
        return;
    --thing->durability;
    client.Send(ItemAttrNtf{thing->guid, item_att_durability, thing->durability});
    if (thing->durability == 0) {
        Growth::Refresh(client);
        Players::Tell(
            client, fmt::format("{}坏了，修好之前不顶用。铁匠顾三会修。", ItemDBMgr::Instance().Get(thing->id)->Name));
    }
}

int Belongings::Count(Client& client, u16 kind)
{
    int count = 0;
    for (const ITEM_INFO_64& thing : client.OfRole<SampleThings>().list)
        count += thing.id == kind && kBag.Has(thing.site) ? thing.amount : 0;
    return count;
}

std::vector<const ITEM_INFO_64*> Belongings::Worn(Client& client)
{
    std::vector<const ITEM_INFO_64*> worn;
    for (const ITEM_INFO_64& thing : client.OfRole<SampleThings>().list)
        if (IsWorn(thing.site))
            worn.push_back(&thing);
    return worn;
}

bool Belongings::UseCharm(Client& client, uint8_t kind, int times)
{
    Things things(client);
    ITEM_INFO_64* const charm = things.FindIf([&](const ITEM_INFO_64& thing) {
        const ItemDB* const row = IsWorn(thing.site) ? ItemDBMgr::Instance().Get(thing.id) : nullptr;
        return row && row->JuJuType == kind && thing.use_count >= times;
    });
    if (!charm)
        return false;
    charm->use_count = decltype(charm->use_count)(charm->use_count - times);
    if (charm->use_count > 0)
        client.Send(ItemAttrNtf{charm->guid, item_att_use_count, i32(charm->use_count)});
    else
        things.Take(*charm, charm->amount);
    return true;
}

void Belongings::Take(Client& client, u16 kind, int amount)
{
    Things things(client);
    things.TakeKind(kind, amount);
    things.TellWeight();
}

bool Belongings::Give(Client& client, u16 kind, int amount)
{
    Things things(client);
    if (things.RoomFor(kind) < amount)
        return false;
    things.Store(kind, amount);
    things.TellWeight();
    return true;
}

bool Belongings::Exchange(Client& client, const Kinds& taken, const Kinds& given)
{
    const auto change = [&](Things things) {
        return std::ranges::all_of(taken, [&](const auto& one) { return things.TakeKind(one.first, one.second); }) &&
               std::ranges::all_of(given, [&](const auto& one) {
                   const bool fits = things.RoomFor(one.first) >= one.second;
                   things.Store(one.first, one.second);
                   return fits;
               });
    };
    SampleThings trial = client.OfRole<SampleThings>();
    if (!change(Things(client, trial)))
        return false;
    change(Things(client));
    Things(client).TellWeight();
    return true;
}

void Belongings::GiveMoney(Client& client, role_attr_ext kind, int64_t amount)
{
    Things things(client);
    things.Money(kind) += amount;
    things.TellGold();
}

bool Belongings::CanPay(Client& client, role_attr_ext kind, int64_t amount)
{
    return Things(client).Money(kind) >= amount;
}

std::string Belongings::NameOf(u16 kind, int amount)
{
    const ItemDB* const row = ItemDBMgr::Instance().Get(kind);
    return fmt::format("{}×{}", row ? row->Name : "", amount);
}

std::string Belongings::SumOf(role_attr_ext kind, int64_t amount)
{
    return fmt::format("{}{}", amount, kind == role_ingot ? "元宝" : "金币");
}

const ITEM_INFO_64* Belongings::Tradable(Client& client, u64 guid)
{
    const ITEM_INFO_64* const thing = Things(client).Find(guid);
    const ItemDB* const row = thing ? ItemDBMgr::Instance().Get(thing->id) : nullptr;
    return row && row->Tradable && !thing->is_bound && kBag.Has(thing->site) ? thing : nullptr;
}

std::vector<u8> Belongings::Mark(ITEM_INFO_64 thing)
{
    thing.site = 0;
    SetCounts(thing);
    Buffer bytes;
    Encode(ITEM_INFO_64::kLayout, &thing, bytes);
    return {bytes.Data(), bytes.Data() + bytes.Size()};
}

int Belongings::FreeCells(Client& client)
{
    Things things(client);
    int count = 0;
    for (int site = kBag.first; site < kBag.first + kBag.size; ++site)
        count += !things.At(site);
    return count;
}

std::optional<ITEM_INFO_64> Belongings::TakeOut(Client& client, u64 guid, int amount)
{
    Things things(client);
    ITEM_INFO_64* const thing = things.Find(guid);
    if (!thing || amount <= 0 || amount > thing->amount)
        return std::nullopt;
    ITEM_INFO_64 taken = *thing;
    if (amount < thing->amount)
        taken.guid = things.NewNumber();
    taken.amount = u16(amount);
    things.Take(*thing, amount);
    things.TellWeight();
    return taken;
}

std::optional<ITEM_INFO_64> Belongings::TakeWhole(Client& client, u64 guid)
{
    const ITEM_INFO_64* const thing = Things(client).Find(guid);
    return thing ? TakeOut(client, guid, thing->amount) : std::nullopt;
}

ITEM_INFO_64 Belongings::Make(Client& client, u16 kind, int amount)
{
    return Things(client).Make(kind, amount);
}

bool Belongings::PutIn(Client& client, ITEM_INFO_64 thing)
{
    Things things(client);
    const int site = things.FreeSite();
    if (site == site_nullptr)
        return false;
    if (!thing.guid)
        thing.guid = things.NewNumber();
    things.Add(std::move(thing), site);
    things.TellWeight();
    return true;
}

bool Belongings::PutAt(Client& client, ITEM_INFO_64 thing, int site)
{
    Things things(client);
    const int free = things.At(site) ? things.FreeSite() : site;
    if (!things.Bag().Has(site) || free == site_nullptr)
        return false;
    const u64 guid = thing.guid;
    things.Add(std::move(thing), free);
    if (free != site)
        things.Move(*things.Find(guid), site);
    things.TellWeight();
    return true;
}

void Belongings::PutBack(Client& client, ITEM_INFO_64 thing)
{
    Things things(client);
    const int site = thing.site;
    things.Add(std::move(thing), site);
    things.TellWeight();
}

const ITEM_INFO_64* Belongings::At(Client& client, int site)
{
    return Things(client).At(site);
}

void Belongings::GiveAt(Client& client, u16 kind, int site)
{
    Things(client).Add(kind, 1, site);
}

void Belongings::Change(Client& client, const ITEM_INFO_64& thing)
{
    if (ITEM_INFO_64* const kept = Things(client).Find(thing.guid)) {
        *kept = thing;
        client.Send(ItemUpdateNtf64{thing});
        if (IsWorn(thing.site))
            Growth::Refresh(client);
    }
}

int Belongings::Value(Client& client, u64 guid)
{
    const ITEM_INFO_64* const thing = Things(client).Find(guid);
    const ItemDB* const row = thing ? ItemDBMgr::Instance().Get(thing->id) : nullptr;
    return row && row->Sellable ? int(row->SellPrice) * thing->amount : 0;
}

bool Belongings::Destroy(Client& client, u64 guid)
{
    Things things(client);
    ITEM_INFO_64* const thing = things.Find(guid);
    if (thing)
        things.Take(*thing, thing->amount);
    things.TellWeight();
    return thing;
}

int Belongings::RepairCost(Client& client, u64 guid)
{
    constexpr int kForOne = 200; // of durability
    const ITEM_INFO_64* const thing = Things(client).Find(guid);
    return thing ? (thing->max_durability - thing->durability) / kForOne : 0;
}

std::string Belongings::Repair(Client& client, u64 guid)
{
    ITEM_INFO_64* const thing = Things(client).Find(guid);
    if (!thing)
        return {};
    thing->durability = thing->max_durability;
    client.Send(ItemAttrNtf{guid, item_att_durability, thing->durability});
    Growth::Refresh(client);
    return thing->name;
}

} // namespace sample
