#include "portal/app/core/local_host.h"

#include "portal/app/core/package_signature.h"

#include "common/file.h"

#include <QCoreApplication>
#include <QDebug>
#include <QDir>
#include <QFile>
#include <QFileDialog>
#include <QFileInfo>
#include <QJsonDocument>
#include <QNetworkInformation>
#include <QNetworkInterface>
#include <QStandardPaths>
#include <QTimer>

namespace portal {

namespace {

// Looks anew each time: not every system tells when a network comes or goes.
QString networkKind()
{
    const auto leadsOut = [](const QNetworkInterface& line) {
        const auto flags = line.flags();
        return flags.testFlag(QNetworkInterface::IsRunning) && !flags.testFlag(QNetworkInterface::IsLoopBack) &&
               !line.addressEntries().isEmpty();
    };
    if (std::ranges::none_of(QNetworkInterface::allInterfaces(), leadsOut))
        return "none";
    const bool tellsMedium = QNetworkInformation::loadBackendByFeatures(QNetworkInformation::Feature::TransportMedium);
    const bool isMobile = tellsMedium && QNetworkInformation::instance()->transportMedium() ==
                                             QNetworkInformation::TransportMedium::Cellular;
    return isMobile ? "mobile" : "wifi";
}

// What a phone's installer does, but for the installing itself: a desktop runs no phone's packages.
bool install(const QString& path, const QByteArray& publisherKey)
{
    const bool isGood = isSignedPackage(path, publisherKey);
    qInfo("host: %s %s", isGood ? "installed" : "refused, since its publisher didn't sign it:", qUtf8Printable(path));
    return isGood;
}

QString userPictures()
{
    return QStandardPaths::writableLocation(QStandardPaths::PicturesLocation);
}

// Not with Qt Quick's dialog: it gives one file at a time, and in a window as narrow as a phone its texts overlap.
void askForFiles(const QString& kinds, bool several, const std::function<void(const QStringList&)>& take)
{
    const QString filter = "图片 (" + kinds + ' ' + kinds.toUpper() + ')'; // a desktop's own dialog may hide IMG_1.JPG
    auto* dialog = new QFileDialog(nullptr, "选择图片", userPictures(), filter);
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    dialog->setModal(true);
    dialog->setOption(QFileDialog::HideNameFilterDetails);
    dialog->setFileMode(several ? QFileDialog::ExistingFiles : QFileDialog::ExistingFile);
    QObject::connect(dialog, &QFileDialog::finished, dialog, [dialog, take](int result) {
        take(result == QDialog::Accepted ? dialog->selectedFiles() : QStringList());
    });
    dialog->show();
}

} // namespace

LocalHost::LocalHost(const QString& folder, const QString& data) : m_folder(folder), m_data(data)
{
    QFile file(folder + "/host.json");
    const QVariantMap settings =
        file.open(QFile::ReadOnly) ? QJsonDocument::fromJson(file.readAll()).toVariant().toMap() : QVariantMap();
    if (settings.isEmpty())
        qInfo("host: %s is missing or no JSON object", qUtf8Printable(file.fileName()));
    m_package = settings["package"].toMap();
    m_publisherKey = QByteArray::fromBase64(settings["publisherKey"].toByteArray());
    m_answers = settings["answers"].toMap();
    m_calls = settings["calls"].toMap();
}

PackageInfo LocalHost::package() const
{
    return {m_package.value("name", "local.tavenport").toString(), m_package.value("version", "1.0.0").toString(),
            m_package.value("build", "1").toString(), m_package.value("displayName", "tavenport").toString(),
            m_data + "/documents"};
}

void LocalHost::call(HostChannel, const QString& method, const QVariant& argument, Answer<QVariant> answer)
{
    if (method == "readAssetsFile") {
        const QString name = argument.toString();
        QFile file(m_folder + '/' + name);
        if (name.contains('/') || !file.open(QFile::ReadOnly))
            answer.fail("the host has no asset " + name);
        else
            answer.give(QString::fromUtf8(file.readAll()));
    } else if (method == "exit") {
        answer.give({});
        QCoreApplication::quit();
    } else if (method == "saveImageToGallery") {
        answer.give(QVariantMap{{"isSuccess", savePicture(argument.toMap())}});
    } else if (method == "pickImage" || method == "takePhoto") { // without a camera the album has to do
        pickPictures(1, [answer](const QVariantList& picked) {
            answer.give(picked.isEmpty() ? QVariant(QByteArray()) : picked.front());
        });
    } else if (method == "pickImages") {
        pickPictures(argument.toInt(), [answer](const QVariantList& picked) { answer.give(picked); });
    } else if (method == "getExternalStorageDirectory") {
        answer.give(m_data + "/external");
    } else if (method == "installApp") {
        answer.give(install(argument.toString(), m_publisherKey));
    } else if (method == "networkKind" && !m_answers.contains(method)) {
        answer.give(networkKind());
    } else if (m_answers.contains(method)) {
        answer.give(m_answers[method]);
        if (const QVariantMap call = m_calls[method].toMap(); !call.isEmpty() && onCall)
            QTimer::singleShot(0, qApp, [this, call] { onCall(call["method"].toString(), call["arguments"]); });
    } else {
        qInfo("host: \"%s\" has no answer in host.json", qUtf8Printable(method));
        answer.fail("the host has no \"" + method + "\"");
    }
}

QString LocalHost::album() const
{
    return hasUser ? userPictures() + "/tavenport" : m_data + "/album";
}

bool LocalHost::savePicture(const QVariantMap& picture) const
{
    const QString name = QFileInfo(picture["name"].toString()).fileName();
    const std::string file = (album() + '/' + name + ".png").toStdString();
    if (name.isEmpty() || !common::ReplaceFile(file, picture["imageBytes"].toByteArray().toStdString()))
        return false;
    qInfo("host: saved %s", file.c_str());
    return true;
}

void LocalHost::pickPictures(int most, const std::function<void(const QVariantList&)>& take) const
{
    const QStringList kinds{"*.png", "*.jpg", "*.jpeg", "*.svg"};
    const auto takeFirst = [most, take](const QStringList& files) {
        QVariantList pictures;
        for (const QString& name : files.mid(0, most))
            if (QFile file(name); file.open(QFile::ReadOnly))
                pictures += file.readAll();
        take(pictures);
    };
    if (hasUser) {
        askForFiles(kinds.join(' '), most > 1, takeFirst);
        return;
    }
    QStringList newest;
    for (const QFileInfo& found : QDir(album()).entryInfoList(kinds, QDir::Files, QDir::Time))
        newest += found.filePath();
    takeFirst(newest);
}

} // namespace portal
