// How each kind of asset is made from its bytes.
#pragma once

#include "engine/assets/asset.h"

#include <functional>
#include <memory>
#include <string>

namespace engine {

class BundleFile;

// The last part of a load, which belongs to the main thread.
using FinishAsset = std::function<std::shared_ptr<void>()>;

// Any thread: reads and decodes. None with an error that names bundle and asset.
FinishAsset PrepareAsset(const BundleFile& bundle, const std::string& name, AssetKind kind, std::string& error);

} // namespace engine
