// CL and UI: what items are, by their records and templates, and how the ground shows and gives them.
#include "game/base/timer_manager.h"
#include "game/data/db_manager.h"
#include "game/data/item_tables.h"
#include "game/lua/lua_help.h"
#include "game/roles/role_manager.h"
#include "game/script/api/guid_argument.h"
#include "game/script/api/row_handles.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/item_classes.h"
#include "game/settings/item_setting.h"
#include "game/stores/bag.h"
#include "game/stores/ground_item_effects.h"
#include "game/stores/item_util.h"
#include "game/util/values/custom_map.h"
#include "game/util/values/utility.h"

#include <lua.hpp>

using namespace protocol;

namespace {

using Templates = RowHandles<ItemDBMgr>;

GameItemData& Store()
{
    return GameItemData::Instance();
}

// ---- Templates and suits

bool GetTemplateProp(const ItemDB* row, int property)
{
    return row && ReturnColumn(ITEM_PROP_VALUE_SWITCH(property, *row));
}

bool GetSuitProp(int id, int property)
{
    const SuitDB* const suit = SuitDBMgr::Instance().Get(uint16_t(id));
    return suit && ReturnColumn(SUIT_PROP_VALUE_SWITCH(property, *suit));
}

bool GetSuitItems(int id)
{
    const std::vector<uint16_t>* const items = DBManager::Instance().GetSuitData(uint16_t(id));
    return items && Return(LuaHelp::ArrayMake(*items));
}

bool ListTemplates()
{
    LuaTable table = LuaTable::New(ItemDBMgr::Instance().Count());
    int count = 0;
    for (const auto& [id, row] : ItemDBMgr::Instance().Data())
        table.Set(++count, LuaTable::Of(row->Id, row->KeyName, row->Name));
    return Return(table);
}

int TemplateOf(std::string_view keyName)
{
    const ItemDB* const row = ItemDBMgr::Instance().GetByKeyName(keyName);
    return row ? Templates::Give(row->Id) : 0;
}

int TemplateOf(ScriptGuid guid)
{
    const ITEM_INFO_64* const item = guid ? Store().GetItemInfoByID(guid) : nullptr;
    return item ? Templates::Give(item->id) : 0;
}

// ---- Records. Their handles end with them.

int HandleOf(ScriptGuid guid)
{
    const ITEM_INFO_64* const item = guid ? Store().GetItemInfoByID(guid) : nullptr;
    return LuaHelp::Instance().ConverPointerToID(const_cast<ITEM_INFO_64*>(item));
}

const ITEM_INFO_64* RecordOf(int handle)
{
    const ITEM_INFO_64* const item = LuaHelp::Instance().ConverIDToPointer<ITEM_INFO_64>(handle);
    if (!item && IPointerInterface::Exists(handle))
        throw ScriptError("the handle " + std::to_string(handle) + " isn't an item's");
    return item;
}

// The seconds that are left; none when it doesn't last for a time, or is over.
bool ReturnLife(const ITEM_INFO_64& item)
{
    const std::optional<uint32_t> since = Store().GetItemTime(item.guid);
    if (Store().IsItemTimeOut(item.guid) || !since)
        return false;
    const int64_t left = int64_t(item.life) - (TimerManager::Instance().g_curTime - *since) / 1000;
    return left >= 0 && Return(left);
}

// The numbers behind those of the template.
bool GetRecordProp(const ITEM_INFO_64* item, int property)
{
    if (!item)
        return false;
    if (property >= 168 && property <= 177) {
        const Equip64 equip = ItemUtil::GetItemExt(item);
        switch (property) {
        case 168:
            return Return(equip.Version);
        case 169:
            return Return(LuaHelp::PropMake(equip.Quality));
        case 170:
            return Return(equip.SlotNum);
        case 171:
            return Return(LuaHelp::ArrayMake(equip.GemSlot));
        case 172:
            return Return(LuaHelp::PropMake(equip.Gems));
        case 173:
            return Return(LuaHelp::PropMake(equip.Identifies));
        case 174:
            return Return(equip.RefineLevel);
        case 175:
            return Return(LuaHelp::PropMake({&equip.RefineData, 1}));
        case 176:
            return Return(equip.LuckCurse);
        default:
            return Return(LuaHelp::PropMake(equip.Ext));
        }
    }
    switch (property) {
    case 148:
        return Return(std::to_string(item->guid));
    case 149:
        return Return(item->id);
    case 150:
        return Return(item->name);
    case 151:
        return Return(std::to_string(item->role));
    case 152:
        return Return(item->site);
    case 153:
        return Return(item->amount);
    case 154:
        return Return(item->durability);
    case 155:
        return Return(item->max_durability);
    case 156:
        return Return(item->use_count);
    case 157:
        return Return(item->is_bound != 0);
    case 158:
        return ReturnLife(*item);
    case 159:
        return Return(item->ext_len);
    default:
        return GetTemplateProp(ItemDBMgr::Instance().Get(item->id), property);
    }
}

// Of any kind.
LuaRef LastAnswer()
{
    lua_State* const L = LuaState::Current();
    lua_getglobal(L, "LuaRet");
    return LuaRef::Pop(L);
}

// Several values of several items: a table for each item, by the numbers of the values.
bool GetPropsOfAll(std::string_view guids, std::string_view properties)
{
    Utility::Texts items, numbers;
    Utility::SplitStringBy(guids, items, ',');
    Utility::SplitStringBy(properties, numbers, ',');
    Utility::EraseEmptyStr(items);
    Utility::EraseEmptyStr(numbers);
    LuaTable all = LuaTable::New();
    bool hasAny = false;
    for (size_t i = 0; i < items.size(); ++i) {
        const ITEM_INFO_64* const item = Store().GetItemInfoByID(ScriptGuid::Read(items[i]));
        LuaTable row = LuaTable::New();
        bool hasValue = false;
        for (const std::string& number : numbers) {
            const int property = int(ScriptGuid::Read(number).value);
            if (!GetRecordProp(item, property))
                continue;
            row.Set(property, LastAnswer());
            hasValue = true;
        }
        if (hasValue)
            all.Set(int(i) + 1, row);
        hasAny |= hasValue;
    }
    return hasAny && Return(all);
}

std::optional<CustomMap> CustomOf(int handle)
{
    const ITEM_INFO_64* const item = RecordOf(handle);
    CustomMap values;
    return item && values.Deserialize(item->custom) ? std::optional(values) : std::nullopt;
}

// ---- Things on the ground

void SetDropColor(int index, uint32_t color)
{
    std::map<int, uint32_t>& colors = DroppedItems::m_ItemDropColorMap;
    if (color != 0)
        colors[index] = color;
    else
        colors.erase(index);
    std::string text;
    for (const int one : {DROP_VALUABLE, DROP_AUTO_PICK, DROP_NAMED}) {
        text += one == DROP_VALUABLE ? "" : "|";
        text += colors.contains(one) ? std::to_string(colors.at(one)) : "";
    }
    if (GameItemSettingData* const settings = GameItemConfigDataPool::Instance().Get()) {
        settings->m_ItemColor = text;
        GameItemConfigDataPool::Instance().Save();
    }
    if (RoleManager* const roles = Managers::Role())
        roles->ReDrawItemName();
}

GameItemSettingData2* Classes()
{
    return GameItemConfigData2Pool::Instance().Get();
}

void SetClassItems(std::string_view name, std::string_view list)
{
    if (name.empty())
        return;
    Utility::Texts texts;
    Utility::SplitStringBy(list, texts, ',');
    std::vector<uint32_t> ids;
    for (const std::string& text : texts) {
        const ScriptGuid id = ScriptGuid::Read(text);
        if (text.empty() || id > UINT16_MAX)
            throw ScriptError("\"" + text + "\" is no template's id");
        ids.push_back(uint32_t(id));
    }
    if (GameItemSettingData2* const classes = Classes()) {
        classes->SetClassificationItems(name, ids);
        GameItemConfigData2Pool::Instance().Save();
    }
}

int ListClasses()
{
    LuaTable table = LuaTable::New();
    int count = 0;
    if (const GameItemSettingData2* const classes = Classes())
        for (const ClassificationConfig* const one : classes->GetClassificationInfo())
            table.Set(++count, one->GetString());
    Return(table);
    return count;
}

std::string MembersOf(std::string_view name)
{
    const GameItemSettingData2* const classes = Classes();
    const ClassificationConfig* const one = classes && !name.empty() ? classes->GetClassificationConfig(name) : nullptr;
    std::string text;
    for (size_t i = 0; one && i < one->m_ItemList.size(); ++i)
        text += (i > 0 ? "," : "") + std::to_string(one->m_ItemList[i]);
    return text;
}

const ClMembers s_records = {
    Member("GetItemEntityHandleByGUID", HandleOf),
    Member("GetItemEntityPropByHandle",
           [](int handle, int property) { return GetRecordProp(RecordOf(handle), property); }),
    Member("GetItemEntityPropByGUID",
           [](ScriptGuid guid, int property) { return GetRecordProp(Store().GetItemInfoByID(guid), property); }),
    Member("GetItemPropsByGuid",
           [](TextOrNil guids, TextOrNil properties) { return GetPropsOfAll(guids, properties); }),
    Member("GetItemEntityCustomVarInt",
           [](int handle, TextOrNil key) {
               const auto values = CustomOf(handle);
               return values ? values->GetInt(key) : 0;
           }),
    Member("GetItemEntityCustomVarStr",
           [](int handle, TextOrNil key) {
               const auto values = CustomOf(handle);
               return values ? values->GetStr(key) : std::string();
           }),
    Member("CompareBetter", [](ScriptGuid guid) { return BagTools::CompareBetter(guid); }),
};

const ClMembers s_templates = {
    Member("GetItemTemplateHandleByID", [](int id) { return Templates::Give(uint16_t(id)); }),
    Member("GetItemTemplateHandleByKeyName", [](TextOrNil keyName) { return TemplateOf(std::string_view(keyName)); }),
    Member("GetItemTemplateHandleByGUID", [](ScriptGuid guid) { return TemplateOf(guid); }),
    Member("GetItemTemplatePropByHandle",
           [](int handle, int property) { return GetTemplateProp(Templates::Find(handle), property); }),
    Member("GetItemTemplatePropByID",
           [](int id, int property) { return GetTemplateProp(ItemDBMgr::Instance().Get(uint16_t(id)), property); }),
    Member("GetItemTemplates", ListTemplates),
    Member("GetMallItemHandleByName",
           [](TextOrNil keyName) {
               const MallDB* const row = MallDBMgr::Instance().GetByKeyName(std::string_view(keyName));
               return row ? RowHandles<MallDBMgr>::Give(row->ID) : 0;
           }),
    Member("GetSuitPropByID", GetSuitProp),
    Member("GetSuitItemListByID", GetSuitItems),
};

const ClMembers s_ground = {
    Member("SetItemEffect",
           [](int index, int image, int, int, int, int) {
               if (GroundItemEffect* const effect = GroundItemEffect::At(index))
                   effect->image = image;
           }),
    Member("SetItemEffectOffset",
           [](int index, int x, int y) {
               if (GroundItemEffect* const effect = GroundItemEffect::At(index))
                   effect->x = x, effect->y = y;
           }),
    Member("SetItemDropColor", SetDropColor),
    Member("GetItemDropColor",
           [](int index) {
               const auto found = DroppedItems::m_ItemDropColorMap.find(index);
               return found == DroppedItems::m_ItemDropColorMap.end() ? 0u : found->second;
           }),
    Member("SetClassificationInfo",
           [](TextOrNil name, bool shows, bool byHand, bool byItself) {
               if (GameItemSettingData2* const classes = name.empty() ? nullptr : Classes()) {
                   classes->SetClassificationInfo(name, shows, byHand, byItself);
                   GameItemConfigData2Pool::Instance().Save();
               }
           }),
    Member("SetItemClickInfo",
           [](int id, bool shows, bool byHand, bool byItself) {
               GameItemSettingData2* const classes = Classes();
               if (!classes || uint16_t(id) == 0 || !ItemDBMgr::Instance().Get(uint16_t(id)))
                   return;
               classes->SetItemInfo(uint16_t(id), shows, byHand, byItself);
               GameItemConfigData2Pool::Instance().Save();
           }),
    Member("SetClassificationItems", [](TextOrNil name, TextOrNil ids) { SetClassItems(name, ids); }),
    Member("GetClassificationsInfo", ListClasses),
    Member("GetClassificationItemIds", [](TextOrNil name) { return MembersOf(name); }),
    Member("GetItemClickInfo",
           [](int id) {
               const GameItemSettingData2* const classes = Classes();
               const ItemPickupConfig* const rule = classes && id > 0 ? classes->GetItemConfig(uint32_t(id)) : nullptr;
               return rule ? rule->GetString() : std::string();
           }),
};

// The same for window scripts, which find handles in LuaRet too.
bool ReturnHandle(int handle)
{
    return handle != 0 && Return(handle);
}

const UiMembers s_windowScripts = {
    Member("Lua_GetItemTemplateHandleByID", [](int id) { return ReturnHandle(Templates::Give(uint16_t(id))); }),
    Member("Lua_GetItemTemplateHandleByGUID", [](ScriptGuid guid) { return ReturnHandle(TemplateOf(guid)); }),
    Member("Lua_GetItemTemplateHandleByKeyName",
           [](TextOrNil keyName) { return ReturnHandle(TemplateOf(std::string_view(keyName))); }),
    Member("Lua_GetItemTemplatePropByHandle",
           [](int handle, int property) { return GetTemplateProp(Templates::Find(handle), property); }),
    // Two steps in one: the first one's handle stays when the second has no answer.
    Member("Lua_GetItemTemplatePropByID",
           [](int id, int property) {
               return ReturnHandle(Templates::Give(uint16_t(id))) &&
                      GetTemplateProp(ItemDBMgr::Instance().Get(uint16_t(id)), property);
           }),
    Member("Lua_GetItemEntityHandleByGUID", [](ScriptGuid guid) { return ReturnHandle(HandleOf(guid)); }),
    Member("Lua_GetItemEntityPropByHandle",
           [](int handle, int property) { return GetRecordProp(RecordOf(handle), property); }),
    Member("Lua_GetItemEntityPropByGUID",
           [](ScriptGuid guid, int property) {
               return ReturnHandle(HandleOf(guid)) && GetRecordProp(Store().GetItemInfoByID(guid), property);
           }),
    Member("Lua_GetItemEntityCustomVarInt",
           [](int handle, TextOrNil key) {
               const auto values = CustomOf(handle);
               return values && Return(values->GetInt(key));
           }),
    Member("Lua_GetItemEntityCustomVarStr",
           [](int handle, TextOrNil key) {
               const auto values = CustomOf(handle);
               return values && Return(values->GetStr(key));
           }),
    Member("Lua_GetSuitPropByID", GetSuitProp),
    Member("Lua_GetSuitItemListByID", GetSuitItems),
};

} // namespace
