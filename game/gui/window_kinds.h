// Windows by the names of their classes, for buttons that open and close them without knowing them. Each registers
// itself beside its code:
//
//     OPENED_BY_NAME(Package);
//     WindowKind::Toggle("Package");
#pragma once

#include "game/base/not_built.h"
#include "game/gui/gui_form_manager.h"

#include <string>
#include <string_view>
#include <utility>

class WindowKind {
public:
    WindowKind(const char* name, void (*show)(), bool (*close)())
        : m_name(name), m_show(show), m_close(close), m_next(std::exchange(First(), this))
    {
    }
    WindowKind(const WindowKind&) = delete;

    template <class T>
    static WindowKind Of(const char* name)
    {
        return {name, [] { GUIFormManager::Instance().ShowClass<T>(); },
                [] {
                    const bool isOpen = GUIFormManager::Instance().GetClass<T>() != nullptr;
                    GUIFormManager::Instance().CloseClass<T>();
                    return isOpen;
                }};
    }

    static void Open(std::string_view name)
    {
        if (const WindowKind* kind = Find(name))
            kind->m_show();
    }
    static void Toggle(std::string_view name)
    {
        if (const WindowKind* kind = Find(name); kind && !kind->m_close())
            kind->m_show();
    }

private:
    static const WindowKind*& First()
    {
        static const WindowKind* first = nullptr;
        return first;
    }
    static const WindowKind* Find(std::string_view name)
    {
        const WindowKind* kind = First();
        while (kind && kind->m_name != name)
            kind = kind->m_next;
        if (!kind)
            NotBuilt("the window " + std::string(name));
        return kind;
    }

    const std::string_view m_name;
    void (*const m_show)();
    bool (*const m_close)();
    const WindowKind* const m_next;
};

#define OPENED_BY_NAME(Class) static const WindowKind s_openedByName##Class = WindowKind::Of<Class>(#Class)
