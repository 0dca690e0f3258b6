// Mounts show what is in them, and find rest.
#pragma once

#include "game/windows/forge/forge_window.h"

class HorseIdentify : public ForgeWindow {
public:
    explicit HorseIdentify(const std::string& ID);

    void OnAnswer(bool isDone) override;
    void MoveToHorseCtrl(int site); // the mount that lies there in the bag; none empties the cell

private:
    int CellFor(const Thing& thing, int droppedOn) const override;
    int Refusal(int cell, const Thing& thing) const override;
    void ShowCosts() override;
    void Identify();
};

class HorseRestore : public ForgeWindow {
public:
    explicit HorseRestore(const std::string& ID);

private:
    int CellFor(const Thing& thing, int droppedOn) const override;
    int Refusal(int cell, const Thing& thing) const override;
    void ShowCosts() override;
    void Restore();
};
