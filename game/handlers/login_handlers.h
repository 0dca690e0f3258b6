// What the login server says, from its random key to the roles of the account.
#pragma once

// Once, at start-up.
void HandleLoginMessages();
