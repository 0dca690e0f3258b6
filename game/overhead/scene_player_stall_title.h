// The framed name of a stall over the player who keeps it.
#pragma once

#include "game/base/door.h"
#include "game/overhead/scene_items.h"

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

class ScenePlayerStallTitle : public SceneBase {
public:
    ScenePlayerStallTitle(); // as the scripts' settings want it

    void SetStallName(uint64_t player, std::string_view name);
    void SetHighLight(bool on) { m_HighLight = on; }
    void Draw(); // once a frame
    int GetStallHeight() const;
    bool IsPosIn() const; // the pointer is on it
    const std::string& GetText() const { return m_Text.GetText(); }

    // Stalls that the player follows look different.
    static inline Door<bool(uint64_t player)> IsTakenCareOf{"stalls that the player follows"};

private:
    struct State {
        SceneImage back;
        RDColor colour;
        bool isAround = false; // the picture is a frame and fits the name
    };
    enum { Normal, HighLight, Care, StateCount };

    std::array<State, StateCount> m_states;
    SceneText m_Text;
    std::string m_Font;
    int m_Padding = 10;
    uint64_t m_PlayerGUID = 0;
    RDSize m_NameSize;
    RDSize m_BackSize{127, 20};
    RDPoint m_BackOffset; // from the middle of the name
    bool m_HighLight = false;
};
