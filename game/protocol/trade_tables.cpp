// The tables of everything that hands items on: shops, markets, trade and mail.
#include "game/protocol/item_records.h"

#include "game/protocol/tables.h"

#include "game/protocol/chat_messages.h"
#include "game/protocol/market_messages.h"
#include "game/protocol/shop_messages.h"
#include "game/protocol/trade_messages.h"
#include "game/protocol/treasure_house_messages.h"
