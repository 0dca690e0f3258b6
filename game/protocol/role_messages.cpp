#include "game/protocol/appearance_messages.h"
#include "game/protocol/item_records.h"

#include "game/protocol/tables.h"

#include "game/protocol/role_messages.h"
