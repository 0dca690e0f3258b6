// Sends the player after the first link of a quest's text, as if he had pressed it.
#pragma once

#include <cstdint>

class RDWndBase;
class RDWndRichEdit;

void FollowFirstLink(RDWndRichEdit& text, RDWndBase& owner, uint32_t quest);
