// The security lock's windows, for whoever isn't its icon.
#pragma once

// What the lock needs next: a password, that it is opened, or the panel with all that can be done with it. Closes it
// when it is open.
void ToggleDefendWindow();
