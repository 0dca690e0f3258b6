// What the host application's build says about this app. Written once at the start, read everywhere.
#pragma once

#include <QMap>
#include <QString>
#include <QStringList>

#include <optional>

namespace portal {

class Deployment;
struct PackageInfo;

// Selects API defaults, storage keys, tabs and features. The order is that of config.xml.
enum class PackageType { Common, QwyMulti, KwzMulti, CPS };

struct AppConfig {
    int masterPackageId = 0;
    std::optional<QString> apiBasePath;
    std::optional<QString> cloudApiPath;
    QString subTid = "0";
    PackageType packageType = PackageType::Common;

    bool isCommon() const { return packageType == PackageType::Common; }
    bool isQwyMulti() const { return packageType == PackageType::QwyMulti; }
    bool isKwzMulti() const { return packageType == PackageType::KwzMulti; }
    bool isCps() const { return packageType == PackageType::CPS; }
    bool isMultiEdition() const { return isQwyMulti() || isKwzMulti(); }
};

struct HostConfig {
    QStringList clientVersionUrls;
    QString subAgentId = "0"; // sent as "tid"; the start chain may replace it
    QString subPackageId = "-1";
    bool useDomain = false;
    QString soVerName; // of the game library built into the host
    int soVerCode = 0;

    void loadSoVersion(const QString& json);
};

// Reads config.xml. False when it can't be read or has no ClientVersion; what was read before a fault stays. `fault`
// gets the text of one that can't be read.
bool loadConfigXml(const QString& xml, AppConfig& app, HostConfig& host, QString& fault);

struct GlobalDef {
    QString deviceId;
    QString writablePath; // root of all local files
    QString packageName;
    QString version;
    int buildNumber = 0;
    QString filesDir;
    QString macAddress;
    QString location;
    bool isEmulator = false;

    void setPackage(const PackageInfo& package);
    // `path` starts with "/".
    QString localPath(const QString& path) const { return writablePath + path; }
};

// Publisher texts and agreement links, from the host's rj.json over the deployment's defaults.
struct AppInfoConfig {
    QString privacy, service, sdk, cloudDeviceAgreement;
    QString companyName, companyLogoUrl, appIcpInfo, copyright, approvalNumber, publicationNumber;
    bool showVeltorText = true;

    explicit AppInfoConfig(const Deployment& defaults);
    void load(const QString& json);
    QString icpText() const; // "" without a number
};

struct LauncherContext {
    QString appName; // the installed package's display name
    QString serverListUrls;
    QString gameInfoId = "13";
    QMap<QString, QString> serverListConfig; // configuration map of the active server list

    bool is3DGame() const { return gameInfoId == "23"; }
    QString wechatAppId(const AppConfig& app, const Deployment& settings) const;
};

} // namespace portal
