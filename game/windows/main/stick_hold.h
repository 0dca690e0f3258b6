// The finger on a stick, as the player's steps see it: on the screen there are several kinds of sticks, and all write
// the same state. It ends with the hold, whoever ends that, so that nobody walks on without a finger.
#pragma once

#include <glm/vec2.hpp>

class StickHold {
public:
    StickHold() = default;
    ~StickHold() { Release(); }
    StickHold(const StickHold&) = delete;

    void Take(); // the player stands until it is steered
    void Release();
    bool IsHeld() const { return m_isHeld; }

    // The way on the screen, y up; 0 stands, 1 walks, 2 runs.
    static void Steer(glm::vec2 way, int scale);
    // What a drag ends besides.
    static void Interrupt(bool fight, bool pickUp);
    // The player may walk at all: he is there, and in the world.
    static bool IsPlaying();

private:
    bool m_isHeld = false;
};
