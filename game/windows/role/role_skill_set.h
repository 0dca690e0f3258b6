// Where the player arranges the slots of his bars. From a palette that the page's script builds, skills and items are
// dragged onto the slots, from slot to slot, and away.
//
// The script says what a control of the palette offers, in its parameter, and which slot the others stand for.
#pragma once

#include "game/gui/item_gui_data.h"
#include "game/windows/main/hud_window.h"

#include <cstdint>
#include <optional>

struct MouseImageInfo;

class RoleSkillSet : public HudWindow {
public:
    RoleSkillSet(const std::string& ID, RDWndBase* parent);
    void UpDatedataM() override;

protected:
    void OnDestroy() override;

private:
    void BindSlots();
    void PickUp(int slot, RDPoint onScreen);
    void PutDown(int slot);
    void EndDrag();
    void Clear(int slot);
    void CheckAndRemoveSameSkill(int slot) const;
    void ShowSlots() const;
    static void Save();

    const bool m_AllowSameSkill;
    // What was taken out of a slot, until it is put down.
    struct Lifted {
        int slot, touchID;
        RDPoint from;
        GUIITEM_TYPE type;
        int id;
    };
    std::optional<Lifted> m_lifted;
};
