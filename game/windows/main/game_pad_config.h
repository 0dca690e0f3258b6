// How the pads of the game pad look and where they take fingers, for one pad at a time and for two, walking and
// running. Scripts change any of it with a JSON text; a new game pad begins with the defaults.
#pragma once

#include <glm/vec2.hpp>

#include <array>
#include <cstdint>
#include <string>

enum pad_joystick { joystick_single, joystick_twin, joystick_count };
enum pad_mode { mode_walk, mode_run, mode_count };
enum pad_img { img_buttonMode, img_bgBase, img_gamePad, img_joystickTip, img_arrowTip, img_count };

struct imgConfig {
    int64_t id = 0;
    float scale = 1;
    uint8_t opacity = 255;
};

// Points count from the lower left corner of the screen, y up.
struct padRect {
    glm::vec2 origin_pos{0}; // of the base and the knob at rest
    glm::vec2 enable_pos{0}, enable_size{0};
    float drag_start_sq = 0; // so far a finger goes before the player does
    float drag_radius = 0;   // to which the knob is held
    glm::vec2 button_mode_pos{0};
    bool debug_mode = false; // shows the zone
    bool move_cancel_auto_attack = false, move_cancel_auto_pickup = false;
};

struct PadConfig {
    std::array<imgConfig, img_count> images;
    padRect rect;
};

class PadConfigs {
public:
    static PadConfig& Of(pad_joystick joystick, pad_mode mode) { return s_all[joystick][mode]; }
    static void Reset();
    // Empty when all was taken over, else what is wrong; what came before that stays.
    static std::string SetConfig(const std::string& json);

private:
    static std::array<std::array<PadConfig, mode_count>, joystick_count> s_all;
};
