// A rounded box filled with a gradient, with a border that may be a gradient too, and a word in the colours of the
// border.
#pragma once

#include <QQuickPaintedItem>
#include <QVariantList>

namespace portal {

class GradientShape : public QQuickPaintedItem {
    Q_OBJECT
    Q_PROPERTY(QVariantList colors MEMBER m_colors NOTIFY changed)
    Q_PROPERTY(QVariantList borderColors MEMBER m_borderColors NOTIFY changed)
    Q_PROPERTY(QString direction MEMBER m_direction NOTIFY changed) // down, right or corner
    Q_PROPERTY(qreal radius MEMBER m_radius NOTIFY changed)
    Q_PROPERTY(qreal borderWidth MEMBER m_borderWidth NOTIFY changed)
    Q_PROPERTY(QString text MEMBER m_text NOTIFY changed)
    Q_PROPERTY(int fontSize MEMBER m_fontSize NOTIFY changed)
public:
    explicit GradientShape(QQuickItem* parent = nullptr);
    void paint(QPainter* painter) override;

signals:
    void changed();

private:
    QBrush brush(const QVariantList& colors) const;

    QVariantList m_colors, m_borderColors;
    QString m_direction = "down";
    qreal m_radius = 0;
    qreal m_borderWidth = 0;
    QString m_text;
    int m_fontSize = 12;
};

} // namespace portal
