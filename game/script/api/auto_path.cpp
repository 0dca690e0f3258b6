// Ways to people and places that texts, messages and scripts name: on foot, or by a thing that brings the player there.
#include "common/text.h"
#include "game/data/creature_tables.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/data/map_marks.h"
#include "game/data/map_tables.h"
#include "game/data/quest_tables.h"
#include "game/gui/controls/wnd_dialog.h"
#include "game/lua/lua_manager.h"
#include "game/player/player_self.h"
#include "game/roles/role_manager.h"
#include "game/scene/auto_find_path.h"
#include "game/scene/game_scene_manager.h"
#include "game/script/api/gui_public_api.h"
#include "game/script/api/window_arguments.h"
#include "game/session/game_status.h"
#include "game/stores/bag.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/npc_talks.h"
#include "game/stores/prompts.h"
#include "game/stores/quest_data.h"
#include "game/util/values/utility.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

Map& World()
{
    return Managers::Scene()->Map;
}

// ---- On foot

// Whatever he did by himself ends, another way too.
void WalkTo(ServerTile place, int npc, const QuestAction& quest)
{
    if (PlayerSelf* const self = PlayerSelf::Get()) {
        self->Auto.SetAutoAttac(false);
        self->ResetAutoQuestState();
        const ::Tile tile = World().ToClient(place);
        self->SetAutoMove(npc, tile.x, tile.z, &quest);
    }
}

// Where a quest counts monsters in groups, the way to its place ends among them.
bool LeadsToMonsters(int quest)
{
    return quest > 0 && !QuestTemplate::Instance().Get_config(quest).achievements.group_huntings.empty();
}

// `quest` is the one that he goes for; 0 for none.
void GoTo(const std::string& map, ServerTile place, int npc, int quest)
{
    constexpr int kNoWay = 183;
    const QuestAction action{.m_questID = quest,
                             .m_hasMonsterTarget = npc == 0 && LeadsToMonsters(quest),
                             .m_questPos = place,
                             .TargetMapKeyName = map.empty() ? World().MapName : map};
    AutoFindPathObject& route = AutoFindPathObject::Instance();
    if (map.empty() || map == World().MapName) {
        if (place.x == 0 || place.y == 0)
            return;
        route.ClearFindPathData(); // of a way over other maps
        return WalkTo(place, npc, action);
    }
    if (!route.Find(World().MapName, map, World()))
        return Prompts::Show(PromptKind::ChatLine, MultiLanguageManager::Instance().GetText(kNoWay));
    route.SetTargetPlace(map, npc, {place.x, place.y});
    if (!route.IsEmpty())
        WalkTo({int32_t(route.GetTop().from_left), int32_t(route.GetTop().from_top)}, 0, action);
}

// ---- By a thing

bool IsBringer(const ItemGUIDataCL& slot, const std::string& named)
{
    constexpr int kScroll = 5, kToPlaces = 2;
    const ItemDB* const row = slot.HasData() ? ItemDBMgr::Instance().Get(uint16_t(slot.ItemID)) : nullptr;
    return row && ((row->Type == kScroll && row->SubType == kToPlaces) ||
                   (!row->KeyName.empty() && named.find(row->KeyName) != named.npos));
}

// In the open cells of the bag. Without one the scripts offer a way to get it.
bool HasBringer()
{
    const ItemOwner* const player = ItemOwner::Player;
    const std::string named = LuaManager::Instance().GetLuaGlobal("AutoMoveItemsStr", "");
    const auto& bag = GUIDataManager::Instance().m_PackageData.Data;
    for (int page = 0; player && page < PackData::PAGE_COUNT && player->GetBagPageSize(page) > 0; ++page)
        for (int i = 0; i < std::min(player->GetBagPageSize(page), PackData::SIZE); ++i)
            if (IsBringer(bag[size_t(page * PackData::SIZE + i)], named))
                return true;
    LuaManager::CallFunction("OnAutoMoveItemFaild");
    return false;
}

// The quest, and whether it is done, go along.
void BringTo(std::string_view person, std::string_view map, std::string_view x, std::string_view y,
             const RichEditScripData& link)
{
    const std::string quest = link.Get("QUESTID");
    const bool isReady = QuestData::Instance().IsQuestReady(uint32_t(Utility::Atoi(quest)));
    SubmitScriptForm("Hyperlink", "main",
                     fmt::format("{}#{}#{}#{}#{}#{}", person, map, x, y, quest,
                                 quest.empty() ? ""
                                 : isReady     ? "2"
                                               : "1"));
}

int Number(const RichEditScripData& link, std::string_view key)
{
    return Utility::Atoi(link.Get(key));
}

// ---- What others ask for

