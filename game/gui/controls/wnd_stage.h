// A stage far from the world with a camera of its own, whose picture a window shows: figures of roles and effects stand
// there. Main thread only.
//
//     m_Stage.Build(*CreateChildObject("Figure", ComponentTransform), GetIDM());
//     figure->SetParentGO(m_Stage.Root());
//     m_Stage.Film(GetSizeM(), 2);         // in each pass
#pragma once

#include "game/gui/gui_types.h"

#include "engine/gfx/camera.h"
#include "engine/ui/image.h"

#include <string_view>

class WndStage {
public:
    ~WndStage() { Clear(); }

    // The picture is shown in that box.
    void Build(engine::ui::Box& picture, std::string_view name);
    void Clear();
    explicit operator bool() const { return bool(m_Root); }

    engine::GameObject* Root() const { return m_Root.Get(); }
    engine::Camera* Camera() const { return m_Camera.Get(); }
    engine::ui::TextureImage* Image() const { return m_Image.Get(); }
    // Where things stand before the camera.
    glm::vec3 Middle() const { return {float(m_X), 0, 30}; }
    int X() const { return m_X; }

    // Makes the picture fit that size, with so many pixels for each of its units. Answers whether it changed; nothing
    // for an empty size.
    bool Film(RDSize size, int pixels);

private:
    int m_X = 0; // stages stand side by side
    engine::Ref<engine::GameObject> m_Root;
    engine::Ref<engine::Camera> m_Camera;
    engine::Ref<engine::ui::TextureImage> m_Image;
};
