#include "game/util/tables/row_fields.h"

#include "game/data/skill_tables.h"

#include "game/util/tables/script_columns.h"

TABLE_INSTANCE(SkillDBMgr, "db/skill.xml", "技能表")
TABLE_INSTANCE(BuffDBMgr, "db/buff.xml", "Buff表")
TABLE_INSTANCE(EffectDBMgr, "db/effect.xml", "特效表")
TABLE_INSTANCE(JoinHitTable, "db/JoinHitSetting.xml", "战斗设置")
TABLE_INSTANCE(AttDBMgr, "db/att.xml", "属性表")

const RecordType& EffectDB::Layout()
{
    static const RecordType type = RecordType::Of<EffectDB>("EffectDB", {{"Id", &EffectDB::Id}});
    return type;
}

Value SKILL_PROP_VALUE_SWITCH(int number, const SkillDB& row)
{
    return ScriptColumn(SkillDB::Layout(), &row, number);
}

Value BUFF_PROP_VALUE_SWITCH(int number, const BuffDB& row)
{
    return ScriptColumn(BuffDB::Layout(), &row, number);
}

Value ATT_PROP_VALUE_SWITCH(int number, const AttDB& row)
{
    return ScriptColumn(AttDB::Layout(), &row, number);
}
