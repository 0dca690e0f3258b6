// The tables of what belongs to a session: logging in, entering a server, forms, scripts; and of the common records.
#include "game/protocol/tables.h"

#include "game/protocol/common_records.h"
#include "game/protocol/data_table_messages.h"
#include "game/protocol/form_messages.h"
#include "game/protocol/global_messages.h"
#include "game/protocol/login_messages.h"
#include "game/protocol/real_name_messages.h"
#include "game/protocol/role_records.h"
#include "game/protocol/script_messages.h"
#include "game/protocol/session_messages.h"
#include "game/protocol/tunnel_messages.h"
