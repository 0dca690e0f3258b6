// What both skill bars share: cells for a run of the player's slots, and what a tap on one does. A slot holds a skill,
// an item or nothing; the server keeps the table.
#pragma once

#include "game/cells/wnd_item_ctrl.h"
#include "game/windows/main/hud_window.h"

#include <cstdint>
#include <string>
#include <vector>

struct MouseImageInfo;
struct SkillDB;

class SkillSlots : public HudWindow {
public:
    static constexpr int kCommonAttack = 25;

    // The picture of what the slots hold may have changed.
    void UpdataGUIFromData();
    // The cell of the skill that waits for its place is marked.
    void ChangeSkillPrepareState();
    static void ChangeAllPrepareStates();
    static void UpdateAll(); // both of them, on all bars
    // The whole table, or one slot.
    static void SaveToServer();
    static void SaveToServer(int index);
    static ItemGUIDataCL& Slot(int index);

    static bool Takes(const MouseImageInfo& what); // some items may not be there
    // What is dragged comes into the slot. Which of the items it was is no matter: it is found by its kind.
    static void Fill(int index, const MouseImageInfo& what);
    // Where the scripts allow a thing only once, its other slot is emptied.
    static void RemoveOther(const MouseImageInfo& carried);
    static int64_t IconOf(int type, int id); // GUIITEM_TYPE; 0 when there is no such thing

protected:
    struct Cell {
        int slot;
        RefTo<RDWndItemCtrl> cell;
        WndRef count, switchTip; // labels of its own, if the layout has them
    };
    struct Targeting {
        bool corpses;       // those that may be chosen count
        bool nearestPlayer; // when there is no monster
    };
    enum class Used { Yes, Nothing }; // Nothing: the slot is empty, or what it held is gone

    SkillSlots(const std::string& ID, RDWndBase* parent, Targeting targeting);
    ~SkillSlots() override;

    // Finds "Skill3" for slot 3 there, and its label "Edit3".
    RDWndItemCtrl* AddCell(int slot, const RDWndBase& parent);
    const std::vector<Cell>& Cells() const { return m_cells; }
    Cell* CellOf(int slot);
    // A pass: counts, what is switched off or lost, and which one is pressed.
    void ShowStates();
    void ShowPressed(int slot) { m_pressedSlot = slot; }

    Used Use(int index);
    // For keys: whoever is chosen already, or nobody. A held key repeats.
    Used UseUntargeted(int index, bool repeats);

private:
    void FindTarget(const SkillDB* skill) const;
    bool HasTarget() const;
    void Strike() const;
    static void UseSkill(ItemGUIDataCL& slot, const SkillDB& skill);
    Used UseItem(ItemGUIDataCL& slot);
    // Nothing of the kind is left.
    virtual void OnUsedUp(ItemGUIDataCL& slot) { slot.ItemGUID = 0; }

    void ShowCounts();
    void ShowSwitchedOff() const;
    bool IsLost(const ItemGUIDataCL& slot) const;

    std::vector<Cell> m_cells;
    Targeting m_targeting;
    int m_pressedSlot = -1; // none
    const bool m_keepsLost; // skills that the player has no more stay there, dim
};
