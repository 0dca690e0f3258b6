// What servers refuse, and what they have everybody read.
#pragma once

// Once, at start-up.
void HandleGlobalMessages();
