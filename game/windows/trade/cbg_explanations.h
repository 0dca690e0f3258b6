// What players ask about the treasure house, with the answers: a rich text. The newer one is for those who are paid
// through a signed account.
#pragma once

#include <string>

std::string CBGExplanation(bool isNewer);
