#include "sample/server/forge.h"

#include "common/text.h"
#include "engine/core/random.h"
#include "game/data/item_tables.h"
#include "game/protocol/dialog_messages.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/game_codes.h"
#include "game/protocol/item_extension.h"
#include "game/protocol/role_messages.h"
#include "sample/server/feature.h"
#include "sample/server/players.h"
#include "sample/server/quests.h"
#include "sample/server/things.h"
#include "sample/server/town.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <map>
#include <utility>

#include "game/protocol/tables.h" // behind all others

namespace protocol {
RECORD(SampleBaskets, (u8, forge)(u8, mount))
}

namespace sample {
namespace {

using namespace protocol;

constexpr int kLevels = 12;
constexpr u16 kKinds[] = {role_max_phy_atk, role_max_phy_def, role_max_mag_atk, role_max_tao_atk, role_max_hp};
constexpr u16 kEgret = 118;
constexpr int kSharp = 7; // a quest asks for it

// ---- What they take. The clients' scripts know the same prices.

// By their SubType.
enum : u8 { Refines = 10, Brings = 21, Changes = 22, Transfers = 13, Identifies = 3, WildMount = 16, TamesMount = 17 };

constexpr int StonesFor(int level)
{
    return 1 + level / 2;
}
constexpr int GoldFor(int level)
{
    return 20 * (level + 1);
}
constexpr int kChangeGold = 50, kTransferGold = 100, kIdentifyGold = 30, kMountGold = 80, kRestGold = 40;

// In percent. The first five levels are sure.
constexpr int ChanceFor(int level)
{
    return level < 5 ? 100 : 90 - 8 * (level - 5);
}

// The things of a request, and the price of the work on the first one.
class Work {
public:
    Work(Client& client, const SubmitForm& form) : m_client(client)
    {
        for (const PARAM_INFO& value : form.info)
            m_values.emplace_back(value.value.size() < 2 ? ""
                                                         : std::string(value.value.begin() + 2, value.value.end()));
    }

    int Number(size_t value) const
    {
        return value < m_values.size() ? common::WholeNumber<int>(m_values[value]).value_or(0) : 0;
    }
    const ITEM_INFO_64* Thing(size_t value) const { return Belongings::At(m_client, Number(value)); }
    const ItemDB* Row(size_t value) const
    {
        const ITEM_INFO_64* const thing = Thing(value);
        return thing ? ItemDBMgr::Instance().Get(thing->id) : nullptr;
    }
    bool Is(size_t value, u8 type, u8 subType) const
    {
        const ItemDB* const row = Row(value);
        return row && row->Type == type && row->SubType == subType;
    }
    Equip64 Equipment(size_t value) const
    {
        Equip64 equip;
        if (const ITEM_INFO_64* const thing = Thing(value))
            ReadExtension(*thing, equip);
        return equip;
    }

    // Empty when it was paid.
    std::string Pay(int gold, size_t material, int amount) const
    {
        const ITEM_INFO_64* const thing = Thing(material);
        if (!Belongings::CanPay(m_client, gold))
            return "金币不足。";
        if (!thing || thing->amount < amount)
            return "材料不够。";
        Belongings::GiveGold(m_client, -gold);
        Belongings::TakeOut(m_client, thing->guid, amount);
        return "";
    }
    void Change(size_t value, const Equip64& equip) const
    {
        ITEM_INFO_64 thing = *Thing(value);
        WriteExtension(thing, equip);
        Belongings::Change(m_client, thing);
    }

