// What is missing for a safe account. Pages mark the way to it.
#pragma once

namespace portal {

// No real name registered, nor is one being verified. Unknown counts as fine.
bool needsRealNameAuth();
// No real name, no phone or no password.
bool hasBindingRisk();
bool hasDefaultNickname();
bool hasDefaultAvatar();
// Any of these, of the user who is logged in.
bool hasSecurityRisk();

} // namespace portal
