#include "portal/social/invite_data.h"

#include "portal/api/client_version.h"
#include "portal/api/endpoints/account.h"
#include "portal/app/core/app_context.h"

namespace portal {

Task<InviteData> loadInviteData()
{
    const char* const iconKey = "RJ_ICON_FILE_KEY";
    QString icon = app().prefs.getString(iconKey);
    if (icon.isEmpty()) {
        const QVariant none;
        const QVariant bytes = co_await app().bridge.ask(HostChannel::App, "getInviteIcon", none, none, 5000);
        if (const QByteArray picture = bytes.toByteArray(); !picture.isEmpty()) {
            const auto uploaded = co_await api(ep::uploadScreenshot, picture);
            icon = uploaded.entity ? uploaded.entity->ossUrl.value_or("") : QString();
            app().prefs.setString(iconKey, icon);
        }
    }
    const QString package = clientVersion().firstUrl();
    const QString groupName = app().launcher.appName;
    const auto reward = co_await api(ep::myReward, icon, package, groupName);
    co_return reward.entity.value_or(InviteData());
}

} // namespace portal
