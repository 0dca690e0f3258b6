#include "game/protocol/message.h"

#include "game/protocol/tables.h"

#include "game/protocol/map_messages.h"
