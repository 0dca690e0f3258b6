// Reads the codes that a camera or a picture shows.
#pragma once

#include <QImage>
#include <QObject>

#include <atomic>
#include <functional>
#include <memory>

class QVideoFrame;

namespace portal {

// "" for a picture without a readable code.
QString readQrCode(const QImage& picture);

// Looks at some of a camera's frames, off the main thread.
class QrScanner : public QObject {
    Q_OBJECT
public:
    // Hears the frames of a QVideoSink.
    void watch(QObject* videoSink);

signals:
    void found(const QString& text);

private:
    void look(const QVideoFrame& frame);

    std::shared_ptr<std::atomic<bool>> m_looking = std::make_shared<std::atomic<bool>>(false);
};

} // namespace portal
