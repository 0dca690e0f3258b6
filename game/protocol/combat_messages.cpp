#include "game/protocol/message.h"

#include "game/protocol/tables.h"

#include "game/protocol/combat_messages.h"
