#include "portal/account/sms_code.h"

#include "portal/app/core/app_context.h"
#include "portal/login/captcha.h"

#include <QQmlEngine>

#include <cmath>

namespace portal {

SmsCode::SmsCode(const QString& label, const QString& labelAgain, Minute minute)
    : m_label(label), m_labelAgain(labelAgain), m_minute(minute)
{
    QQmlEngine::setObjectOwnership(this, QQmlEngine::CppOwnership);
}

bool SmsCode::ready() const
{
    return m_minute == Shared ? !isSmsCooldownActive() : m_label == m_labelAgain;
}

void SmsCode::begin()
{
    m_begun = app().clock.ticks();
    if (m_minute == Shared)
        startSmsCooldown();
    else
        tick(); // its label shows the whole minute; the others keep theirs for the first second
    m_ticks = app().clock.every(1000, [this] { tick(); });
    emit changed();
}

void SmsCode::offerAgain()
{
    m_ticks.stop();
    m_label = m_labelAgain;
    emit changed();
}

void SmsCode::tick()
{
    const auto left = 60 - std::llround(double(app().clock.ticks() - m_begun) / 1000);
    if (left <= 0) {
        offerAgain();
        return;
    }
    m_label = QString::number(left) + (m_minute == Shared ? "s" : " S");
    emit changed();
}

} // namespace portal
