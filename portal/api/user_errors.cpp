#include "portal/api/user_errors.h"

namespace portal {

std::optional<QString> describeApiError(const std::exception& error)
{
    if (const auto* refusal = dynamic_cast<const ApiException*>(&error))
        return QString::fromUtf8(refusal->what());
    const auto* failure = dynamic_cast<const HttpError*>(&error);
    if (failure && failure->reply) {
        HttpReply reply = *failure->reply;
        if (!reply.json)
            reply.json = parseJson(reply.body);
        if (tellsSessionEnd(reply))
            return std::nullopt;
    }
    return "加载失败，请检查网络是否正常~";
}

} // namespace portal
