// Windows whose handlers do anything at any time.
#pragma once

#include "game/gui/ui_manager.h"
#include "game/gui/wnd_base.h"

#include <random>
#include <span>
#include <string>
#include <vector>

// Opens, closes, moves and destroys windows by chance, from every handler of every window.
class Chaos {
public:
    // Of the events, which 0 isn't one of, each window tells some.
    Chaos(RDWndBase& desktop, std::span<const int> events, uint32_t seed)
        : m_desktop(&desktop), m_events(events), m_random(seed)
    {
    }
    // Nothing on the desktop is left of it.
    virtual ~Chaos()
    {
        while (RDWndBase* const window = m_desktop->GetChildM(0))
            window->SafeDelete(); // they may still open others while they go
        m_depth = kDeepest;
        m_desktop->MoveTempChildLstToChildLst();
        while (RDWndBase* const window = m_desktop->GetChildM(0))
            window->SafeDelete();
    }

    int Number(int below) { return int(m_random() % uint32_t(below)); }
    RDWndBase& Any()
    {
        RDWndBase* window = m_windows.empty() ? nullptr : m_windows[size_t(Number(int(m_windows.size())))].Get();
        return window ? *window : *m_desktop;
    }
    void Open()
    {
        constexpr int kMost = 60;
        std::erase_if(m_windows, [](const WndRef& window) { return !window; });
        if (m_windows.size() >= kMost)
            return;
        // Few names, so that they are often taken.
        ++m_beingMade;
        RDWndBase* const window = Make(std::string(1, char('a' + Number(8))), Any(),
                                       Number(4) == 0 ? flg_wndBase_useBkBuffer : flg_wndBase_autoTop);
        --m_beingMade;
        window->SetPosM(Number(200), Number(200));
        window->SetSizeM(50 + Number(500), 50 + Number(500));
        for (const int event : m_events)
            if (event != 0 && Number(3) == 0)
                window->SetEventM(event, [this](EventDataD&) { Deed(); });
        if (Number(4) == 0)
            window->AddTimer(1, Number(100), [this](int) { Deed(); });
        m_windows.emplace_back(window);
    }
    void Deed()
    {
        if (m_depth >= kDeepest)
            return;
        ++m_depth;
        RDWndBase &one = Any(), &other = Any();
        if (&one != m_desktop)
            Do(one, other);
        Open();
        --m_depth;
    }

protected:
    virtual RDWndBase* Make(std::string name, RDWndBase& parent, uint32_t flags)
    {
        return new RDWndBase(std::move(name), &parent, flags);
    }
    virtual void Do(RDWndBase& one, RDWndBase& other)
    {
        RDWndBase* parent = one.GetParentM();
        switch (Number(18)) {
        case 0:
            return one.CloseM();
        case 1:
            return one.SafeDelete();
        case 2:
            return one.BringBottomM();
        case 3:
            return one.BringTopM();
        case 4:
            return one.SetViewParent(&other, Number(3));
        case 5:
            return parent ? parent->CloseAllChildM() : void();
        case 6:
            return one.SetMagicUI(Number(2));
        case 7:
            return one.SetVisibleM(Number(3) != 0);
        case 8:
            return one.SetIDM(std::string(1, char('a' + Number(8))));
        case 9:
            return other.BringChildTop("a");
        case 10:
            return one.SetActiveM(true);
        case 11:
            return one.Relive();
        case 12:
            return UIManager::The().PushPopUpDialogM(one);
        case 13:
            return one.CalSize();
        case 14:
            return other.MoveTempChildLstToChildLst();
        case 15:
            if (parent && parent->GetChildCount() > 1 && parent->GetChildM(0))
                parent->ChangeChildWnd(one, *parent->GetChildM(0));
            return;
        case 16:
            return MoveInto(one, other);
        default:
            return m_beingMade == 0 ? UIManager::The().RenderM() : void();
        }
    }

private:
    static void MoveInto(RDWndBase& one, RDWndBase& other)
    {
        RDWndBase* parent = one.GetParentM();
        if (!parent || &one == &other || other.IsHaveFatherM(one) || other.FindChildM(one.GetIDM()) ||
            parent->FindChildM(one.GetIDM()) != &one)
            return;
        parent->DelChildFromListM(one.GetIDM());
        one.SetParentM(&other);
        if (!other.AddChildM(&one))
            one.SafeDelete();
    }

    static constexpr int kDeepest = 6; // handlers within handlers
    RDWndBase* m_desktop;
    std::span<const int> m_events;
    std::minstd_rand m_random;
    std::vector<WndRef> m_windows;
    int m_depth = 0;
    int m_beingMade = 0;
};
