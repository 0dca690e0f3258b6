// News that cross features. A listener is a handle: it hears until it goes.
#pragma once

#include <functional>
#include <memory>
#include <typeindex>
#include <unordered_map>
#include <vector>

namespace portal {

using Subscription = std::shared_ptr<void>;

class EventBus {
public:
    template <class Event>
    [[nodiscard]] Subscription listen(std::function<void(const Event&)> step)
    {
        auto listener = std::make_shared<Listener>(
            [step = std::move(step)](const void* event) { step(*static_cast<const Event*>(event)); });
        m_listeners[typeid(Event)].push_back(listener);
        return listener;
    }
    template <class Event>
    void post(const Event& event)
    {
        tell(typeid(Event), &event);
    }

private:
    using Listener = std::function<void(const void*)>;
    void tell(std::type_index type, const void* event);

    std::unordered_map<std::type_index, std::vector<std::weak_ptr<Listener>>> m_listeners;
};

// Another app took the screen.
struct AppLeftEvent {};
// The app is in front again.
struct AppResumedEvent {};
// Light and dark were switched. Views recolour by themselves; pages that keep colours or pictures listen.
struct ThemeChangedEvent {};
// The main screen shall show this tab.
struct SwitchTabEvent {
    int index = 0;
};
// The kinds of its tabs, in the order that decides what a change of tabs does.
enum class MainTabKind { Profile, Qwy, UserProfile, VersionHall, QwyVersionHall, Mission, PlayGames };
// The main screen shall show a page within a tab. It counts only where the tab at that index is of that kind.
struct MainTabSwitchEvent {
    int subIndex = 0;
    MainTabKind tab = MainTabKind::Profile;
    int tabIndex = 0;
};
// A game was followed, or is no longer. `serverId` is its group's.
struct ServerCollectionChangeEvent {
    qint64 serverId = 0;
    bool isCollect = false;
};
// The user doesn't want to see a game any more.
struct NotInterestedEvent {
    qint64 groupId = 0;
};
// The user has more or fewer points than before.
struct PointsChangedEvent {};
// The main screen is on top again.
struct MainScreenShownEvent {};
// Two quick taps on a tab: its page shows its newest rows. The user's own tab is always the last.
struct DoubleTapRefreshEvent {
    int tabIndex = 0;
    int userScreenIndex = 0;
    MainTabKind kind = MainTabKind::Profile;
};
// The user's cloud devices changed on the server: bought, merged, gone.
struct CloudOrderChangedEvent {};
// A device plays no longer on this game server.
struct CloudHangStoppedEvent {
    qint64 gameServerId = 0;
};
// Records of played games were deleted.
struct PlayedEntriesDeletedEvent {};
// Somebody logged in or out.
struct LoginStateChangeEvent {
    bool isLogin = false;
};
// More is known of the user who is logged in: name, picture, phone. What belongs to the user needn't be loaded anew.
struct AccountChangedEvent {};

} // namespace portal
