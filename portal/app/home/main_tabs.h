// Ways from any page to a tab of the main screen. Without a main screen they lead nowhere.
#pragma once

namespace portal {

// To the zone tab, or the first one where there is none.
void scrollToFirstMatch();
// Back to the main screen, to the idle play of the games tab.
void showCloudHang();

} // namespace portal
