// Free points become health, attack and defence: moved here one by one or many at once, and sent together.
#pragma once

#include "game/gui/controls/game_window.h"
#include "game/stores/game_data_obsever.h"

#include <array>
#include <cstdint>
#include <string>

class EnhanceProperty : public GameWindow, private RolePropertyObsever {
public:
    explicit EnhanceProperty(const std::string& ID);

protected:
    void OnDestroy() override;

private:
    static constexpr int kAttributes = 7, kFree = kAttributes; // the free points stand behind them
    using Points = std::array<int64_t, kAttributes + 1>;

    void UpdataRoleProperty() override;
    void Move(int attribute, int64_t points); // from the free ones; back when below 0
    void Show();
    void Send();

    Points m_PropertyPoint{}; // as the server has them
    Points m_CurLeftPoint{};  // as the player wants them
};
