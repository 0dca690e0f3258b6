#include "game/stores/slot_collections.h"

void SkillBarData::ClearSkillBarData()
{
    for (ItemGUIDataCL& slot : Data) {
        slot.ImageID = 0;
        slot.ItemCount = 0;
    }
}

void SkillBarData::ClearData()
{
    for (ItemGUIDataCL& slot : Data) {
        slot.ItemID = 0;
        slot.ImageID = 0;
        slot.Type = GUIITEM_NONE;
    }
}

RoleEquimentData::RoleEquimentData()
{
    for (int i = 0; i < SIZE; ++i)
        Data[size_t(i)].ItemPos = SiteAt(i);
}

ItemGUIDataCL* RoleEquimentData::At(int site)
{
    if (kWornSlots.Has(site))
        return &Data[size_t(site - kWornSlots.first)];
    if (kFurtherWornSlots.Has(site))
        return &Data[size_t(site - kFurtherWornSlots.first + kWornSlots.count)];
    return nullptr;
}

void RoleEquimentData::ClearData()
{
    for (ItemGUIDataCL& slot : Data)
        slot.ClearData();
}

const std::array<int, RoleEquimentData::SIZE>& RoleEquimentData::ROLEEQUIMENT_INDEX()
{
    static const auto order = [] {
        using namespace protocol;
        std::array<int, SIZE> sites{site_helmet,  site_necklace, site_wings,  site_medal,  site_amulet, site_shoulder,
                                    site_wrist_0, site_wrist_1,  site_ring_0, site_ring_1, site_juju,   site_shoes,
                                    site_mount,   site_weapon,   site_armor,  site_gem,    site_shield, site_fashion,
                                    site_hat,     site_gloves,   site_jewelry};
        for (int i = kWornSlots.count; i < SIZE; ++i)
            sites[size_t(i)] = SiteAt(i);
        return sites;
    }();
    return order;
}

void ItemTradeData::ClearData()
{
    for (auto* side : {&TarData, &SelfData})
        for (ItemGUIDataCL& slot : *side)
            slot.ClearData();
}
