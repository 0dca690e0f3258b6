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

void showErrorToast(const std::exception& error, bool centred)
{
    std::optional<QString> text = "加载失败，请检查网络是否正常~";
    if (app().describeError)
        text = app().describeError(error);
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

} // namespace portal
