// Marks what a caller may already ask for but nobody has built. `grep -rn NotBuilt` lists what is left.
#pragma once

class QString;

namespace portal {

// Logs once for each text.
void NotBuilt(const QString& what);

} // namespace portal
