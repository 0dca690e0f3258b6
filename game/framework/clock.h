// A node that measures time for its parent, in seconds since it started.
#pragma once

#include "game/framework/node.h"

#include "engine/core/clock.h"

class Clock : public Node {
public:
    float startTime = 0, lastTime = 0, currentTime = 0;
    float deltaTime() const { return currentTime - lastTime; }

    void Start() override
    {
        Node::Start();
        startTime = float(engine::Clock::GameTime());
        currentTime = 0;
    }
    void Update() override
    {
        Node::Update();
        lastTime = currentTime;
        currentTime = float(engine::Clock::GameTime()) - startTime;
    }
    // Sets the time by hand.
    void Eval(float time)
    {
        lastTime = currentTime;
        currentTime = time;
        startTime = 0;
    }
};
