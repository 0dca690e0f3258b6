// Refined equipment gets another kind of refining, for an essence and gold.
#pragma once

#include "game/windows/forge/forge_window.h"

class EnhanceChange : public ForgeWindow {
public:
    explicit EnhanceChange(const std::string& ID);

    void OnAnswer(bool isDone) override;

private:
    int CellFor(const Thing& thing, int droppedOn) const override;
    int Refusal(int cell, const Thing& thing) const override;
    void Change();
};
