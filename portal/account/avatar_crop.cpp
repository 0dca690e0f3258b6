#include "portal/account/avatar_crop.h"

#include "portal/app/core/app_context.h"

#include <QPainter>
#include <QQmlEngine>

namespace portal {

AvatarCrop::AvatarCrop()
{
    QQmlEngine::setObjectOwnership(this, QQmlEngine::CppOwnership);
}

void AvatarCrop::setPhoto(const QImage& photo)
{
    m_photo = photo;
    m_offset = {};
    m_scale = 0;
    m_angle = 0;
    m_slide.stop();
    emit photoChanged();
    emit moved();
}

// Never smaller than the frame.
double AvatarCrop::scale() const
{
    constexpr double largest = 5;
    const double covers =
        m_photo.isNull() ? 1 : std::max(m_side / double(m_photo.width()), m_side / double(m_photo.height()));
    return std::clamp(m_scale, covers, std::max(covers, largest));
}

void AvatarCrop::move(double x, double y, double factor)
{
    m_slide.stop();
    m_offset += QPointF(x, y);
    m_scale = scale() * factor;
    m_scale = scale();
    emit moved();
}

void AvatarCrop::zoom(double step)
{
    m_scale = scale() + step;
    m_scale = scale();
    emit moved();
}

void AvatarCrop::turn()
{
    m_angle = (m_angle + 270) % 360;
    emit moved();
}

// The nearest offset at which the photo covers the frame.
QPointF AvatarCrop::covering() const
{
    QSizeF shown = size() * scale();
    if (m_angle % 180 != 0)
        shown.transpose();
    const double x = std::max(0.0, (shown.width() - m_side) / 2), y = std::max(0.0, (shown.height() - m_side) / 2);
    return {std::clamp(m_offset.x(), -x, x), std::clamp(m_offset.y(), -y, y)};
}

void AvatarCrop::release()
{
    constexpr int stepMs = 50;
    if (m_offset != covering() && !m_slide.running())
        m_slide = app().clock.every(stepMs, [this] { slide(); });
}

void AvatarCrop::slide()
{
    const QPointF target = covering();
    const auto nearer = [](double from, double to) { return std::abs(to - from) <= 0.5 ? to : (from + to) / 2; };
    m_offset = {nearer(m_offset.x(), target.x()), nearer(m_offset.y(), target.y())};
    if (m_offset == target)
        m_slide.stop();
    emit moved();
}

QImage AvatarCrop::cut()
{
    if (m_photo.isNull())
        return {};
    m_slide.stop();
    m_offset = covering();
    emit moved();
    const double zoom = avatarSide / m_side;
    QImage avatar(avatarSide, avatarSide, QImage::Format_ARGB32_Premultiplied);
    avatar.fill(Qt::transparent);
    QPainter painter(&avatar);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.translate(avatarSide / 2.0 + m_offset.x() * zoom, avatarSide / 2.0 + m_offset.y() * zoom);
    painter.rotate(m_angle);
    painter.scale(scale() * zoom, scale() * zoom);
    painter.drawImage(QPointF(-m_photo.width() / 2.0, -m_photo.height() / 2.0), m_photo);
    return avatar;
}

} // namespace portal
