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

TEST_F(Downloads, PicturesAreFetchedOnceAndNothingTakesTheirPlace)
{
    EXPECT_EQ(cachedPicturePath("http://h/a/1.png?w=100"), cachedPicturePath("http://h/a/1.png?w=200"));
    EXPECT_NE(cachedPicturePath("http://h/a/1.png"), cachedPicturePath("http://h/b/1.png"));
    EXPECT_EQ(QFileInfo(cachedPicturePath("http://h/a/..")).path(), context.globals.writablePath + "/veltorImgCache");

    const QString address = QString::fromStdString(server.Address()) + "/p/1.svg",
                  error = "assets/images/ad_picture_error.png";
    const CancelToken token;
    const auto shown = [&] {
        QString path;
        run([&] { return keep(cachePicture(address, token), path); });
        return path;
    };
    EXPECT_EQ(shown(), error);
    ASSERT_EQ(server.AddRules("text /p/1.svg <html>Log in to this Wi-Fi</html>", ""), "");
    EXPECT_EQ(shown(), error);
    ASSERT_EQ(server.AddRules("text /p/1.svg <svg xmlns=\"http://www.w3.org/2000/svg\" width=\"9\" height=\"9\"/>", ""),
              "");
    for (int times = 0; times < 2; ++times)
        EXPECT_EQ(shown(), cachedPicturePath(address));
    EXPECT_EQ(server.Asked().size(), 3u) << "once it is there, it stays";
}

TEST_F(Downloads, NobodySendsMoreThanWasAskedFor)
{
    ASSERT_EQ(server.AddRules("zeros /big 50000000", ""), "");
    DownloadOptions options;
    qint64 seen = 0;
    options.most = 5;
    options.progress = [&](qint64 received, qint64) { seen = received; };
    EXPECT_FALSE(download("/big", data.path() + "/small", options));
    EXPECT_EQ(lastDownloadError().httpErrorType, HttpErrorKind::TooLarge);
    EXPECT_LT(seen, 5000000);
}

TEST_F(Downloads, TheClientVersionFileIsTakenFromTheFirstAddressThatHasOne)
{
    ClientVersionInfo info;
    EXPECT_EQ(info.firstUrl(), "");
    ASSERT_EQ(server.AddRules("text /bad no xml\n"
                              "text /wifi <html><head><title>登录</title></head><body/></html>\n"
                              "text /good <v><ver>abc</ver><url>a;;b</url><SoVersion>x;;y;</SoVersion></v>",
                              ""),
              "");
    const QString address = QString::fromStdString(server.Address());
    bool loaded = false;
    run([&] {
        return keep(info.load({"http://127.0.0.1:9/", address + "/bad", address + "/wifi", address + "/good"}), loaded);
    });
    EXPECT_TRUE(loaded);
    EXPECT_EQ(info.ver, 0);
    EXPECT_EQ(info.url, QStringList({"a", "", "b"}));
    EXPECT_EQ(info.SoVersion, QStringList({"x", "y"}));
    EXPECT_TRUE(info.ForceUpdateApp);
    EXPECT_TRUE(QFileInfo::exists(context.globals.writablePath + "/cache/ClientVersion.xml"));
}

} // namespace portal
