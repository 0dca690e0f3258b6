// What the rooms of talk and quests want to know of the people in sight.
#include "game/data/creature_tables.h"
#include "game/roles/role_manager.h"
#include "game/stores/npc_talks.h"

namespace {

const NpcDB* RowOf(uint64_t guid)
{
    const RoleManager* const roles = Managers::Role();
    const Npc* const person = roles ? roles->GetNPC(guid) : nullptr;
    return person ? person->GetNpcDB() : nullptr;
}

void SetQuestMark(uint16_t npc, int state)
{
    if (RoleManager* const roles = Managers::Role())
        roles->SetNPCQuestStatus(npc, state);
}

const bool s_filled = NpcTalks::RowOf.Fill(RowOf) && NpcTalks::SetQuestMark.Fill(SetQuestMark);

} // namespace
