#include "engine/assets/bundle.h"

#include "engine/assets/loaders.h"
#include "engine/core/main_thread.h"
#include "engine/core/workers.h"

#include <algorithm>

namespace engine {
namespace {

std::vector<Bundle*>& Opened()
{
    static std::vector<Bundle*>* all = new std::vector<Bundle*>; // bundles may end after the statics
    return *all;
}

} // namespace

Bundle::Bundle(std::shared_ptr<const BundleFile> file) : m_file(std::move(file))
{
    Opened().push_back(this);
}

Bundle::~Bundle()
{
    std::erase(Opened(), this);
}

const std::vector<Bundle*>& Bundle::All()
{
    return Opened();
}

std::shared_ptr<Bundle> Bundle::Open(const std::string& path, uint64_t offset, std::string& error)
{
    std::shared_ptr<const BundleFile> file = BundleFile::Open(path, offset, error);
    return file ? std::make_shared<Bundle>(std::move(file)) : nullptr;
}

std::shared_ptr<BundleOpening> Bundle::OpenAsync(const std::string& path, uint64_t offset)
{
    auto opening = std::make_shared<BundleOpening>();
    Workers::Run([opening, path, offset]() mutable {
        std::string error;
        std::shared_ptr<const BundleFile> file = BundleFile::Open(path, offset, error);
        // Moved: who lets go last ends the bundle, and that is the main thread's.
        MainThread::Post([opening = std::move(opening), file = std::move(file), error = std::move(error)]() mutable {
            if (file)
                opening->bundle = std::make_shared<Bundle>(std::move(file));
            opening->error = std::move(error);
            opening->m_isDone = true;
        });
    });
    return opening;
}

Asset Bundle::Keep(const Key& key, std::shared_ptr<void> object)
{
    Asset asset;
    if (!object)
        return asset;
    // The first one stays when two loads of the same asset overlapped.
    asset.object = m_assets.try_emplace(key, std::move(object)).first->second;
    asset.kind = key.second;
    return asset;
}

Asset Bundle::Load(const std::string& name, AssetKind kind, std::string& error)
{
    const Key key(name, kind);
    if (const auto known = m_assets.find(key); known != m_assets.end())
        return Keep(key, known->second);
    const FinishAsset finish = PrepareAsset(*m_file, name, kind, error);
    return finish ? Keep(key, finish()) : Asset();
}

std::shared_ptr<AssetLoad> Bundle::LoadAsync(const std::string& name, AssetKind kind)
{
    auto load = std::make_shared<AssetLoad>();
    const Key key(name, kind);
    if (const auto known = m_assets.find(key); known != m_assets.end()) {
        load->asset = Keep(key, known->second);
        load->m_isDone = true;
        return load;
    }
    Workers::Run([load, key, file = m_file, weak = weak_from_this()]() mutable {
        std::string error;
        FinishAsset finish = PrepareAsset(*file, key.first, key.second, error);
        MainThread::Post([load = std::move(load), key, weak, finish = std::move(finish), error = std::move(error)] {
            const std::shared_ptr<Bundle> bundle = weak.lock();
            if (finish && bundle)
                load->asset = bundle->Keep(key, finish());
            load->error = bundle ? error : "the bundle is gone";
            load->m_isDone = true;
        });
    });
    return load;
}

void Bundle::FreeUnusedAssets()
{
    for (Bundle* bundle : Opened())
        std::erase_if(bundle->m_assets, [](const auto& asset) { return asset.second.use_count() == 1; });
}

} // namespace engine
