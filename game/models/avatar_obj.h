// Models that move: an avatar's body, and the parts that hang on its bones. Main thread only.
#pragma once

#include "game/models/animation_ctrl.h"
#include "game/models/avatar_part.h"
#include "game/models/model_obj.h"

#include "engine/gfx/material.h"

#include <memory>
#include <string_view>
#include <vector>

namespace engine {
class ModelRenderer;
}
class Avatar;

// A piece of a model with the material that it came with. What hangs on the model's bones later is none of its pieces.
struct ModelSurface {
    engine::Ref<engine::ModelRenderer> renderer;
    std::shared_ptr<engine::Material> material;
    size_t slots; // of its own; others lie over them
};

class AvatarObj : public ModelObj {
public:
    // A part belongs to an avatar, the avatar itself to none.
    explicit AvatarObj(::Avatar* owner) : m_Avatar(owner) {}

    ::Avatar* Avatar() const { return m_Avatar; }
    uint32_t modelID = 0;
    AnimationCtrl animationCtrl;

    void Update() override {}
    void DestroyModel() override;
    const std::vector<ModelSurface>& Surfaces() const { return m_Surfaces; }

protected:
    void OnModelPrepared() override;
    void OnModelPostChange() override;

private:
    std::vector<ModelSurface> m_Surfaces;
    ::Avatar* m_Avatar; // destroys its parts before it goes
};

// One replaceable part: hair, wings, a weapon. It waits for the body when that comes later.
class AvatarComponent : public AvatarObj {
public:
    AvatarComponent(::Avatar* owner, int part) : AvatarObj(owner), m_Part(part) {}

    int Part() const { return m_Part; }
    glm::vec3 Offset{0}; // from its bone; holds from the next attaching on

    // False when the model has no such movement. Hair then gets it by its id, for the next time.
    bool PlayAnimation(std::string_view name, float speed);
    void StopAllAnimation();

    void AttachToAvatar();
    // A part whose bone the body lacks is given back.
    void AttachToBody(engine::GameObject* body);

protected:
    void OnModelPrepared() override;
    bool IsPart() const override { return true; }

private:
    int m_Part;
};
