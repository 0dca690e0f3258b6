// What makes an object do something. Derive from Component for parts without a life of their own (a picture, a
// collider), from Behaviour for those that take part in the frame. Main thread only.
#pragma once

#include "engine/core/object.h"
#include "engine/core/routine.h"

#include <glm/vec4.hpp>
#include <nlohmann/json_fwd.hpp>

#include <optional>
#include <string>
#include <string_view>

namespace engine {

class GameObject;
class World;

class Component : public Object {
public:
    ~Component() override;

    GameObject& Owner() const { return *m_owner; }

    // On by default. A behaviour lives while it is enabled and its object is active in the tree.
    void SetEnabled(bool on);
    bool IsEnabled() const { return m_enabled; }
    bool IsLive() const { return m_live; }

    // "object/path (Class)" for log lines.
    std::string Describe() const;

    // The hooks. What one throws is logged, and the others go on.
    virtual void OnWake() {}    // once, when its object is active for the first time
    virtual void OnEnable() {}  // each time it becomes live
    virtual void OnDisable() {} // each time it stops being live; also before OnDestroy
    virtual void OnDestroy() {} // references still answer it, children are still there

    // Its object got another parent or place among its siblings, or an ancestor did.
    virtual void OnHierarchyChanged() {}

    // What a person sees of it, for those who look on from outside: its rectangle on the screen (left, bottom, width
    // and height in pixels), and its text.
    virtual std::optional<glm::vec4> ScreenArea() const { return std::nullopt; }
    virtual std::string ShownText() const { return {}; }

    // A value that the scene file sets, before OnWake. Answers false for a name it doesn't know.
    virtual bool SetField(std::string_view name, const nlohmann::json& value);

private:
    friend class GameObject;
    friend class World;

    GameObject* m_owner = nullptr;
    bool m_enabled = true;
    bool m_live = false;
    bool m_awake = false;
    bool m_ending = false;
};

class Behaviour : public Component {
public:
    // In this order within a frame; a behaviour that becomes live during a frame has its OnStart and OnFrame in the
    // next.
    virtual void OnStart() {}     // once, before its first step or frame
    virtual void OnFixedStep() {} // on a steady rhythm of kFixedStepSeconds, also when nothing is drawn
    virtual void OnFrame() {}
    virtual void OnLateFrame() {} // after all routines had their step

    virtual void OnFocus(bool /*hasFocus*/) {}
    virtual void OnPause(bool /*isPaused*/) {}
    virtual void OnQuit() {}

    // Routines end with their behaviour.
    RoutineId StartRoutine(Routine routine);
    void StopRoutine(RoutineId id);
    void StopAllRoutines();
    bool IsRoutineRunning(RoutineId id) const;

    static constexpr double kFixedStepSeconds = 0.02;

private:
    friend class GameObject;
    friend class World;

    enum Step { Fixed, Frame, LateFrame, StepCount };
    bool m_takesPart[StepCount] = {true, true, true}; // false where the class has no hook of its own
    bool m_started = false;
    int m_place[StepCount] = {-1, -1, -1}; // in the world's lists
};

} // namespace engine
