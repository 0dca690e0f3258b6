// A page about the player's role or about his hero. Both have the same pages, which differ in whose values they show
// and in a few names. What has changed is shown once a frame, on hidden pages too.
#pragma once

#include "game/player/player_self.h"
#include "game/stores/game_data_obsever.h"
#include "game/windows/main/hud_window.h"

#include <cstdint>
#include <optional>
#include <string>

enum class Whose { Player, Hero, Other };

class RolePage : public HudWindow, private RolePropertyObsever {
public:
    void UpDatedataM() override;

protected:
    RolePage(const std::string& ID, RDWndBase* parent, Whose whose) : HudWindow(ID, parent), m_whose(whose) {}

    // Its layout, or the script of that name. True for a layout: a script has set up its controls itself.
    bool BuildPage();
    // Nobody types there, and the text is shown whole.
    void MakeShown(std::string_view ID) const;

    PlayerSelf* Owner() const; // none while he isn't there
    virtual void ShowRole(const PlayerSelf&) {}

    // What his level has, as far as pages show it.
    struct Growth {
        int64_t UpgradeExp, HPRec, MPRec, Poison;
    };
    std::optional<Growth> GrowthOf(const PlayerSelf& role) const;

    const Whose m_whose;

private:
    void UpdataRoleProperty() override { m_isStale |= m_whose == Whose::Player; }
    void UpdataHeroProperty() override { m_isStale |= m_whose == Whose::Hero; }

    bool m_isStale = true;
};

// Of nothing it is 0. More than the whole is more than 1.
inline float RatioOf(int64_t part, int64_t whole)
{
    return whole ? float(part) / float(whole) : 0;
}

const std::string& ProfessionOf(int64_t job); // empty for one that there isn't
