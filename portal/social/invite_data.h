#pragma once

#include "portal/api/endpoints/social.h"

namespace portal {

// The user's invitations. Uploads the share icon of the host the first time. Throws what the page shows.
Task<InviteData> loadInviteData();

} // namespace portal
