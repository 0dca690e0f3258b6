// Equipment shows what is hidden in it: up to three attributes, which the next time replaces.
#pragma once

#include "game/windows/forge/forge_window.h"

#include <vector>

class EquimentIdentify : public ForgeWindow {
public:
    explicit EquimentIdentify(const std::string& ID);

    void OnUpdataItem() override;

private:
    int Refusal(int cell, const Thing& thing) const override;
    void ShowCosts() override;
    void Identify();
    // Which of its three attributes count.
    std::vector<int> Identified() const;
};
