// What someone wears, and himself dressed in it: the player, his hero, or another player whom he looks at. The script
// or layout has cells "Equiment0" and so on in the order of RoleEquimentData::ROLEEQUIMENT_INDEX, as many as it likes.
#pragma once

#include "game/cells/wnd_item_ctrl.h"
#include "game/stores/game_item_data.h"
#include "game/stores/slot_collections.h"
#include "game/windows/role/role_page.h"

#include <cstdint>
#include <string>
#include <vector>

class EquimentPage : public RolePage, private ItemView {
public:
    // His things have changed.
    void UpdateDataTOGUI();
    void UpDatedataM() override;

protected:
    EquimentPage(const std::string& ID, RDWndBase* parent, Whose whose);

    RoleEquimentData& Things() const;
    template <class Prepare>
    void ForEachCell(Prepare prepare) const
    {
        for (const RefTo<RDWndItemCtrl>& cell : m_cells)
            if (RDWndItemCtrl* const there = cell.Get())
                prepare(*there);
    }
    // Where a layout has only the figure's own places, and what empty ones show.
    void PlaceLargeCells(int x, int y) const;
    void ShowEmptyPlaces(int gender) const;
    // Hair is a model.
    void ShowFigure(int gender, int job, uint32_t hair) const;
    void ShowEffects(const EquipmentEffects& effects) const;
    void ShowFamily(const std::string& name, const std::string& title) const;

private:
    void OnSlotsFilled() override;
    void UpdateAvatar();
    int RefineLevel() const;
    void ShowBadge() const;
    void FillBadgeTip(int tip) const;

    std::vector<RefTo<RDWndItemCtrl>> m_cells;
    bool m_isHatHidden = false, m_isShieldHidden = false; // as he is dressed
};

// The first page of the player's own window. What he wears is dragged from here, and to here.
class RoleEquiment : public EquimentPage {
public:
    RoleEquiment(const std::string& ID, RDWndBase* parent);
    void UpDatedataM() override;
    bool DoHookDrag(RDWndBase& window) override;

protected:
    void OnDestroy() override;

private:
    void ShowRole(const PlayerSelf& role) override;
    void ItemDragBegin(RDWndItemCtrl& cell);
    void OnLBtnUp(RDWndItemCtrl& cell);

    const RDWndBase* m_pressed = nullptr; // the cell where the drag began; only compared
    uint32_t m_DragStartTime = 0;
    uint64_t m_held = 0; // the item that the scripts hear of when it is held for long
};

class HeroEquiment : public EquimentPage {
public:
    HeroEquiment(const std::string& ID, RDWndBase* parent);

protected:
    void OnDestroy() override;

private:
    void ShowRole(const PlayerSelf& hero) override;
};
