// The choices of a running game, for the cloud device that plays on in its place. They go out as one text, which is the
// device's file of settings, and come back where the groups of settings are loaded there. Main thread only.
#pragma once

#include <string>

// Empty without the player's role.
std::string MakeCloudGameConfig();
