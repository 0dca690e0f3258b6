// CL and UI: the rows of skills, buffs and attributes, goods of the mall, and the skills that the player has learned.
#include "game/data/item_tables.h"
#include "game/data/skill_tables.h"
#include "game/player/player_self.h"
#include "game/script/api/row_handles.h"
#include "game/script/api/shared_members.h"

namespace {

using Skills = RowHandles<SkillDBMgr>;
using Goods = RowHandles<MallDBMgr>;

bool ReturnHandle(int handle)
{
    return handle != 0 && Return(handle);
}

bool GetSkillProp(const SkillDB* row, int property)
{
    return row && ReturnColumn(SKILL_PROP_VALUE_SWITCH(property, *row));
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

template <class Table>
auto* RowOf(int id)
{
    return Table::Instance().Get(uint16_t(id));
}

const SharedMembers s_tables = {
    {Member("GetSkillTemplateHandleByID", [](int id) { return Skills::Give(uint16_t(id)); }),
     Member("GetSkillTemplateHandleByID", [](int id) { return ReturnHandle(Skills::Give(uint16_t(id))); })},
    // A handle of something else is no skill.
    Same(Member("GetSkillPropByHandle",
                [](int handle, int property) { return GetSkillProp(Skills::FindQuietly(handle), property); })),
    {Member("GetSkillTemplatePropByID",
            [](int id, int property) { return GetSkillProp(RowOf<SkillDBMgr>(id), property); }),
     Member("GetSkillTemplatePropByID", // the handle stays when there is no such property
            [](int id, int property) {
                return ReturnHandle(Skills::Give(uint16_t(id))) && GetSkillProp(RowOf<SkillDBMgr>(id), property);
            })},
    Same(Member("GetBuffProp",
                [](int id, int property) {
                    const BuffDB* const row = RowOf<BuffDBMgr>(id);
                    return row && ReturnValue(BUFF_PROP_VALUE_SWITCH(property, *row));
                })),
    Same(Member("GetAttrProp",
                [](int id, int property) {
                    const AttDB* const row = RowOf<AttDBMgr>(id);
                    return row && ReturnValue(ATT_PROP_VALUE_SWITCH(property, *row));
                })),
    Same(Member("GetPlayerSelfSkillList", GetOwnSkills)),
};

const UiMembers s_goods = {
    Member("Lua_GetMallItemHandleByName",
           [](TextOrNil keyName) {
               const MallDB* const row = MallDBMgr::Instance().GetByKeyName(keyName);
               return row && ReturnHandle(Goods::Give(row->ID));
           }),
};

} // namespace
