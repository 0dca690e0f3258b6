#include "game/util/tables/row_fields.h"

#include "game/data/skill_tables.h"

#include "game/util/tables/script_columns.h"

TABLE_INSTANCE(SkillDBMgr)
TABLE_INSTANCE(BuffDBMgr)
TABLE_INSTANCE(EffectDBMgr)
TABLE_INSTANCE(JoinHitTable)
TABLE_INSTANCE(AttDBMgr)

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
