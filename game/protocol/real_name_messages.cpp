#include "game/protocol/role_records.h"

#include "game/protocol/tables.h"

#include "game/protocol/real_name_messages.h"
