#include "portal/app/views/permissions.h"

#include "portal/app/core/device.h"
#include "portal/app/core/toast.h"
#include "portal/app/views/dialogs.h"

namespace portal {

Task<bool> ensurePermission(QString permission)
{
    const bool isGranted = co_await permissionStatus(permission);
    if (isGranted)
        co_return true;
    const PermissionAnswer answer = co_await requestPermission(permission);
    if (answer != PermissionAnswer::Refused)
        co_return answer == PermissionAnswer::Granted;
    const bool agreed = co_await confirm("您没有授予权限，请确认后再继续", "看看其他的", "去设置");
    if (agreed)
        co_await openAppSettings();
    const bool isGrantedNow = co_await permissionStatus(permission);
    co_return isGrantedNow;
}

void closeIfPermissionRefused(PageLogic& page, bool granted)
{
    if (granted)
        return;
    showToast("您没有权限请申请权限后再来吧");
    page.close();
}

} // namespace portal
