#include "game/protocol/common_records.h"

#include "game/protocol/tables.h"

#include "game/protocol/global_messages.h"
