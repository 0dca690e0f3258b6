#include "game/util/tables/row_fields.h"

#include "game/data/item_tables.h"

#include "game/util/tables/script_columns.h"

TABLE_INSTANCE(ItemDBMgr, "db/item.xml", "道具表")
TABLE_INSTANCE(ItemRefineDBMgr, "db/item_refine.xml", "精炼表")
TABLE_INSTANCE(SuitDBMgr, "db/suit.xml", "套装表")
TABLE_INSTANCE(MallDBMgr, "db/mall.xml", "商城表")
TABLE_INSTANCE(ShopDBMgr, "db/shop.xml", "商店表")
TABLE_INSTANCE(VipshopDBMgr, "db/vipshop.xml", "VIP商店表")

// From 10001 on scripts know ten attributes, each followed by its value, and what counts for any suit. In the row they
// stand behind ModelScale: first all attributes, then all values.
Value ITEM_PROP_VALUE_SWITCH(int number, const ItemDB& row)
{
    constexpr int kOwn = 148, kAdded = 10001, kAttributes = 10;
    if (number < kOwn)
        return ScriptColumn(ItemDB::Layout(), &row, number);
    const int added = number - kAdded;
    if (added < 0)
        return {};
    const int column = added >= 2 * kAttributes ? added : added / 2 + (added % 2 ? kAttributes : 0);
    return ScriptColumn(ItemDB::Layout(), &row, kOwn + 1 + column);
}

Value SUIT_PROP_VALUE_SWITCH(int number, const SuitDB& row)
{
    return ScriptColumn(SuitDB::Layout(), &row, number);
}

MallDB* MallDBMgr::GetByKeyName(std::string_view keyName) const
{
    MallDB* const* found = m_names.Find(keyName);
    return found ? *found : nullptr;
}

void MallDBMgr::Clear()
{
    KeyedTable::Clear();
    m_names.clear();
}

uint32_t ShopDBMgr::PictureOf(uint16_t shop) const
{
    const Inner* rows = Get(shop);
    return rows && !rows->empty() ? (rows->end() - 1)->second->Icon : 0;
}
