#include "game/stores/item_util.h"

#include "game/base/debug.h"
#include "game/data/item_tables.h"
#include "game/protocol/item_extension.h"

#include <set>

using namespace protocol;

namespace {

bool HasType(uint32_t itemId, item_type type)
{
    const ItemDB* const row = ItemDBMgr::Instance().Get(itemId);
    return row && row->Type == type;
}

// Cells ask in each frame; the log says it once.
template <class Record>
bool Read(const ITEM_INFO_64& item, Record& record)
{
    if (ReadExtension(item, record))
        return true;
    static std::set<u64> s_told;
    if (s_told.insert(item.guid).second)
        CDebug::LogError("item {0} ({1}): its extension of {2} bytes is too short", item.guid, item.id, item.ext_len);
    return false;
}

template <class Record>
std::optional<Record> ExtensionOfType(const ITEM_INFO_64& item, item_type type)
{
    Record record;
    if (!HasType(item.id, type) || ExtensionOf(item).empty() || !Read(item, record))
        return std::nullopt;
    return record;
}

} // namespace

Equip64 ItemUtil::GetItemExt(const ITEM_INFO_64* item)
{
    Equip64 equip;
    if (item && HasType(item->id, item_type_equip))
        Read(*item, equip);
    return equip;
}

std::optional<GoldBag> ItemUtil::GetGoldExt(const ITEM_INFO_64& item)
{
    return ExtensionOfType<GoldBag>(item, item_type_gold);
}

std::optional<SkillItem> ItemUtil::GetSkillExt(const ITEM_INFO_64& item)
{
    return ExtensionOfType<SkillItem>(item, item_type_skill);
}

std::string ItemUtil::GetItemFullName(uint32_t itemId)
{
    const ItemDB* const row = ItemDBMgr::Instance().Get(itemId);
    return row ? row->Name : "";
}

void ItemUtil::CheckEquipPropName(ITEM_INFO_64& item)
{
    if (!HasType(item.id, item_type_equip) || ExtensionOf(item).empty())
        return;
    Equip64 equip;
    if (!Read(item, equip) || equip.Version != 0)
        return;
    const u8 length = item.ext_len;
    const auto clean = [](auto& properties) {
        for (Property64& property : properties)
            property.attr_name &= 0xff;
    };
    clean(equip.Quality);
    clean(equip.Gems);
    clean(equip.Identifies);
    clean(equip.Ext);
    equip.RefineData.attr_name &= 0xff;
    WriteExtension(item, equip);
    item.ext_len = length;
}
