#include "game/protocol/common_records.h"
#include "game/protocol/quest_messages.h"
#include "game/protocol/ranking_messages.h"

#include "game/protocol/tables.h"

#include "game/protocol/dialog_messages.h"
