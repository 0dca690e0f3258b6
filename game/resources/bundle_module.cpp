#include "game/resources/bundle_module.h"

GAME_CLASS(Module, BundleModule)
