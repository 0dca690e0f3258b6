// Which sound is meant: voices by gender, steps by the ground, and the fixed ones of the screens before the game.
#pragma once

#include <string>
#include <string_view>

class SoundNameTable {
public:
    // Of a voice: the name and the word of the gender; 0 is none, 1 a man, 2 a woman.
    static std::string Voice(std::string_view name, int gender);
    // One of the steps that sound on the ground, 0 stone to 6 sand. The name itself for what is no step.
    static const std::string& FootStep(std::string_view name, int ground); // until it is asked again
    static std::string SelectRole(int gender, int job);
};
