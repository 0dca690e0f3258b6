// What the login pages have in common: one login at a time, a failure told once, and the way back afterwards.
#pragma once

#include "portal/app/core/helpers.h"
#include "portal/app/core/router.h"
#include "portal/login/captcha.h"
#include "portal/login/finish_login.h"

namespace portal {

class LoginFormLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QObject* captcha READ captcha NOTIFY captchaChanged)
    Q_PROPERTY(bool agreed MEMBER m_agreed) // to the agreements; the page ticks it
    Q_PROPERTY(bool busy READ busy NOTIFY busyChanged)
public:
    void onClose() override;

    bool busy() const { return m_busy; }
    QObject* captcha() const { return m_captcha.get(); }

    // Sends a code for this page's purpose.
    Q_INVOKABLE void sendCode(const QString& phone, const QString& account = {});
    Q_INVOKABLE void openAgreement(int index);

signals:
    void captchaChanged();
    void busyChanged();

protected:
    // None for pages that send no codes now.
    void useCaptcha(std::optional<CaptchaPurpose> purpose);
    // 1 when the phone that the last code went to has no account yet.
    Num isNewPhone() const { return m_captcha ? m_captcha->isNew() : 0; }

    // Whether the user agreed; if not, says that it is needed.
    bool isAgreed() const;
    // Runs the step of a button, unless one is under way. Its failure is told, and the page stays as it is.
    template <class Step>
    void submit(Step step)
    {
        if (!m_running && acceptTap())
            spawn([this, step] { return run(step, true); });
    }
    // The same for what nobody tapped, where a failure is only logged.
    template <class Step>
    void submitQuietly(Step step)
    {
        if (!m_running)
            spawn([this, step] { return run(step, false); });
    }
    void setBusy(bool busy);

private:
    Task<> run(std::function<Task<>()> step, bool tellsFaults);

    std::shared_ptr<CaptchaViewLogic> m_captcha;
    CaptchaPurpose m_purpose = CaptchaPurpose::LOGIN;
    bool m_agreed = false;
    bool m_busy = false;
    bool m_running = false;
};

// Closes every page above `route`, or above the main screen when that isn't open.
void returnTo(const QString& route);

} // namespace portal
