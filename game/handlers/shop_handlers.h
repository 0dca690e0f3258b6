// Buying from people, selling to them, and repairs.
#pragma once

void HandleShopMessages();
