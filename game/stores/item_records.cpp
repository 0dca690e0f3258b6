#include "game/stores/item_records.h"

#include <fmt/format.h>

std::string ItemPickupConfig::GetString() const
{
    return fmt::format("{},{},{:d},{:d},{:d}", m_TemplateId, m_Name, m_ShowName, m_ManualPickup, m_AutoPickup);
}
