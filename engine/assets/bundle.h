// A bundle that is loaded: its assets by name. It owns what was loaded from it, so asking again costs nothing; letting
// the bundle go lets its assets go too, but for those that someone still holds. Main thread only.
//
//     std::shared_ptr<BundleOpening> opening = Bundle::OpenAsync(path, offset);
//     co_await Done(opening);
//     std::shared_ptr<AssetLoad> load = opening->bundle->LoadAsync("MSyahei.ttf", AssetKind::Font);
#pragma once

#include "engine/assets/asset.h"
#include "engine/assets/bundle_file.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

class Bundle;

// A load that goes on beside the frames. It ends by itself, whoever still holds it.
class AssetLoad {
public:
    bool IsDone() const { return m_isDone; }
    float Progress() const { return m_isDone ? 1.f : 0.f; }

    Asset asset;       // when it is done
    std::string error; // why there is none

private:
    friend class Bundle;
    bool m_isDone = false;
};

class BundleOpening {
public:
    bool IsDone() const { return m_isDone; }
    float Progress() const { return m_isDone ? 1.f : 0.f; }

    std::shared_ptr<Bundle> bundle; // when it is done
    std::string error;              // why there is none

private:
    friend class Bundle;
    bool m_isDone = false;
};

class Bundle : public std::enable_shared_from_this<Bundle> {
public:
    // The archive begins `offset` bytes into the file. None with an error that names the file.
    static std::shared_ptr<Bundle> Open(const std::string& path, uint64_t offset, std::string& error);
    static std::shared_ptr<BundleOpening> OpenAsync(const std::string& path, uint64_t offset);

    explicit Bundle(std::shared_ptr<const BundleFile> file);
    ~Bundle();

    const BundleFile& File() const { return *m_file; }

    // None with an error that names the bundle and the asset.
    Asset Load(const std::string& name, AssetKind kind, std::string& error);
    std::shared_ptr<AssetLoad> LoadAsync(const std::string& name, AssetKind kind);

    // Lets go the assets of all bundles that nobody else holds. They are loaded anew when they are asked for.
    static void FreeUnusedAssets();

    // All that are loaded, in the order of opening.
    static const std::vector<Bundle*>& All();

private:
    using Key = std::pair<std::string, AssetKind>;
    Asset Keep(const Key& key, std::shared_ptr<void> object);

    std::shared_ptr<const BundleFile> m_file;
    std::map<Key, std::shared_ptr<void>> m_assets;
};

} // namespace engine
