// The parts of the main interface: what lies over the world while the player is in it. Each registers itself beside its
// code, and whoever needs one finds it here by its name, without knowing the interface.
//
//     HUD_PART(RockerWnd);
//     if (auto* rocker = Hud::Find<RockerWnd>("RockerWnd")) ...
#pragma once

#include "game/gui/wnd_base.h"
#include "game/gui/wnd_ref.h"

#include <string>
#include <string_view>

class Hud {
public:
    // None outside the world, and for a part that isn't there.
    template <class T = RDWndBase>
    static T* Find(std::string_view ID)
    {
        const RDWndBase* open = s_interface.Get();
        return open ? open->Part<T>(ID) : nullptr;
    }
    static void SetInterface(RDWndBase* window) { s_interface = window; }
    static bool IsOpen() { return s_interface && s_interface.Get()->IsLiveM(); }

    struct Part {
        const char* name; // its class
        RDWndBase* (*make)(const std::string& ID, RDWndBase* parent);
        const Part* next;

        Part(const char* itsName, RDWndBase* (*itsMake)(const std::string& ID, RDWndBase* parent))
            : name(itsName), make(itsMake), next(std::exchange(First(), this))
        {
        }
        Part(const Part&) = delete;
    };
    static const Part* FindPart(std::string_view name)
    {
        const Part* part = First();
        while (part && part->name != name)
            part = part->next;
        return part;
    }

private:
    static const Part*& First()
    {
        static const Part* first = nullptr;
        return first;
    }
    static inline WndRef s_interface;
};

#define HUD_PART(Class)                                                                                                \
    static const Hud::Part s_hudPart##Class(                                                                           \
        #Class, [](const std::string& ID, RDWndBase* parent) -> RDWndBase* { return new Class(ID, parent); })
