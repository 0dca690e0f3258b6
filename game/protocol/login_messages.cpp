#include "game/protocol/role_records.h"

#include "game/protocol/tables.h"

#include "game/protocol/login_messages.h"
