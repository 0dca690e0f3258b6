#include "portal/app/core/local_host.h"

#include <QCoreApplication>
#include <QDebug>
#include <QFile>
#include <QJsonDocument>

namespace portal {

LocalHost::LocalHost(const QString& folder, const QString& data) : m_folder(folder), m_data(data)
{
    QFile file(folder + "/host.json");
    const QVariantMap settings =
        file.open(QFile::ReadOnly) ? QJsonDocument::fromJson(file.readAll()).toVariant().toMap() : QVariantMap();
    if (settings.isEmpty())
        qInfo("host: %s is missing or no JSON object", qUtf8Printable(file.fileName()));
    m_package = settings["package"].toMap();
    m_answers = settings["answers"].toMap();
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
    } else if (m_answers.contains(method)) {
        answer.give(m_answers[method]);
    } else {
        qInfo("host: \"%s\" has no answer in host.json", qUtf8Printable(method));
        answer.fail("the host has no \"" + method + "\"");
    }
}

} // namespace portal
