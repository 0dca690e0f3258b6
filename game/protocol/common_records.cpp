#include "game/protocol/tables.h"

#include "game/protocol/common_records.h"
