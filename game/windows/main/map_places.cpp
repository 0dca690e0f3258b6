#include "game/windows/main/map_places.h"

#include "common/json.h"
#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/data/creature_tables.h"
#include "game/data/map_marks.h"
#include "game/data/map_tables.h"

#include <unicode/coll.h>

#include <algorithm>
#include <memory>
#include <set>

namespace {

// Chinese by its sounds.
template <class Element>
void SortByName(std::vector<Element>& list, auto nameOf)
{
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<icu::Collator> order(icu::Collator::createInstance(icu::Locale("zh"), status));
    std::vector<std::pair<std::string, Element>> keyed;
    for (const Element& element : list) {
        const icu::UnicodeString name = icu::UnicodeString::fromUTF8(nameOf(element));
        std::string key = nameOf(element);
        if (U_SUCCESS(status)) {
            key.resize(size_t(order->getSortKey(name, nullptr, 0)));
            order->getSortKey(name, reinterpret_cast<uint8_t*>(key.data()), int32_t(key.size()));
        }
        keyed.emplace_back(std::move(key), element);
    }
    std::ranges::stable_sort(keyed, {}, &std::pair<std::string, Element>::first);
    std::ranges::transform(keyed, list.begin(), [](auto& entry) { return std::move(entry.second); });
}

} // namespace

// Who has none is called by his name.
const std::string& MapPlaces::TitleOf(const NpcDB& npc)
{
    return npc.Subname.empty() || npc.Subname == "0" ? npc.Name : npc.Subname;
}

MapPlaces::MapPlaces(std::string_view map)
{
    std::set<std::string_view> taken;
    for (const JumpDB* jump : JumpConfig::Instance().Data()) {
        const MapDB* to = jump->from_map == map ? MapDBMgr::Instance().GetByKeyName(jump->to_map) : nullptr;
        if (to && !jump->NotShowPathFindingPoint && taken.insert(to->Name).second)
            ways.push_back(
                {to->Name, {int(jump->from_left + jump->from_width / 2), int(jump->from_top + jump->from_height / 2)}});
    }
    taken.clear();
    for (const NpcGenDB* place : MonsterNPCDataMgr::Instance().GetMonsNPCAreas()) {
        const NpcDB* npc =
            place->map_name == map && place->AddToMap ? NpcDBMgr::Instance().GetByKeyName(place->KeyName) : nullptr;
        if (npc && taken.insert(npc->KeyName).second)
            people.push_back({npc, {place->x, place->y}});
    }
    for (const MapiconDB* icon : MapiconDBMgr::Instance().GetData())
        if (icon->KeyName == map && icon->NotKilledImage)
            bosses.push_back({icon});
        else if (icon->KeyName == map && !icon->JumpName.empty())
            names.push_back(icon);
    SortByName(ways, [](const Way& way) -> const std::string& { return way.to; });
    SortByName(people, [](const Person& person) -> const std::string& { return TitleOf(*person.npc); });
}

std::vector<std::string> MapPlaces::Lines(bool withPeople) const
{
    std::vector<std::string> lines;
    for (const Way& way : ways)
        lines.push_back(way.to + std::string(kWaySuffix));
    if (withPeople)
        for (const Person& person : people)
            lines.push_back(TitleOf(*person.npc));
    return lines;
}

void MapPlaces::ReadBossList(std::string_view text)
{
    const nlohmann::json json = nlohmann::json::parse(text, nullptr, false);
    const auto list = json.is_object() ? json.find("bosslist") : json.end();
    if (!json.is_object() || list == json.end() || !list->is_array())
        return CDebug::LogError("MapBossRefreshListAck holds no list");
    std::set<const Boss*> found;
    for (const nlohmann::json& entry : *list) {
        const auto number = [&](const char* name) {
            const auto value = entry.is_object() ? entry.find(name) : entry.end();
            return entry.is_object() && value != entry.end() && value->is_number() ? value->get<int64_t>() : 0;
        };
        const int64_t id = number("id"), x = number("x"), y = number("y"), seconds = number("t");
        const MonsterDB* monster = id > 0 ? MonsterDBMgr::Instance().Get(uint32_t(id)) : nullptr;
        if (!monster || x == -1 || y == -1 || seconds <= 0)
            continue;
        Boss* nearest = nullptr;
        const auto distance = [&](const Boss& boss) {
            const int64_t dx = boss.icon->MapX - x, dy = boss.icon->MapY - y;
            return dx * dx + dy * dy;
        };
        for (Boss& boss : bosses)
            if (boss.icon->MonsterName == monster->KeyName && !found.contains(&boss) &&
                (!nearest || distance(boss) < distance(*nearest)))
                nearest = &boss;
        if (!nearest)
            continue;
        found.insert(nearest);
        nearest->isAlive = false;
        nearest->isAwaited = true;
        nearest->ReliveTime =
            TimerManager::Instance().g_curTime + uint32_t(std::min<int64_t>(seconds, 1'000'000) * 1000);
    }
}