    Client& m_client;

private:
    std::vector<std::string> m_values;
};

bool IsRefinable(const Work& work, size_t value)
{
    const ItemDB* const row = work.Row(value);
    return row && row->Type == item_type_equip && row->CanRefine;
}

std::string Refine(const Work& work, bool hasLuck)
{
    Equip64 equip = work.Equipment(0);
    const int level = equip.RefineLevel, kind = work.Number(hasLuck ? 3 : 2);
    if (!IsRefinable(work, 0) || !work.Is(1, item_type_material, Refines) || level >= kLevels ||
        std::ranges::find(kKinds, kind) == std::end(kKinds))
        return "这样的东西，我炼不了。";
    const bool isLucky = hasLuck && work.Is(2, item_type_material, Brings);
    const u64 luck = isLucky ? work.Thing(2)->guid : 0;
    if (std::string fault = work.Pay(GoldFor(level), 1, StonesFor(level)); !fault.empty())
        return fault;
    if (isLucky)
        Belongings::TakeOut(work.m_client, luck, 1);
    const bool isDone = engine::Random::Int(1, 100) <= ChanceFor(level) + (isLucky ? 10 : 0);
    equip.RefineLevel = u8(isDone ? level + 1 : std::max(level - 1, 0));
    equip.RefineData = {u16(kind), 2 * equip.RefineLevel};
    work.Change(0, equip);
    Quests::Learned(work.m_client, Quests::Refining);
    if (equip.RefineLevel >= kSharp)
        Quests::Learned(work.m_client, Quests::Honing);
    return "";
}

std::string RefineOnce(const Work& work)
{
    return Refine(work, false);
}

std::string RefineWithLuck(const Work& work)
{
    return Refine(work, true);
}

std::string ChangeKind(const Work& work)
{
    Equip64 equip = work.Equipment(0);
    const int kind = work.Number(2);
    if (!IsRefinable(work, 0) || !work.Is(1, item_type_material, Changes) || equip.RefineLevel == 0 ||
        std::ranges::find(kKinds, kind) == std::end(kKinds))
        return "这样的东西，我改不了。";
    if (std::string fault = work.Pay(kChangeGold, 1, 1); !fault.empty())
        return fault;
    equip.RefineData.attr_name = u16(kind);
    work.Change(0, equip);
    return "";
}

std::string Transfer(const Work& work)
{
    Equip64 from = work.Equipment(0), to = work.Equipment(2);
    if (!IsRefinable(work, 0) || !IsRefinable(work, 2) || work.Row(0)->SubType != work.Row(2)->SubType ||
        work.Thing(0) == work.Thing(2) || !work.Is(1, item_type_material, Transfers) || from.RefineLevel == 0 ||
        from.RefineLevel < to.RefineLevel) // the second of two taps
        return "这两件对不上。";
    if (std::string fault = work.Pay(kTransferGold, 1, 1); !fault.empty())
        return fault;
    to.RefineLevel = std::exchange(from.RefineLevel, u8(0));
    to.RefineData = std::exchange(from.RefineData, Property64());
    work.Change(0, from);
    work.Change(2, to);
    return "";
}

// One to three attributes, each once.
void Reveal(Equip64& equip)
{
    constexpr std::array<u16, 6> kHidden = {role_max_hp, role_max_mp,      role_hit,
                                            role_miss,   role_max_phy_def, role_max_phy_atk};
    equip.Identifies = {};
    const int count = engine::Random::Int(1, 3), first = engine::Random::Int(0, int(kHidden.size()) - 1);
    for (int i = 0; i < count; ++i)
        equip.Identifies[size_t(i)] = {kHidden[size_t(first + i) % kHidden.size()], engine::Random::Int(1, 9)};
}

std::string Identify(const Work& work)
{
    const ItemDB* const row = work.Row(0);
    if (!row || !row->Identify || !work.Is(1, item_type_material, Identifies))
        return "看不出什么。";
    if (std::string fault = work.Pay(kIdentifyGold, 1, 1); !fault.empty())
        return fault;
    Equip64 equip = work.Equipment(0);
    Reveal(equip);
    work.Change(0, equip);
    Quests::Learned(work.m_client, Quests::Identifying);
    return "";
}

// A young bird grows up and shows what it can do; a grown one shows something else.
std::string IdentifyMount(const Work& work)
{
    const bool isWild = work.Is(0, item_type_material, WildMount);
    if ((!isWild && !work.Is(0, item_type_equip, equip_mount)) || !work.Is(1, item_type_material, TamesMount))
        return "它不肯过来。";
    const int site = work.Number(0);
    if (std::string fault = work.Pay(kMountGold, 1, 1); !fault.empty())
        return fault;
    if (isWild) {
        Belongings::Destroy(work.m_client, work.Thing(0)->guid);
        Belongings::GiveAt(work.m_client, kEgret, site);
    }
    ITEM_INFO_64 mount = *work.Thing(0);
    Equip64 equip = work.Equipment(0);
    Reveal(equip);
    WriteExtension(mount, equip);
    if (isWild)
        mount.durability /= 3; // growing is tiring
    Belongings::Change(work.m_client, mount);
    if (isWild) {
        ShowFormNtf ntf;
        ntf.form_name = "开光成功表单";
        const std::string text = std::to_string(site);
        ntf.form_content.assign(text.begin(), text.end());
        work.m_client.Send(ntf);
    }
    return "";
}

std::string Rest(const Work& work)
{
    if (!work.Is(0, item_type_equip, equip_mount) || !work.Row(1) || work.Row(1)->KeyName != "安神草" ||
        work.Thing(0)->durability >= work.Thing(0)->max_durability)
        return "它还不想歇。";
    if (std::string fault = work.Pay(kRestGold, 1, 1); !fault.empty())
        return fault;
    ITEM_INFO_64 mount = *work.Thing(0);
    mount.durability = mount.max_durability;
    Belongings::Change(work.m_client, mount);
    return "";
}

struct Service {
    std::string_view choice; // in a talk
    const char* form;
    std::string (*act)(const Work& work);
};
constexpr Service kServices[] = {{"forge#1", "精炼表单", RefineOnce},
                                 {"forge#2", "精炼表单2", RefineWithLuck},
                                 {"forge#3", "精炼改变表单", ChangeKind},
                                 {"forge#4", "精炼转移表单", Transfer},
                                 {"forge#5", "鉴定表单", Identify},
                                 {"mount#1", "开光表单", IdentifyMount},
                                 {"mount#2", "归元表单", Rest}};

// Who wants to try gets what it takes: the thing, and how many.
constexpr std::pair<u16, int> kForgeBasket[] = {{305, 40}, {306, 5}, {307, 10}, {311, 3},
                                                {312, 3},  {321, 3}, {322, 3},  {101, 1}},
                              kMountBasket[] = {{331, 1}, {332, 5}, {333, 3}};

// Once for each role.
template <size_t Size>
void Give(Client& client, const std::pair<u16, int> (&basket)[Size], u8& wasGiven)
{
    if (wasGiven)
        return Players::Tell(client, "头一回的材料已经给过你了，往后要自己备。");
    if (Belongings::FreeCells(client) < int(Size))
        return client.Refuse(ERR_ITEM_SPACE_FULL);
    wasGiven = 1;
    for (const auto& [thing, amount] : basket)
        Belongings::Give(client, thing, amount);
    constexpr int kGold = 2000;
    Belongings::GiveGold(client, kGold);
    Players::Tell(client, fmt::format("{}等{}样东西和{}金币放进了背包。",
                                      ItemDBMgr::Instance().Get(basket[0].first)->Name, Size, kGold));
}

} // namespace

bool Forge::Open(Client& client, std::string_view choice)
{
    const auto service = std::ranges::find(kServices, choice, &Service::choice);
    if (service != std::end(kServices)) {
        ShowFormNtf ntf;
        ntf.form_name = service->form;
        client.Send(ntf);
    } else if (choice == "forge#basket") {
        Give(client, kForgeBasket, client.OfRole<SampleBaskets>().forge);
    } else if (choice == "mount#basket") {
        Give(client, kMountBasket, client.OfRole<SampleBaskets>().mount);
    } else {
        return false;
    }
    return true;
}

std::optional<std::string> Forge::Answer(Client& client, const SubmitForm& form)
{
    const auto service = std::ranges::find(kServices, form.script_name, &Service::form);
    if (service == std::end(kServices) || !client.IsInWorld())
        return std::nullopt;
    return service->act(Work(client, form));
}

} // namespace sample
