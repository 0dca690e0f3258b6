// A node that shows one model, loaded by its asset id. Main thread only.
//
//     node->AddEvent(MODELOBJ_PREPARED, {this, &Role::OnBodyPrepared});
//     node->LoadModel("0800000001");         // another id, DestroyModel() or the node's end withdraw what is under way
//
// A model that can't be had leaves the node as it is: its id stays, and there is no model.
#pragma once

#include "game/framework/go_node.h"

#include "engine/world/animation.h"
#include "engine/world/collider.h"

#include <string>

enum eModelObjEvent : int {
    MODELOBJ_PREPARED = 100, // its model is there; the argument is the node (GONode*)
    MODELOBJ_PRECHANGE,      // never raised
    MODELOBJ_POSTCHANGE,     // never raised
    MODELOBJ_CHANGED,        // a part was hung onto its avatar; the argument is the part
};

class ModelObj : public GONode {
public:
    ~ModelObj() override;

    engine::GameObject* Model() const { return m_Model.Get(); }
    const std::string& ModelID() const { return m_ModelID; } // of the model, or of the one that is awaited
    engine::Animation* animation() const { return m_animation.Get(); }
    virtual engine::Collider* Collider() const { return m_Collider.Get(); }
    virtual void SetCollider(engine::Collider* collider) { m_Collider = collider; }

    bool IsEmpty() const { return m_ModelID.empty() && !m_Model; }
    bool IsDone() const { return bool(m_Model); }

    void LoadModel(const std::string& id);
    // Takes a model that was handed out by the resource manager, or none.
    void SetModelObject(engine::GameObject* model);
    virtual void DestroyModel();

    void RefreshLayer() override; // of the model and two levels below
    void OnDestroy() override;

    // Of an object and two levels below it.
    static void SetModelLayer(engine::GameObject* model, int layer);

protected:
    virtual void OnModelPrepared() {}
    virtual void OnModelFailed() {} // there is none to be had
    virtual void OnModelPreChange() {}
    virtual void OnModelPostChange() {}
    // Hangs on something else than an object of its own.
    virtual bool IsPart() const { return false; }

private:
    void OnModelLoaded(std::string id, engine::GameObject* model);
    void InitModel();
    void InitCollider();
    void Release();

    engine::Ref<engine::GameObject> m_Model;
    engine::Ref<engine::Animation> m_animation;
    engine::Ref<engine::Collider> m_Collider;
    std::string m_ModelID;
    bool m_isAwaited = false;
    bool m_owesModel = false; // one was handed out to it, though the scene may have ended it since
};
