#include "game/protocol/message.h"

#include "game/protocol/tables.h"

#include "game/protocol/friend_messages.h"
