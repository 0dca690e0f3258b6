// The bar at the lower edge: experience, weight, the place where the player stands, and the buttons of the game. Each
// button is bound by its name, so a layout may have any of them.
#pragma once

#include "game/stores/game_data_obsever.h"
#include "game/windows/main/hud_window.h"

#include <cstdint>
#include <string>
#include <string_view>

class Npc;

class GameMainBar : public HudWindow, private RolePropertyObsever {
public:
    GameMainBar(const std::string& ID, RDWndBase* parent);

    // Of the map that the player is on, as players read it. A map without a name keeps that of the one before.
    static const std::string& MapName();

    void UpDatedataM() override;
    // Between its buttons the world takes the presses.
    bool PtInWindowM(int, int) override { return false; }

private:
    void UpdataRoleProperty() override { NoteNews(); }
    void UpdataHeroProperty() override { NoteNews(); }

    void BindButtons();
    void PlaceStrip() const;
    void ShowRole(const Player& role);
    void ShowHero() const;
    void HintPair(std::string_view ID, int64_t value, int64_t most) const;
    void SetAttackMode(int mode);
    void ShowBag();
    void ShowRequests() const;
    void ShowPlace();
    void OfferTalk();
    Npc* NearestToTalkTo(const Player& self) const;

    int m_CurrentAttactMode = 255; // none yet
    int m_updates = 0;
    int m_LastPackageLeftCount = 65535;
    uint32_t m_UpdateQuickNpcTalkTick = 0, m_QuickNpcTalkDistance = 0;
    std::string m_shownPlace;
};
