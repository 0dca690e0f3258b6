// A keyboard on the screen for the password. Its keys lie elsewhere each time, so that nobody learns it from the places
// that are touched: first the ten digits, then the letters and "-".
#pragma once

#include "game/gui/wnd_ref.h"
#include "game/login/login_window.h"

#include <array>

class LoginKeyboard : public LoginWindow {
public:
    static constexpr int CHARACTER_COUNT = 37, KEY_COUNT = 38;

    // Types into `edit`.
    LoginKeyboard(const std::string& ID, RDWndBase& parent, RDWndBase& edit);

    char GetCharacter(int key) const;

private:
    void SortData();
    void PrepareKey(int key);
    void ShowCharacters();
    void OnClickKeyCharacter(int key);

    WndRef m_edit;
    std::array<char, CHARACTER_COUNT> m_pInterData{}; // by key: the character's place
    bool m_isUpper = false;
};
