#include "game/gui/rd_canvas.h"

#include "game/gui/app_delegate.h"
#include "game/gui/rj_control.h"
#include "game/gui/top_layer.h"
#include "game/gui/ui_manager.h"
#include "game/session/cloud_mode.h"
#include "game/util/layer_util.h"

#include "engine/core/world.h"

RDCanvas::RDCanvas(CanvasType type, std::string ID) : RDWndBase(std::move(ID), nullptr), m_Type(type)
{
    CreateObj();
    engine::GameObject& object = transform->Owner();
    object.KeepAcrossScenes();
    const eLayer layer = type == CanvasType::Capture ? eLayer::UIChannel3 : eLayer::UI;
    object.SetLayerOfAll(int(layer));
    CreateCamera();
    m_canvas = object.Add<engine::ui::Canvas>();
    m_canvas->SetCamera(m_camera.Get());
    m_canvas->SetOrder(int(type));
    if (type == CanvasType::Main) {
        RJControlComponent = object.Add<RJControl>();
        m_pTopLayer = std::make_unique<TopLayer>("Top", *this);
    }
    SetCanvasScaler();
}

RDCanvas::~RDCanvas() = default;

// Canvases of one layer share a camera, which draws over those of the world.
void RDCanvas::CreateCamera()
{
    const bool captures = m_Type == CanvasType::Capture;
    const char* name = captures ? "CaptureCamera" : "UICamera";
    engine::GameObject* object = engine::World::The().Find(name);
    if (!object) {
        object = engine::GameObject::Create(name);
        object->KeepAcrossScenes();
        object->layer = int(captures ? eLayer::UIChannel3 : eLayer::UI);
        auto* camera = object->Add<engine::Camera>();
        camera->clear = engine::Camera::Clear::Depth;
        camera->layers = 1u << object->layer;
        camera->isOrthographic = true;
        camera->order = captures ? -1 : 2;
        camera->SetEnabled(!CloudMode::CloudUnRenderImages);
    }
    m_camera = object->Get<engine::Camera>();
}

void RDCanvas::SetCanvasScaler()
{
    if (m_Type != CanvasType::Capture)
        m_canvas->SetScaling(engine::ui::Canvas::Scaling::Expand, AppDelegate::GetDesignResolutionSize());
    const glm::ivec2 size(AppDelegate::GetWinSize());
    SetSizeM(size.x, size.y);
}

// ---- Layers

CanvasLayer* RDCanvas::GetLayer(Layer layer)
{
    constexpr const char* kIDs[LayerCount] = {"Name",    "Head", "Stall", "Talk",
                                              "NpcName", "Hurt", "Mark",  "PickupAnimation"};
    const bool isOfMain = layer == PickupAnimation;
    const MakeLayer& make = isOfMain ? MakePickupLayer : MakeSceneLayer;
    if (m_layers[layer].layer || !make || !transform || m_Type != (isOfMain ? CanvasType::Main : CanvasType::Scene))
        return m_layers[layer].layer.get();
    engine::ui::Box& box = engine::ui::Create(kIDs[layer], transform);
    m_layers[layer].box = &box;
    m_layers[layer].layer = make(layer, box);
    if (isOfMain)
        box.Owner().SetSiblingIndex(ChildTransform->Owner().SiblingIndex() + 1);
    else
        OrderLayers();
    return m_layers[layer].layer.get();
}

// Damage numbers lie above the rest, and the windows above all of them.
void RDCanvas::OrderLayers()
{
    size_t place = 0;
    for (const Layer layer : {Mark, Head, Name, NpcName, Talk, Stall, Hurt})
        if (engine::ui::Box* box = m_layers[layer].box.Get())
            box->Owner().SetSiblingIndex(place++);
}

engine::ui::Box& RDCanvas::ReleaseTransform()
{
    constexpr std::string_view kReleaseName = "UIRelease";
    if (engine::GameObject* object = engine::World::The().Find(kReleaseName))
        return *engine::ui::BoxOf(*object);
    engine::ui::Box& box = engine::ui::Create(kReleaseName, transform);
    box.Owner().SetActive(false);
    return box;
}

void RDCanvas::CanvasRenderM()
{
    for (const auto& [box, layer] : m_layers)
        if (layer)
            layer->Render();
    if (m_pTopLayer)
        m_pTopLayer->Render();
}

// The floating window stays above the others.
void RDCanvas::DrawPostM()
{
    const bool isNewOrder = m_CheckChildOrder;
    RDWndBase::DrawPostM();
    const RDWndBase* floating = isNewOrder ? UIManager::The().m_FloatingWnd.Get() : nullptr;
    if (floating && floating->transform)
        floating->transform->Owner().SetSiblingIndex(ChildTransform->Owner().ChildCount());
}

void RDCanvas::PointerDown(const engine::ui::PointerEvent& event)
{
    PointerDownEvent = event;
    if (RJControl* control = RJControlComponent.Get())
        control->OnPress(event);
}

void RDCanvas::PointerUp(const engine::ui::PointerEvent& event)
{
    PointerUpEvent = event;
    if (RJControl* control = RJControlComponent.Get())
        control->OnRelease(event);
}

void RDCanvas::OnDestroy()
{
    for (auto& [box, layer] : m_layers)
        layer.reset();
    m_pTopLayer.reset();
    RDWndBase::OnDestroy();
}

RDEventSystems::RDEventSystems(std::string_view ID)
{
    m_go = engine::GameObject::Create(ID);
    m_go->KeepAcrossScenes();
    m_go->Add<RJStandaloneInputModule>();
}

RDEventSystems::~RDEventSystems()
{
    if (m_go)
        m_go->DestroyNow();
}
