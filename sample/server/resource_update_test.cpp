#include "game/resources/resource_update.h"

#include "common/archive.h"
#include "common/digest.h"
#include "common/file.h"
#include "engine/core/device.h"
#include "engine/core/world.h"
#include "game/base/executors.h"
#include "game/session/launcher_shared_data.h"
#include "sample/server/web_server.h"

#include <gmock/gmock.h>

#include <atomic>
#include <chrono>
#include <filesystem>

#include <unistd.h>

namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::IsEmpty;

class Updates : public testing::Test {
protected:
    Updates()
    {
        fs::remove_all(m_root);
        engine::Folders::Set(m_root + "/package", m_root + "/data");
        LauncherSharedData::Instance().serverId = 7;
        Executors::Create();
    }
    ~Updates() override
    {
        Executors::Destroy();
        engine::World::End();
        fs::remove_all(m_root);
    }

    // What a mirror offers.
    void Publish(const std::string& mirror, const std::map<std::string, std::string>& files)
    {
        common::ResourceList list;
        for (const auto& [path, bytes] : files) {
            list.push_back({.path = path, .size = int64_t(bytes.size()), .md5 = common::Md5HexUpper(bytes)});
            m_web.Handle(mirror + "/7/" + path, [bytes = bytes](const auto&) { return sample::WebAnswer{200, bytes}; });
        }
        const std::string text = common::ResourceListText(list);
        m_web.Handle(mirror + "/7/filelist.txt", [text](const auto&) { return sample::WebAnswer{200, text}; });
    }
    // Answers the failure. `stopsAt` ends the run once so many files have been asked for.
    std::string Run(size_t stopsAt = SIZE_MAX)
    {
        std::vector<BaseFileData> lists{BaseFileData(BaseFileData::Extra)};
        lists[0].AddUrls(m_mirrors, "7");
        const auto update = std::make_shared<ResourceUpdate>(std::move(lists));
        const size_t before = m_web.Asked().size();
        const auto run = Executors::RunOnCoroutine(ResourceUpdate::Run(update));
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!run->IsDone() && std::chrono::steady_clock::now() < end) {
            engine::World::The().Frame();
            if (m_web.Asked().size() - before > stopsAt) { // the list was the first
                update->Stop();
                m_isStopped = true;
                m_isStopped.notify_all();
            }
        }
        m_mayWorkLater = update->MayWorkLater();
        return run->IsDone() ? update->Failure() : "it never ends";
    }
    std::string Has(const std::string& path) const
    {
        return common::ReadFile(m_root + "/data/Resource3D/Extra/7/" + path).value_or("-");
    }
    std::vector<std::string> Fetched()
    {
        std::vector<std::string> files = m_web.Asked();
        files.erase(files.begin(), files.begin() + long(m_seen));
        m_seen += files.size();
        std::erase_if(files, [](const std::string& path) { return path.ends_with("filelist.txt"); });
        return files;
    }
    static std::string Pack(const std::string& name, const std::string& bytes)
    {
        common::ZipWriter zip;
        zip.Add(name, bytes);
        return zip.Finish();
    }

    const std::string m_root = fs::temp_directory_path() / ("updates_" + std::to_string(getpid()));
    std::atomic<bool> m_isStopped = false;
    bool m_mayWorkLater = false; // the last run
    sample::WebServer m_web;
    std::string m_mirrors = m_web.Address() + "/a;" + m_web.Address() + "/b/";
    size_t m_seen = 0;
};

