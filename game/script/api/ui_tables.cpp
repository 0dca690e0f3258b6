// UI: the rows of skills, buffs and attributes, goods of the mall, and the skills that the player has learned.
#include "game/data/item_tables.h"
#include "game/data/skill_tables.h"
#include "game/player/player_self.h"
#include "game/script/api/row_handles.h"

namespace {

using Skills = RowHandles<SkillDBMgr>;
using Goods = RowHandles<MallDBMgr>;

bool ReturnHandle(int handle)
{
    return handle != 0 && Return(handle);
}

bool GetSkillProp(const SkillDB* row, int property)
{
    constexpr int Last = 140;
    return row && property >= 0 && property <= Last && ReturnValue(SKILL_PROP_VALUE_SWITCH(property, *row));
}

// By their ids, how well the player knows them.
bool GetOwnSkills()
{
    const PlayerSelf* const self = PlayerSelf::Get();
    if (!self)
        return false;
    LuaTable skills = LuaTable::New();
    for (const PlayerSkillInfo& skill : self->m_PlayerSkillList)
        skills.Set(int(skill.ID), skill.Proficiency);
    return Return(skills);
}

const UiMembers s_members = {
    Member("Lua_GetSkillTemplateHandleByID", [](int id) { return ReturnHandle(Skills::Give(uint16_t(id))); }),
    // A handle of something else is no skill.
    Member("Lua_GetSkillPropByHandle",
           [](int handle, int property) { return GetSkillProp(Skills::FindQuietly(handle), property); }),
    Member("Lua_GetSkillTemplatePropByID",
           [](int id, int property) { return GetSkillProp(SkillDBMgr::Instance().Get(uint16_t(id)), property); }),
    Member("Lua_GetBuffProp",
           [](int id, int property) {
               const BuffDB* const row = BuffDBMgr::Instance().Get(uint16_t(id));
               return row && ReturnValue(BUFF_PROP_VALUE_SWITCH(property, *row));
           }),
    Member("Lua_GetAttrProp",
           [](int id, int property) {
               const AttDB* const row = AttDBMgr::Instance().Get(uint16_t(id));
               return row && ReturnValue(ATT_PROP_VALUE_SWITCH(property, *row));
           }),
    Member("Lua_GetMallItemHandleByName",
           [](TextOrNil keyName) {
               const MallDB* const row = MallDBMgr::Instance().GetByKeyName(keyName);
               return row && ReturnHandle(Goods::Give(uint16_t(row->ID)));
           }),
    Member("Lua_GetPlayerSelfSkillList", GetOwnSkills),
};

} // namespace
