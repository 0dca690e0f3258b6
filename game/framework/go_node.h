// A node that has an object of the engine: roles, effects and all else that stands in the world. Without an object it
// answers neutral values and ignores changes. Main thread only.
#pragma once

#include "game/framework/node.h"

#include "engine/core/game_object.h"

#include <string>
#include <string_view>

class GONode : public Node {
public:
    engine::GameObject* go() const { return m_GO.Get(); }
    void SetGo(engine::GameObject* object) { m_GO = object; }

    // Replaces the object that it has. The new one stands at its parent's origin.
    void CreateObj(std::string_view name, engine::GameObject* parent = nullptr, bool dontDestroyOnLoad = false);
    void DestroyObj();
    void IdentityTransform(); // to its parent's origin
    void OnDestroy() override;

    virtual std::string name() const;
    virtual void SetName(std::string_view name);
    virtual bool active() const; // its own switch
    virtual void SetActive(bool on);
    int layer() const;
    void SetLayer(int layer);
    virtual void RefreshLayer(); // gives its layer to all below it

    engine::GameObject* parentGO() const;
    void SetParentGO(engine::GameObject* parent); // keeps the values relative to the parent

    engine::GameObject* FindChildByName(std::string_view name, bool recursive) const;
    engine::GameObject* FindChildByBoneName(std::string_view name, bool recursive) const;
    template <class T>
    T* GetComponent() const
    {
        return m_GO ? m_GO->Get<T>() : nullptr;
    }

    glm::vec3 Position() const; // in the world
    void SetWorldPosition(const glm::vec3& position);
    glm::vec3 LocalPosition() const;
    void SetLocalPosition(const glm::vec3& position);
    glm::quat localRotation() const;
    void SetLocalRotation(const glm::quat& rotation);
    glm::vec3 localScale() const;
    void SetLocalScale(const glm::vec3& scale);
    glm::vec3 forward() const;

    // Who places himself otherwise, on a map say, overrides these six; all that follows goes through them.
    virtual glm::vec3 GetPosition() const { return LocalPosition(); }
    virtual void SetPosition(const glm::vec3& position) { SetLocalPosition(position); }
    virtual glm::quat GetRotation() const { return localRotation(); }
    virtual void SetRotation(const glm::quat& rotation) { SetLocalRotation(rotation); }
    virtual glm::vec3 GetScale() const { return localScale(); }
    virtual void SetScale(const glm::vec3& scale) { SetLocalScale(scale); }

    void SetPosition(float x, float y, float z) { SetPosition(glm::vec3(x, y, z)); }
    void SetPosition(float x, float z) { SetPosition(glm::vec3(x, GetPosition().y, z)); }
    void SetHigh(float y) { SetPosition(glm::vec3(GetPosition().x, y, GetPosition().z)); }
    void AddPosition(const glm::vec3& add) { SetPosition(GetPosition() + add); }
    void AddPosition(float x, float y, float z) { AddPosition(glm::vec3(x, y, z)); }
    void SetRotation(const glm::vec3& eulerDegrees);
    void SetRotation(float eulerX, float eulerY, float eulerZ) { SetRotation(glm::vec3(eulerX, eulerY, eulerZ)); }
    virtual void LookAt(const glm::vec3& position);
    void SetScale(float scale) { SetScale(glm::vec3(scale)); }
    void SetScale(float x, float y, float z) { SetScale(glm::vec3(x, y, z)); }
    void Scale(float factor) { SetScale(GetScale() * factor); }

private:
    engine::Ref<engine::GameObject> m_GO;
};
