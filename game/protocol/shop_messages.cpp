#include "game/protocol/item_records.h"

#include "game/protocol/tables.h"

#include "game/protocol/shop_messages.h"
