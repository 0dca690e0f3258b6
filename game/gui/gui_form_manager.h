// The game's windows by their classes, at most one open of each.
//
//     GUIFormManager::Instance().ShowClass<MailListWnd>();
//     if (MailListWnd* mail = GUIFormManager::Instance().GetClass<MailListWnd>()) ...
//
// Such a class is made with its ID, which is its name, and places itself. Main thread only.
#pragma once

#include "game/base/singleton.h"
#include "game/gui/wnd_base.h"
#include "game/gui/wnd_ref.h"

#include <functional>
#include <map>
#include <string>
#include <typeindex>

class GUIFormManager : public Singleton<GUIFormManager> {
public:
    // Opens it, unless it is open. Scripts are told, for the windows that they watch. What the window throws is logged.
    template <class T>
    void ShowClass()
    {
        Show(typeid(T), [](const std::string& ID) -> RDWndBase* { return new T(ID); });
    }
    // None when it isn't open.
    template <class T>
    T* GetClass() const
    {
        return static_cast<T*>(Find(typeid(T)));
    }
    template <class T>
    void CloseClass()
    {
        if (RDWndBase* window = Find(typeid(T)))
            window->CloseM();
        ResetClass<T>();
    }
    // Forgets it without closing.
    template <class T>
    void ResetClass()
    {
        m_pClassMap.erase(typeid(T));
    }

    // Windows by their class names that the scripts watch: the event (LuaEventDefine) of their opening.
    static int EventOf(std::string_view className);

private:
    friend class Singleton<GUIFormManager>;
    GUIFormManager() = default;

    void Show(std::type_index type, const std::function<RDWndBase*(const std::string& ID)>& make);
    RDWndBase* Find(std::type_index type) const;

    std::map<std::type_index, WndRef> m_pClassMap;
};
