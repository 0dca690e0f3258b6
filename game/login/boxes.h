// What the player is told on the way into the game and out of it. Each box takes the place of the one of its name.
#pragma once

#include "game/data/language_texts.h"

#include <functional>
#include <string>

void ShowBox(const std::string& text); // until it is closed
void ShowBoxThen(const std::string& text, std::function<void()> ok);
// After OK the player is at the choice of servers.
void ShowKickOffBox(const std::string& text);
// After OK the client logs in again and goes back to the role.
void ShowReLoginBox(const std::string& text);
// With a way to say no.
void ShowQuestion(const std::string& name, const std::string& text, std::function<void()> ok,
                  std::function<void()> cancel);
void CloseBox(const std::string& name);