// "1#person" or "2#map#x#y", from the servers' forms.
void GoByForm(const std::string& form)
{
    Utility::Texts parts;
    Utility::Split_by(Utility::Replace_all(form, " ", "") + "#", parts, '#');
    std::erase(parts, "");
    if (parts.size() == 2 && parts[0] == "1")
        GUIPublicApi::AutoFindPathByNPCKeyName(parts[1], 0);
    else if (parts.size() == 4 && parts[0] == "2")
        GUIPublicApi::AutoFindPathByMapPos(parts[1], Utility::Atoi(parts[2]), Utility::Atoi(parts[3]));
}

const bool s_fillsCheckNpcInTalkDistance = RDWndDialog::CheckNpcInTalkDistance.Fill([](int templateId) {
    return GUIPublicApi::CheckNpcInTalkDistance(templateId);
}) && NpcTalks::GoTo.Fill([](const std::string& link) {
    GUIPublicApi::AutoFindPathByNPCKeyName(NpcTalks::PersonOf(link), 0);
}) && NpcTalks::GoByForm.Fill(GoByForm);

const ClMembers s_ways = {
    Member("AutoRunByPos", [](TextOrNil map, int x, int y) { GUIPublicApi::AutoFindPathByMapPos(map, x, y); }),
    Member("AutoFindPathByNPCKeyName",
           [](TextOrNil name, int quest) { GUIPublicApi::AutoFindPathByNPCKeyName(name, uint32_t(quest)); }),
};

} // namespace

// ---- Links

void GUIPublicApi::OnRichEditLinkControl(const RichEditScripData& link)
{
    GoTo(link.Get("MAP"), {Number(link, "POSX"), Number(link, "POSY")}, 0, Number(link, "QUESTID"));
}

void GUIPublicApi::OnRichEditLinkControlAutoMove(const RichEditScripData& link)
{
    const std::string map = link.Get("MAP");
    if (HasBringer() && !map.empty())
        BringTo("", map, std::to_string(Number(link, "POSX")), std::to_string(Number(link, "POSY")), link);
}

void GUIPublicApi::OnRichEditNPCLinkControl(const RichEditScripData& link)
{
    if (link.Find("NPCID"))
        AutoFindPathByNPCID(Number(link, "NPCID"));
    else if (link.Find("NPCKEYNAME") && link.Find("QUESTID"))
        AutoFindPathByNPCKeyName(link.Get("NPCKEYNAME"), uint32_t(Number(link, "QUESTID")));
}

void GUIPublicApi::OnRichEditNPCLinkControlAutoMove(const RichEditScripData& link)
{
    const std::string person = GetNPCLinkKeyName(link);
    if (HasBringer() && !person.empty())
        BringTo(person, "", "", "", link);
}

std::string GUIPublicApi::GetNPCLinkKeyName(const RichEditScripData& link)
{
    return NpcTalks::PersonOf(link);
}

// ---- Ways

void GUIPublicApi::AutoFindPathByNPCID(int npc)
{
    if (const NpcDB* const row = NpcDBMgr::Instance().Get(uint16_t(npc)))
        AutoFindPathByNPCKeyName(row->KeyName, 0);
}

// Where he stands on this map, else the first place on any.
void GUIPublicApi::AutoFindPathByNPCKeyName(std::string_view keyName, uint32_t quest)
{
    const NpcDB* const row = NpcDBMgr::Instance().GetByKeyName(keyName);
    const auto& marks = MonsterNPCDataMgr::Instance();
    const NpcGenDB* mark = marks.GetMonsNPCArea(keyName, World().MapName);
    if (!mark) {
        const auto any = std::ranges::find(marks.GetMonsNPCAreas(), keyName, &NpcGenDB::KeyName);
        mark = any == marks.GetMonsNPCAreas().end() ? nullptr : *any;
    }
    if (row && mark)
        GoTo(mark->map_name, {mark->x, mark->y}, row->Id, int(quest));
}

void GUIPublicApi::AutoFindPathByMapPos(std::string_view map, int x, int y)
{
    GoTo(std::string(map), {x, y}, 0, 0);
}

// Someone of that row who is in sight, else the one with that id.
static Npc* PersonInSight(int templateId, uint64_t otherwise)
{
    const auto& people = Managers::Role()->GetNpcList();
    const auto found = std::ranges::find(people, templateId, &Npc::NpcId);
    return found != people.end() ? *found : otherwise ? Managers::Role()->GetNPC(otherwise) : nullptr;
}

bool GUIPublicApi::CheckNpcInTalkDistance(int templateId, uint64_t npc)
{
    PlayerSelf* const self = PlayerSelf::Get();
    Npc* const person = self && self->IsAlive() ? PersonInSight(templateId, npc) : nullptr;
    return person &&
           uint32_t(self->GetServerPos().Distance(person->GetServerPos())) < GameStatus::Instance().m_NPCTalkDistance;
}
