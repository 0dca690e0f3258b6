#include "portal/login/qr_code.h"

#include <QCoreApplication>
#include <QPointer>
#include <QThreadPool>
#include <QVideoFrame>
#include <QVideoSink>

#define ZX_USE_UTF8 // text() gives what std::string holds
#include <ZXing/ReadBarcode.h>

namespace portal {

QString readQrCode(const QImage& picture)
{
    if (picture.isNull())
        return {};
    const QImage grey = picture.convertToFormat(QImage::Format_Grayscale8);
    const ZXing::ImageView view(grey.constBits(), grey.width(), grey.height(), ZXing::ImageFormat::Lum,
                                int(grey.bytesPerLine()));
    ZXing::DecodeHints hints;
    hints.setFormats(ZXing::BarcodeFormat::QRCode);
    const ZXing::Result result = ZXing::ReadBarcode(view, hints);
    return result.isValid() ? QString::fromStdString(result.text()) : QString();
}

void QrScanner::watch(QObject* videoSink)
{
    if (const auto* sink = qobject_cast<QVideoSink*>(videoSink))
        connect(sink, &QVideoSink::videoFrameChanged, this, &QrScanner::look);
}

// One frame at a time; what comes meanwhile is passed over.
void QrScanner::look(const QVideoFrame& frame)
{
    if (m_looking->exchange(true))
        return;
    QThreadPool::globalInstance()->start([frame, looking = m_looking, scanner = QPointer(this)] {
        const QString text = readQrCode(frame.toImage());
        QMetaObject::invokeMethod(
            qApp,
            [text, scanner] {
                if (scanner && !text.isEmpty())
                    emit scanner->found(text);
            },
            Qt::QueuedConnection);
        *looking = false;
    });
}

} // namespace portal
