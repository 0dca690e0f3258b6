#include "common/resource_list.h"

#include "common/encoding.h"

#include <gtest/gtest.h>

using namespace common;

namespace {

std::string Paths(const ResourceList& list)
{
    std::string paths;
    for (const ListedFile& file : list)
        paths += (paths.empty() ? "" : " ") + file.path;
    return paths;
}

} // namespace

TEST(ResourceList, ReadsWhatIsAFileAndStopsAtTheEmptyLine)
{
    const ResourceList list = ParseResourceList("/a/b.png,10,AA,1\r\n"
                                                "\\ui\\c.zip , 20 , bb , 0 \n"
                                                "/empty,0,cc,0\r"
                                                "/unsized,many,cc,0\n"
                                                "/short,5\n"
                                                "/long,5,dd,2,more\n"
                                                "\r\n"
                                                "/after,5,ee,0\n");
    EXPECT_EQ(Paths(list), "/a/b.png /ui/c.zip /long");
    EXPECT_EQ(list[0].md5, "AA");
    EXPECT_EQ(list[1].size, 20);
    EXPECT_EQ(ResourceListText(list), "/a/b.png,10,AA,1\r\n/ui/c.zip,20,bb,0\r\n/long,5,dd,2\r\n\r\n");
    EXPECT_TRUE(ParseResourceList("\n/a,1,b,0\n").empty());
}

TEST(ResourceList, NamesKeepTheirBytes)
{
    const std::string path =
        "/" + Encode("誠/文件.png", Encoding::Gb2312); // the first one's second byte is a backslash
    const ResourceList list = ParseResourceList(path + ",1,aa,0\r\n");
    ASSERT_EQ(list.size(), 1u);
    EXPECT_EQ(list[0].path, path);
    EXPECT_EQ(list[0].PathText(), "/誠/文件.png");
    EXPECT_EQ(ResourceListText(list), path + ",1,aa,0\r\n\r\n");
}

TEST(ResourceList, APackOfTheSameContentIsntFetchedAgain)
{
    const std::string remote = "/res/GUIScript.zip,9,B,0\n/res/GUIScript_Contrast.txt,x,C\n/new/a,1,n,0\n/same,1,s,0\n";
    const ResourceList fresh = ParseResourceList(remote, ".zip");
    const ResourceList changed = ChangedFiles(ParseResourceList("/same,1,s,0\n/res/GUIScript.zip,9,A,0\n"), fresh);
    EXPECT_EQ(Paths(changed), "/res/GUIScript.zip /new/a");
    EXPECT_EQ(changed[0].encryptMd5, "C");
    EXPECT_EQ(changed[0].oldMd5, "A");
    const std::string local = "/res/GUIScript.zip,9,A,0\n/res/GUIScript_Contrast.txt,x,C\n";
    EXPECT_EQ(Paths(ChangedFiles(ParseResourceList(local, ".zip"), fresh)), "/new/a /same");
    EXPECT_EQ(Paths(ChangedFiles(ParseResourceList(local), ParseResourceList(remote))),
              "/res/GUIScript.zip /new/a /same")
        << "the game looks at the files only";
    EXPECT_EQ(Paths(StaleFiles(ParseResourceList("/gone,1,a,0\n/same,1,s,0\n/new/a,1,o,0\n"), fresh)), "/gone /new/a");
}

TEST(ResourceList, WhatArrivedReplacesItsEntry)
{
    ResourceList list = ParseResourceList("a,1,a1,0\nb,1,b1,0\n");
    MergeResourceList(list, ParseResourceList("c,3,c2,7\na,2,a2,0\nc,4,c3,7\n"));
    EXPECT_EQ(ResourceListText(list), "a,2,a2,0\r\nb,1,b1,0\r\nc,4,c3,7\r\n\r\n");
}
