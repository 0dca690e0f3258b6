// The roots of all windows.
#pragma once

#include "game/gui/wnd_base.h"

#include "engine/gfx/camera.h"
#include "engine/ui/canvas.h"

#include <memory>

class RJControl;
class TopLayer;

// Higher ones lie above.
enum class CanvasType { Scene, Main, Capture, OfflineMode };

class RDCanvas : public RDWndBase {
public:
    RDCanvas(CanvasType type, std::string ID);
    ~RDCanvas() override;

    // What lies above the windows. Once a frame, after all managers had their update.
    void CanvasRenderM();
    // The screen has another size.
    void SetCanvasScaler();

    TopLayer* GetTopLayer() const { return m_pTopLayer.get(); }
    RJControl* GetControl() const { return RJControlComponent.Get(); }
    engine::Camera* CameraComponent() const { return m_camera.Get(); }

protected:
    void OnDestroy() override;

private:
    void CreateCamera();

    const CanvasType m_Type;
    engine::Ref<engine::Camera> m_camera;
    engine::Ref<engine::ui::Canvas> m_canvas;
    engine::Ref<RJControl> RJControlComponent;
    std::unique_ptr<TopLayer> m_pTopLayer;
};

// The object that reads the input.
class RDEventSystems {
public:
    explicit RDEventSystems(std::string_view ID);
    ~RDEventSystems();

private:
    engine::Ref<engine::GameObject> m_go;
};
