// The refine level of one piece of equipment goes over to another one of its kind.
#pragma once

#include "game/windows/forge/forge_window.h"

class EnhanceTransfer : public ForgeWindow {
public:
    explicit EnhanceTransfer(const std::string& ID);

private:
    int CellFor(const Thing& thing, int droppedOn) const override;
    int Refusal(int cell, const Thing& thing) const override;
    void Transfer();
};
