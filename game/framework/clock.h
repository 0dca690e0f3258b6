// A node that measures time for its parent, in seconds since it started.
#pragma once

#include "game/framework/node.h"

#include "engine/core/clock.h"

class Clock : public Node {
public:
    double startTime = 0, lastTime = 0, currentTime = 0; // after days a float can't tell one frame from the next
    double deltaTime() const { return currentTime - lastTime; }

    void Start() override
    {
        Node::Start();
        startTime = engine::Clock::GameTime();
        currentTime = 0;
    }
    void Update() override
    {
        Node::Update();
        lastTime = currentTime;
        currentTime = engine::Clock::GameTime() - startTime;
    }
    // Sets the time by hand.
    void Eval(double time)
    {
        lastTime = currentTime;
        currentTime = time;
        startTime = 0;
    }
};
