// A page's controller. QML draws it and forwards taps; the rules are here. Its steps may run on after the page closed:
// it lives until the last of them ends.
#pragma once

#include "portal/app/core/events.h"
#include "portal/app/core/task.h"

#include <QObject>
#include <QVariantMap>

namespace portal {

class AppContext;
class RouteEntry;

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
    bool closed() const { return m_entry.expired(); }
    bool isTop() const;

    // Closes this very page or dialog, wherever it is by now; nothing when it is gone.
    Q_INVOKABLE void close(const QVariant& result = {});
    // Opens a page above this one, without waiting for its result.
    Q_INVOKABLE void open(const QString& route, const QVariantMap& arguments = {});

signals:
    void statusChanged();

protected:
    template <class Step>
    void spawn(Step step)
    {
        portal::spawn(shared_from_this(), std::move(step));
    }
    // Hears an app event until the page closes.
    template <class Event, class Step>
    void on(Step step)
    {
        m_subscriptions.push_back(bus().listen<Event>(std::move(step)));
    }
    void setStatus(Status status);
    // Runs a step; its end makes the page a success, its failure an error. Doesn't go back to Loading by itself.
    template <class Step>
    void loadState(Step step)
    {
        spawn([this, step] { return runLoad(step); });
    }

private:
    friend class Router;
    static EventBus& bus();
    Task<> runLoad(std::function<Task<>()> step);

    Status m_status = Loading;
    std::weak_ptr<RouteEntry> m_entry;
    std::vector<Subscription> m_subscriptions;
};

} // namespace portal
