#include "game/protocol/dialog_messages.h"

#include "game/protocol/tables.h"

#include "game/protocol/room_messages.h"
