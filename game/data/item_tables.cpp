#include "game/util/tables/row_fields.h"

#include "game/data/item_tables.h"

TABLE_INSTANCE(ItemDBMgr)
TABLE_INSTANCE(ItemRefineDBMgr)
TABLE_INSTANCE(SuitDBMgr)
TABLE_INSTANCE(MallDBMgr)
TABLE_INSTANCE(ShopDBMgr)
TABLE_INSTANCE(VipshopDBMgr)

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
