// A moving picture from the network, fitted and rounded like the still ones.
#pragma once

#include "portal/app/core/clock.h"
#include "portal/app/views/pictures.h"

#include <QBuffer>
#include <QImageReader>
#include <QQuickPaintedItem>

namespace portal {

class MoviePicture : public QQuickPaintedItem {
    Q_OBJECT
    Q_PROPERTY(QUrl url READ url WRITE setUrl NOTIFY urlChanged)
    Q_PROPERTY(QString fit MEMBER m_fit NOTIFY urlChanged)
    Q_PROPERTY(qreal radius MEMBER m_radius NOTIFY urlChanged)
    Q_PROPERTY(bool loading READ loading NOTIFY statusChanged)
    Q_PROPERTY(bool ready READ ready NOTIFY statusChanged)
public:
    QUrl url() const { return m_url; }
    void setUrl(const QUrl& url);
    bool loading() const { return m_loading; }
    bool ready() const { return !m_frame.isNull(); }

    void paint(QPainter* painter) override;

    // Where the files come from.
    static inline FetchPicture fetch;
    static bool isMoving(const QUrl& address) { return address.path().endsWith(".gif", Qt::CaseInsensitive); }

protected:
    void itemChange(ItemChange change, const ItemChangeData& value) override;

signals:
    void urlChanged();
    void statusChanged();

private:
    void play(const QByteArray& bytes);
    void showNextFrame();

    QUrl m_url;
    QString m_fit = "cover";
    qreal m_radius = 0;
    bool m_loading = false;
    bool m_moves = false;
    QBuffer m_bytes;
    std::unique_ptr<QImageReader> m_reader;
    QImage m_frame;
    Timer m_next;
};

} // namespace portal
