#include "game/protocol/message.h"

#include "game/protocol/tables.h"

#include "game/protocol/team_messages.h"
