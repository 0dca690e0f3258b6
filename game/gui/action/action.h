// Animations of windows: one action after the other, or side by side, each for its seconds.
//
//     banner->runAction(action::Sequence::create({
//         action::Ease::create(action::ScaleTo::create(0.3f, 1, 1), "EaseBackOut"),
//         action::DelayTime::create(1.4f),
//         action::FadeOut::create(0.5f),
//         action::RemoveSelf::create(),
//     }));
//
// An action runs on one window at a time, and ends with it. Functions that are called may do anything to any window.
#pragma once

#include "game/base/expected.h"
#include "game/base/singleton.h"
#include "game/gui/gui_types.h"
#include "game/gui/wnd_base.h"
#include "game/gui/wnd_ref.h"

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class Action {
public:
    virtual ~Action() = default;
    Action& operator=(const Action&) = delete;

    std::string tag; // to find it by on its window

    float getDuration() const { return _duration; } // seconds; instant ones take none
    float getElapsed() const { return _elapsed; }
    bool isDone() const { return _done; }
    // Acts once, whatever the time. Can't be eased.
    virtual bool isInstant() const { return false; }

    // A new one that hasn't started: the same, and the same backwards. None when there is no way back.
    virtual std::shared_ptr<Action> clone() const = 0;
    virtual std::shared_ptr<Action> reverse() const { return nullptr; }

    virtual void startWithTarget(RDWndBase& window);
    virtual void stop() { _target = {}; }
    // So much later. The first step shows the start, whatever frame it falls into.
    virtual void step(float seconds);
    // Shows the state at that part of its time, from 0 to 1. Composites call it; it may go back.
    virtual void update(float time) = 0;
    // At the end of its time there is still something to do: it wants further updates.
    virtual bool hasMore() const { return false; }

protected:
    explicit Action(float duration) : _duration(duration) {}
    Action(const Action& other) : tag(other.tag), _duration(other._duration) {}
    RDWndBase* Target() const { return _target.Handle() == s_step.handle ? s_step.window : _target.Get(); }

    float _duration;

private:
    friend class ActionManager;
    // The window of the step under way, for the action and all within it; none as soon as it is deleted.
    struct Step {
        int handle;
        RDWndBase* window;
    };
    static inline Step s_step{0, nullptr};

    WndRef _target;
    float _elapsed = 0;
    bool _firstTick = true, _done = false;
};

class ActionManager : public Singleton<ActionManager>, public NodeActions {
public:
    void addAction(const std::shared_ptr<Action>& action, RDWndBase& window) override;
    // The one that a document tells to run. False with a text for a document that can't be used, and while its tag runs
    // on the window.
    Expected<bool> addAction(std::string_view document, RDWndBase& window);
    std::shared_ptr<Action> getActionByTag(std::string_view tag, const RDWndBase* window) const; // or none
    void removeAllActionsFromTarget(RDWndBase& window) override;
    void removeAllActions();
    void update(float seconds); // once a frame

private:
    struct Running {
        WndRef handle;
        RDWndBase* window;              // takes its actions away when it is deleted
        std::shared_ptr<Action> action; // none once it is over
    };
    void End(Running& one);
    std::vector<Running> m_running;                // in the order of adding
    std::vector<std::shared_ptr<Action>> m_ending; // by what they do themselves: they last until their step is over
};
