// Sends the player after a link of a quest's text: the pressed one, or the first that leads to something left to do, as
// if he had pressed it.
#pragma once

#include <cstdint>

class RDWndBase;
class RDWndRichEdit;

// The one that is pressed. The scripts hear where it leads.
void FollowLink(RDWndRichEdit& text, RDWndBase& owner);
void FollowFirstLink(RDWndRichEdit& text, RDWndBase& owner, uint32_t quest);
