#include "portal/api/client_version.h"
#include "portal/api/downloads.h"
#include "portal/testing/backend.h"

#include "common/file.h"

#include <QClipboard>
#include <QDir>
#include <QGuiApplication>

namespace portal {

class Downloads : public BackendTest {
public:
    Downloads() { context.globals.writablePath = data.path() + "/files"; }

    bool download(const QString& path, const QString& target, const DownloadOptions& options = {})
    {
        bool ok = false;
        const QString address = QString::fromStdString(server.Address()) + path;
        run([&] { return keep(FileDownloader::download(address, target, options), ok); });
        return ok;
    }
    template <class T>
    static Task<> keep(Task<T> task, T& to)
    {
        to = co_await task;
    }
};

TEST_F(Downloads, AFileIsThereWholeOrAsItWas)
{
    ASSERT_EQ(server.AddRules("zeros /big 3000000\n"
                              "text /small hello\n"
                              "text /cut 0123456789\ncut /cut 5\n"
                              "status /gone 404\n"
                              "stall /never",
                              ""),
              "");
    const QString target = data.path() + "/new/folder/file.bin";
    qint64 seen = 0, all = 0;
    DownloadOptions options;
    options.progress = [&](qint64 received, qint64 total) { seen = received, all = total; };
    EXPECT_TRUE(download("/big", target, options));
    EXPECT_EQ(QFileInfo(target).size(), 3000000);
    EXPECT_EQ(seen, 3000000);
    EXPECT_EQ(all, 3000000);

    EXPECT_TRUE(download("/small", target));
    for (const char* path : {"/cut", "/gone"}) {
        EXPECT_FALSE(download(path, target)) << path;
        EXPECT_TRUE(QGuiApplication::clipboard()->text().startsWith("url : http://127.0.0.1")) << path;
    }

    CancelToken token;
    options = {};
    options.cancel = token;
    const Timer stop = context.clock.after(20, [&] { token.cancel("enough"); });
    EXPECT_FALSE(download("/never", target, options));
    EXPECT_EQ(lastDownloadError().httpErrorType, HttpErrorKind::Cancel);
    options = {};
    options.receiveMs = 30;
    EXPECT_FALSE(download("/never", target, options));
    EXPECT_EQ(lastDownloadError().httpErrorType, HttpErrorKind::ReceiveTimeout);

    EXPECT_EQ(common::ReadFile(target.toStdString()), "hello");
    EXPECT_EQ(QDir(QFileInfo(target).path()).entryList(QDir::Files), QStringList("file.bin"));
}

TEST_F(Downloads, PicturesAreFetchedOnceByName)
{
    const QString folder = context.globals.writablePath + "/veltorImgCache/";
    const std::pair<const char*, QString> names[] = {{"http://h/a/b/pic.png?w=100", "pic.png"},
                                                     {"http://h/p/q/banner.jpg?x=1.5", "banner.jpg"},
                                                     {"http://h/plain", "plain"}};
    for (const auto& [address, name] : names)
        EXPECT_EQ(cachedPicturePath(address), folder + name);
    EXPECT_FALSE(cachedPicturePath("http://h/a/..").endsWith(".."));

    ASSERT_EQ(server.AddRules("text /p/pic.png picture", ""), "");
    const QString address = QString::fromStdString(server.Address());
    QString first, second, missing;
    const CancelToken token;
    run([&] { return keep(cachePicture(address + "/p/pic.png?1", token), first); });
    run([&] { return keep(cachePicture(address + "/other/pic.png", token), second); });
    run([&] { return keep(cachePicture(address + "/none.png", token), missing); });
    EXPECT_EQ(first, folder + "pic.png");
    EXPECT_EQ(second, first);
    EXPECT_EQ(missing, "assets/images/ad_picture_error.png");
}

TEST_F(Downloads, TheClientVersionFileIsTakenFromTheFirstAddressThatHasOne)
{
    ClientVersionInfo info;
    EXPECT_EQ(info.firstUrl(), "");
    ASSERT_EQ(server.AddRules("text /bad no xml\n"
                              "text /good <v><ver>abc</ver><url>a;;b</url><SoVersion>x;;y;</SoVersion></v>",
                              ""),
              "");
    const QString address = QString::fromStdString(server.Address());
    bool loaded = false;
    run([&] { return keep(info.load({"http://127.0.0.1:9/", address + "/bad", address + "/good"}), loaded); });
    EXPECT_TRUE(loaded);
    EXPECT_EQ(info.ver, 0);
    EXPECT_EQ(info.url, QStringList({"a", "", "b"}));
    EXPECT_EQ(info.SoVersion, QStringList({"x", "y"}));
    EXPECT_TRUE(info.ForceUpdateApp);
    EXPECT_TRUE(QFileInfo::exists(context.globals.writablePath + "/cache/ClientVersion.xml"));
}

} // namespace portal
