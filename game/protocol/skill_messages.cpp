#include "game/protocol/appearance_messages.h"

#include "game/protocol/tables.h"

#include "game/protocol/skill_messages.h"
