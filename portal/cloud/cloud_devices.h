// The user's cloud devices, for the whole app, and the watch that follows them: every minute those whose time is over
// leave, and every five minutes the backend tells which of them gained nothing.
#pragma once

#include "portal/api/endpoints/cloud.h"
#include "portal/app/core/clock.h"
#include "portal/app/core/events.h"
#include "portal/app/core/page_logic.h"

namespace portal {

class CloudDevices : public QObject {
    Q_OBJECT
public:
    static constexpr size_t most = 5; // that one user may have

    CloudDevices();
    ~CloudDevices() override;

    // None before the first answer for this user.
    const std::optional<List<CloudDevice>>& list() const { return m_list; }
    size_t count() const { return m_list ? m_list->size() : 0; }
    const CloudDevice* find(Num spaceInfoId) const;

    // Asks anew. When there is no answer this throws, and what was known stays.
    Task<> load();
    // What is known; otherwise the answer to a question of its own, which may throw.
    Task<List<CloudDevice>> known() const;

    // Both throw when the backend refuses.
    Task<> stop(Num spaceInfoId);
    Task<> rename(Num spaceInfoId, QString name);

signals:
    void changed();

private:
    void startWatch();
    void tick();
    void dropExpired();
    void show(std::optional<List<CloudDevice>> list);
    template <class Change>
    void change(Num spaceInfoId, Change step);

    std::optional<List<CloudDevice>> m_list;
    Newest m_load, m_check;
    Timer m_watch;
    int m_ticks = 0; // since the last question for gains
    Subscription m_login;
};

CloudDevices& cloudDevices();

} // namespace portal
