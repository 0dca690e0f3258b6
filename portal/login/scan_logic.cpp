#include "portal/login/scan_logic.h"

#include "common/json.h"
#include "portal/api/endpoints/account.h"
#include "portal/api/http.h"
#include "portal/app/core/app_context.h"
#include "portal/app/views/dialogs.h"

#include <QCameraDevice>
#include <QMediaDevices>

namespace portal {
namespace {

constexpr auto serviceFault = "接口异常，请稍后再试";

// The id in a code of the computer client, "" for any other code.
QString clientId(const QString& text)
{
    const auto code = parseJson(text.toUtf8());
    if (!code || !code->is_object() || !code->contains("platform") || !code->contains("uuid"))
        return {};
    const Json& uuid = code->at("uuid");
    return QString::fromStdString(uuid.is_string() ? uuid.get<std::string>() : uuid.dump());
}

} // namespace

QString ScanTipLogic::site() const
{
    return app().config.isMultiEdition() ? app().settings.text("officialSite") : QString();
}

void ScanQrCodeLogic::onInit()
{
    connect(&m_scanner, &QrScanner::found, this, &ScanQrCodeLogic::onCode);
}

bool ScanQrCodeLogic::hasCamera() const
{
    static const bool has = !QMediaDevices::videoInputs().isEmpty();
    return has;
}

void ScanQrCodeLogic::setBusy(bool busy)
{
    if (std::exchange(m_busy, busy) != busy)
        emit scanningChanged();
}

void ScanQrCodeLogic::pickPicture()
{
    spawnOnce("pick", [this] { return readPicture(); });
}

Task<> ScanQrCodeLogic::readPicture()
{
    const QVariant picture = co_await app().bridge.call("pickImage");
    const QByteArray bytes = picture.toByteArray();
    if (bytes.isEmpty())
        co_return; // none chosen
    onCode(readQrCode(QImage::fromData(bytes)));
}

void ScanQrCodeLogic::onCode(const QString& text)
{
    if (m_busy || closed())
        return;
    setBusy(true);
    spawnOnce("code", [this, text] { return handleCode(text); });
}

Task<> ScanQrCodeLogic::handleCode(QString text)
{
    const bool isDone = co_await confirmLogin(text);
    if (isDone)
        close();
    else
        setBusy(false);
}

Task<bool> ScanQrCodeLogic::confirmLogin(QString text)
{
    const QString uuid = clientId(text);
    if (uuid.isEmpty()) {
        DialogText dialog;
        dialog.title = "请对准端游二维码";
        dialog.message = "App无法识别其他二维码";
        dialog.mainText = "重新扫码";
        co_await showAppDialog(dialog);
        co_return false;
    }
    const auto reply = co_await api(ep::scanQrCode, uuid);
    if (closed())
        co_return false;
    if (!reply.entity) {
        const QString why = reply.error ? QString() : reply.msg.value_or("");
        const QString message = why.isEmpty() ? QString(serviceFault) : why;
        co_await tell(message, "好的");
        co_return false;
    }
    const auto sheet = std::make_shared<ScanLoginConfirmLogic>(uuid, reply.entity->overdueFlag.value_or(true));
    ShowOptions options;
    options.kind = PageKind::Sheet;
    const QFuture<QVariant> closed = router().show("login/ScanLoginSheet.qml", sheet, options)->result();
    const QVariant isLoggedIn = co_await closed;
    co_return isLoggedIn.toBool();
}

bool ScanLoginConfirmLogic::onBack()
{
    cancel();
    return true;
}

void ScanLoginConfirmLogic::confirm()
{
    if (m_confirmStatus != Pending)
        close(false);
    else if (!std::exchange(m_operating, true))
        spawnOnce("bind", [this] { return bind(); });
}

Task<> ScanLoginConfirmLogic::bind()
{
    constexpr int login = 1;
    const auto reply = co_await api(ep::updateBindingStatus, login, m_uuid);
    m_operating = false;
    if (reply.error) {
        co_await tell(serviceFault, "好的");
        co_return;
    }
    if (reply.entity && !reply.entity->overdueFlag.value_or(true)) {
        close(true);
        co_return;
    }
    m_confirmStatus = reply.entity ? Expired : Failed;
    emit confirmStatusChanged();
}

void ScanLoginConfirmLogic::cancel()
{
    spawn([this] { return release(); });
    close(false);
}

Task<> ScanLoginConfirmLogic::release()
{
    constexpr int cancelled = 2;
    co_await api(ep::updateBindingStatus, cancelled, m_uuid);
}

} // namespace portal
