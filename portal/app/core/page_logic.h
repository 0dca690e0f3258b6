// A page's controller. QML draws it and forwards taps; the rules are here. Its steps may run on after the page closed:
// it lives until the last of them ends.
#pragma once

#include "portal/app/core/clock.h"
#include "portal/app/core/events.h"
#include "portal/app/core/task.h"

#include <QObject>
#include <QVariantMap>

#include <set>

namespace portal {

class AppContext;
class RouteEntry;

// Tells whether an answer is still the one that is waited for:
//     const auto current = m_search.next(); …await…; if (!current()) co_return;
class Newest {
public:
    auto next()
    {
        return [newest = m_newest, mine = ++*m_newest] { return *newest == mine; };
    }

private:
    std::shared_ptr<int> m_newest = std::make_shared<int>(0);
};

class PageLogic : public QObject, public std::enable_shared_from_this<PageLogic> {
    Q_OBJECT
    Q_PROPERTY(Status status READ status NOTIFY statusChanged)
public:
    enum Status { Loading, Success, Empty, Error };
    Q_ENUM(Status)

    virtual void onInit() {}  // before the page is drawn: subscribe to events
    virtual void onReady() {} // the page is there: first load
    virtual void onShown() {} // the page above it closed
    virtual void onClose() {}
    // True when the page dealt with the back key itself.
    virtual bool onBack() { return false; }

    Status status() const { return m_status; }
    bool closed() const { return m_life == Life::Closed; }
    bool isTop() const;

    // Closes this very page or dialog, wherever it is by now; nothing when it is gone.
    Q_INVOKABLE void close(const QVariant& result = {});
    // Opens a page above this one, without waiting for its result. Once this one has closed, nothing opens any more.
    Q_INVOKABLE void open(const QString& route, const QVariantMap& arguments = {});
    // Opens a page in place of this one. What lies above it, such as a dialog, stays there.
    Q_INVOKABLE void replaceWith(const QString& route, const QVariantMap& arguments = {});
    // The same for a page that has no route.
    void replaceWith(const QString& page, const std::shared_ptr<PageLogic>& logic);

signals:
    void statusChanged();

protected:
    template <class Step>
    void spawn(Step step)
    {
        portal::spawn(shared_from_this(), std::move(step));
    }
    // Runs a button's step unless its last run is still under way: a second tap sends nothing twice. A failure is told;
    // `words` say what didn't work where the general ones don't do.
    template <class Step>
    void spawnOnce(const char* name, Step step, const QString& words = {})
    {
        if (m_running.insert(name).second)
            spawn([this, name, step, words] { return runOnce(name, step, words); });
    }
    // Says why the page's own question failed, unless nobody looks at the page any more.
    void tellFault(const std::exception& error) const;
    void tellFault(const std::exception_ptr& error) const;
    // Hears an app event until the page closes.
    template <class Event, class Step>
    void on(Step step)
    {
        m_subscriptions.push_back(bus().listen<Event>(std::move(step)));
    }
    // Timers that end with the page. Keep a copy to stop one earlier.
    const Timer& after(int ms, std::function<void()> step);
    const Timer& every(int ms, std::function<void()> step);

    // Takes in the controller of a view inside this page, a tab or a dialog's content: from now on it has the page's
    // life, its hooks run after the page's, and its close() closes the page.
    void adopt(const std::shared_ptr<PageLogic>& child);
    // Whether a child is on the screen while this page is; a tab's is only while it is chosen. The others hear neither
    // of pages that closed above nor of the back key.
    virtual bool shows(const PageLogic& /*child*/) const { return true; }

    void setStatus(Status status);
    // Runs a step; its end makes the page a success, its failure an error. Doesn't go back to Loading by itself.
    template <class Step>
    void loadState(Step step)
    {
        spawn([this, step] { return runLoad(step); });
    }

private:
    friend class Router;
    friend class RouteEntry;
    enum class Life { New, Open, Ready, Closed };
    static EventBus& bus();
    Task<> runLoad(std::function<Task<>()> step);
    Task<> runOnce(const char* name, std::function<Task<>()> step, QString words);
    const Timer& keep(Timer timer);

    void begin(const std::weak_ptr<RouteEntry>& entry);
    void becomeReady();
    void tellShown();
    bool handleBack();
    void end();

    Status m_status = Loading;
    Life m_life = Life::New;
    std::weak_ptr<RouteEntry> m_entry;
    std::vector<std::shared_ptr<PageLogic>> m_children;
    std::vector<Subscription> m_subscriptions;
    std::vector<Timer> m_timers;
    std::set<std::string> m_running;
};

} // namespace portal
