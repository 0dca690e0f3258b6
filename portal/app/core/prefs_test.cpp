#include "portal/app/core/prefs.h"

#include "common/file.h"

#include <QFileInfo>
#include <QTemporaryDir>

#include <gtest/gtest.h>

namespace portal {
namespace {

struct PrefsTest : testing::Test {
    QTemporaryDir folder;
    std::string file = folder.path().toStdString() + "/preferences.json";
    std::string stored() { return common::ReadFile(file).value_or(""); }
};

TEST_F(PrefsTest, KeepsEveryTypeOverARestart)
{
    {
        Prefs prefs(folder.path());
        prefs.setString("text", "主题 \"x\"\n");
        prefs.setInt("number", 9007199254740993);
        prefs.setBool("flag", true);
        prefs.setStringList("list", {"a", "", "三"});
        prefs.setString("gone", "x");
        prefs.remove("gone");
        prefs.setString("empty", "");
    }
    const Prefs prefs(folder.path());
    EXPECT_EQ(prefs.getString("text"), "主题 \"x\"\n");
    EXPECT_EQ(prefs.getInt("number"), 9007199254740993);
    EXPECT_TRUE(prefs.getBool("flag"));
    EXPECT_EQ(prefs.getStringList("list"), QStringList({"a", "", "三"}));
    EXPECT_FALSE(prefs.containsKey("gone"));
    EXPECT_TRUE(prefs.containsKey("empty"));
    EXPECT_TRUE(prefs.getBool("missing", true));
    EXPECT_EQ(prefs.getInt("text"), 0) << "another type than stored is no reason to crash";
}

TEST_F(PrefsTest, SealsWhatOpensASession)
{
    common::ReplaceFile(file, R"({"RJ_LOGIN_COOKIE": "old-cookie", "other": "plain"})");
    {
        Prefs prefs(folder.path());
        EXPECT_EQ(prefs.getString("RJ_LOGIN_COOKIE"), "old-cookie") << "files of earlier versions are plain";
        EXPECT_EQ(stored().find("old-cookie"), std::string::npos) << "and are sealed at once";
        prefs.setString("RJ_LOGIN_ENTITY", "the token");
    }
    EXPECT_EQ(stored().find("token"), std::string::npos);
    EXPECT_EQ(Prefs(folder.path()).getString("RJ_LOGIN_ENTITY"), "the token");
    EXPECT_EQ(QFileInfo(QString::fromStdString(file)).permissions() & 0x0077, 0);

    // A value moved to another key, or read elsewhere, stays closed.
    std::string moved = stored();
    moved.replace(moved.find("RJ_LOGIN_ENTITY"), 15, "RJ_LOGIN_HISTORY");
    common::ReplaceFile(file, moved);
    EXPECT_EQ(Prefs(folder.path()).getString("RJ_LOGIN_HISTORY"), "");
    QFile::remove(folder.path() + "/seal");
    EXPECT_EQ(Prefs(folder.path()).getString("RJ_LOGIN_COOKIE"), "");
}

TEST_F(PrefsTest, StartsWithDefaultsOnADamagedFile)
{
    for (const char* damaged :
         {"", "{\"a\": ", "[1, 2]", "\xff\xfe\x00", "{\"n\": 1e999, \"o\": {\"sealed\": 3}, \"t\": \"kept\"}"}) {
        common::ReplaceFile(file, damaged);
        Prefs prefs(folder.path());
        EXPECT_EQ(prefs.getInt("n"), 0);
        prefs.setString("after", "works");
        EXPECT_EQ(Prefs(folder.path()).getString("after"), "works");
    }
}

} // namespace
} // namespace portal
