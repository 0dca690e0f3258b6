/*
 * Sorts the exceptions of failed calls by type and kind, for code that must know whether the
 * server may have acted and for the text that the user gets.
 */
#include "portal/api/user_errors.h"

namespace portal {

bool isUnanswered(const std::exception_ptr& error)
{
    try {
        // A null pointer falls through to false. An exception_ptr shows its type only when it is
        // thrown again.
        if (error)
            std::rethrow_exception(error);
    } catch (const HttpError& failure) {
        const bool isBroken = failure.kind == HttpErrorKind::Unknown && !failure.reply;
        return isBroken || failure.kind == HttpErrorKind::ReceiveTimeout;
    } catch (const std::exception&) {
    }
    return false;
}

std::optional<QString> describeApiError(const std::exception& error, const QString& otherwise)
{
    if (const auto* refusal = dynamic_cast<const ApiException*>(&error))
        return QString::fromUtf8(refusal->what());
    const auto* failure = dynamic_cast<const HttpError*>(&error);
    // This must come before the fallback at the end, or an ended session would show that text.
    if (failure && failure->request && failure->reply && tellsSessionEnd(*failure->request, *failure->reply))
        return std::nullopt;
    if (failure && failure->kind == HttpErrorKind::Cancel)
        return std::nullopt;
    if (failure && failure->kind == HttpErrorKind::ReceiveTimeout)
        return "服务器暂无响应，请稍候~";
    return otherwise;
}

} // namespace portal
