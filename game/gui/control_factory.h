// Makes controls by their kind. Each registers itself next to its code, so that the windows' root needs to know none.
//
//     GUI_CONTROL(ENUM_UITYPE_BUTTON, [](const UIWndProperty& record, RDWndBase* parent) -> RDWndBase* { ... })
#pragma once

#include "game/gui/ui_wnd_property.h"

class RDWndBase;

class ControlFactory {
public:
    using Make = RDWndBase* (*)(const UIWndProperty& record, RDWndBase* parent);

    static bool Register(int type, Make make)
    {
        if (Make* place = At(type))
            *place = make;
        return true;
    }
    // None for a kind that nobody makes.
    static RDWndBase* Create(const UIWndProperty& record, RDWndBase* parent)
    {
        const Make* make = At(record.UIType);
        return make && *make ? (*make)(record, parent) : nullptr;
    }

private:
    static Make* At(int type)
    {
        static Make all[ENUM_UITYPE_COUNT] = {};
        return type > 0 && type < ENUM_UITYPE_COUNT ? &all[type] : nullptr;
    }
};

#define GUI_CONTROL(type, ...)                                                                                         \
    [[maybe_unused]] static const bool s_made##type = ControlFactory::Register(type, __VA_ARGS__);
