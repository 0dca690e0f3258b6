// The main story goes on from one quest to the next.
#pragma once

// Asks the server who has its next part, unless one is under way or on offer. False without a question.
bool AskForMainQuest();
