// A host on a desktop: reads the assets from a folder, answers from its settings file and logs the rest.
#pragma once

#include "portal/app/core/host_app.h"

#include <QVariantMap>

namespace portal {

class LocalHost : public HostApp {
public:
    // `folder` has config.xml, soversion.json, rj.json and host.json; `data` is where the app may write.
    LocalHost(const QString& folder, const QString& data);

    PackageInfo package() const override;
    void call(HostChannel channel, const QString& method, const QVariant& argument, Answer<QVariant> answer) override;

    // Whether somebody sits there: he chooses the pictures that he sends, and finds those that the app saves.
    bool hasUser = false;

private:
    QString m_folder;
    QString m_data;
    QVariantMap m_package;
    QByteArray m_publisherKey;
    QString album() const; // a folder of pictures
    bool savePicture(const QVariantMap& picture) const;
    // Hands over the files that the user chooses, or else the newest of the album.
    void pickPictures(int most, const std::function<void(const QVariantList&)>& take) const;

    QVariantMap m_answers; // method -> what it answers
    QVariantMap m_calls;   // method -> what the host calls back afterwards
};

} // namespace portal
