// The phone's side may end the game or bring another account at any time: through a partner's channel, or the portal.
#pragma once

// Listens to it. Once, at the start.
void HandleChannelCalls();

// A token that came from outside was refused. True when the phone wants the game's own login to open instead; it does
// then.
bool OpenOwnLogin();
