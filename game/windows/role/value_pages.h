// Pages that only show numbers, of the player or his hero.
#pragma once

#include "game/windows/role/role_page.h"

// A page of one of the two.
template <class Page, Whose whose>
struct PageOf : Page {
    PageOf(const std::string& ID, RDWndBase* parent) : Page(ID, parent, whose) {}
};

// Health, weights, attack and defence. The hero's has bars too.
class PropertyPage : public RolePage {
public:
    PropertyPage(const std::string& ID, RDWndBase* parent, Whose whose);

protected:
    void ShowRole(const PlayerSelf& role) override;

private:
    void LabelHeros() const;
    void ShowHerosBars(const PlayerSelf& hero) const;
};
using RolePropertyGUI = PageOf<PropertyPage, Whose::Player>;
using HeroPropertyGUI = PageOf<PropertyPage, Whose::Hero>;

// His class, prestige, how fast he recovers and moves, and the elements.
class StatusPage : public RolePage {
public:
    StatusPage(const std::string& ID, RDWndBase* parent, Whose whose);
    // "+0%" for what the level has; a small loss is "-0%".
    static std::string RecoveryText(int64_t value, int64_t usual);

protected:
    void ShowRole(const PlayerSelf& role) override;
};
using RoleStatusPage = PageOf<StatusPage, Whose::Player>;
using HeroStatusPage = PageOf<StatusPage, Whose::Hero>;

// Intimacy, glory, and of the player what he has done to others.
class OtherPage : public RolePage {
public:
    OtherPage(const std::string& ID, RDWndBase* parent, Whose whose);

protected:
    void ShowRole(const PlayerSelf& role) override;
};
using RoleOther = PageOf<OtherPage, Whose::Player>;
using HeroOther = PageOf<OtherPage, Whose::Hero>;
