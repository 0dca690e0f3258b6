// A rounded box filled with a gradient, with a border that may be a gradient too.
#pragma once

#include <QQuickItem>
#include <QVariantList>

namespace portal {

class GradientShape : public QQuickItem {
    Q_OBJECT
    Q_PROPERTY(QVariantList colors MEMBER m_colors NOTIFY changed)
    Q_PROPERTY(QVariantList borderColors MEMBER m_borderColors NOTIFY changed)
    Q_PROPERTY(QString direction MEMBER m_direction NOTIFY changed) // down, right or corner
    Q_PROPERTY(qreal radius MEMBER m_radius NOTIFY changed)
    Q_PROPERTY(qreal borderWidth MEMBER m_borderWidth NOTIFY changed)
public:
    explicit GradientShape(QQuickItem* parent = nullptr);

signals:
    void changed();

protected:
    void geometryChange(const QRectF& now, const QRectF& before) override;
    void itemChange(ItemChange change, const ItemChangeData& data) override;
    QSGNode* updatePaintNode(QSGNode* old, UpdatePaintNodeData* data) override;

private:
    QImage picture(qreal pixelRatio) const;
    QBrush brush(const QVariantList& colors) const;

    QVariantList m_colors, m_borderColors;
    QString m_direction = "down";
    qreal m_radius = 0;
    qreal m_borderWidth = 0;
};

} // namespace portal
