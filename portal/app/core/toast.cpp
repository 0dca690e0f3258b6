#include "portal/app/core/toast.h"

#include "portal/app/core/app_context.h"

namespace portal {

void Toast::show(const QString& text, bool centred, int ms)
{
    m_text = text;
    m_centred = centred;
    m_end = m_clock.after(ms, [this] { emit changed(); });
    emit changed();
}

void showToast(const QString& text, bool centred)
{
    app().toast.show(text, centred);
}

void showErrorToast(const std::exception& error, bool centred, const QString& words)
{
    std::optional<QString> text = words.isEmpty() ? "加载失败，请检查网络是否正常~" : words;
    if (app().describeError)
        text = app().describeError(error, *text);
    if (text)
        showToast(*text, centred);
}

void showErrorToast(const std::exception_ptr& error, bool centred)
{
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& fault) {
        showErrorToast(fault, centred);
    }
}

Task<> runTap(std::function<Task<>()> step, QString words)
{
    const auto ended = qScopeGuard([place = app().waiting.beginTap()] {
        if (hasApp())
            app().waiting.endTap(place);
    });
    try {
        co_await step();
    } catch (const std::exception& error) {
        logException(error);
        if (words.isEmpty() && dynamic_cast<const Failure*>(&error)) // not the network's
            words = "操作失败，请稍后再试~";
        if (hasApp())
            showErrorToast(error, false, words);
    }
}

} // namespace portal
