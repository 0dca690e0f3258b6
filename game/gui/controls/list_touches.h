// Fingers know neither double nor right clicks. In a list that asks for it a second tap on the same row counts as the
// one, and a tap that lasts as the other.
#pragma once

class RDWndListBox;

void TakeTouches(RDWndListBox& list);
