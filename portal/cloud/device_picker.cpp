#include "portal/cloud/device_picker.h"

#include "portal/app/core/list_model.h"
#include "portal/app/core/router.h"
#include "portal/cloud/cloud_text.h"

namespace portal {
namespace {

MODEL(PickerRow, (Text, name), (Text, remaining), (Flag, endsSoon))

// Hours and minutes always, also without any.
QString pickerTime(qint64 seconds)
{
    const qint64 days = seconds / 86400, hours = seconds % 86400 / 3600, minutes = seconds % 3600 / 60;
    return (days > 0 ? QString("%1天").arg(days) : QString()) + QString("%1小时%2分").arg(hours).arg(minutes);
}

class DevicePickerLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QObject* rows READ rows CONSTANT)
    Q_PROPERTY(int selected MEMBER m_selected NOTIFY changed)
public:
    DevicePickerLogic(bool is3D, List<CloudDevice> known) : m_is3D(is3D), m_devices(std::move(known)) {}

    QObject* rows() { return &m_rows; }
    void onReady() override
    {
        loadState([this] { return load(); });
    }
    Q_INVOKABLE void choose()
    {
        const bool isShown = status() == Success; // those known before aren't
        if (isShown && m_selected >= 0 && size_t(m_selected) < m_devices.size())
            close(m_selected);
    }
    const List<CloudDevice>& devices() const { return m_devices; }

signals:
    void changed();

private:
    Task<> load()
    {
        const List<Num> fitting{Num(CloudGames::All), Num(m_is3D ? CloudGames::Game3D : CloudGames::Game2D)};
        const int idle = 0;
        const auto reply = co_await api(ep::queryBriefList, fitting, idle);
        if (!reply.error) // else those that were known do
            m_devices = reply.entity;
        List<PickerRow> shown;
        for (const CloudDevice& device : m_devices) {
            const qint64 left = secondsUntil(device.expireTime.value_or(""));
            PickerRow& row = shown.emplace_back();
            row.name = device.spaceName;
            row.remaining = pickerTime(left);
            row.endsSoon = left / 60 <= 60;
        }
        m_rows.show(shown);
    }

    const bool m_is3D;
    List<CloudDevice> m_devices;
    ListModel<PickerRow> m_rows;
    int m_selected = 0;
};

} // namespace

Task<std::optional<CloudDevice>> pickCloudDevice(bool is3D, List<CloudDevice> known)
{
    ShowOptions options;
    options.kind = PageKind::Dialog;
    options.dismissable = false;
    options.closesByBack = true;
    const auto logic = std::make_shared<DevicePickerLogic>(is3D, std::move(known));
    const QFuture<QVariant> closed = router().show("cloud/DevicePicker.qml", logic, options)->result();
    const QVariant chosen = co_await closed;
    if (!chosen.isValid())
        co_return std::nullopt;
    co_return logic->devices()[size_t(chosen.toInt())];
}

} // namespace portal

#include "device_picker.moc"
