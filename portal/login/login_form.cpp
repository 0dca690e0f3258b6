#include "portal/login/login_form.h"

#include "portal/api/api_client.h"
#include "portal/app/core/app_context.h"

namespace portal {

// Who turns away from a login stays who he is.
void LoginFormLogic::onClose()
{
    if (m_busy)
        apiClient().login.cancel("the user turned away");
}

void LoginFormLogic::useCaptcha(std::optional<CaptchaPurpose> purpose)
{
    m_purpose = purpose.value_or(m_purpose);
    const auto before = m_captcha; // goes after the page has let go of it
    m_captcha = purpose ? CaptchaViewLogic::shared() : nullptr;
    emit captchaChanged();
}

void LoginFormLogic::sendCode(const QString& phone, const QString& account)
{
    if (m_captcha)
        m_captcha->send(phone, m_purpose, account);
}

void LoginFormLogic::openAgreement(int index)
{
    open("/protocol_screen", {{"index", index}});
}

bool LoginFormLogic::isAgreed() const
{
    if (!m_agreed)
        showToast("请选择同意服务协议", true);
    return m_agreed;
}

Task<> LoginFormLogic::run(std::function<Task<>()> step, bool tellsFaults)
{
    m_running = true;
    setBusy(tellsFaults);
    const void* const place =
        tellsFaults ? app().waiting.beginTap() : nullptr; // for pages without a cover of their own
    try {
        co_await step();
    } catch (const std::exception& error) {
        tellsFaults && !closed() ? handleLoginError(error) : logException(error);
    }
    if (tellsFaults)
        app().waiting.endTap(place);
    m_running = false;
    setBusy(false);
}

void LoginFormLogic::setBusy(bool busy)
{
    if (std::exchange(m_busy, busy) != busy)
        emit busyChanged();
}

void returnTo(const QString& route)
{
    const auto isOpen = [&](const auto& entry) { return entry->name() == route; };
    router().backToMain(std::ranges::any_of(router().entries(), isOpen) ? route : QString());
}

} // namespace portal
