// Refining: equipment gains a level for stones and gold, or doesn't; once, or again and again up to a level. There are
// two windows for it; the second one knows how likely it is, and takes a lucky stone.
#pragma once

#include "game/windows/forge/forge_window.h"

#include <string>

class LuaHelp;

class RefineWindow : public ForgeWindow {
public:
    struct Style;

    void OnUpdataItem() override;

protected:
    RefineWindow(const std::string& ID, const Style& style);

    int CellFor(const Thing& thing, int droppedOn) const override;
    int Refusal(int cell, const Thing& thing) const override;
    void ShowCosts() override;

private:
    void Press(bool isAutomatic);
    void Refine(bool isStep); // of automatic refining
    bool HasGoal(int level, bool isStep) const;

    const Style& m_style;
    bool m_AutoEnhance = false;
    int m_CurRefineLevel = 0; // of the equipment when it was sent
};

class EquimentEnhance : public RefineWindow {
public:
    explicit EquimentEnhance(const std::string& ID);
};

class EquimentEnhance2 : public RefineWindow {
public:
    explicit EquimentEnhance2(const std::string& ID);
};

// What the scripts say of the kinds of refining, and of the equipment that can be refined.
struct RefineKinds {
    static bool CanRefine(const ItemDB& row);
    static int IdOf(const std::string& name); // 0 for an unknown one
    static std::string NameOf(int id);        // its number for an unknown one
    // The kind that a control of the window shows; empty when nothing is chosen, and the player is told.
    static std::string Chosen(const RDWndBase& window, std::string_view control);
};
