// What the servers say about the numbers of roles.
#pragma once

// Once, at the start.
void HandleRoleMessages();
