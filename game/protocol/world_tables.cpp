// The tables of what is in the world: roles, maps, fights, skills, items.
#include "game/protocol/common_records.h"

#include "game/protocol/tables.h"

#include "game/protocol/appearance_messages.h"
#include "game/protocol/combat_messages.h"
#include "game/protocol/item_messages.h"
#include "game/protocol/item_records.h"
#include "game/protocol/map_messages.h"
#include "game/protocol/role_messages.h"
#include "game/protocol/servant_messages.h"
#include "game/protocol/skill_messages.h"
