#include "game/protocol/message.h"

#include "game/protocol/tables.h"

#include "game/protocol/data_table_messages.h"
