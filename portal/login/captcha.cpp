#include "portal/login/captcha.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"

#include <QQmlEngine>

namespace portal {
namespace {

constexpr int cooldownMs = 60000;

int cooldownLeft()
{
    const std::optional<qint64>& sentAt = app().lastCode;
    return sentAt ? std::max(0, cooldownMs - int(app().clock.ticks() - *sentAt)) : 0;
}

} // namespace

bool isSmsCooldownActive()
{
    return cooldownLeft() > 0;
}

void startSmsCooldown()
{
    app().lastCode = app().clock.ticks();
}

void endSmsCooldown()
{
    if (hasApp()) // a view may end after it
        app().lastCode.reset();
}

std::shared_ptr<CaptchaViewLogic> CaptchaViewLogic::shared()
{
    static std::weak_ptr<CaptchaViewLogic> living;
    std::shared_ptr<CaptchaViewLogic> logic = living.lock();
    if (!logic) {
        logic.reset(new CaptchaViewLogic);
        living = logic;
    }
    return logic;
}

CaptchaViewLogic::CaptchaViewLogic()
{
    QQmlEngine::setObjectOwnership(this, QQmlEngine::CppOwnership);
    m_ticks = app().clock.every(1000, [this] { tick(); });
    tick();
}

CaptchaViewLogic::~CaptchaViewLogic()
{
    endSmsCooldown();
}

void CaptchaViewLogic::tick()
{
    const int left = cooldownLeft();
    m_counting = left > 0;
    m_label = m_counting ? QString("%1s").arg((left + 500) / 1000) : m_sending ? "发送中" : "发送验证码";
    emit changed();
}

void CaptchaViewLogic::send(const QString& phone, CaptchaPurpose purpose, const QString& account)
{
    if (m_sending || isSmsCooldownActive() || !acceptTap())
        return;
    m_sending = true;
    tick();
    spawn(shared_from_this(), [this, phone, purpose, account] { return request(phone, purpose, account); });
}

Task<> CaptchaViewLogic::request(QString phone, CaptchaPurpose purpose, QString account)
{
    bool isSent = false;
    try {
        const auto reply = co_await sendCode(phone, purpose, account);
        m_isNew = reply.entity ? reply.entity->isNew.value_or(0) : 0;
        isSent = true;
    } catch (const std::exception& error) {
        showErrorToast(error, true);
    }
    m_sending = false;
    tick();
    if (!isSent)
        co_return;
    startSmsCooldown();
    m_ticks = app().clock.every(1000, [this] { tick(); });
    emit sent();
}

} // namespace portal
