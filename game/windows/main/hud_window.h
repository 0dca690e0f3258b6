// A part of the main interface. A script of its name builds the controls, the class fills those that there are: layouts
// may leave out any. Numbers that change many times a frame are shown once a pass.
#pragma once

#include "game/data/language_texts.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/first_glance.h"
#include "game/gui/wnd_base.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

struct AvatarDB;
class Player;
class Role;

// 0 to 1. Of nothing it is `ofNothing`.
float ShareOf(int64_t part, int64_t whole, float ofNothing = 0);

// A value on its way to another one, a share of it in each pass, so that a blow is seen. One below 0 begins there.
float GlideTo(float& shown, int64_t value, float share);

class HudWindow : public RDWndBase {
protected:
    HudWindow(const std::string& ID, RDWndBase* parent) : RDWndBase(ID, parent) {}
    // False when there is no such script.
    bool Build(std::string_view script);

    void WritePair(std::string_view ID, int64_t value, int64_t most) const; // "12/40"
    // How much of the picture is seen: a bar from its left, a globe from below.
    void FillBar(std::string_view ID, float share) const;
    void FillGlobe(std::string_view ID, float share) const;
    // It is only read: presses go through it.
    void MakeLabel(std::string_view ID) const;
    // For what the next tap would undo, such as a switch or an opened window: a double tap is one.
    template <class Call>
    void OnTap(std::string_view ID, Call call)
    {
        OnChildClick(ID, [tapped = FirstGlance(), call = std::move(call)]() mutable {
            if (!tapped.IsOver())
                return;
            tapped.BeginAtFinger();
            call();
        });
    }
};

// Names and descriptions in tables spell line breaks out, as a backslash and an n.
std::string WithBreaksAs(std::string_view text, std::string_view lineBreak);

// What a role is turned into; none when it looks like itself.
const AvatarDB* TurnedInto(const Role& role);
