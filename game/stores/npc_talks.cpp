#include "game/stores/npc_talks.h"

#include "game/data/creature_tables.h"
#include "game/gui/controls/rich_text_markup.h"
#include "game/util/values/utility.h"

std::string NpcTalks::PersonOf(const RichEditScripData& link)
{
    const std::string* const id = link.Find("NPCID");
    if (!id)
        return link.Get("NPCKEYNAME");
    const NpcDB* const row = NpcDBMgr::Instance().Get(uint16_t(Utility::Atoi(*id)));
    return row ? row->KeyName : std::string();
}

std::string NpcTalks::PersonOf(std::string_view link)
{
    RichEditScripData record;
    GUIStringParse::ParseControlCodeZ(link, record);
    return PersonOf(record);
}
