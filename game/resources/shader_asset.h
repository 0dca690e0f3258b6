// The shaders that came in bundles. Main thread only.
#pragma once

#include "game/base/singleton.h"

#include <set>
#include <string>
#include <string_view>

namespace engine {
class Bundle;
}

class ShaderAsset : public Singleton<ShaderAsset> {
public:
    static constexpr std::string_view kExtension = ".shader"; // of shaders among the assets

    // The name, for materials, or empty when there is no such shader. One that isn't there yet is loaded at once.
    std::string LoadFile(std::string_view filepath);
    // The one that draws the same model so that it can be seen through; empty for shaders that have none.
    std::string TransparentTwin(const std::string& shader);
    // Registers every shader of the bundle.
    void Init(engine::Bundle& shaders);

private:
    std::set<std::string, std::less<>> m_ShaderList;
};
