// What the player is told on the way into the game and out of it. Each box takes the place of the one before.
#pragma once

#include <string>

// Numbers of texts of the language file.
std::string LanguageText(int number);

void ShowBox(const std::string& text); // until it is closed
// After OK the player is at the choice of servers.
void ShowKickOffBox(const std::string& text);
// After OK the client logs in again and goes back to the role.
void ShowReLoginBox(const std::string& text);
