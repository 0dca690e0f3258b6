// Makes controls by their kind. Each registers itself once, next to its code, for layouts and for forms, so that
// whoever builds windows needs to know none.
//
//     GUI_CONTROL(Button) = {
//         .layout = ENUM_UITYPE_BUTTON,
//         .fromLayout = [](const UIWndProperty& record, RDWndBase* parent) -> RDWndBase* { ... },
//         .form = CtrlButton,
//         .fromForm = [](const std::string& ID, RDWndBase* parent, const FormValues&) -> RDWndBase* { ... },
//         .update = [](RDWndBase& window, const FormValues& values) { ApplyForm(window, values, Rows); },
//     };
#pragma once

#include "game/gui/form_values.h"
#include "game/gui/ui_wnd_property.h"

struct ControlKind {
    int layout = 0; // its number there; 0 in none
    RDWndBase* (*fromLayout)(const UIWndProperty& record, RDWndBase* parent) = nullptr;

    eCtrlType form = CtrlNone;
    // In the state that the attributes start from.
    RDWndBase* (*fromForm)(const std::string& ID, RDWndBase* parent, const FormValues& values) = nullptr;
    // Its own attributes; those of all windows are set before.
    void (*update)(RDWndBase& window, const FormValues& values) = nullptr;
};

class ControlFactory {
public:
    // None for a kind that nobody makes.
    static const ControlKind* Find(eCtrlType form)
    {
        for (const RegisteredControl* one = First(); one; one = one->next)
            if (one->kind.form == form)
                return &one->kind;
        return nullptr;
    }
    static RDWndBase* Create(const UIWndProperty& record, RDWndBase* parent)
    {
        for (const RegisteredControl* one = First(); one; one = one->next)
            if (record.UIType != 0 && one->kind.layout == record.UIType)
                return one->kind.fromLayout(record, parent);
        return nullptr;
    }

    // One for each kind, for as long as the program runs.
    struct RegisteredControl {
        ControlKind kind;
        const RegisteredControl* next;
        RegisteredControl(const ControlKind& itsKind) : kind(itsKind), next(std::exchange(First(), this)) {}
        RegisteredControl(const RegisteredControl&) = delete;
    };

private:
    static const RegisteredControl*& First()
    {
        static const RegisteredControl* first = nullptr;
        return first;
    }
};

#define GUI_CONTROL(name) static const ControlFactory::RegisteredControl s_kindOf##name = ControlKind
