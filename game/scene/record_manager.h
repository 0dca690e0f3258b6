// The manager of voice messages.
#pragma once

#include "game/framework/managers.h"

class RecordManager : public Manager {};
