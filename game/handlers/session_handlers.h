// What the client answers its servers by itself, whatever is on the screen: heartbeats, probes of the way, switches.
#pragma once

// Once, at start-up.
void HandleSessionMessages();
