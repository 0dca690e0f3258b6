#include "portal/api/user_errors.h"

namespace portal {

std::optional<QString> describeApiError(const std::exception& error)
{
    if (const auto* refusal = dynamic_cast<const ApiException*>(&error))
        return QString::fromUtf8(refusal->what());
    const auto* failure = dynamic_cast<const HttpError*>(&error);
    if (failure && failure->request && failure->reply && tellsSessionEnd(*failure->request, *failure->reply))
        return std::nullopt;
    return "加载失败，请检查网络是否正常~";
}

} // namespace portal
