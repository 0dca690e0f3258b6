// A bundle and what it holds. The first byte chooses the kind of asset that the rest is, or the whole file.
#include "common/archive.h"
#include "engine/assets/bundle.h"

#include "engine/core/log.h"
#include "engine/gfx/picture.h"

#include <sys/mman.h>
#include <unistd.h>

#include <string_view>

namespace {

// Bundles are read by path.
void Load(std::string_view file, engine::AssetKind kind)
{
    const int memory = memfd_create("bundle", MFD_CLOEXEC);
    if (write(memory, file.data(), file.size()) != ssize_t(file.size()))
        std::abort();
    std::string error;
    if (const auto bundle = engine::Bundle::Open("/proc/self/fd/" + std::to_string(memory), 0, error))
        for (const std::string& name : bundle->File().Names())
            bundle->Load(name, kind, error);
    close(memory);
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    engine::Log::SetLevel(engine::LogLevel::None);
    if (!size)
        return 0;
    static const std::string page = engine::Picture({64, 64}, {1, 2, 3, 255}).EncodePng();
    const std::string_view bytes(reinterpret_cast<const char*>(data + 1), size - 1);
    const auto kind = engine::AssetKind(data[0] % int(engine::AssetKind::Count));
    if (kind == engine::AssetKind::None) {
        Load(bytes, engine::AssetKind::Bytes);
        return 0;
    }
    common::ZipWriter zip(0);
    zip.Add("asset", bytes);
    zip.Add("page.png", page);
    Load(zip.Finish(), kind);
    return 0;
}
