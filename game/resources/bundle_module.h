// The module of asset bundles.
#pragma once

#include "game/framework/modules.h"

class BundleModule : public Module {
public:
    ModuleType Type() const override { return ModuleType::BundleModule; }
};
