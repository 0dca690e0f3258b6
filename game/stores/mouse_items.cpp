// The player's items under the pointer, and the steps of each frame that keep the slots up to date.
#include "game/data/language_texts.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/mouse_manager.h"
#include "game/gui/ui_manager.h"
#include "game/lua/game_base_bridge.h"
#include "game/stores/bag.h"
#include "game/stores/gui_data_manager.h"

#include <algorithm>

namespace {

class Items : public MouseItems {
public:
    void PlayItemSound(int itemID, bool isPickedUp) override
    {
        if (ItemOwner::Player)
            ItemOwner::Player->PlayItemSound(itemID, isPickedUp ? ITEMSOUNDTYPE_NAQISOUND : ITEMSOUNDTYPE_FANGXIASOUND);
    }
    void InvalidateGUIData() override { GameItemData::Instance().InvalidateGUIData(); }
    void UpdataItemToUI() override { GameItemData::Instance().UpdataItemToUI(); }

    bool PackItemCanDrag() override { return BagTools::PackItemCanDrag(); }
    void TellOnlyFromPack() override { MessageBox::Tell(MultiLanguageManager::Instance().GetText(68)); }
    bool IsCustomLockItem(uint64_t guid) override { return GUIDataManager::Instance().IsCustomLockItem(guid); }
    Owner GetOwner(uint64_t guid) override
    {
        const protocol::ITEM_INFO_64* const item = GameItemData::Instance().GetItemInfoByID(guid);
        if (!item)
            return Owner::None;
        if (GameItemData::IsOf(*item, ItemOwner::Hero))
            return Owner::Hero;
        return GameItemData::IsOf(*item, ItemOwner::Player) ? Owner::Player : Owner::None;
    }
    void OnReqItem(uint64_t guid) override { GameItemData::Instance().OnReqItem(guid); }
    void OnReqHeroItem(uint64_t guid) override { GameItemData::Instance().OnReqHeroItem(guid); }
    bool GetAllowDropHeroPackageItem() override { return GameBaseBridge::GetAllowDropHeroPackageItem(); }
    std::optional<int> FindEmptyPackSlot() override
    {
        const auto& slots = GUIDataManager::Instance().m_PackageData.Data;
        const auto free =
            std::ranges::find_if(slots, [](const ItemGUIDataCL& slot) { return slot.Invalidate && !slot.HasData(); });
        return free == slots.end() ? std::nullopt : std::optional(int(free - slots.begin()));
    }
    void MoveHeroItem(uint64_t guid, int packSite) override { BagTools::MoveFromHero(guid, packSite); }
};

const bool s_fillsMouseItems = [] {
    static Items items;
    MouseManager::Items = &items;
    return UIManager::FrameSteps[UIManager::ItemChanges].Fill([] { GameItemData::Instance().UpdataItemToUI(); }) &&
           UIManager::FrameSteps[UIManager::ItemViews].Fill([] {}); // slots end with their owners
}();

} // namespace
