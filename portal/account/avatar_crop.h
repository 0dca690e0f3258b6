// A photo under the frame that cuts the new avatar out of it: it is moved, turned and zoomed until the user likes it.
#pragma once

#include "portal/app/core/clock.h"

#include <QImage>
#include <QObject>
#include <QPointF>
#include <QSizeF>

namespace portal {

class AvatarCrop : public QObject {
    Q_OBJECT
    Q_PROPERTY(QImage photo READ photo NOTIFY photoChanged)
    Q_PROPERTY(QSizeF size READ size NOTIFY photoChanged)
    Q_PROPERTY(QPointF offset READ offset NOTIFY moved) // of its centre from the frame's
    Q_PROPERTY(double scale READ scale NOTIFY moved)
    Q_PROPERTY(int angle READ angle NOTIFY moved)      // degrees, in quarters
    Q_PROPERTY(double side MEMBER m_side NOTIFY moved) // of the frame, set by the view
public:
    static constexpr int photoSide = 2048; // more can't be seen on a phone
    static constexpr int avatarSide = 256;

    AvatarCrop();

    void setPhoto(const QImage& photo);
    QImage photo() const { return m_photo; }
    QSizeF size() const { return m_photo.size(); }
    QPointF offset() const { return m_offset; }
    double scale() const;
    int angle() const { return m_angle; }

    // One finger moves, two also zoom by `factor`.
    Q_INVOKABLE void move(double x, double y, double factor);
    Q_INVOKABLE void zoom(double step);
    Q_INVOKABLE void turn();
    // The fingers are gone: slides back until the photo covers the frame.
    Q_INVOKABLE void release();

    // What is in the frame. Null without a photo.
    QImage cut();

signals:
    void photoChanged();
    void moved();

private:
    QPointF covering() const;
    void slide();

    QImage m_photo;
    QPointF m_offset;
    double m_scale = 0;
    int m_angle = 0;
    double m_side = 350;
    Timer m_slide;
};

} // namespace portal
