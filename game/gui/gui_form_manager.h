// The game's windows by their classes, at most one open of each.
//
//     GUIFormManager::Instance().ShowClass<MailListWnd>();
//     if (MailListWnd* mail = GUIFormManager::Instance().GetClass<MailListWnd>()) ...
//
// Such a class is made with its ID, which is its name, and places itself. Main thread only.
#pragma once

#include "game/base/door.h"
#include "game/base/singleton.h"
#include "game/gui/wnd_base.h"
#include "game/gui/wnd_ref.h"

#include <functional>
#include <map>
#include <string>
#include <typeindex>
#include <utility>
#include <vector>

class GUIFormManager : public Singleton<GUIFormManager> {
public:
    // Opens it, unless it is open: then it comes on top when the player presses for it. Scripts are told, for the
    // windows that they watch. What the window throws is logged.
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
        m_pClassMap.erase(typeid(T));
    }

    // ---- By name, for rooms that can't see the class. Its own room makes it known:
    //     const bool s_knowsMailListWnd = GUIFormManager::Know<MailListWnd>();

    template <class T>
    static bool Know()
    {
        return AddKnown(typeid(T), {[] { Instance().ShowClass<T>(); }, [] { Instance().CloseClass<T>(); },
                                    []() -> RDWndBase* { return Instance().GetClass<T>(); }});
    }
    void ShowByName(std::string_view className) const;
    void CloseByName(std::string_view className) const;
    RDWndBase* GetByName(std::string_view className) const;
    // What a toggle closes: not one that is sought, which comes up.
    RDWndBase* GetToClose(std::string_view className) const;
    void ToggleByName(std::string_view className) const;

    // As scripts and servers call it, such as "包裹". Another name does nothing.
    void ShowWndByName(std::string_view name) const;
    void CloseWndByName(std::string_view name) const;
    RDWndBase* GetWndByName(std::string_view name) const;

    // The ranking window opens with the server's answer.
    void ShowRankWnd() const { ShowByName("RankWnd"); }
    void CloseRankWnd() const { CloseByName("RankWnd"); }
    static void RequestRanks();

    // ---- Leaving the world

    // All but the choice of servers.
    void CloseAllSenceGUI();
    void CloseAllPopUpDialog();

    // ---- Colours by the numbers that the servers' notices name them by. Scripts change them.

    using ColorMap = std::map<int, RDColor>;
    ColorMap& GetColorMap();
    RDColor GetColor(int number); // transparent for one that there isn't

    // ---- Items

    // The open windows that take items, by their kinds (ITEMWINDOW). A right click in the bag sends its item to the one
    // that was used last. `function` is the scripts' that lists its items.
    void OpenItemWindow(int kind, std::string function)
    {
        m_ItemWindowTypeList.emplace(m_ItemWindowTypeList.begin(), kind, std::move(function));
    }
    void ActiveItemWindow(int kind);
    void CloseItemWindow(int kind);
    int GetCurItemWindow() const { return m_ItemWindowTypeList.empty() ? 0 : m_ItemWindowTypeList.front().first; }
    using ItemWindows = std::vector<std::pair<int, std::string>>; // the last used first
    const ItemWindows& GetItemwWindowList() const { return m_ItemWindowTypeList; }

    // Windows by their class names that the scripts watch: the event (LuaEventDefine) of their opening.
    static int EventOf(std::string_view className);

private:
    friend class Singleton<GUIFormManager>;
    struct Known {
        void (*show)();
        void (*close)();
        RDWndBase* (*get)();
    };
    static bool AddKnown(std::type_index type, Known known);
    static const Known* FindKnown(std::string_view className);
    static std::map<std::string, Known, std::less<>>& AllKnown();
    GUIFormManager() = default;

    void Show(std::type_index type, const std::function<RDWndBase*(const std::string& ID)>& make);
    RDWndBase* Find(std::type_index type) const;
    RDWndBase* Find(std::string_view className) const;
    void Close(std::string_view className);

    ColorMap m_ColorMap;
    std::map<std::type_index, WndRef> m_pClassMap;
    ItemWindows m_ItemWindowTypeList;
};
