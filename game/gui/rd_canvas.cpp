#include "game/gui/rd_canvas.h"

#include "game/gui/app_delegate.h"
#include "game/gui/rj_control.h"
#include "game/gui/top_layer.h"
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

void RDCanvas::CanvasRenderM()
{
    if (m_pTopLayer)
        m_pTopLayer->Render();
}

void RDCanvas::OnDestroy()
{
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
