#include "game/models/through_scenery.h"

#include "game/models/avatar.h"
#include "game/resources/shader_asset.h"

#include "engine/world/model_renderer.h"

#include <vector>

void ShowThroughScenery(const Avatar& avatar, bool isBody, bool on)
{
    static constexpr glm::vec4 kThrough{0.38f, 0.55f, 0.68f, 0.5f};
    engine::GameObject* const model = avatar.Model();
    if (!model)
        return;
    std::vector<engine::ModelRenderer*> parts;
    model->GetAll(parts);
    for (engine::ModelRenderer* const part : parts) {
        const bool isSkin = part->IsSkinned() && isBody;
        const std::string shader =
            ShaderAsset::Instance().LoadFile(on       ? isSkin ? "Model/rjPlayer" : "Model/rjPlayerParts"
                                             : isSkin ? "Model/rjStandardModel"
                                                      : "Model/StandardModel");
        if (shader.empty() || !part->FirstMaterial())
            continue;
        const std::shared_ptr<engine::Material> own = part->FirstMaterial()->Clone(); // others may have it too
        own->SetShader(shader);
        own->Set("_OccludeColor", on ? kThrough : glm::vec4(0));
        part->SetMaterial(0, own);
    }
}
