#include "portal/account/real_name_logic.h"

#include "portal/api/endpoints/account.h"
#include "portal/app/core/app_context.h"
#include "portal/app/views/dialogs.h"
#include "portal/login/user_data.h"

namespace portal {

void RealNameAuthLogic::setBusy(bool busy)
{
    if (std::exchange(m_busy, busy) != busy)
        emit busyChanged();
}

void RealNameAuthLogic::submit(const QString& trueName, const QString& idCard)
{
    if (m_busy)
        return;
    setBusy(true);
    spawn([this, trueName, idCard] { return ask(trueName, idCard); });
}

Task<> RealNameAuthLogic::ask(QString trueName, QString idCard)
{
    constexpr int beingVerified = 2;
    const auto ended = qScopeGuard([this] { setBusy(false); });
    try {
        const auto reply = co_await api(ep::approveTrueName, trueName, idCard);
        const bool isAccepted = reply.entity && reply.entity->code == beingVerified;
        const QString why = reply.entity ? reply.entity->msg.value_or("") : "";
        const QString words = isAccepted      ? "提交成功，实名认证中"
                              : why.isEmpty() ? "提交失败，请核对信息是否正确"
                                              : why;
        setBusy(false);
        co_await tell(words);
        if (!isAccepted)
            co_return;
        co_await loadBindInfo();
        close();
    } catch (const std::exception& error) {
        showErrorToast(error, true);
    }
}

} // namespace portal
