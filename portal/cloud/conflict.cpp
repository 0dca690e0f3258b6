#include "portal/cloud/conflict.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/router.h"

namespace portal {

void showCloudPage()
{
    constexpr int playGamesTab = 2, cloudPage = 1;
    router().backToMain();
    app().events.post(MainTabSwitchEvent{cloudPage, MainTabKind::PlayGames, playGamesTab});
}

Task<> showCloudHangConflictDialog(std::function<void()> stopAndPlay)
{
    enum Answer { Ignore, Look, Play }; // as the buttons give them
    ShowOptions options;
    options.kind = PageKind::Dialog;
    options.dismissable = false;
    options.closesByBack = true;
    const auto logic = std::make_shared<PageLogic>();
    const QFuture<QVariant> closed = router().show("cloud/ConflictDialog.qml", logic, options)->result();
    const QVariant answer = co_await closed;
    if (answer.toInt() == Look)
        showCloudPage();
    else if (answer.toInt() == Play)
        stopAndPlay();
}

} // namespace portal
