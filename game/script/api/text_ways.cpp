// The ways that texts, servers and scripts send the player: to a person or a place, on his own feet or by a thing that
// the server takes for bringing him there.
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/data/map_marks.h"
#include "game/data/quest_tables.h"
#include "game/player/player_self.h"
#include "game/roles/role_manager.h"
#include "game/scene/auto_find_path.h"
#include "game/scene/game_scene_manager.h"
#include "game/script/api/gui_public_api.h"
#include "game/script/api/window_arguments.h"
#include "game/script/runtime/lua_manager.h"
#include "game/stores/bag.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/npc_talks.h"
#include "game/stores/prompts.h"
#include "game/stores/quest_data.h"
#include "game/util/values/utility.h"

#include <algorithm>

namespace {

int NumberOf(const RichEditScripData& link, std::string_view key)
{
    return int(Utility::Atoi(link.Get(key)));
}

const Npc* FindPerson(int id)
{
    for (const Npc* const person : Managers::Role()->GetNpcList())
        if (person->NpcId() == id)
            return person;
    return nullptr;
}

// `person` is who is talked to there; 0 for nobody.
void WalkTo(const std::string& mapName, ServerTile place, int person)
{
    constexpr int kNoWay = 183;
    PlayerSelf* const player = PlayerSelf::Get();
    const Map& map = Managers::Scene()->Map;
    if (!player || map.MapName.empty())
        return;
    if (!mapName.empty() && mapName != map.MapName) {
        AutoFindPathObject& route = AutoFindPathObject::Instance();
        if (!route.Find(map.MapName, mapName, map))
            return Prompts::Show(PromptKind::ChatLine, MultiLanguageManager::Instance().GetText(kNoWay));
        route.SetTargetPlace(mapName, person, {place.x, place.y});
        const JumpDB& jump = route.GetTop();
        return player->PushMoveCommand(map.ToClient({int32_t(jump.from_left), int32_t(jump.from_top)}));
    }
    if (place.x == 0 || place.y == 0)
        return;
    const Npc* const there = person ? FindPerson(person) : nullptr;
    if (there)
        player->PushMoveCommand(there->Tile, 1, eMoveToAction::PathfindToTalk, there->DBID);
    else
        player->PushMoveCommand(map.ToClient(place), person ? 1 : 0);
}

void WalkToPerson(const std::string& keyName)
{
    const NpcDB* const row = NpcDBMgr::Instance().GetByKeyName(keyName);
    const MonsterNPCDataMgr& places = MonsterNPCDataMgr::Instance();
    const NpcGenDB* place = places.GetMonsNPCArea(keyName, Managers::Scene()->Map.MapName);
    for (const NpcGenDB* const other : places.GetMonsNPCAreas())
        if (!place && other->KeyName == keyName)
            place = other;
    if (row && place)
        WalkTo(place->map_name, {place->x, place->y}, row->Id);
}

// ---- Being brought there

bool HasWayScroll()
{
    constexpr int kScroll = 5, kOfWays = 2; // ItemDB::Type and SubType
    const std::string further = LuaManager::Instance().GetLuaGlobal("AutoMoveItemsStr", std::string());
    for (const ItemGUIDataCL& slot : GUIDataManager::Instance().m_PackageData.Data) {
        const ItemDB* const row = slot.HasData() ? ItemDBMgr::Instance().Get(uint16_t(slot.ItemID)) : nullptr;
        if (row && ((row->Type == kScroll && row->SubType == kOfWays) ||
                    (!row->KeyName.empty() && further.find(row->KeyName) != further.npos)))
            return true;
    }
    return false;
}

void AskToBeBrought(const RichEditScripData& link, const std::string& target)
{
    if (!HasWayScroll()) {
        LuaManager::CallFunction("OnAutoMoveItemFaild");
        return;
    }
    const std::string quest = link.Get("QUESTID");
    const char* const state = quest.empty()                                                        ? ""
                              : QuestData::Instance().IsQuestReady(uint32_t(Utility::Atoi(quest))) ? "2"
                                                                                                   : "1";
    if (!target.empty())
        SubmitScriptForm("Hyperlink", "main", target + "#" + quest + "#" + state);
}

// ---- Links

void GoToPlace(const RichEditScripData& link)
{
    const std::string map = link.Get("MAP");
    const int x = NumberOf(link, "POSX"), y = NumberOf(link, "POSY");
    if (GUIPublicApi::IsAutoMoveLink(link))
        AskToBeBrought(link, map.empty() ? map : "#" + map + "#" + std::to_string(x) + "#" + std::to_string(y));
    else
        WalkTo(map, {x, y}, 0);
}

// A quest of that person opens as soon as the player stands there.
void GoToPerson(const RichEditScripData& link)
{
    const std::string person = NpcTalks::PersonOf(link), quest = link.Get("QUESTID");
    const NpcQuestBindingDBMgr& people = NpcQuestBindingDBMgr::Instance();
    const int id = int(Utility::Atoi(quest));
    if (!person.empty() && id != 0 && (people.Giver(id) == person || people.Receiver(id) == person))
        QuestData::Instance().m_NextAutoMoveData = {uint32_t(id), GUIStringParse::DeParseScriptData(link),
                                                    NEXT_AUTO_OPEN_QUEST};
    if (GUIPublicApi::IsAutoMoveLink(link))
        AskToBeBrought(link, person.empty() ? person : person + "###");
    else
        WalkToPerson(person);
}

const bool s_filled =
    GUIPublicApi::GoToPlace.Fill(GoToPlace) && GUIPublicApi::GoToPerson.Fill(GoToPerson) &&
    NpcTalks::GoTo.Fill([](const std::string& link) { WalkToPerson(NpcTalks::PersonOf(link)); }) &&
    NpcTalks::GoByForm.Fill([](const std::string& form) {
        Utility::Texts all, parts;
        Utility::Split_by(Utility::Replace_all(form, " ", "") + "#", all, '#');
        std::ranges::copy_if(all, std::back_inserter(parts), [](const auto& part) { return !part.empty(); });
        if (parts.size() == 2 && parts[0] == "1")
            WalkToPerson(parts[1]);
        else if (parts.size() == 4 && parts[0] == "2")
            WalkTo(parts[1], {int(Utility::Atoi(parts[2])), int(Utility::Atoi(parts[3]))}, 0);
    });

const ClMembers s_ways = {
    Member("AutoRunByPos",
           [](TextOrNil map, int x, int y) {
               WalkTo(std::string(map), {x, y}, 0);
           }),
    Member("AutoFindPathByNPCKeyName", [](TextOrNil name, int /*quest*/) { WalkToPerson(std::string(name)); }),
};

} // namespace
