#pragma once

#include "game/script/runtime/guid_argument.h"
