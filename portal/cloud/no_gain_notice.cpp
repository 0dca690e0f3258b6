#include "portal/cloud/no_gain_notice.h"

#include "portal/app/core/app_context.h"
#include "portal/app/views/dialogs.h"
#include "portal/launcher/start_game.h"

namespace portal {
namespace {

Task<> switchReportOff(Num spaceInfoId)
{
    co_await api(ep::checkSwitch, spaceInfoId);
}

class NoGainNoticeLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString device READ device CONSTANT)
    Q_PROPERTY(QString server READ server CONSTANT)
public:
    explicit NoGainNoticeLogic(const CloudDevice& device) : m_device(device) {}

    QString device() const { return m_device.spaceName.value_or(""); }
    QString server() const { return m_device.gameServerName.value_or(""); }

    // The user has seen it: the device isn't reported again.
    Q_INVOKABLE void dismiss()
    {
        hideTopNotice();
        portal::spawn(nullptr, [id = m_device.spaceInfoId.value_or(0)] { return switchReportOff(id); });
    }
    Q_INVOKABLE void play()
    {
        const CloudDevice device = m_device; // this goes with the notice
        dismiss();
        StartRequest request;
        request.serverId = device.gameServerId.value_or(0);
        request.oemUrl = device.oemUrl.value_or("");
        request.groupId = device.gameGroupId;
        request.stopCloud = true;
        request.checkCloudConflict = false;
        startGame(request);
    }

private:
    const CloudDevice m_device;
};

} // namespace

void showNoGainNotice(const CloudDevice& device)
{
    showTopNotice("cloud/NoGainNotice.qml", std::make_shared<NoGainNoticeLogic>(device));
}

} // namespace portal

#include "no_gain_notice.moc"
