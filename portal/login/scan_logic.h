// Logs the game's computer client in: the phone scans the code that it shows and confirms.
#pragma once

#include "portal/app/core/router.h"
#include "portal/login/qr_code.h"

namespace portal {

// Tells what it is about and leads to the scanner.
class ScanTipLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString site READ site CONSTANT) // where the client is to be had; "" in packages that don't say
public:
    QString site() const;
};

class ScanQrCodeLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(bool hasCamera READ hasCamera CONSTANT)
    Q_PROPERTY(bool scanning READ scanning NOTIFY scanningChanged)
public:
    void onInit() override;

    bool hasCamera() const;
    bool scanning() const { return !m_busy; }

    Q_INVOKABLE void watch(QObject* videoSink) { m_scanner.watch(videoSink); }
    // Without a camera: a picture of the code, from the album.
    Q_INVOKABLE void pickPicture();
    // One code at a time.
    void onCode(const QString& text);

signals:
    void scanningChanged();

private:
    Task<> readPicture();
    Task<> handleCode(QString text);
    Task<bool> confirmLogin(QString text); // false: scan again
    void setBusy(bool busy);

    QrScanner m_scanner;
    bool m_busy = false;
};

class ScanLoginConfirmLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(ConfirmStatus confirmStatus READ confirmStatus NOTIFY confirmStatusChanged)
public:
    enum ConfirmStatus { Pending, Expired, Failed };
    Q_ENUM(ConfirmStatus)

    ScanLoginConfirmLogic(const QString& uuid, bool isExpired)
        : m_uuid(uuid), m_confirmStatus(isExpired ? Expired : Pending)
    {
    }
    bool onBack() override;

    ConfirmStatus confirmStatus() const { return m_confirmStatus; }

    // Both end with true when the computer is logged in.
    Q_INVOKABLE void confirm();
    Q_INVOKABLE void cancel();

signals:
    void confirmStatusChanged();

private:
    Task<> bind();
    Task<> release();

    const QString m_uuid;
    ConfirmStatus m_confirmStatus;
    bool m_operating = false;
};

} // namespace portal
