#pragma once

#include "game/lua/guid_argument.h"
