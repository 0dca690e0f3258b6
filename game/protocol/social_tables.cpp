// The tables of people and their matters: families, friends, teams, quests, dialogs, notices.
#include "game/protocol/common_records.h"

#include "game/protocol/tables.h"

#include "game/protocol/dialog_messages.h"
#include "game/protocol/family_messages.h"
#include "game/protocol/friend_messages.h"
#include "game/protocol/notice_messages.h"
#include "game/protocol/quest_messages.h"
#include "game/protocol/ranking_messages.h"
#include "game/protocol/room_messages.h"
#include "game/protocol/team_messages.h"
