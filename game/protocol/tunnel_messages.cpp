#include "game/protocol/message.h"

#include "game/protocol/tables.h"

#include "game/protocol/tunnel_messages.h"