TEST_F(Updates, FetchOnlyWhatHasChanged)
{
    Publish("/a", {{"Notes/river.dz", Pack("tide.txt", "in")}, {"Map.dz", Pack("m", "1")}, {"a.txt", "one"}});
    EXPECT_EQ(Run(), "");
    EXPECT_EQ(Has("Notes/river/tide.txt"), "in") << "packs are unpacked beside themselves";
    EXPECT_EQ(Has("Notes/river.dz"), "-");
    EXPECT_EQ(Has("Map.dz"), Pack("m", "1")) << "some stay as they are";
    EXPECT_EQ(Fetched().size(), 3u);

    EXPECT_EQ(Run(), "");
    EXPECT_THAT(Fetched(), IsEmpty());

    Publish("/a", {{"a.txt", "two"}, {"Map.dz", Pack("m", "1")}});
    EXPECT_EQ(Run(), "");
    EXPECT_THAT(Fetched(), ElementsAre("/a/7/a.txt"));
    EXPECT_EQ(Has("a.txt"), "two");
    EXPECT_FALSE(fs::exists(m_root + "/data/Resource3D/Extra/7/Notes/river")) << "its pack is gone from the list";
}

TEST_F(Updates, TakeNothingThatWasChangedOnTheWay)
{
    Publish("/a", {{"a.txt", "old"}, {"b.txt", "b"}});
    EXPECT_EQ(Run(), "");
    // The first mirror's file isn't the listed one; the second mirror has it.
    Publish("/a", {{"a.txt", "new"}, {"b.txt", "b"}, {"../../../outside.txt", "x"}});
    Publish("/b", {{"a.txt", "new"}});
    m_web.Handle("/a/7/a.txt", [](const auto&) { return sample::WebAnswer{200, "forged"}; });
    EXPECT_EQ(Run(), "");
    EXPECT_EQ(Has("a.txt"), "new");
    EXPECT_FALSE(fs::exists(m_root + "/data/outside.txt"));

    // Nobody has the right one: the old one works on, and the next run tries only that.
    Publish("/a", {{"a.txt", "newest"}, {"b.txt", "b2"}});
    for (const char* const mirror : {"/a/7/a.txt", "/b/7/a.txt"})
        m_web.Handle(mirror, [](const auto&) { return sample::WebAnswer{200, "forged"}; });
    EXPECT_EQ(Run(), "extra file download failed");
    EXPECT_EQ(Has("a.txt"), "new");
    EXPECT_FALSE(m_mayWorkLater) << "else it is fetched again and again";
    m_mirrors = "http://127.0.0.1:1/nobody";
    EXPECT_EQ(Run(), "download ExtraDetail failed");
    EXPECT_TRUE(m_mayWorkLater);
}

TEST_F(Updates, KeepTheirFolderWhateverAFileIsCalled)
{
    // Packs whose own folder would be the one they lie in, or the one above.
    const std::string pack = Pack("tide.txt", "in");
    Publish("/a", {{"Notes/a 1#2.txt", "one"}, {"Notes/.dz", pack}, {"Notes/..dz", pack}, {"Notes/...zip", pack}});
    EXPECT_EQ(Run(), "");
    EXPECT_EQ(Has("Notes/a 1#2.txt"), "one");
    EXPECT_EQ(Has("Notes/...zip"), pack);
    Publish("/a", {{"Notes/a 1#2.txt", "one"}});
    EXPECT_EQ(Run(), "");
    EXPECT_EQ(Has("Notes/a 1#2.txt"), "one");
}

TEST_F(Updates, GoOnWhereTheyWereBrokenOff)
{
    Publish("/a", {{"a.txt", "a"}, {"b.txt", "b"}, {"c.dz", Pack("c", "c")}});
    m_web.Handle("/a/7/b.txt", [this](const auto&) {
        m_isStopped.wait(false);
        return sample::WebAnswer{200, "b"};
    });
    EXPECT_EQ(Run(2), "extra file download failed");
    EXPECT_EQ(Has("a.txt"), "a");
    EXPECT_EQ(Has("b.txt"), "-");
    Fetched();
    EXPECT_EQ(Run(), "");
    EXPECT_THAT(Fetched(), ElementsAre("/a/7/b.txt", "/a/7/c.dz"));
    EXPECT_EQ(Has("c/c"), "c");
}

} // namespace
