// One exchange or prize: its order, and where it shall go.
#pragma once

#include "portal/api/endpoints/cloud.h"
#include "portal/api/endpoints/points.h"
#include "portal/app/core/router.h"
#include "portal/app/views/form_page.h"

namespace portal {

class MallOrderDetailLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QVariantMap order READ order NOTIFY changed) // a MallOrderDetail
    Q_PROPERTY(int type MEMBER m_type CONSTANT)
public:
    explicit MallOrderDetailLogic(const Arguments& arguments);
    void onReady() override { load(); }

    QVariantMap order() const { return toMap(m_order); }

    Q_INVOKABLE void load();
    Q_INVOKABLE void copy(const QString& text, const QString& done);
    Q_INVOKABLE void copyService();
    Q_INVOKABLE void preview();
    // The page as a picture, for the customer service.
    Q_INVOKABLE void savePage(QQuickItem* page);

signals:
    void changed();

private:
    Task<> fetch();
    Task<> save(QPointer<QQuickItem> page);

    const Num m_id;
    const int m_type;
    MallOrderDetail m_order;
};

// A device that a claimed one may lengthen; the first may be a new one.
MODEL(DeviceChoice, (Num, id), (Text, name), (Text, left), (Flag, urgent), (Flag, allowed))

// Where to send goods, to whom to pay, or which device to lengthen.
class PrizeReceiveLogic : public FormPageLogic {
    Q_OBJECT
    Q_PROPERTY(int form READ form CONSTANT)
    Q_PROPERTY(QString account READ account CONSTANT)
    Q_PROPERTY(QVariantMap address READ address NOTIFY changed) // the one that was used last
    Q_PROPERTY(QVariantList devices READ devices NOTIFY changed)
    Q_PROPERTY(int selected READ selected NOTIFY changed)
public:
    enum Form { Goods, Payout, Device };
    Q_ENUM(Form)
    PrizeReceiveLogic(const ExchangeRecord& record, Num source, const QString& title, std::optional<Num> game);
    void onReady() override { load(); }

    int form() const;
    QString account() const;
    QVariantMap address() const { return toMap(m_address); }
    QVariantList devices() const;
    int selected() const { return m_selected; }

    Q_INVOKABLE void load();
    Q_INVOKABLE void select(int device);
    Q_INVOKABLE void hand(const QString& name, const QString& phone, const QString& address);

signals:
    void changed();

private:
    Task<> loadDevices();
    Task<> loadAddress();
    Task<> ask(QByteArray claim);
    Task<> send(QByteArray claim);
    bool fits(const CloudDevice& device) const;

    const ExchangeRecord m_record;
    const Num m_source;
    const QString m_title;
    const std::optional<Num> m_game;
    DeliveryAddress m_address;
    List<DeviceChoice> m_devices;
    int m_selected = -1;
};

// `title` is the list that the user came from; `game` decides which devices can be lengthened.
void openPrizeReceive(const ExchangeRecord& record, Num source, const QString& title, std::optional<Num> game);

} // namespace portal
