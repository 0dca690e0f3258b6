// The user's cloud devices as cards: what each does, how long it lasts, and what can be done with it.
#pragma once

#include "portal/api/endpoints/hall.h"
#include "portal/app/core/list_logic.h"
#include "portal/cloud/cloud_devices.h"

namespace portal {

MODEL(CloudCard, (Num, spaceInfoId), (Text, name), (Text, badge), (Real, badgeWidth), (Real, badgeHeight),
      (Text, remaining), (Flag, endsSoon), (Flag, busy), (Text, icon), (Text, gameName), (Text, serverName),
      (List<Text>, actions))

// "renew", "data", "stop", "upgrade": as many as the device offers, three at most.
List<Text> cloudActions(const CloudDevice& device);

// Whether two of the devices could be merged. `idle`: right now.
bool hasMergeableDevices(const List<CloudDevice>& devices, bool idle);

// Opens the page that sells devices, or more time for this one.
void openCloudPurchase(const CloudDevice* device = nullptr);
void reportCloudClick(int subType, const QString& page = "cloud");

class CloudHangLogic : public ListLogic<CloudCard> {
    Q_OBJECT
    Q_PROPERTY(bool canBuy READ canBuy NOTIFY changed)
    Q_PROPERTY(bool hasPurchased MEMBER m_hasPurchased NOTIFY changed)
    Q_PROPERTY(QVariantList versions READ versions NOTIFY changed)
    Q_PROPERTY(bool canMerge READ canMerge NOTIFY changed)
    Q_PROPERTY(QString pictureLight READ pictureLight CONSTANT)
    Q_PROPERTY(QString pictureDark READ pictureDark CONSTANT)
public:
    void onInit() override;

    bool canBuy() const { return cloudDevices().count() < CloudDevices::most; }
    bool canMerge() const;
    QVariantList versions() const; // some that can be played on a device
    QString pictureLight() const;
    QString pictureDark() const;

    Q_INVOKABLE void run(const QString& action, int row);
    Q_INVOKABLE void rename(int row);
    Q_INVOKABLE void buy(int reportAs, const QString& page = "cloud");
    Q_INVOKABLE void merge();

signals:
    void changed();

protected:
    Task<List<CloudCard>> loadPage(int page) override;

private:
    void follow();
    void lookAgainWhileOneStarts();
    const CloudDevice* deviceAt(int row) const;
    Task<> loadVersions();
    Task<> loadHasPurchased();
    Task<> stop(Num spaceInfoId);

    bool m_hasPurchased = false;
    List<GameVersionItem> m_versions;
    Timer m_recheck;
};

} // namespace portal
