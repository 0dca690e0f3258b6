/*
 * Feeds the loaders of the start-up settings with short texts and checks which fields change and
 * which keep their defaults. No host and no files are needed, as the loaders take plain strings
 * and structs.
 */
#include "portal/app/core/app_config.h"

#include "portal/app/core/deployment.h"
#include "portal/app/core/host_app.h"

#include <gtest/gtest.h>

namespace portal {
namespace {

TEST(Config, ReadsTheHostsXml)
{
    AppConfig app;
    HostConfig host;
    QString fault;
    // ApiBasePath comes in three pieces, text, CDATA and text, which have to be joined before the
    // outer blanks are cut. SubTid and SubPackageId are present but empty, so they must fall back
    // to "0" and "-1".
    EXPECT_TRUE(loadConfigXml(R"(<any useDomain="1"><MasterPackageId>12</MasterPackageId><PackageType>1</PackageType>
        <ApiBasePath> <![CDATA[http://a/]]>api </ApiBasePath><SubTid></SubTid><ClientVersion>x;y</ClientVersion>
        <SubAgentID>77</SubAgentID><SubPackageId/></any>)",
                              app, host, fault));
    EXPECT_EQ(app.masterPackageId, 12);
    EXPECT_TRUE(app.isQwyMulti() && app.isMultiEdition());
    EXPECT_EQ(app.apiBasePath, "http://a/api");
    EXPECT_EQ(app.cloudApiPath, "");
    EXPECT_EQ(app.subTid, "0");
    EXPECT_TRUE(host.useDomain);
    EXPECT_EQ(host.clientVersionUrls, QStringList({"x", "y"}));
    EXPECT_EQ(host.subAgentId, "77");
    EXPECT_EQ(host.subPackageId, "-1");
}

TEST(Config, KeepsWhatItReadBeforeAFault)
{
    struct Case {
        const char* name;
        const char* xml;
        int masterPackageId;
        PackageType type;
    };
    // The expected numbers tell how far the reading came. Unparsable XML leaves the struct's 0,
    // the bad type comes after the 5 was stored, and "x" becomes 1. The last case has a
    // SubAgentID, but the missing ClientVersion ends the reading before it.
    const Case cases[]{
        {"no XML", "nothing", 0, PackageType::Common},
        {"cut off", "<a><MasterPackageId>5</Mas", 0, PackageType::Common},
        {"unknown package type", "<a><MasterPackageId>5</MasterPackageId><PackageType>7</PackageType></a>", 5,
         PackageType::Common},
        {"no addresses",
         "<a useDomain='0'><useDomain>1</useDomain><MasterPackageId>x</MasterPackageId>"
         "<PackageType>3</PackageType><SubAgentID>9</SubAgentID></a>",
         1, PackageType::CPS},
    };
    for (const Case& c : cases) {
        AppConfig app;
        HostConfig host;
        QString fault;
        EXPECT_FALSE(loadConfigXml(c.xml, app, host, fault)) << c.name;
        EXPECT_EQ(app.masterPackageId, c.masterPackageId) << c.name;
        EXPECT_EQ(app.packageType, c.type) << c.name;
        EXPECT_EQ(host.subAgentId, "0") << c.name;
        // The child element useDomain says 1 in the last case and must not outweigh the
        // attribute's 0.
        EXPECT_FALSE(host.useDomain) << c.name;
    }
}

TEST(Config, TakesOnlyWhatIsThere)
{
    HostConfig host;
    host.loadSoVersion(R"({"soVerCode": 7, "soVerName": "x"})"); // a number is no text
    EXPECT_EQ(host.soVerCode, 0);
    host.loadSoVersion(R"({"soVerCode": "7", "soVerName": "1.7"})");
    EXPECT_EQ(host.soVerCode, 7);

    Deployment settings;
    // The constructor asks for these names too; setting them spares the log a line for each.
    for (const char* name : {"copyright", "approvalNumber", "publicationNumber"})
        settings.set(name, "");
    settings.set("companyName", "the publisher");
    AppInfoConfig info(settings);
    // A text that can't be parsed must leave the object usable for the next load.
    info.load("broken");
    // The empty name must not wipe out the default, and null must be skipped, while the values
    // beside them are still taken.
    info.load(R"({"companyName": "", "privacy": "http://p", "service": null, "showVeltorText": false})");
    EXPECT_EQ(info.companyName, "the publisher");
    EXPECT_EQ(info.privacy, "http://p");
    EXPECT_FALSE(info.showVeltorText);

    GlobalDef globals;
    globals.setPackage({"p", "1.0", "41.6", "d", "/data/app/documents"});
    // The folder "documents" gives way to "files", and the path is appended as it is, with its own
    // slash.
    EXPECT_EQ(globals.localPath("/res"), "/data/app/files/res");
    // 41.6 is rounded, not cut off.
    EXPECT_EQ(globals.buildNumber, 42);
}

} // namespace
} // namespace portal
