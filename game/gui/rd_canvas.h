// The roots of all windows.
#pragma once

#include "game/gui/wnd_base.h"

#include "engine/gfx/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"

#include <array>
#include <memory>

class RJControl;
class TopLayer;

// Higher ones lie above.
enum class CanvasType { Scene, Main, Capture, OfflineMode };

// Something on a canvas beside its windows: names and heads of the figures in the scene, things picked up.
class CanvasLayer {
public:
    virtual ~CanvasLayer() = default;
    virtual void Render() = 0; // once a frame
};

class RDCanvas : public RDWndBase {
public:
    RDCanvas(CanvasType type, std::string ID);
    ~RDCanvas() override;

    // In the order of rendering. All but the last are the scene canvas's, below its windows; the last lies above those
    // of the main one.
    enum Layer { Name, Head, Stall, Talk, NpcName, Hurt, Mark, PickupAnimation, LayerCount };
    // Made when it is asked for first. None on the other canvas, and while nobody makes layers.
    CanvasLayer* GetLayer(Layer layer);
    // Draws into the box, which is its own. Set by the rooms of the figures and of the items.
    using MakeLayer = std::function<std::unique_ptr<CanvasLayer>(Layer layer, engine::ui::Box& box)>;
    static inline MakeLayer MakeSceneLayer, MakePickupLayer;

    // Hidden. Pooled parts of the interface wait in it.
    engine::ui::Box& ReleaseTransform();

    // What isn't a window. Once a frame, after all managers had their update.
    void CanvasRenderM();
    // The screen has another size.
    void SetCanvasScaler();

    TopLayer* GetTopLayer() const { return m_pTopLayer.get(); }
    RJControl* GetControl() const { return RJControlComponent.Get(); }

    // Text fields hand over what they get. It travels through the windows, and when it comes to the field's own one,
    // that takes it back from here.
    void PointerDown(const engine::ui::PointerEvent& event);
    void PointerUp(const engine::ui::PointerEvent& event);
    std::optional<engine::ui::PointerEvent> PointerDownEvent, PointerUpEvent;
    engine::Camera* CameraComponent() const { return m_camera.Get(); }

protected:
    void OnDestroy() override;
    void DrawPostM() override;

private:
    void CreateCamera();
    void OrderLayers();

    const CanvasType m_Type;
    engine::Ref<engine::Camera> m_camera;
    engine::Ref<engine::ui::Canvas> m_canvas;
    engine::Ref<RJControl> RJControlComponent;
    std::unique_ptr<TopLayer> m_pTopLayer;
    struct {
        engine::Ref<engine::ui::Box> box;
        std::unique_ptr<CanvasLayer> layer;
    } m_layers[LayerCount];
};

// The object that reads the input.
class RDEventSystems {
public:
    explicit RDEventSystems(std::string_view ID);
    ~RDEventSystems();

private:
    engine::Ref<engine::GameObject> m_go;
};
