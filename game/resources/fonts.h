// The fonts that the configuration names, out of their bundles.
#pragma once

#include "engine/core/routine.h"

// Ends when FontCfgDataPool has every font. One that can't be loaded is told, and the default font stands in for it.
engine::Routine LoadFonts();
